// The requests by name: what reaches the server.
#include <algorithm>

#include "core/json.h"
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "protocol/support.h"
#include "server/handlers.h"
#include "vocabulary.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

// Logging in first gives the requests a connection; sent() then shows what came through it.
struct ActionsTest : ServerTest {
    ActionsTest() { logIn(); }

    // The server answers without asking its rules.
    void allow(const std::string& request)
    {
        // Cuts at "Req", so whatever follows the name is dropped and a whole expected line can be
        // passed in: role.PracticeRoleReq with its fields becomes role.PracticeRoleRes.
        server.setReply(request.substr(0, request.find("Req")) + "Res", Value::record());
    }

    std::vector<std::string> sent()
    {
        // Reading empties the server's log, so each call shows only what came since the last one.
        // A request without fields ends in [].
        std::vector<std::string> result;
        for (const GameServer::Request& request : server.requests())
            result.push_back(request.name + " " + json::write(request.fields));
        return result;
    }
};

// Two amounts, since zeros matter: with 0 and 0 IncRoleExpReq sends nothing and still returns
// true, while with 0 and 2 IncRolePowerReq sends the zero entry along.
Value amounts(double first, double second)
{
    return Value::list({{{"res_id", 403004}, {"res_val", first}}, {{"res_id", 403005}, {"res_val", second}}});
}

}

TEST_F(ActionsTest, FillTheirMessages)
{
    // Each expected line serves twice, to set up the reply and to be compared, in the order of
    // sending.
    const struct {
        std::function<bool()> ask;
        std::vector<std::string> sent;
    } cases[]{
        {[] { return Actions::RoleInfoReq(); }, {"role.RoleInfoReq []"}},
        {[] { return Actions::GuildInfoReq(); }, {"association.FindAssociationReq []"}},
        {[] { return Actions::GuildInfoReq("123456789012"); },
            {R"(association.FindAssociationReq {"association_id":123456789012})"}},
        {[] { return Actions::PracticeRoleReq(3, 2, 100001); },
            {R"(role.PracticeRoleReq {"apart":3,"level":2,"role_template_id":100001})"}},
        {[] { return Actions::GetTotalPayRewardReq(4); }, {R"(activity.GetTotalPayRewardReq {"id":4})"}},
        {[] { return Actions::DrawCardRes("kDiamondLimitTenDraw"); },
            {R"(limitcard.DrawCardReq {"draw_card_type":"kDiamondLimitTenDraw"})"}},
        {[] { return Actions::currencyReq(); }, {R"(user.UserResValueReq {"res_id_list":[]})"}},
        {[] { return Actions::PromoteSalaryCapReq(); },
            {R"(user.PromoteSalaryCapReq {"value":1})", "user.UserInfoReq []"}},
        {[] { return Actions::IncRoleExpReq(100001, amounts(0, 0)); }, {}},
        {[] { return Actions::IncRolePowerReq(100001, amounts(0, 2)); },
            {R"(role.IncRolePowerReq {"role_id":100001,"item_list":[{"res_id":403004,"res_val":0},)"
             R"({"res_id":403005,"res_val":2}]})"}},
        {[] { return Actions::IncTeamEnergyReq(); },
            {R"(team.IncTeamEnergyReq {"team_type":"kTeamAttack"})"}},
        {[] {
             // The time goes out as text and the user id is percent-decoded: AB%2Bc%3D becomes
             // AB+c=. The next case shows that fields left unset are not sent.
             return Actions::checkOutOrderInfo({.order_id = "7", .time = 1400000000, .user_id = "AB%2Bc%3D"});
         },
            {R"(pay.OrderPaidReq {"order_id":"7","time":"1400000000","user_id":"AB+c="})"}},
        {[] { return Actions::checkOutOrderInfo({.order_id = "7"}); },
            {R"(pay.OrderPaidReq {"order_id":"7"})"}},
        {[] { return Actions::sendUserInfo("a", "b", "c", "d", "e", "f"); },
            {R"(user.UpdateVelmorUserInfoReq {"velmor_user_info":{"openid":"a","openkey":"b","pf":"d",)"
             R"("pfkey":"e","pay_token":"c","channel":"f","zoneid":1}})"}},
    };
    for (const auto& [ask, expected] : cases) {
        // All replies are ready before the call, because one action may send several requests:
        // PromoteSalaryCapReq is followed by UserInfoReq.
        std::ranges::for_each(expected, [this](const std::string& request) { allow(request); });
        EXPECT_TRUE(ask());
        EXPECT_THAT(sent(), ElementsAreArray(expected));
    }
}

