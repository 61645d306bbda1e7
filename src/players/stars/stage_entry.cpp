/*
 * Fills one row of a list with a league match: its name, motto, opponent, logo and remaining
 * tries. An open match leads to its scene when tapped; one that isn't open is covered by the lock
 * layout and answers with an alert.
 */
#include "players/stars/stage_entry.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/user_data.h"

namespace players {

namespace {

constexpr double logoScale = 0.8;

void showTries(const Widget& row, const league::Stage& stage)
{
    // An empty "Times" means there is no count to show, so all five parts of the counter are
    // hidden, as they are for a match that isn't open.
    const Value allowed = stage.row["Times"];
    for (int part = 1; part <= 5; ++part)
        row.get<Widget>(text::format("Player_Training_Number_%02d", {part}))
            .setVisible(stage.isOpen() && !allowed.text().empty());
    // What is left: 5 allowed and 2 played show 3.
    row.get<Widget>("Player_Training_Number_02")
        .setText(text::number(allowed.number() - stage.record["stage_action_count"].number()));
    row.get<Widget>("Player_Training_Number_04").setText(allowed.text());
}

}

void showStage(Widget& row, const league::Stage& stage, std::string_view logo, std::string_view lock)
{
    const Value club = stage.club();
    row.get<Widget>("Player_Training_Text_01").setText(stage.row["StageName"].text());
    row.get<Widget>("Player_Training_Text_02").setText(stage.row["Depict"].text());
    row.get<Widget>("Player_Training_Text_03").setText(club["CLUB"].text());
    showTries(row, stage);
    auto& image = row.get<Image>(logo);
    image.setVisible(true);
    image.setScale(logoScale);
    image.setPicture(cUserData::clubLogo(club["Icon_id"]));

    if (!stage.isOpen())
        inMiddle(row, layouts::get(lock));
    // Keeps copies of the id and the state, because the tap comes long after the caller's stage is
    // gone.
    const auto enter = [id = stage.match["ID"], isOpen = stage.isOpen()] {
        if (isOpen)
            SceneManager::tranforScene(scene_mode::pve_JRV, SceneManager::getKeepData("JRVStageMapRes"), id);
        else
            mylib::showAlert("这场比赛没有完成");
    };
    row.onTap(enter);
    row.get<Widget>("Icon_Equip_Outline1").onTap(enter);
}

}
