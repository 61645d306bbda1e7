/*
 * Announces and explains features, both by looking up the guide's id in one table. GuidePopup
 * fills a shared layout with the thing or the words that the table asks for; its button reports
 * the guide to NewGuideManager and then changes to the main scene. GuidePage shows the one page
 * that novicePage leaves visible; its button shrinks it, finishes the guide whose turn it is and
 * lets LevelNews go on. Both hold back rewards while they are there.
 */
#include "tutorial/guide_layer.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/guide_ids.h"
#include "foundation/effects/effect.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "tutorial/level_news.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr std::string_view popupLayout = "Function_Opening.json";
constexpr int popupDarkness = 230, pageDarkness = 196;
constexpr int contentTag = 100;
// novicePage switches just these on and off, so a page "Novice_10" in the table would need a
// higher count here.
constexpr int pages = 9;
constexpr double smallest = 0.1;                    // the page, before it has grown
// The removal must come after the shrinking, which takes as long as the growing: 0.6 against 0.5.
constexpr double growing = 0.5, untilRemoved = 0.6; // seconds
constexpr double starUpShift = 95;                  // its caption is shorter than the one that it replaces

// Decides which part of the popup is visible and how its parameter is read; with words the
// parameter isn't used.
enum class Shows { item, soul, player, words };

struct Guide {
    int id;
    Shows what;
    std::string_view words = "";   // in "Label_Novice_5"
    std::string_view caption = ""; // a text of the layout that goes with it
    std::string_view page = "";    // none: the building is marked instead
    std::string_view picture = ""; // of what there is only a name to show
};

constexpr Guide guides[]{
    {10001, Shows::item, "", "Label_Novice_3", "Novice_3"},
    {10002, Shows::soul, "", "Label_Novice_4", "Novice_4"},
    {10003, Shows::item, "", "Label_Novice_1", "Novice_1"},
    {10004, Shows::player, "", "Label_Novice_2", "Novice_2"},
    {10005, Shows::words, "神装精炼已解锁", "", "Novice_7", "Opened-crystal.png"},
    {10006, Shows::words, "巨星系统已解锁", "Label_Novice_6", "Novice_5", "Opened-crown.png"},
    {10007, Shows::words, "制造中心-饮品抢夺已解锁", "", "Novice_6", "Opened-drink.png"},
    {10008, Shows::player, "", "Label_Novice_2", "Novice_8"},
    {10009, Shows::words, "球员天赋升级已解锁", "", "Novice_9", "Opened-scroll.png"},
    {11001, Shows::words, "签到功能已解锁", "", "", "Opened-calendar.png"},
    {11002, Shows::words, "三国地域已解锁", "", "", "Town-gate.png"},
    {11003, Shows::words, "制造中心-饮品已解锁", "", "", "Town-drinks.png"},
    {11004, Shows::words, "JRV商店已解锁", "", "", "Town-store.png"},
    {11005, Shows::words, "排位赛已解锁", "", "", "Town-arena.png"},
    {11006, Shows::words, "联盟已解锁", "", "", "Town-club.png"},
    {11007, Shows::words, "球员试炼已解锁", "", "", "Town-trial.png"},
    {11008, Shows::words, "巅峰背靠背已解锁", "", "", "Town-pier.png"},
    {11009, Shows::words, "神装抢夺功能已解锁", "", "", "Opened-fragment.png"},
    {11010, Shows::words, "争霸赛已解锁", "", "", "Town-contest.png"},
};

// An unknown id still gives a popup, with empty words and no page. It is returned by value because
// that Guide is made on the spot.
Guide guideOf(int id)
{
    const auto found = std::ranges::find(guides, id, &Guide::id);
    return found == std::end(guides) ? Guide{id, Shows::words} : *found;
}

// Without a player the portrait that the layout brings stays.
void showPlayer(const Widget& panel, const Value& player)
{
    panel.get<Image>("Avatar_Quality_Violet_2_Background")
        .setPicture("Players-Avatar-Quality-Gray-Background-ip.png");
    if (player)
        IconManager::show(panel.get<Image>("JRV_Head_Demo"), IconManager::playerPortrait(player));
}

void showSoul(const Widget& panel, const Value& soul)
{
    IconManager::show(panel.get<Image>("Icon_SanGuo_Demol_Background"), IconManager::generalPortrait(soul));
}

// It stays where it is, and grows and shrinks from that corner.
void holdUpperLeft(Widget& widget)
{
    // An anchor in the middle of a 400 by 300 widget gives a way of (-0.5, 0.5), so the position
    // moves by (-200, 150) and the picture stays put. The scale isn't reckoned with, so this must
    // run before the widget is shrunk.
    const Vec2 corner{0, 1}, way = corner - widget.anchor();
    widget.setPosition(widget.position() + Vec2{way.x * widget.size().width, way.y * widget.size().height});
    widget.setAnchor(corner);
}