TEST_F(ActionsTest, TheCallersListOfCurrenciesGrows)
{
    const Value ids = Value::list({3, 10, 17, 18});
    EXPECT_TRUE(Actions::currencyReq(ids));
    // The call appends 1, 2, 5, 9, 14 and 15 to the very list it was handed, behind the caller's
    // four. Whoever uses that list again finds ten ids in it.
    EXPECT_EQ(json::write(ids), "[3,10,17,18,1,2,5,9,14,15]");
    EXPECT_THAT(sent(), ElementsAre(R"(user.UserResValueReq {"res_id_list":[3,10,17,18,1,2,5,9,14,15]})"));
}

// A 64-bit id goes back to the server as the bytes in which it came.
TEST_F(ActionsTest, UserIdsSurviveTheRoundTrip)
{
    ASSERT_TRUE(Actions::UserInfoReq());
    const Value id = SceneManager::getKeepData("UserInfoRes")["user_info"]["user_id"];
    EXPECT_EQ(id.bytes().size(), 8u);
    // Drops the request for the user's info, so that only the deletion is counted.
    server.requests();
    allow("association.DeletePlayerReq");
    EXPECT_TRUE(Actions::GuildDeletePlayerReq(id));
    const std::vector<GameServer::Request> received = server.requests();
    ASSERT_EQ(received.size(), 1u);
    // The single id travels as a list of one.
    EXPECT_EQ(received[0].fields["user_id"], Value::list({id}));
}

TEST_F(ActionsTest, ALineupIsSavedInParts)
{
    // The 0 marks a place without a player. It has to stay in the list, or those behind it would
    // move up.
    const Value roles = Value::list({{{"role_template_id", 100001}}, {{"role_template_id", 0}}});
    const Value tactics = Value::list({{{"tactics_id", 101}}});
    allow("team.SaveTeamInfoReq");
    EXPECT_TRUE(Actions::SaveTeamInfoReq(roles));
    EXPECT_TRUE(Actions::SaveBBTeamInfoReq({}, tactics, {{"skill_template_id", 514011}}, Value()));
    const std::vector<GameServer::Request> received = server.requests();
    ASSERT_EQ(received.size(), 2u);
    const Value team = received[0].fields["team_info"], ladder = received[1].fields["team_info"];
    EXPECT_EQ(team["team_type"], Value("kTeamAttack"));
    // Value lists count from 1, so at(1) is the first place.
    EXPECT_EQ(team["role_info_vec"].at(1)["role_template_id"], Value(100001));
    EXPECT_EQ(team["role_info_vec"].at(2)["role_template_id"], Value(0));
    // Tactics that were not given are sent as an empty list, but a coach's skill that was not
    // given is left out altogether.
    EXPECT_TRUE(team["tactics_info_vec"].empty());
    EXPECT_FALSE(team.has("coach_skill_info"));
    EXPECT_EQ(ladder["team_type"], Value("kTeamBackToBack"));
    EXPECT_TRUE(ladder["role_info_vec"].empty());
    EXPECT_EQ(ladder["coach_skill_info"]["skill_template_id"], Value(514011));
}

// The client repeats these by itself: some after every lost answer, and whenever a day begins.
TEST_F(ActionsTest, WhatMayBeRepeatedLeavesTheSameBehind)
{
    // One name of each kind, so that the loop below cannot pass merely because isRepeatable
    // refuses everything.
    ASSERT_TRUE(Actions::isRepeatable("role.RoleInfoReq"));
    ASSERT_FALSE(Actions::isRepeatable("a.MessageOfTomorrowReq"));
    const std::shared_ptr<server::World> world = server.world();
    // The clock stands still, so two answers cannot differ by the time alone.
    world->clock.hold({2015, 6, 10, 12});
    // A refusal becomes an empty Value, so a request refused twice counts as answered alike. The
    // copy cuts the reply loose from records that the second call might change.
    const auto answer = [&world](const std::string& request) {
        try {
            return server::handle(*world, "7", request, {}).copy();
        } catch (const server::Refusal) {
            return Value();
        }
    };
    for (const std::string& request : messagesLike("\\w+Req"))
        if (Actions::isRepeatable(request)) {
            // The first answer may change the records, and the snapshot is taken after it; the
            // second must add nothing. Without copy() the snapshot would share the live records
            // and could never differ from them.
            const Value reply = answer(request), records = world->user("7").records.copy();
            EXPECT_EQ(answer(request), reply) << request;
            EXPECT_EQ(world->user("7").records, records) << request;
        }
}

TEST_F(ActionsTest, FailWithoutAConnection)
{
    // With the connection gone the action reports failure by its return value, and nothing reaches
    // the server.
    cNetwork::closeConnection();
    EXPECT_FALSE(Actions::RoleInfoReq());
    EXPECT_THAT(sent(), IsEmpty());
}
