#include "skills/tactics/tactics_training_page.h"

#include <algorithm>

#include "core/text.h"
#include "engine/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactics_training.h"
#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/kept.h"
#include "foundation/mylib.h"
#include "foundation/user_data.h"
#include "lineup/team_record.h"
#include "protocol/actions.h"
#include "skills/tactics/tactics_records.h"

namespace {

constexpr std::size_t columns = 6; // of the strip
constexpr int stripLight = 128;    // opacity
constexpr int aboveCards = 1;      // drawing order
constexpr int allPlayers = 1;      // the first of the tabs; the others run from the point guard to the centre
constexpr int tabCount = 6;

enum { pg, sg, sf, pf, c }; // the positions, in their order on the page

std::vector<Widget*> tabsOf(const Node& page)
{
    std::vector<Widget*> buttons;
    for (int tab = 1; tab <= tabCount; ++tab)
        buttons.push_back(&page.get<Widget>(text::format("Page_Cute_Button/Table_%d", {tab})));
    return buttons;
}

bool plays(const Value& player, std::size_t position)
{
    return lineup::plays(player, skills::trainingPlace(position));
}

double hourlyExperience(const Value& role)
{
    return tactics_training::hourlyExperience(global_data::tactics_player_exp[role["stars"]],
        global_data::player_data[role["role_template_id"]]["rank_id"], role["level"].number());
}

}

TacticsTrainingPage::TacticsTrainingPage()
    : BasicLayer("Tactics_Training.json")
    , tabs(tabsOf(*this), [this](int) { reloadRole(0); })
{
    addCards();
    tabs.choose(allPlayers);
    inMiddle(get<Node>("Training_fx"), cFX::createTacticsTrain());

    get<Widget>("Panel_Title/Button_close").onTap([this] { setVisible(false); });
    get<Widget>("Button_Top_Left").onTap([this] { reloadRole(page - 1); });
    get<Widget>("Button_Top_Right").onTap([this] { reloadRole(page + 1); });
    get<Widget>("Button_Training").onTap([this] { start(); });
    get<Widget>("Button_Cancel").onTap([this] { cancel(); });
    get<Widget>("Button_Rule").onTap([] {
        Global_Config::showRule("战术训练规则说明", global_data::league_rule);
    });
    setVisible(false);
}

void TacticsTrainingPage::addCards()
{
    for (std::size_t position = 0; position < strip; ++position) {
        auto& area = get<Widget>(text::format("Image_Background_Unselect_%d", {position}));
        areas[position] = &area;
        const Vec2 middle = area.screenPoint({area.size().width / 2, area.size().height / 2});
        cards.push_back(&addCard(position, middle));
        const EffectPtr light = cFX::createSettingSelect();
        light->setPosition(ownPoint(middle));
        add(light, aboveCards);
        lights.push_back(light.get());
    }
    auto& area = get<Widget>("ScrollView_zhanshu");
    areas[strip] = &area;
    const double width = area.size().width / columns;
    for (std::size_t column = 0; column < columns; ++column)
        stripCards.push_back(
            &addCard(strip, area.screenPoint({(double(column) + 0.5) * width, area.size().height / 2})));
    hideTargets();
}

TraineeCard& TacticsTrainingPage::addCard(std::size_t home, Vec2 onScreen)
{
    auto& card = make<TraineeCard>(*this);
    card.setPosition(ownPoint(onScreen));
    card.onDrag({
        .moved = [this, &card, home] { showTargets(card.role(), home); },
        .returned = [this] { hideTargets(); },
        .dropped = [this, &card, home](Vec2 finger) { return drop(card, home, finger); },
    });
    return card;
}

// --- what is shown

void TacticsTrainingPage::showTraining(int id)
{
    tactic = id;
    const Value known = skills::tactic(id), level = global_data::tactics_level[known["level"]];
    players = lineup::strongestFirst(kept::roles());
    std::erase_if(players, Global_Config::isTraining);
    for (std::size_t position = 0; position < strip; ++position)
        trainees[position] = known["train_player_vec"].at(position + 1).integer();
    showTrainees();
    reloadRole(page);

    get<Widget>("Label_Zhanshu").setText(global_data::all_tactics[id]["tac_name"].text());
    get<Widget>("Label_Level").setText(known["level"].text());
    skills::showExperience(get<Widget>("Slice9_Tactic_Details_Experience_Background_Area/Label_35"),
        get<LoadingBar>("Slice9_Tactic_Details_Experience_Background_Area/ProgressBar_34"), known);
    get<Widget>("Training/Label_Num_02").setText(text::number(level["hp_cost"].number()));
    showState();
    setVisible(true);
}

