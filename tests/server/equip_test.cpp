// Equipment: who wears it, what makes it better, and what becomes of it otherwise.
#include "server/support.h"

using testing::ElementsAre;

namespace {

constexpr int centre = 100013; // level, positions and what he wears stand in start/grown

// A Value taken from the user's list refers to the stored data: setting a field of a piece changes
// the piece that the server sees. The list itself is fetched anew by each call.
struct EquipTest : WorldTest {
    // A new piece is added at the end of the list, and positions begin at 1, so the one at size()
    // is the piece just given. The bag needs room for it.
    int newPiece(int kind, int level = 0)
    {
        user().give(kind, 1);
        const Value all = pieces(), piece = all.at(all.size());
        piece.set("level", level);
        return piece["equip_id"].integer();
    }
    Value pieces() { return user().list("equip", "equip_info_vec"); }
    // Empty when there is no such piece, which the tests use to see that one has been used up or
    // sold.
    Value piece(int id) { return server::find(pieces(), "equip_id", id); }
    int gold() { return user().count(id::gold); }
};

}

TEST_F(EquipTest, APieceGoesToThePlayerAndTheOneBeforeComesBack)
{
    const int ring = newPiece(350011), old = 7003; // a ring that he wears
    ASSERT_EQ(piece(old)["role_template_id"], Value(centre));
    // The reply lists both pieces that have changed: first the ring put on, then the one that made
    // room for it and now belongs to nobody, which is template 0.
    const Value changed = ask("equip.EquipItemReq", {{"equip_id", ring}, {"role_template_id", centre}});
    EXPECT_EQ(changed["equip_info_vec"].at(1)["role_template_id"], Value(centre));
    EXPECT_EQ(changed["equip_info_vec"].at(2)["equip_id"], Value(old));
    EXPECT_EQ(changed["equip_info_vec"].at(2)["role_template_id"], Value(0));

    // The old ring is back in the bag, so it can't be taken off him a second time.
    EXPECT_EQ(refusal("equip.UnequipItemReq", {{"equip_id", old}, {"role_template_id", centre}}),
        int(Refusal::badRequest));
    ask("equip.UnequipItemReq", {{"equip_id", ring}, {"role_template_id", centre}});
    EXPECT_EQ(piece(ring)["role_template_id"], Value(0));

    const int forLater = newPiece(350056); // from level 55 on
    EXPECT_EQ(refusal("equip.EquipItemReq", {{"equip_id", forLater}, {"role_template_id", centre}}),
        int(Refusal::equipmentNeedsPlayerLevel));
}

TEST_F(EquipTest, StrengtheningTakesTheWeakestCopy)
{
    constexpr int kind = 350038; // the user has no other of it
    // The copies have levels 1 and 3, and the ring 2, so it is clear which copy was chosen.
    const int ring = newPiece(kind, 2), weak = newPiece(kind, 1), strong = newPiece(kind, 3);
    const int before = gold();
    // With the copy of level 1 the ring goes from 2 to 4, though the gold is that of one entry,
    // the third.
    const Value done = ask("equip.UpgradeEquipReq", {{"equip_id", ring}, {"number_of_clicks", 0}});
    EXPECT_EQ(done["equip_info"]["level"], Value(4));
    EXPECT_EQ(done["use_equip_id"], Value(weak));
    EXPECT_EQ(user().today()["deeds"][32], Value(1)) << "for the mission of the day";
    EXPECT_FALSE(piece(weak));
    EXPECT_TRUE(piece(strong));
    EXPECT_EQ(before - gold(), table("strength")[5]["gold"].at(3).integer());

    // The strong copy is now the only one left. At level 10 it is spared, and the ring is upgraded
    // without using up any.
    piece(strong).set("level", 10);
    EXPECT_FALSE(ask("equip.UpgradeEquipReq", {{"equip_id", ring}})["use_equip_id"]) << "it is too good";
    piece(ring).set("level", 30);
    EXPECT_EQ(refusal("equip.UpgradeEquipReq", {{"equip_id", ring}}), int(Refusal::strengthIsHighest));
}

