/*
 * Lets a new user choose one of thirty clubs and has the server create his team. There are two
 * pages: the badges, and the details of a club, which a tap on a badge opens and Reselect hides.
 * An entrance animation plays first, and its events, handled in updateUI(), bring out the badges.
 * Ok sends the choice; after a failure the layer waits until the alert is closed and then checks
 * whether the team exists after all.
 */
#include "startup/first_run/choose_team_layer.h"

#include <string>

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "protocol/login.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int teams = 30;
constexpr Size descriptionBox{500, 200};
constexpr std::string_view positions[]{"C", "PF", "SF", "SG", "PG"};

}

ChooseTeamLayer::ChooseTeamLayer()
    : badges(addPage("Choose_Team.json"))
    , club(addPage("Choose_Team_Info.json"))
{
    badges.setVisible(true);
    // This widget holds all the badges, so hiding it keeps them from being tapped during the
    // animation.
    badges.get<Widget>("Button").setVisible(false);
    // Offered in the constructor, so that the guide which onEnter() may start can already find it.
    GuideManager::offer("choose_team_layer.createTeam", *this, [this] { createTeam(); });
}

void ChooseTeamLayer::onEnter()
{
    BasicLayer::onEnter();
    // Either the guide or the branch below runs createTeam(); with both, the entrance would be
    // added twice.
    if (GuideManager::isSection(GuideManager::mode::create) && GuideManager::isScript())
        GuideManager::guideScript(); // it calls createTeam
    else
        createTeam();
}

Widget& ChooseTeamLayer::addPage(std::string_view name)
{
    const std::shared_ptr<Widget> page = layouts::get(name);
    // The layer holds the page from here on, which keeps the returned reference valid after the
    // local pointer is gone.
    add(page);
    mylib::autoScaleWidget4DifferentResolution(*page);
    page->setVisible(false);
    return *page;
}

void ChooseTeamLayer::createTeam()
{
    const EffectPtr entrance = cFX::createTeamSelect();
    entrance->setAnchor({0, 1});
    entrance->setPosition(stage::middle());
    add(entrance);
    // The number in the widget's name, from 1 to 30, is also the club's key in the data and what
    // the server is sent.
    for (int team = 1; team <= teams; ++team)
        badges.get<Widget>("Button/Button_JRVLOGO_" + std::to_string(team)).onTap([this, team] {
            club.setVisible(true);
            showCreatePlayer(team);
        });
    club.get<Widget>("Button/Reselect").onTap([this] { club.setVisible(false); });
    club.get<Widget>("Button/Ok").onTap([this] { confirm(); });
    club.get<TextLabel>("Background_Canvas/Label_Desc").setBox(descriptionBox);
}

// The badges can be tapped when they have arrived.
void ChooseTeamLayer::updateUI(std::string_view event, const Value& data)
{
    // Either the end of the animation or its event "alpha 0%" will do. If both come, the second
    // sets the same visibility again.
    const bool haveArrived = data["type"] == Value("end")
        || (data["type"] == Value("event") && data["eventData"]["name"] == Value("alpha 0%"));
    if (event != "animation" || !haveArrived)
        return;
    badges.get<Widget>("Button").setVisible(true);
    badges.get<Widget>("Panel_FX").setVisible(false);
}

void ChooseTeamLayer::showCreatePlayer(int team)
{
    chosen = team;
    const Value row = global_data::select_star[team];
    const auto& canvas = club.get<Widget>("Background_Canvas");
    canvas.get<Image>("Team_Logo").setPicture(cUserData::clubLogo(team), From::file);
    canvas.get<Widget>("Team_Name").setText(row["CLUB"].text());
    canvas.get<Widget>("Label_Desc").setText(row["description"].text());
    // "C" goes into Team_Player1 and "PG" into Team_Player5; the position is also the name of the
    // column that holds the player.
    int place = 0;
    for (const std::string_view position : positions)
        IconManager::loadQualityPlayer(
            canvas.get<Widget>("Team_Player" + std::to_string(++place)), row[position]);
}

// The reply leads on into the town. When it was lost on the way, the user has his club all the same, and
// every further try would be refused: he goes on once he has read what the alert says about it.
void ChooseTeamLayer::confirm()
{
    if (Actions::CreateTeamReq(chosen, chosenServer()["zone_id"].integer()))
        return;
    reading = everyFrame([this] {
        if (cAlertLayer::isOpen())
            return;
        // Cancelled before the request, so that the check is made once and not again in the next
        // frame.
        reading.cancel();
        // The user's data is fetched anew, and a team id above 0 shows that the club exists.
        // Otherwise he stays on this page and can press Ok again.
        if (Actions::UserInfoReq() && kept::userInfo()["jrv_team_id"].integer() > 0)
            cNetwork::connect2GameServerSuccessfully();
    });
}