std::shared_ptr<Widget> centred(std::string_view layout)
{
    const std::shared_ptr<Widget> content = layouts::get(layout);
    mylib::setUI2Center(*content);
    content->get<Widget>("Background_Shadow").setVisible(false);
    return content;
}

// What has opened bursts out of the light; the button comes last, when all has been seen.
void celebrate(Widget& content)
{
    auto& place = content.get<Widget>("Panel_Light");
    inMiddle(place, cFX::createSkeletonEffect("xingongneng", "guang", true));
    inMiddle(place, cFX::createSkeletonEffect("xingongneng", "qingzhu", false));
    layouts::playTimeline(content, popupLayout, "open");
}

}

// The layout holds a part for each kind of thing; each is shown or hidden explicitly, so that just
// what fits the guide remains.
GuidePopup::GuidePopup(int id, const Value& parameter)
    : cUIBaseLayer({0, 0, 0}, popupDarkness)
{
    const Guide guide = guideOf(id);
    const std::shared_ptr<Widget> content = centred(popupLayout);
    add(content);

    auto& icon = content->get<Widget>("Icon");
    icon.setVisible(guide.what == Shows::item);
    icon.get<Widget>("Label").setVisible(false);
    if (guide.what == Shows::item)
        IconManager::loadItem(icon, parameter);
    auto& player = content->get<Widget>("Player");
    player.setVisible(guide.what == Shows::player);
    if (guide.what == Shows::player)
        showPlayer(player, parameter);
    auto& soul = content->get<Widget>("Icon_SanGuo_Soul_Background");
    soul.setVisible(guide.what == Shows::soul);
    if (guide.what == Shows::soul)
        showSoul(soul, parameter);

    // This also hides "Label_Novice_5", which no guide in the table has as its caption; the words
    // below must therefore be switched on after it.
    for (const std::string_view caption : {"Label_Novice_1", "Label_Novice_2", "Label_Novice_3",
             "Label_Novice_4", "Label_Novice_5", "Label_Novice_6"})
        content->get<Widget>(caption).setVisible(caption == guide.caption);
    auto& picture = content->get<Image>("Picture_Opened");
    picture.setVisible(!guide.picture.empty());
    if (!guide.picture.empty())
        picture.setPicture(guide.picture);
    auto& words = content->get<Widget>("Label_Novice_5");
    words.setVisible(guide.what == Shows::words);
    words.setText(guide.words);
    if (id == guide_ids::starUp) {
        // That guide must have a caption in the table, since the label is looked up by that name.
        auto& caption = content->get<Widget>(guide.caption);
        caption.setText("球员升星功能已解锁");
        caption.setPosition(caption.position() + Vec2{starUpShift, 0});
    }

    celebrate(*content);
    tips_layer::holdRewardsDuring(*this);
    // Takes the id alone and not the layer, so the steps after the change of scene need nothing of
    // the popup.
    content->get<Widget>("Button_OK").onTap([id] {
        NewGuideManager::updateGuide(id);
        SceneManager::tranforScene(scene_mode::main);
        tips_layer::takeRewardsAlong();
    });
}

// A guide without a page gives an empty name that matches none, so all nine are hidden. The
// numbers needn't agree: guide 10005 shows "Novice_7".
std::shared_ptr<Widget> novicePage(int guide)
{
    const std::shared_ptr<Widget> content = centred("Novice_Guide.json");
    const std::string_view shown = guideOf(guide).page;
    for (int page = 1; page <= pages; ++page) {
        const std::string name = "Novice_" + std::to_string(page);
        content->get<Widget>(name).setVisible(name == shown);
    }
    return content;
}

// content is declared before image and button and so is made before them; they refer into it, and
// it keeps them alive.
GuidePage::GuidePage(int guide)
    : cUIBaseLayer({0, 0, 0}, pageDarkness)
    , content(novicePage(guide))
    , image(content->get<Widget>("Image_Background"))
    , button(content->get<Widget>("Button_OK"))
{
    add(content, 0, contentTag);
    tips_layer::holdRewardsDuring(*this);
    button.onTap([this] { close(); });
    holdUpperLeft(image);
    image.setScale(smallest);
    image.run(act::scaleTo(growing, 1));
}

// The next guide is started at once, while this page is still shrinking; only its removal waits.
void GuidePage::close()
{
    button.setTouchable(false); // a second tap would read the next page too
    image.run(act::scaleTo(growing, smallest));
    after(untilRemoved, [this] { removeSelf(); });
    NewGuideManager::finishNext();
    LevelNews::goOn();
}
