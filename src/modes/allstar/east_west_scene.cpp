/*
 * Runs the four pages of the all-star challenge around two shared values, the side in firstStage
 * and the difficulty in chosen. chooseSide sets the side and picks difficulty 1, choose marks the
 * cell and refreshes drops and beaten marks, and openLineup sends the resulting stage. What is
 * open or beaten is read again from the kept server reply when it is shown, so showAnew only has
 * to redraw. addCells must have run before showOpen, choose or showBeaten, since these index the
 * cells.
 */
#include "modes/allstar/east_west_scene.h"

#include <algorithm>
#include <string_view>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/lists.h"
#include "lineup/team_setting_layer.h"
#include "protocol/actions/matches.h"

namespace {

constexpr int east = 2001, west = 2004; // the first stage of each side
// The stages of a side follow one another, so the distance is their number: 2001 to 2003 are the
// east's.
constexpr int mostDifficulties = west - east;

constexpr std::array<std::string_view, 5> dropPictures{
    "Image_12", "Image_12_0", "Image_12_0_1", "Image_12_0_1_2", "Image_12_0_1_2_3"};

Value openStages()
{
    return SceneManager::getKeepData("AllStarStageMapRes")["stage_info_vec"];
}

// Who was beaten today can't be challenged again before tomorrow. A side's first stage tells it of all three,
// as bits.
bool isBeaten(int firstStage, int difficulty)
{
    const int beaten
        = Global_Config::getTableCell(openStages(), "stage_id", firstStage)["stage_progress"].integer();
    // The lowest bit belongs to difficulty 1: a 5, in bits 101, means that 1 and 3 are beaten.
    // difficulty has to be at least 1, or the shift would be negative.
    return (unsigned(beaten) >> (difficulty - 1) & 1U) != 0;
}

Widget& frameOf(const Widget& cell)
{
    return cell.get<Widget>("Slice9_Background_Selected_Status");
}

}

// The layers stand in the order of Page, by which they are indexed.
EastWestScene::EastWestScene()
    : BasicScene("scene_east_west")
    , pages{&make<BasicLayer>("East_West_Challenge_Game_1136x640.json"),
          &make<BasicLayer>("East_West_Challenge_Game_Warning_1136x640.json"),
          &make<BasicLayer>("East_West_Selection_Difficulty.json"),
          &make<BasicLayer>("East_West_Star_Store_Interface_1.json")}
{
    cUIProperty::createUserPropertyOn(*this);
    pages[warning]->setZ(heights::dialog);

    pages[sides]->get<Widget>("Button_East_Background-01").onTap([this] { chooseSide(east); });
    pages[sides]->get<Widget>("Button_East_Background-02").onTap([this] { chooseSide(west); });
    const auto lead = [&](Page from, std::string_view button, Page to) {
        pages[from]->get<Widget>(button).onTap([this, to] { show(to); });
    };
    lead(sides, "Button_Star_Store", starStore);
    lead(difficulties, "Button-Close-ip", sides);
    lead(starStore, "Equipment_Button_Close", sides);
    pages[sides]->get<Widget>("Equipment-Button-Close").onTap([] {
        SceneManager::tranforScene(scene_mode::main);
    });
    pages[difficulties]->get<Widget>("East_West_Selection_Button").onTap([this] { openLineup(); });

    addCells();
    showOpen();
    // With swallow and beforeSubtree this takes a touch before the warning's own widgets can, and
    // leads back to the sides.
    const auto leave = [this](const Touch&) {
        show(sides);
        return true;
    };
    const auto pick = [this](const Touch& touch) {
        chooseAt(touch.start);
        return false; // buttons hear of it, too
    };
    pages[warning]->listen({.began = leave, .swallow = true, .beforeSubtree = true});
    pages[difficulties]->listen({.began = pick, .beforeSubtree = true});
    show(sides);
}

// The warning lies over the page before.
void EastWestScene::show(Page page)
{
    if (page != warning)
        for (BasicLayer* const each : pages)
            each->setVisible(false);
    pages[page]->setVisible(true);
}

