/*
 * Asks for the arena, opens the defence lineup, and removes itself last, since its own button is
 * running this.
 */
#include "modes/arena/notice_layer.h"

#include "lineup/team_setting_layer.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

NoticeLayer::NoticeLayer()
    : BasicLayer("Notice.json")
{
    get<Widget>("Button_0").onTap([this] {
        Actions::ChangeTeamFlagReq();
        sceneMainMenu::pvpRequest();
        TeamSettingLayer::open({}, kept::defenceTeam); // over the arena, if that has opened
        removeSelf();
    });
}
