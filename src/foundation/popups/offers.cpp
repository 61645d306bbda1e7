/*
 * Small helpers that screens share, from salaries, file names and number texts to sprites,
 * corners, grids and tips. Many just pass a call on to IconManager, mylib or the tips. The only
 * state kept here is the suffix of layout names, which is built at its first use.
 */
#include "foundation/popups/offers.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/pictures/sheets.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_parts.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"

namespace {

constexpr Size layoutSize{2048, 1536};

std::string& suffix()
{
    static std::string suffix;
    return suffix;
}

// Cuts and doesn't round: "12.9" gives "12". A text without a dot stays whole, because substr then
// runs to the end.
std::string beforeDot(const std::string& number)
{
    return number.substr(0, number.find('.'));
}

// The sheet has to be loaded first, since the sprite is created from one of its frames.
std::shared_ptr<Sprite> spriteFrom(std::string_view sheet, std::string_view frame)
{
    sheets::load(sheet);
    return Sprite::create(frame, From::frame);
}

std::shared_ptr<Sprite> spriteOf(const IconManager::SheetPicture& picture)
{
    return spriteFrom(picture.sheet, picture.frame);
}

// `right` and `top` are 0 or 1 and serve twice, as the anchor and as the share of the screen to
// move by. On a screen 960 wide, a 1 moves the widget 960 to the right and hangs it by its right
// edge, so it stays inside.
void putIntoCorner(Size parent, Widget& widget, double right, double top)
{
    mylib::alignWidget2LeftBottom(parent, widget);
    const Size screen = stage::visibleSize();
    widget.setAnchor({right, top});
    widget.setPosition(widget.position() + Vec2{right * screen.width, top * screen.height});
}

}

void G_TRACKBACK(const Value& error)
{
    if (error.kind() != Value::Kind::record && error.kind() != Value::Kind::list)
        errors::report(error.text());
}

void Recharge2Java()
{
    cUIProperty::openChargeLayer();
}

