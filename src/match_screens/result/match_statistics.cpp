/*
 * Shows the match under three tabs that share one place on the screen. Choosing a tab leads to
 * showTab(), which builds its page the first time, puts it where the frame stands and keeps it in
 * pages; later choices only switch what is visible. Against an army the two other tabs are hidden,
 * so only the teams can be looked at.
 */
#include "match_screens/result/match_statistics.h"

#include "core/text.h"
#include "engine/widgets/page_view.h"
#include "foundation/device/game_config.h"
#include "match_screens/result/statistics_pages.h"

namespace {

constexpr int ofTeams = 1, ofDuels = 2, ofPlayers = 3; // the tabs
constexpr Size tablesArea{871, 466};

}

MatchStatistics::MatchStatistics(const MatchOutcome& played)
    : BasicLayer("Game_Report_Total.json")
    , match(played)
    , frame(get<Widget>("ScrollView"))
    , tabs({&get<Widget>("CheckBox_Tongji"), &get<Widget>("CheckBox_Bendui"),
               &get<Widget>("CheckBox_Duishou")},
          [this](int tab) { showTab(tab); })
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Right_0").onTap([this] {
        // This page exists by now: the button is visible only under the players' tab, and
        // showTab() builds the list when that tab is chosen.
        for (const auto& table : pages[ofPlayers - 1]->children())
            statistics::turnColumns(static_cast<const Widget&>(*table));
    });
    const bool isAgainstArmy = match.mode == court::MATCH_MODE::SANGUO; // of which only the whole is known
    get<Widget>("CheckBox_Bendui").setVisible(!isAgainstArmy);
    get<Widget>("CheckBox_Duishou").setVisible(!isAgainstArmy);
    tabs.choose(ofTeams);
}

void MatchStatistics::showTab(int tab)
{
    get<Widget>("Panel_Mark_0").setVisible(tab == ofDuels);
    get<Widget>("Red_Blue_Data_Background").setVisible(tab == ofDuels);
    get<Widget>("Button_Right_0").setVisible(tab == ofPlayers);
    // A reference, so that what is built below stays in pages. Tabs are counted from 1: tab 2 has
    // its page at index 1.
    std::shared_ptr<Widget>& chosen = pages.at(std::size_t(tab) - 1);
    if (!chosen) {
        chosen = tab == ofTeams ? statistics::teams(match) : tab == ofDuels ? duels() : tables();
        chosen->setPosition(frame.position());
        frame.parent()->add(chosen);
    }
    for (const auto& page : pages)
        if (page)
            page->setVisible(page == chosen);
}

std::shared_ptr<Widget> MatchStatistics::duels()
{
    auto view = std::make_shared<PageView>(frame.size());
    for (int slot = 1; slot <= game_config::NUM_PLAYERS; ++slot)
        view->addPage(statistics::duel(match, slot));
    view->onTurned([this](int page) { markPage(page); });
    // Marked by hand, as no turn has led to the first page.
    markPage(0);
    return view;
}

// The marks dim all pages but the one that is seen.
void MatchStatistics::markPage(int page)
{
    // Pages are counted from 0 and marks from 1, so page 0 hides Page_Mark_01 and leaves the
    // others visible.
    for (int n = 0; n < game_config::NUM_PLAYERS; ++n)
        get<Widget>(text::format("Page_Mark_%02d", {n + 1})).setVisible(n != page);
}

std::shared_ptr<Widget> MatchStatistics::tables()
{
    auto list = std::make_shared<ScrollView>(tablesArea);
    list->add(statistics::players(match, 0));
    list->add(statistics::players(match, 1));
    // Both tables have to be in the list before it is lined up.
    list->lineUp();
    return list;
}