void EastWestScene::chooseAt(Vec2 point)
{
    // Ends at open, so a touch on a locked difficulty chooses nothing.
    for (int difficulty = 1; difficulty <= open; ++difficulty)
        if (cells[std::size_t(difficulty) - 1]->holds(point))
            choose(difficulty);
}

void EastWestScene::addCells()
{
    auto& list = pages[difficulties]->get<ScrollView>("Difficulty_ScrollView");
    for (int difficulty = 1; difficulty <= mostDifficulties; ++difficulty) {
        const auto cell = layouts::get("East_West_Selection_Difficulties.json");
        cell->get<Image>("Icon_Selection_Difficulty_01")
            .setPicture(text::format("Icon-Selection-Difficulty-%d-ip.png", {difficulty}));
        cell->get<Widget>("East_West_Selection_Difficulties_Number_04").setText(text::number(difficulty - 1));
        // Only a plain pointer is kept, so the cell has to stay in the list as long as the scene
        // uses it.
        cells.push_back(cell.get());
        list.add(cell);
    }
    list.lineUp();
}

void EastWestScene::showOpen()
{
    // Capped because there are no more cells than that: two entries open two difficulties, five
    // open three.
    open = std::min(int(openStages().size()), mostDifficulties);
    for (int difficulty = 1; difficulty <= mostDifficulties; ++difficulty) {
        const Widget& cell = *cells[std::size_t(difficulty) - 1];
        const bool isOpen = difficulty <= open;
        frameOf(cell).setVisible(isOpen && difficulty == chosen);
        cell.get<Widget>("Slice9_Progress_Unlock_Background").setVisible(isOpen);
        cell.get<Widget>("Slice9_Background_Stamina").setVisible(!isOpen);
    }
}

// The page that he has opened stays.
bool EastWestScene::showAnew()
{
    showOpen();
    showBeaten();
    return true;
}

void EastWestScene::chooseSide(int first)
{
    // Without a row for its first stage the side isn't open: the warning appears and the former
    // choice stays.
    if (!Global_Config::getTableCell(openStages(), "stage_id", first))
        return show(warning);
    show(difficulties);
    // Has to be set before choose, which shows the drops and beaten marks of the new side.
    firstStage = first;
    choose(1);
}

void EastWestScene::choose(int difficulty)
{
    // The old frame is hidden while chosen still names it. As chosen starts at 1, the index is
    // valid on the first call too.
    frameOf(*cells[std::size_t(chosen) - 1]).setVisible(false);
    chosen = difficulty;
    frameOf(*cells[std::size_t(chosen) - 1]).setVisible(true);
    showDrops();
    showBeaten();
}

void EastWestScene::showBeaten()
{
    for (int difficulty = 1; difficulty <= mostDifficulties; ++difficulty) {
        const Widget& cell = *cells[std::size_t(difficulty) - 1];
        const bool beaten = isBeaten(firstStage, difficulty);
        cell.get<Widget>("Label_Beaten").setVisible(beaten);
        setGrey(cell.get<Widget>("Icon_Selection_Difficulty_01"), beaten);
    }
    // The button depends on chosen, which is why choose ends with this method.
    setAvailable(
        pages[difficulties]->get<Widget>("East_West_Selection_Button"), !isBeaten(firstStage, chosen));
}

// A place for which the stage has nothing keeps what it shows.
void EastWestScene::showDrops()
{
    // For the west's second difficulty this is the row of 2004 + 2 - 1 = 2005.
    const Value row = global_data::east_west[stage()];
    for (std::size_t place = 0; place < dropPictures.size(); ++place)
        if (const Value item = row[text::format("ITEM%02d", {double(place) + 1})])
            IconManager::showPicture(pages[difficulties]->get<Image>(dropPictures[place]), item);
}

// The reply to the request leads into the match.
void EastWestScene::openLineup()
{
    // The stage is worked out when the lineup calls back, not when it is opened.
    TeamSettingLayer::open([this] { Actions::AllStarBattleBeginReq(stage()); });
}
