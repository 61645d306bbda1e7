#include "modes/user_head.h"

#include "engine/sheets.h"
#include "foundation/icon_manager.h"
#include "foundation/user_data.h"

void modes::showUserHead(Image& image, const Value& head)
{
    constexpr int usualHead = 100229;
    const auto [picture, isFrame]
        = cUserData::getPortraitIconNameAndTextureType(head.number() > 0 ? head : Value(usualHead));
    if (isFrame)
        sheets::load(IconManager::playerPortraits);
    image.setPicture(picture, isFrame ? From::frame : From::file);
}
