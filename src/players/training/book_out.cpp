/*
 * Collects the stages that drop one material and lists them in a popup. stagesWith() goes through
 * the tables of both campaigns and joins each stage with its match and the user's record from the
 * kept map reply, so the map has to be requested before this is built. The constructor adds the
 * layout first, because showItem() and showStages() look up their widgets in it.
 */
#include "players/training/book_out.h"

#include <map>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/lists.h"
#include "players/stars/stage_entry.h"

namespace {

using league::Campaign;
using league::Stage;

// Who plays whom there: the elite campaign has stages of its own.
Value matchOf(const Value& stage)
{
    // An id found in both schedules gives the match of the first one.
    const Value match = global_data::data_match_schedule()[stage];
    return match ? match : global_data::data_jingying_match_schedule()[stage];
}

bool drops(const Value& row, const Value& item)
{
    return row["ITEM01"].number() == item.number() || row["ITEM02"].number() == item.number();
}

std::vector<Stage> stagesWith(const Value& item)
{
    // The map sorts by number, so the list comes out in ascending order whatever the order of the
    // tables.
    std::map<int, Stage> found; // an elite stage replaces the other one of its number
    const league::StageMap map(SceneManager::getKeepData("JRVStageMapRes"));
    const auto look = [&](Campaign campaign, const Value& table) {
        for (const auto& [id, row] : table.fields()) {
            const int number = Value(id).integer();
            // Erased before the drop is tested, so that an elite stage without the item also
            // removes its namesake. If normal stage 12 drops it and elite stage 12 does not, 12 is
            // not listed.
            found.erase(number);
            if (!drops(row, item))
                continue;
            const Value match = matchOf(number);
            found.insert_or_assign(number,
                Stage{campaign, row, match,
                    Global_Config::getTableCell(map.records(campaign), "stage_id", match["ID"])});
        }
    };
    // Normal has to come first, since the later table overrides the earlier one.
    look(Campaign::normal, global_data::jrv_stage);
    look(Campaign::elite, global_data::elite_stage);
    std::vector<Stage> stages;
    for (const auto& [number, stage] : found)
        stages.push_back(stage);
    return stages;
}

}

BookOut::BookOut(const Value& material, double held)
    : item(material)
{
    const auto layout = layouts::get("New_Info_ScrollView_04.json");
    layout->setAnchor({0, 0});
    layout->setPosition({});
    add(layout);
    get<Widget>("Button_Train").onTap([this] { removeSelf(); });
    showItem(held);
    showStages(stagesWith(item));
}

void BookOut::showItem(double held)
{
    const Value row = global_data::item[item];
    IconManager::loadItem(get<Widget>("Equipment"), item);
    auto& name = get<TextLabel>("Panel_Text/Title");
    name.setText(row["NAME"].text());
    IconManager::colourName(name, IconManager::equipColor(row["QUALITY"].integer()));
    get<Widget>("Panel_Text/Text_3").setText(text::number(held));
}

void BookOut::showStages(const std::vector<Stage>& stages)
{
    auto& list = get<ScrollView>("ScrollView");
    auto& pattern = list.get<Widget>("Item");
    for (const Stage& stage : stages) {
        const auto cell = pattern.clone();
        players::showStage(*cell, stage, "Icon_Equip_Outline1/HeadIcon", "Train_Lock.json");
        list.add(cell);
    }
    // Hidden only after the last copy, as rows cloned from a hidden pattern would be hidden too.
    // Without any stages the list is simply empty.
    pattern.setVisible(false);
    list.setClipping(true);
    list.lineUp();
}