TEST_F(EquipTest, GodEquipmentGrowsByOtherGodEquipment)
{
    const int crown = newPiece(390002), fodder = newPiece(390013), worn = 7020;
    const Value row = table("equip")[390013];
    const int worth = row["god_exp"].integer();
    const int before = gold();
    const Value done
        = ask("equip.StrengthenGoldEquipReq", {{"equip_id", crown}, {"use_equip_id", Value::list({fodder})}});
    EXPECT_EQ(before - gold(), worth * int(setting("god_strength_gold")));
    // No experience may be lost: what is left over in the present level, and the cost of each
    // level reached from 0 on, add up to what the fodder was worth. At level 2 this is the rest
    // plus the first two entries.
    double spent = done["equip_info"]["exp"].number();
    for (int level = 1; level <= done["equip_info"]["level"].integer(); ++level)
        spent += table("god_strength")[3]["exp"].at(std::size_t(level)).number();
    EXPECT_EQ(spent, worth);
    EXPECT_FALSE(piece(fodder));

    // Each of these lists is refused as a whole: with a piece that is worn, with the crown itself,
    // or with the same piece named twice, which would otherwise count double.
    const auto with = [&](const Value& materials) {
        return refusal("equip.StrengthenGoldEquipReq", {{"equip_id", crown}, {"use_equip_id", materials}});
    };
    EXPECT_EQ(with(Value::list({worn})), int(Refusal::equipmentIsWorn));
    EXPECT_EQ(with(Value::list({crown})), int(Refusal::badRequest));
    EXPECT_EQ(with(Value::list({7022, 7022})), int(Refusal::noSuchEquipment));
    EXPECT_TRUE(piece(7022)); // a refusal takes nothing
}

TEST_F(EquipTest, RefiningTakesStonesAndCopies)
{
    const int crown = newPiece(390002), copy = newPiece(390002), stone = 405001;
    // From level 2 to 3 it takes a copy and 15 stones. There is enough gold and stone for that, so
    // that the first refusal can only be about the missing copy.
    piece(crown).set("refine_level", 2);
    user().give(id::gold, 1000000);
    user().give(stone, 20);
    const int stones = user().count(stone);
    const auto refine = [&](const Value& copies) -> Value {
        return {{"equip_id", crown}, {"consume_equip_id", copies}};
    };
    EXPECT_EQ(
        refusal("equip.RefineGoldEquipReq", refine(Value::list())), int(Refusal::nothingToStrengthenWith));
    const Value done = ask("equip.RefineGoldEquipReq", refine(Value::list({copy})));
    EXPECT_EQ(done["equip_info"]["refine_level"], Value(3));
    EXPECT_EQ(done["consume_item"]["item_count"], Value(15));
    EXPECT_EQ(user().count(stone), stones - 15);
    EXPECT_FALSE(piece(copy));
}

TEST_F(EquipTest, PiecesAreSoldUnlessSomebodyWearsThem)
{
    const int ring = newPiece(350020, 2), before = gold();
    const Value row = table("equip")[350020];
    // One worn piece is enough to refuse the sale, and the ring beside it stays: it can be sold
    // right afterwards.
    EXPECT_EQ(refusal("equip.SellEquipReq", {{"equip_id_vec", Value::list({ring, 7001})}}),
        int(Refusal::equipmentIsWorn));
    const Value sold = ask("equip.SellEquipReq", {{"equip_id_vec", Value::list({ring})}});
    // Each level adds to the price, so a ring of level 2 brings the plain price and twice the
    // addition.
    EXPECT_EQ(sold["coin"].number(), row["sell"].number() + 2 * row["sell_strength"].number());
    EXPECT_EQ(gold() - before, sold["coin"].integer());
    EXPECT_FALSE(piece(ring));
    // The same kind and level again, but with an id of its own. Ids of sold pieces mustn't be used
    // again, or the repeated request would find this one.
    newPiece(350020, 2);
    EXPECT_EQ(
        refusal("equip.SellEquipReq", {{"equip_id_vec", Value::list({ring})}}), int(Refusal::noSuchEquipment))
        << "sent again, it doesn't sell what has come meanwhile";
}

