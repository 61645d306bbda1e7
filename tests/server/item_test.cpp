// The bag and the store of equipment.
#include <set>

#include "server/support.h"

using testing::ElementsAre;

namespace {

struct ItemTest : WorldTest { };

}

TEST_F(ItemTest, ThingsAreSoldAndLeaveTheBag)
{
    const int gold = user().count(id::gold), owned = user().count(401001);
    EXPECT_EQ(refusal("item.SellItemReq", {{"item_template_id", 401001}, {"item_count", owned + 1}}),
        int(Refusal::notEnoughItems));
    EXPECT_EQ(refusal("item.SellItemReq", {{"item_template_id", 406014}, {"item_count", 1}}),
        int(Refusal::notForSale));
    EXPECT_EQ(ask("item.SellItemReq", {{"item_template_id", 401001}, {"item_count", owned}})["item_count"],
        Value(0));
    EXPECT_EQ(user().count(id::gold), gold + owned * table("item")[401001]["GOLD"].integer());
    for (const Value& item : ask("item.ItemInfoReq")["item_info_vec"])
        EXPECT_NE(item["item_template_id"], Value(401001));
}

TEST_F(ItemTest, EveryChestGivesWhatTheUserThenHas)
{
    for (int chest = 410001; table("item").has(chest); ++chest) {
        user().give(chest, 1);
        const Value found = ask("item.UseItemReq", {{"item_id", chest}, {"item_count", 1}})["res_list"];
        EXPECT_FALSE(found.empty()) << chest;
        for (const Value& thing : found)
            EXPECT_GE(user().count(thing["res_id"].integer()), thing["res_val"].integer()) << chest;
    }
    EXPECT_EQ(refusal("item.UseItemReq", {{"item_id", 403001}, {"item_count", 1}}), int(Refusal::notForUse));
}

TEST_F(ItemTest, FragmentsForAnybodyGoToWhoCanGainStars)
{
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

TEST_F(ItemTest, EquipmentWithoutAPlaceIsLost)
{
    const int places = user()["equip"]["max_equip_count"].integer();
    const auto pieces = [this] { return int(ask("equip.EquipInfoReq")["equip_info_vec"].size()); };
    user().give(350001, places - pieces() - 1);
    EXPECT_THAT(pushed(), ElementsAre());
    user().give(350001, 2);
    EXPECT_EQ(pieces(), places);
    EXPECT_THAT(pushed(), ElementsAre(R"(1 notify.GameInfoNotify {"euqip_bag_full":true})"));
    std::set<double> ids;
    for (const Value& piece : ask("equip.EquipInfoReq")["equip_info_vec"])
        ids.insert(piece["equip_id"].number());
    EXPECT_EQ(int(ids.size()), places);
}
