/*
 * Puts four tabbed pages beside what is always shown of a player and redraws the shared parts when
 * a page changes him. buildPages() makes the pages and opens the one kept under `lastPage`; after
 * that choosePage() keeps each choice and showPage() draws it. Going to another screen with
 * openInstead() leaves the kept page as it is, whereas close() sets it back to the first.
 */
#include "players/team_player_info.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "players/player_show_page.h"
#include "players/red_points.h"
#include "players/stars/star_costs.h"
#include "players/stars/super_stars_page.h"
#include "players/training/player_lesson_page.h"
#include "players/training/player_talent_page.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"

namespace {

constexpr int lowestSuperstarRank = 2;
constexpr double floatingPowerScale = 1.5;

constexpr Colour chosenTab{255, 255, 255}, otherTab{180, 180, 180};

// Page 3 gives "Background/PageCut_03".
std::string tabName(int page)
{
    return text::format("Background/PageCut_%02d", {page});
}

}

TeamPlayerInfo::TeamPlayerInfo(const Value& argument, SceneManager::Answer roster)
    : PlayerDetail({.name = "TeamPlayerInfo",
                       .layout = "player_information_New.json",
                       .power = "Character_Back/AtlasLabel_150",
                       .ground = "Background-Shadow",
                       .light = "Fx_Panel",
                       .firstTitle = "Icon_MVP_West_Month",
                       .secondTitle = "Icon_MVP_West_Month_02",
                       .offersAll = false},
        argument, std::move(roster))
    , header(get<Widget>("player_info_panel"))
    , view(get<ScrollView>("ScrollView"))
{
    layouts::releaseTimelines();
    buildPages();
    for (const std::string_view clip : {"qiuyuanming", "zhanli"})
        inMiddle(root(), cFX::createPlayerCenter(clip));

    get<Widget>("button/button_upgrade").onTap([this] { openStars(); });
    showStarHint();
}

// `before` has to be a TeamPlayerInfo as well: the cast to a reference throws std::bad_cast for
// any other screen.
void TeamPlayerInfo::takeOver(const Screen& before)
{
    lessons->takeOver(*dynamic_cast<const TeamPlayerInfo&>(before).lessons);
}

// --- pages

void TeamPlayerInfo::buildPages()
{
    view.setBounce(false);
    view.setClipping(false);
    attributes = &view.make<PlayerShowPage>(*this);
    talents = &view.make<PlayerTalentPage>(*this);
    lessons = &view.make<PlayerLessonPage>(*this);
    auto& superstar = view.make<SuperStarsPage>(*this, [this] {
        openInstead("bigStar_layer", {{"id", player}});
    });
    // Has to follow the order of the enum Page, since showPage() takes page n from place n - 1.
    // The order in which the pages were made above is a different one.
    pages = {attributes, lessons, talents, &superstar};

    for (int page = show; page <= superStars; ++page)
        get<Widget>(tabName(page)).onTap([this, page] { choosePage(Page(page)); });
    get<Widget>("Background/Icon_Prompt_Point_01").setVisible(false);

    const int rank = database["rank_id"].integer();
    // Ranks 1 and 2 qualify. A rank of 0 does not, although it is below the limit.
    const bool canBeSuperstar = rank >= 1 && rank <= lowestSuperstarRank;
    if (!canBeSuperstar) {
        auto& tab = get<Widget>(tabName(superStars));
        setGrey(tab);
        // The grey tab still takes taps, to say why it does not open.
        tab.onTap([] { tips_layer::createFadeTips("只有部分S级和A级球员才能成为巨星"); });
    }
    // Brings any kept number into the range of pages: 0 becomes 1 and 7 becomes 4. The page may
    // have been kept for another player, so a kept 4 falls back to the first page if this one
    // cannot be a superstar.
    const int last = std::clamp(SceneManager::getKeepData(lastPage).integer(), int(show), int(superStars));
    choosePage(last == superStars && !canBeSuperstar ? show : Page(last));
}

void TeamPlayerInfo::choosePage(Page page)
{
    SceneManager::keepData(lastPage, int(page));
    showPage(page);
}

void TeamPlayerInfo::showPage(Page page)
{
    shown = page;
    for (int other = show; other <= superStars; ++other) {
        auto& tab = get<Button>(tabName(other));
        tab.setPicture(other == page ? "Button-Chat-Square-Blue-Conference-Normal-ip.png"
                                     : "Button-Chat-Square-Blue-Press-Conference-Normal-ip.png");
        tab.get<TextLabel>("Label").setColour(other == page ? chosenTab : otherTab);
        // Pages count from 1 and the array from 0.
        pages.at(std::size_t(other) - 1)->setVisible(other == page);
    }
    // The marker sits on a lesson button beside the player, outside the page, so hiding the page
    // would not hide it.
    lessons->showMarker(page == lesson);
}

void TeamPlayerInfo::showAttributes()
{
    attributes->showAttributes();
}

void TeamPlayerInfo::showPower(Power how)
{
    writePower();
    if (how == Power::shown)
        return;
    // At most one copy floats at a time. The pointer is weak, so a copy that is already gone needs
    // no removal.
    if (const auto last = floatingPower.lock())
        last->removeSelf();
    auto& power = get<Widget>("Character_Back/AtlasLabel_150");
    // Cloned after writePower(), so it bears the new number. It starts one width to the right:
    // from x 100 with a width of 80 it stands at 180.
    const auto copy = power.clone();
    copy->setScale(floatingPowerScale);
    copy->setPosition(power.position() + Vec2{power.size().width, 0});
    power.parent()->add(copy);
    floatingPower = copy;
    mylib::runScaleFade(*copy);
}

void TeamPlayerInfo::showStarHint()
{
    const bool canUpstar = players::canGainStar(myinfo());
    const auto& button = get<Widget>("button/button_upgrade");
    button.get<Widget>("Label").setVisible(canUpstar);
    button.get<Widget>("Label_1").setVisible(!canUpstar);
    // The old glow goes first in either case, so repeated calls never pile up glows, and one who
    // can no longer gain a star loses his.
    if (const auto before = starGlow.lock())
        before->removeSelf();
    if (canUpstar)
        starGlow = inMiddle(root(), cFX::createPlayerCenter("KSX"));
}

// --- where the buttons lead

void TeamPlayerInfo::openStars()
{
    const bool canGrow = myinfo().stars() < players::mostStars;
    // The map is requested only if none is kept, and the preview only if there is a next star. If
    // a request that is needed fails, this screen stays open.
    if ((SceneManager::getKeepData("JRVStageMapRes") || Actions::JRVStageMapReq())
        && (!canGrow || Actions::PreviewNextStarReq(player)))
        openInstead("TeamPlayerUpStarLayer", {{"id", player}});
}

void TeamPlayerInfo::GPShow(const Role& role)
{
    PlayerDetail::GPShow(role);
    showAttributes();
}

void TeamPlayerInfo::close()
{
    // The next opening then begins with the first page, for whichever player it is.
    SceneManager::keepData(lastPage, int(show));
    PlayerDetail::close();
}

void TeamPlayerInfo::teachTalents()
{
    // The page has to be in view before its lesson starts.
    choosePage(talent);
    talents->teach();
}
