/*
 * Chooses what stands for a user, a player's frame or else a club logo file, and puts it on an
 * image.
 */
#include "foundation/icons/portraits.h"

#include "engine/pictures/sheets.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/user_data.h"

namespace cUserData {

Portrait getPortraitIconNameAndTextureType(const Value& id, bool battle)
{
    const IconManager::SheetPicture player = IconManager::playerPortrait(id);
    // Loaded before the frame is named, so that showPortrait can look it up right away.
    sheets::load(player.sheet);
    if (IconManager::isJRVPlayer(id))
        return {player.frame, true};
    return {clubLogo(id, battle), false};
}

void showPortrait(Image& image, const Value& id)
{
    constexpr int usual = 100229;
    // An id that isn't above 0 becomes the usual player before the lookup.
    const auto [picture, isFrame] = getPortraitIconNameAndTextureType(id.number() > 0 ? id : Value(usual));
    if (isFrame && !sheets::frame(picture)) // a player whom this package doesn't know yet
        IconManager::show(image, IconManager::playerPortrait(usual));
    else
        image.setPicture(picture, isFrame ? From::frame : From::file);
}

}
