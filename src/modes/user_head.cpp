/*
 * Picks a portrait for a user's head id, with a usual one for ids of 0 or less, and takes it from
 * a sheet or a file.
 */
#include "modes/user_head.h"

#include "engine/sheets.h"
#include "foundation/icon_manager.h"
#include "foundation/user_data.h"

void modes::showUserHead(Image& image, const Value& head)
{
    constexpr int usualHead = 100229;
    const auto [picture, isFrame]
        = cUserData::getPortraitIconNameAndTextureType(head.number() > 0 ? head : Value(usualHead));
    // The sheet has to be loaded before the next check can look for the frame in it.
    if (isFrame)
        sheets::load(IconManager::playerPortraits);
    if (isFrame && !sheets::frame(picture)) // a player whom this package doesn't know yet
        image.setPicture(IconManager::playerPortrait(usualHead), From::frame);
    else
        image.setPicture(picture, isFrame ? From::frame : From::file);
}