TEST_F(EquipTest, TheBagGrowsUpToItsLargestSize)
{
    // Two below the largest size, so that one step reaches 300 and the next is refused.
    user()["equip"].set("max_equip_count", 298);
    EXPECT_EQ(ask("equip.UnlockEquipBagReq")["max_slot"], Value(300));
    EXPECT_EQ(refusal("equip.UnlockEquipBagReq"), int(Refusal::equipmentBagIsLargest));
}

TEST_F(EquipTest, FragmentsBecomeAPieceWhereThereIsRoom)
{
    user().give(407002, 15);
    const Value made = ask("equip.ComposeEquipPieceReq", {{"itemplate_id", 407002}});
    // The 5 fragments counted here are too few for a second piece, hence the refusal that follows.
    EXPECT_EQ(made["count"], Value(5));
    EXPECT_EQ(made["equip_info"]["equip_template_id"], Value(350020));
    EXPECT_EQ(refusal("equip.ComposeEquipPieceReq", {{"itemplate_id", 407002}}),
        int(Refusal::notEnoughEquipmentPieces));
    // The bag is declared full with just what it holds. Fragments are given again, or their lack
    // could be the reason for the refusal.
    user()["equip"].set("max_equip_count", pieces().size());
    user().give(407002, 15);
    EXPECT_EQ(
        refusal("equip.ComposeEquipPieceReq", {{"itemplate_id", 407002}}), int(Refusal::equipmentBagIsFull));
}

TEST_F(EquipTest, ThingsAreExchangedForWhatTheTableOffers)
{
    // The exchange keeps the piece, with its id and level, and changes only its kind. What a kind
    // can become depends on the table: 351061 can turn into 351001 but not into 351006, and 351001
    // into nothing further.
    const int ring = newPiece(351061, 4);
    const auto into = [&](int kind) -> Value {
        return {{"equip_id", ring}, {"target_equip_template_id", kind}};
    };
    EXPECT_EQ(refusal("equip.ExchangeEquipReq", into(351006)), int(Refusal::notExchangeable));
    ask("equip.ExchangeEquipReq", into(351001));
    EXPECT_EQ(piece(ring)["equip_template_id"], Value(351001));
    EXPECT_EQ(piece(ring)["level"], Value(4));
    EXPECT_EQ(refusal("equip.ExchangeEquipReq", into(351002)), int(Refusal::notExchangeable)) << "only once";
    EXPECT_EQ(refusal("equip.ExchangeEquipReq", {{"equip_id", ring}}), int(Refusal::notExchangeable))
        << "nor for nothing";
    EXPECT_EQ(refusal("equip.UpgradeEquipReq", {{"equip_id", ring}}), 0) << "now it can grow";

    user().give(408061, 30);
    // He may have had some before the gift, so the whole stock is counted: one more than that is
    // refused, and all of it is exchanged one for one.
    const int owned = user().count(408061);
    const auto fragments = [](int count) -> Value {
        return {{"equip_piece_id", 408061}, {"target_equip_piece_id", 408001}, {"num", count}};
    };
    EXPECT_EQ(
        refusal("equip.ExchangeEquipPieceReq", fragments(owned + 1)), int(Refusal::notEnoughEquipmentPieces));
    ask("equip.ExchangeEquipPieceReq", fragments(owned));
    EXPECT_EQ(user().count(408001), owned);
    EXPECT_EQ(user().count(408061), 0);
}
