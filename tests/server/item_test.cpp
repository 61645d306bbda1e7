// The bag and the store of equipment.
#include <algorithm>
#include <set>

#include "foundation/data/event_ids.h"
#include "server/matches.h"
#include "server/support.h"

using testing::ElementsAre;

namespace {

// Sends requests as a client would and compares what the user owns before and after. States that a
// request can't bring about quickly, such as a store with one free place, are written straight
// into the user's record first. Room for equipment is the limit that two of the tests turn on:
// winnings of a match are cut down to the places that are left, whereas a request that would bring
// too much is refused as a whole and leaves everything as it was.
struct ItemTest : WorldTest { };

}

TEST_F(ItemTest, ThingsAreSoldAndLeaveTheBag)
{
    // Both refused sales come before the real one, so the sums below add up only if neither of
    // them has touched the bag.
    const int gold = user().count(id::gold), owned = user().count(401001);
    EXPECT_EQ(refusal("item.SellItemReq", {{"item_template_id", 401001}, {"item_count", owned + 1}}),
        int(Refusal::notEnoughItems));
    EXPECT_EQ(refusal("item.SellItemReq", {{"item_template_id", 406014}, {"item_count", 1}}),
        int(Refusal::notForSale));
    // The reply tells what remains, not what was sold: 0 after the whole stock has gone.
    EXPECT_EQ(ask("item.SellItemReq", {{"item_template_id", 401001}, {"item_count", owned}})["item_count"],
        Value(0));
    EXPECT_EQ(user().count(id::gold), gold + owned * table("item")[401001]["GOLD"].integer());
    for (const Value& item : ask("item.ItemInfoReq")["item_info_vec"])
        EXPECT_NE(item["item_template_id"], Value(401001));
}

TEST_F(ItemTest, EveryChestGivesWhatTheUserThenHas)
{
    // The chests' ids follow one another, and the first id that the table lacks ends the loop.
    for (int chest = 410001; table("item").has(chest); ++chest) {
        user().give(chest, 1);
        const Value found = ask("item.UseItemReq", {{"item_id", chest}, {"item_count", 1}})["res_list"];
        EXPECT_FALSE(found.empty()) << chest;
        // At least that many, not exactly: he may have had some of it before he opened the chest.
        for (const Value& thing : found)
            EXPECT_GE(user().count(thing["res_id"].integer()), thing["res_val"].integer()) << chest;
    }
    EXPECT_EQ(refusal("item.UseItemReq", {{"item_id", 403001}, {"item_count", 1}}), int(Refusal::notForUse));
}

TEST_F(ItemTest, FragmentsForAnybodyGoToWhoCanGainStars)
{
    // Places count from 1. The first four get five stars and are passed over, so the fragments go
    // to the fifth, who has two.
    const Value places = user().lineup("kTeamAttack")["role_info_vec"];
    for (std::size_t place = 1; place <= 4; ++place)
        role(places.at(place)["role_template_id"].integer()).set("stars", 5);
    const int last = places.at(5)["role_template_id"].integer(), before = user().count(last);
    role(last).set("stars", 2);
    user().give(id::anyFragments, 7);
    const Value reply = ask("item.UseItemReq", {{"item_id", id::anyFragments}, {"item_count", 7}});
    EXPECT_EQ(reply["res_list"], Value::list({{{"res_id", last}, {"res_val", 7}}}));
    EXPECT_EQ(user().count(last), before + 7);
}

TEST_F(ItemTest, EquipmentThatAMatchBringsIsLostWithoutAPlace)
{
    const int places = user()["equip"]["max_equip_count"].integer();
    const auto pieces = [this] { return int(ask("equip.EquipInfoReq")["equip_info_vec"].size()); };
    // Leaves exactly one place free: with 100 places and 20 pieces he is given 79. Of the two
    // pieces won below one fits.
    user().give(350001, places - pieces() - 1);
    EXPECT_THAT(pushed(), ElementsAre());
    server::Winnings won;
    won.add(350001, 2);
    won.add(403001, 1);
    // The answer lists what was stored, so 1 of the 2 pieces, while the other thing isn't
    // equipment and comes in full.
    EXPECT_EQ(json::write(server::give(user(), won).items),
        R"([{"res_id":350001,"res_val":1},{"res_id":403001,"res_val":1}])");
    EXPECT_EQ(pieces(), places);
    EXPECT_THAT(pushed(), ElementsAre(R"(1 notify.GameInfoNotify {"euqip_bag_full":true})"));
    // A set drops duplicates, so its size equals the number of places only if no two pieces share
    // an id.
    std::set<double> ids;
    for (const Value& piece : ask("equip.EquipInfoReq")["equip_info_vec"])
        ids.insert(piece["equip_id"].number());
    EXPECT_EQ(int(ids.size()), places);
}

// Nothing is taken, and all of it can be had when there is room.
TEST_F(ItemTest, EquipmentThatATapWouldBringWaitsForAPlace)
{
    constexpr int chest = 410002, equipment = 350001;
    const auto give = [this](int id, int count) { user().give(id, count); };
    // He gets the means for all four requests, so that the full store is the one reason left to
    // refuse them.
    give(chest, 1);
    give(id::diamonds, 20'000);
    for (const int material : {id::luckStone, id::ringBlank, id::ringInscription})
        give(material, 50);
    user().info().set("vip_level", 15);
    user().list("vip_shop", "data_list").clear();
    world["activity"].set("activity_list", Value::list({event_ids::ring}));
    user()
        .list("mail", "mail_list")
        .push({{"mail_id", 9999},
            {"attach_list",
                Value::list(
                    {{{"item_id", 403001}, {"item_num", 1}}, {{"item_id", equipment}, {"item_num", 2}}})}});
    int pack = 1;
    const auto hasEquipment = [](const Value& row) {
        return std::ranges::any_of(
            row["item_id"], [](const Value& thing) { return id::equipment.holds(thing); });
    };
    while (!hasEquipment(table("shop_vip")[pack]))
        ++pack;

    const struct {
        std::string request;
        Value fields;
    } taps[]{
        {"item.UseItemReq", {{"item_id", chest}, {"item_count", 1}}},
        {"mail.GetMailAttachReq", {{"mail_id", 9999}}},
        {"vip_shop.TakeShopItemReq", {{"id", pack}}},
        {"activity.TakeOptActivityRewardReq", {{"activity_id", event_ids::ring}, {"item_id", 1}}},
    };
    // Room for one more piece, which the next line fills.
    user()["equip"].set("max_equip_count", int(user().list("equip", "equip_info_vec").size()) + 1);
    give(equipment, 1);
    for (const auto& [request, fields] : taps) {
        SCOPED_TRACE(request);
        const std::string before = json::write(user()["item"]) + json::write(user()["equip"]);
        const int diamonds = user().count(id::diamonds);
        EXPECT_EQ(refusal(request, fields), int(Refusal::equipmentBagIsFull));
        EXPECT_EQ(json::write(user()["item"]) + json::write(user()["equip"]), before);
        EXPECT_EQ(user().count(id::diamonds), diamonds);
    }
    EXPECT_EQ(server::newsFor(user())["euqip_bag_full"], Value(true));
    user()["equip"].set("max_equip_count", 300);
    EXPECT_EQ(server::newsFor(user())["euqip_bag_full"], Value(false));
    // The same requests now succeed, which they couldn't if a refusal had used up the mail, the
    // chest or the pack.
    for (const auto& [request, fields] : taps)
        EXPECT_EQ(refusal(request, fields), 0) << request;
}