namespace Global_Config {

// Adds up the salaries of a line-up. For the back-to-back team, slots and roles both come from the
// given record, if there is one; otherwise both come from the kept data.
double getAllUserPlayerSalary(const Value& teamType, const Value& backToBack)
{
    const std::string type = teamType.text(kept::attackTeam);
    const bool ownTeam = type == kept::backToBackTeam && backToBack;
    const Value slots = (ownTeam ? backToBack["my_team"] : kept::team(type))["role_info_vec"];
    double sum = 0;
    for (const Value& slot : slots) {
        const Value id = slot["role_template_id"];
        const Value role
            = ownTeam ? getTableCell(backToBack["my_role_vec"], "role_template_id", id) : kept::role(id);
        sum += role["salary"].number();
    }
    return sum;
}

void initData()
{
    // Built only while it is empty, so further calls change nothing. The result is "_2048x1536".
    if (suffix().empty())
        suffix() = text::format("_%dx%d", {layoutSize.width, layoutSize.height});
}

const std::string& getJson_suffix()
{
    initData();
    return suffix();
}

std::string getFileNameWithSuffix(std::string_view layout)
{
    std::string name(layout);
    // The suffix goes before the first dot, or to the end without one: "Loot.json" becomes
    // "Loot_2048x1536.json".
    return name.insert(std::min(name.find('.'), name.size()), getJson_suffix());
}

bool isFileExist(std::string_view path)
{
    return files::exists(path);
}

// `otherwise` is returned without a check, so that file may be missing too.
std::string getFileNameWithExist(std::string_view name, std::string_view otherwise)
{
    return std::string(isFileExist(name) ? name : otherwise);
}

// The fraction is cut off towards zero: 7 / 2 gives "3", and -7 / 2 gives "-3".
std::string getIntFromFloat(const Value& a, const Value& b)
{
    return beforeDot(text::number(a.number() / b.number()));
}

// A missing value gives "0". For 1 of 3 the 33.33 is cut to "33".
std::string getIntPercent(const Value& a, const Value& b)
{
    return a.isNone() || b.isNone() ? "0" : beforeDot(text::number(a.number() * 100 / b.number()));
}

// The place counts from 1, so "3.5" gives 2.
std::optional<int> findDotInString(const Value& value)
{
    const std::size_t dot = value.text().find('.');
    return dot == std::string::npos ? std::nullopt : std::optional(int(dot) + 1);
}

// The label isn't added to anything yet. It takes the position of `place`, which fits only under
// the same parent.
std::shared_ptr<Label> getLabelOutLineWithStr(
    std::string_view text, Colour colour, double fontSize, const Node& place)
{
    auto label = mylib::LabelOutline(text, fontSize, colour, {0, 0, 0});
    label->setPosition(place.position());
    return label;
}

void showError(std::string_view text)
{
    mylib::showAlert(text);
}

int getTableLen(const Value& table)
{
    return int(table.size());
}

// The fraction is kept: 1500000 microseconds give 1.5.
double getCurrentTimeInSecs()
{
    return double(clocks::microseconds()) / 1e6;
}

std::shared_ptr<Sprite> getPlayerTXSprite(int id)
{
    return spriteOf(IconManager::playerPortrait(id));
}

std::shared_ptr<Sprite> getEquipSprite(std::string_view frame)
{
    return spriteFrom("all_equipment_icon.plist", frame);
}

std::shared_ptr<Sprite> getItemSprite(std::string_view frame)
{
    return spriteFrom("all_item_icon.plist", frame);
}

std::shared_ptr<Sprite> getTianFuSprite(int id)
{
    return spriteOf(IconManager::talent(id));
}

std::shared_ptr<Sprite> getActiveSkillSprite(int id)
{
    return spriteOf(IconManager::generalSkill(id));
}

std::shared_ptr<Sprite> getJunShiJiSprite(int id)
{
    return spriteOf(IconManager::generalPortrait(id));
}

std::shared_ptr<Sprite> getTacticsSprite(int id)
{
    return spriteOf(IconManager::tactic(id));
}

Colour getColorWithQuality(int quality)
{
    constexpr std::array<Colour, 4> colours{{{255, 165, 0}, {148, 0, 211}, {67, 110, 238}, {0, 255, 0}}};
    // Qualities run from 1 and the array from 0. Any quality outside 1 to 4 gets the default
    // colour.
    return quality >= 1 && quality <= int(colours.size()) ? colours[std::size_t(quality) - 1] : Colour{};
}

}

namespace mylib {

std::string lastComponent(std::string_view text)
{
    // Empty parts are dropped, so "a.b." gives "b", and a text of dots alone gives an empty one.
    const std::vector<std::string> parts = split(text, ".");
    return parts.empty() ? "" : parts.back();
}

std::string firstComponent(std::string_view text)
{
    const std::vector<std::string> parts = split(text, ".");
    return parts.empty() ? "" : parts.front();
}

double distPoint2Line(Vec2 point, Vec2 a, Vec2 b)
{
    // Two equal ends give no direction to measure against.
    if (a == b)
        return noDistance;
    // A product of 0 or less means that the point lies behind that end, which is then the nearest
    // spot. From (0, 0) to (10, 0), the point (-3, 4) is 5 away from the first end, while (4, 3)
    // passes both checks and is 3 from the line.
    if (vec::dot(b - a, point - a) <= 0)
        return vec::distance(point, a);
    if (vec::dot(a - b, point - b) <= 0)
        return vec::distance(point, b);
    return distPoint2DLine(point, a, b);
}

void alignWidget2RightBottom(Size parent, Widget& widget)
{
    putIntoCorner(parent, widget, 1, 0);
}

void alignWidget2RightTop(Size parent, Widget& widget)
{
    putIntoCorner(parent, widget, 1, 1);
}

void alignWidget2LeftTop(Size parent, Widget& widget)
{
    putIntoCorner(parent, widget, 0, 1);
}

void recursiveSetWidgetOpacity(Node& widget, int opacity)
{
    widget.setSubtreeOpacity(opacity);
}

void updateSliderManually(Slider& slider, const ScrollView& view)
{
    // Negative when the content is higher than the view: 400 - 1000 = -600. An inner position of
    // -600 then gives 0 percent, -300 gives 50 and 0 gives 100. Equal heights leave nothing to
    // scroll, and the check avoids dividing by zero.
    const double hidden = view.size().height - view.innerSize().height;
    slider.setPercent(hidden == 0 ? 0 : std::floor(100 * (hidden - view.innerPosition().y) / hidden));
}

}