// Of those who play the position that the tab names. Pages without anybody aren't turned to, but for the
// first.
void TacticsTrainingPage::reloadRole(int wanted)
{
    const int tab = tabs.chosen();
    std::vector<Value> offered;
    for (const Value& player : players)
        if ((tab == allPlayers || plays(player, std::size_t(tab - allPlayers - 1)))
            && std::ranges::find(trainees, player["role_template_id"].integer()) == trainees.end())
            offered.push_back(player);
    const int pages = std::max(1, int((offered.size() + columns - 1) / columns));
    page = std::clamp(wanted, 0, pages - 1);
    for (std::size_t column = 0; column < columns; ++column) {
        const std::size_t place = std::size_t(page) * columns + column;
        stripCards[column]->show(place < offered.size() ? offered[place] : Value());
    }
}

void TacticsTrainingPage::showTrainees()
{
    double hourly = 0;
    for (std::size_t position = 0; position < strip; ++position) {
        const Value role = kept::role(trainees[position]);
        cards[position]->show(role);
        hourly += hourlyExperience(role);
    }
    get<Widget>("Training/Label_Num_01").setText(text::format("%d/小时", {hourly}));
}

// Nobody changes places while they train.
void TacticsTrainingPage::showState()
{
    const int training = skills::tacticInTraining();
    for (const auto* const all : {&cards, &stripCards})
        for (TraineeCard* const card : *all)
            card->letDrag(training == 0);
    get<Widget>("Button_Cancel").setVisible(training == tactic);
    get<Widget>("Button_Training").setVisible(training != tactic);
    get<Node>("Training_fx").setVisible(training == tactic);
    showClock();
}

void TacticsTrainingPage::showClock()
{
    const double begin = skills::tactic(tactic)["study_begin_time"].number();
    const double passed = begin > 0 ? std::max(0.0, cUserData::serverNow() - begin) : 0;
    get<Widget>("Training/Label_Num_03").setText(Global_Config::getTimerShow(passed, true));
}

// --- dragging

void TacticsTrainingPage::showTargets(const Value& player, std::size_t home)
{
    for (std::size_t position = 0; position < strip; ++position)
        lights[position]->setVisible(plays(player, position));
    areas[strip]->setOpacity(home == strip ? 0 : stripLight);
}

void TacticsTrainingPage::hideTargets()
{
    for (Node* const light : lights)
        light->setVisible(false);
    areas[strip]->setOpacity(0);
}

// Whoever stood there is free again.
bool TacticsTrainingPage::drop(const TraineeCard& card, std::size_t home, Vec2 finger)
{
    const auto found = std::ranges::find_if(areas, [&](const Widget* area) { return area->holds(finger); });
    const std::size_t target = std::size_t(found - areas.begin());
    if (found == areas.end() || target == home || (target != strip && !plays(card.role(), target)))
        return false;
    const int player = card.role()["role_template_id"].integer();
    if (home != strip)
        trainees[home] = 0;
    if (target != strip)
        trainees[target] = player;
    showTrainees();
    reloadRole(page);
    if (target != strip)
        cards[target]->flyHome(card.droppedAt());
    return true;
}

// --- the training

void TacticsTrainingPage::start()
{
    if (std::ranges::find(trainees, 0) != trainees.end())
        return mylib::showAlert("球员位置不能为空，请补满!");
    const double energy = global_data::tactics_level["1"]["hp_cost"].number(); // whatever the tactic's level
    Global_Config::showRoleEnergy(energy, [this] {
        if (Actions::TacticsStudyReq(
                tactic, trainees[pg], trainees[pf], trainees[sg], trainees[sf], trainees[c]))
            Actions::ItemInfoReq(); // the drinks are gone
    });
}

void TacticsTrainingPage::cancel() const
{
    mylib::showAlert(
        "亲，是否要取消训练!", [] {}, [id = tactic] { Actions::TacticsStudyCancelReq(id); });
}
