/*
 * Joins the list of tactics, the panel about one of them and the page where it is trained. A tap
 * in the list goes through choose() to the panel, and the panel's button opens the page; both work
 * on `selected`. Replies come in through updateUI(), which draws everything again from the user's
 * records.
 */
#include "skills/tactics/tactics_train_layer.h"

#include "core/text.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/ui_property.h"
#include "protocol/actions/team.h"
#include "skills/tactics/tactics_records.h"

namespace {

constexpr Vec2 markMoved{0, -20};               // from the middle of a tactic's button
constexpr int aboveContent = 1, abovePages = 1; // drawing orders

}

TacticsTrainLayer::TacticsTrainLayer()
    : BasicScene("tactics_train_layer")
    , list(make<TacticsList>([this](int tactic) { choose(tactic); }))
    , page(make<TacticsTrainingPage>())
    , panel(make<TacticsInfoPanel>([this] {
        // choose() sets `selected` before it shows the panel, so the tactic is known when this
        // runs.
        panel.setVisible(false);
        page.showTraining(selected);
    }))
{
    cUIProperty::createUserPropertyOn(list); // it lies over both pages
    panel.setZ(abovePages);
    showList();
}

void TacticsTrainLayer::choose(int tactic)
{
    selected = tactic;
    panel.showUpgradeInfo(tactic);
    panel.setVisible(true);
}

void TacticsTrainLayer::showList()
{
    // The effect hangs on the button that was marked last. It has to go before the loop marks
    // another, or two buttons would carry one.
    if (mark)
        mark->removeSelf();
    mark = nullptr;
    for (const auto& [tactic, button] : list.entries()) {
        const Value known = skills::tactic(tactic);
        auto& level = button->get<Widget>("Label_Level");
        level.setVisible(bool(known));
        level.setText(text::format("Lv %d", {known["level"].number()}));
        button->get<Widget>("Label_Lock").setVisible(!known);
        if (tactic == skills::tacticInTraining())
            mark = inMiddle(*button, cFX::createTacticsTrain(), markMoved, aboveContent);
    }
}

void TacticsTrainLayer::showTactics()
{
    showList();
    // A hidden panel can stay out of date, because choose() fills it again before showing it.
    if (panel.visible())
        panel.showUpgradeInfo(selected);
}

bool TacticsTrainLayer::showAnew()
{
    showTactics();
    // renew() and not showTraining(), which would drop the players whom the user has placed but
    // not sent.
    if (page.visible())
        page.renew();
    return true;
}

void TacticsTrainLayer::updateUI(std::string_view event, const Value& data)
{
    const bool hasFinished = event == "tactics.TacticsStudyFinishRes";
    // A training can finish while the user looks at another tactic. Panel and page, if open, then
    // turn to the finished one.
    if (hasFinished)
        selected = data["tactics_id"].integer();
    if (hasFinished || event == "tactics.TacticsStudyCancelRes")
        Actions::RoleInfoReq(); // without an answer the records already say that they are free
    else if (event != "tactics.TacticsStudyRes")
        return;
    showTactics();
    if (page.visible())
        page.showTraining(selected);
}

void TacticsTrainLayer::updateTime()
{
    page.showClock();
}