namespace basic_layer {

Size getLayerContentSize(const Node& layer, int tag)
{
    // A missing child counts as a size of zero.
    const Node* found = layer.child(tag);
    return found ? found->size() : Size{};
}

Label& replaceLabelWithOutlineStyle(TextLabel& label)
{
    const auto outlined
        = mylib::LabelOutline(label.text(), label.style().size, label.style().colour, {0, 0, 0});
    outlined->setPosition(label.position());
    // The parent takes hold of the new label, which keeps the returned reference valid. The old
    // one goes last, because its text, style, position and parent are read before.
    label.parent()->add(outlined);
    label.removeSelf();
    return *outlined;
}

// `index` counts from 1, and rows are counted from the top while y grows upwards. With 7 items in
// rows of 3 there are 3 rows: item 1 stands two row steps up, and item 7 at height 0.
Vec2 getPosWithParams(const Grid& grid, int index)
{
    const int rows = (grid.count + grid.perRow - 1) / grid.perRow;
    const int row = (index + grid.perRow - 1) / grid.perRow;
    const int column = (index - 1) % grid.perRow;
    return {grid.left + column * (grid.columnWidth + grid.columnGap),
        (rows - row) * (grid.rowHeight + grid.rowGap)};
}

Vec2 getPosWithParamsHengPai(int index, double width, double gap)
{
    // The first item stands at 0; with a width of 100 and a gap of 20 the third stands at 240.
    return {(index - 1) * (width + gap), 0};
}

}

namespace tips_layer {

void createFadeTipsByPosition(std::string_view text, Colour colour, std::optional<Vec2> position)
{
    const auto message = showMessage(text, colour, true);
    // With a position, the message's lower left corner goes there; without one, it stays where
    // showMessage put it.
    if (position) {
        message->setAnchor({0, 0});
        message->setPosition(*position);
    }
}

// Takes the numbers that getMVPInfo gives. Any other kind gets a tag with empty texts, not a null
// pointer.
std::shared_ptr<Panel> createMVPTagTips(int kind)
{
    switch (kind) {
    case 1:
    case 2:
        return createTag("MVP:周MVP", "球员全属性 + 10");
    case 3:
    case 4:
        return createTag("MVP:月MVP", "球员全属性 + 40");
    default:
        return createTag("", "");
    }
}

}

namespace game_common {

bool checkGoldSufficence(double cost)
{
    // Gold that just equals the cost is enough. Nothing is taken from the user here.
    if (cUserData::user().gold >= cost)
        return true;
    mylib::showAlert(Global_Config::gameText("NOT_ENOUGH_GOLD"));
    return false;
}

}

namespace SceneManager {

std::shared_ptr<Scene> getLastScene()
{
    // Held weakly, so the answer is null once that scene is gone.
    return state().last_scene.lock();
}

}

namespace cFX {

void setCheckCustomEvent(const EffectPtr& effect, bool check)
{
    // A null effect is accepted and ignored.
    if (effect)
        effect->bChechCustomEvent = check;
}

void setKeepAfterEnded(const EffectPtr& effect, bool keep)
{
    if (effect)
        effect->bKeepAfterEnded = keep;
}

}
