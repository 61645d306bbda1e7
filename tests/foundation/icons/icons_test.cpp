// Which picture, name, quality and frame belongs to an id, and how icons and heads are filled with them.
#include "foundation/icons/icon_manager.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/support.h"
#include "foundation/user/kept.h"

namespace {

using namespace IconManager;

// The constructor lays rows with known values over the loaded tables, so the expected pictures,
// names and grades below can be worked out from this class alone.
class IconsTest : public GameTest {
protected:
    IconsTest()
    {
        // Loading has to come first: a second load() drops the rows set here, which
        // NothingLacksItsPicture makes use of.
        global_data::load();
        global_data::player_data.set(100045, {{"name", "周远"}, {"rank_id", 1}});
        global_data::player_data.set(100046, {{"name", "高山"}, {"rank_id", 4}});
        // This row serves two ids. The fragment 408999 points to it through equipment_id and is
        // expected to show the same picture and grade.
        global_data::equip.set(
            399001, {{"equip", "旧球鞋"}, {"picture", "Eqpt-shoe-3"}, {"grade", 3}, {"type_id", 6}});
        // There is no "equip" field here, so the expected name is empty rather than an error.
        global_data::equip.set(399007, {{"picture", "Eqpt-shoe-7"}, {"grade", 7}, {"type_id", 1}});
        global_data::equip.set(399008, {{"picture", "Eqpt-god-blue-1"}, {"grade", 5}, {"type_id", 7}});
        // The ICON must not be used: a fragment takes its picture from the equipment it belongs
        // to, here Eqpt-shoe-3.
        global_data::item.set(
            408999, {{"NAME", "球鞋碎片"}, {"ICON", "unused.png"}, {"equipment_id", 399001}});
        global_data::item.set(421000, {{"NAME", "罚球手册"}, {"ICON", "Train-7.png"}});
        // A soul's row has no ICON. Its picture follows from the id: 500023 gives
        // sanguo_portrait_23.png.
        global_data::item.set(500023, {{"NAME", "夏侯渊之魂"}});
        global_data::god_component.set(
            600099, {{"name", "靴底"}, {"picture", "god-piece-blue-1.png"}, {"quality", 3}});
    }

    // Hands out a copy of the icon in the popup's layout. The popup itself goes away on return, so
    // a test gets a widget of its own, without a parent.
    std::shared_ptr<Widget> icon() const
    {
        const auto popup = layouts::load("Global_Mention_Props.json");
        return popup->get<Widget>("Item_Icon").clone();
    }
};

// Gives an empty string both for a hidden part and for one without a picture, so a test can
// compare with "" without caring which way the part was cleared.
std::string shown(const Widget& icon, std::string_view part)
{
    const auto& image = icon.get<Image>(part);
    return image.visible() && image.picture() ? image.picture()->name : "";
}

}

TEST_F(IconsTest, KnowsTheKindsAtTheEndsOfTheirRanges)
{
    // The bounds are doubles, as they are passed to the predicates as numbers and also turned into
    // text. The ranges need not be disjoint: the training books lie within the items.
    const struct {
        bool (*kind)(const Value&);
        double first, last;
    } kinds[]{{isJRVPlayer, 100001, 199999}, {isBuffer, 200001, 299999}, {isEquippment, 300001, 399999},
        {isItem, 400001, 499999}, {isTrainBook, 421000, 421999}, {isSanguoSoul, 500001, 509999},
        {isJunshiSkillFragment, 510001, 519999}, {isGodPiece, 600001, 699999}};
    for (const auto& [kind, first, last] : kinds) {
        // One end goes in as a number and the other as text, and the neighbours outside the range
        // the other way round, so both spellings of an id are tried on either side.
        EXPECT_TRUE(kind(first) && kind(text::number(last))) << first;
        EXPECT_FALSE(kind(text::number(first - 1)) || kind(last + 1)) << first;
    }
}

TEST_F(IconsTest, GivesEveryKindItsPictureNameAndQuality)
{
    // An empty grade means that the id has no quality, which differs from any number. For the two
    // players the grade is 7 less the rank_id: rank 1 gives 6 and rank 4 gives 3, while the
    // pictures stay the same.
    const struct {
        Value id;
        std::string picture, name, quality, frame;
        std::optional<int> grade;
        bool isPiece = false;
        int rank = 0;
    } cases[]{
        {1, "Item-Gold-1.png", "金币", "", "", {}},
        {"20", "Icon-Letou-1.png", "乐透签", "", "", {}},
        {13, "", "", "", "", {}},
        {100045, "jrvhead_ip_100045.png", "周远", "Icon-Quality-Orange-ip.png",
            "Icon-Equip-Orange-Background-ip.png", 6, true, 1},
        {"100046", "jrvhead_ip_100046.png", "高山", "Icon-Quality-Orange-ip.png",
            "Icon-Equip-Orange-Background-ip.png", 3, true, 4},
        {399001, "Eqpt-shoe-3.png", "旧球鞋", "Icon-Quality-Blue-ip.png", "Icon-Equip-Blue-Background-ip.png",
            3},
        {399007, "Eqpt-shoe-7.png", "", "Icon-Quality-Orange-ip.png", "", 7},
        {399008, "Eqpt-god-blue-1.png", "", "Icon-Quality-Purple-ip.png",
            "Icon-Sacred-Border-Background-ip.png", 5},
        {408999, "Eqpt-shoe-3.png", "球鞋碎片", "Icon-Quality-Blue-ip.png",
            "Icon-Equip-Blue-Background-ip.png", 3, true},
        {421000, "Train-7.png", "罚球手册", "", "", {}},
        {500023, "sanguo_portrait_23.png", "夏侯渊之魂", "Icon-SanGuo-Soul-Background-ip.png", "", {}},
        {510001, "Technicaldebris_510001.png", "", "", "", {}},
        {600099, "god-piece-blue-1.png", "靴底", "Icon-Quality-Blue-ip.png",
            "Icon-Sacred-Border-Background-ip.png", 3},
    };
    for (const auto& wanted : cases) {
        // Names the id in the message of any failure below, since the checks themselves don't show
        // which case they belong to.
        SCOPED_TRACE(wanted.id.text());
        const ItemIcon icon = getItemIconByID(wanted.id);
        EXPECT_EQ(icon.image, wanted.picture);
        EXPECT_EQ(icon.isPiece, wanted.isPiece);
        EXPECT_EQ(icon.rank, wanted.rank);
        const Quality quality = getQuality(wanted.id);
        EXPECT_EQ(quality.image, wanted.quality);
        EXPECT_EQ(quality.frame, wanted.frame);
        EXPECT_EQ(quality.grade, wanted.grade);
        EXPECT_EQ(getItemName(wanted.id), wanted.name);
    }
}

TEST_F(IconsTest, FillsAnIconAgainAndAgain)
{
    // One widget is filled five times on purpose. Whatever a load shows, scales or hides has to be
    // undone or replaced by the next, and the order of ids is chosen to leave something behind
    // each time.
    const auto widget = icon();
    loadItem(*widget, 500023);
    EXPECT_EQ(shown(*widget, "Icon_Image"), "sanguo_portrait_23.png");
    // The scale of the picture depends on the kind: 0.75 for a soul, 0.65 for a player and 1 for a
    // currency.
    EXPECT_EQ(widget->get<Image>("Icon_Image").scaleX(), 0.75);
    EXPECT_EQ(shown(*widget, "Icon_Add_Background"), "");
    EXPECT_TRUE(widget->get<Widget>("Icon_Sanguo").visible());

    loadItem(*widget, "100046");
    EXPECT_EQ(shown(*widget, "Icon_Image"), "jrvhead_ip_100046.png");
    EXPECT_EQ(widget->get<Image>("Icon_Image").scaleX(), 0.65);
    // The letter stands for the rank: 100046 has rank_id 4 and gets a C.
    EXPECT_EQ(shown(*widget, "Icon_ItemPatch"), "Text-Character-C-ip.png");
    EXPECT_TRUE(widget->get<Widget>("Icon_Fragment").visible());
    EXPECT_FALSE(widget->get<Widget>("Icon_Sanguo").visible());
    EXPECT_EQ(widget->get<Image>("Icon_Quality_White").scaleX(), 41.0 / 58)
        << "a soul's ground keeps its size";

    // A fragment of equipment is a piece too, but its rank is 0. The C of the player before must
    // give way to the plain fragment mark.
    loadItem(*widget, 408999);
    EXPECT_EQ(shown(*widget, "Icon_ItemPatch"), "Icon-Fragment-ip.png") << "no rank's letter";

    // The id 13 has an empty picture in the table of cases above, so the shoe of the previous load
    // has to disappear.
    loadItem(*widget, 13);
    EXPECT_EQ(shown(*widget, "Icon_Image"), "") << "it has no picture of its own";

    // After a soul, a player and a fragment, a currency must bring the scale back to 1 and hide
    // the ground, the background and the fragment mark.
    loadItem(*widget, 2);
    EXPECT_EQ(shown(*widget, "Icon_Image"), "Item-Diamond-1.png");
    EXPECT_EQ(widget->get<Image>("Icon_Image").scaleX(), 1);
    for (const auto part : {"Icon_Quality_White", "Icon_Add_Background", "Icon_ItemPatch"})
        EXPECT_EQ(shown(*widget, part), "") << part;
    EXPECT_FALSE(widget->get<Widget>("Icon_Fragment").visible());
}

// Everything in the tables and every currency can be shown.
TEST_F(IconsTest, NothingLacksItsPicture)
{
    // Two souls are put in by hand, beside the ids that come out of the tables.
    std::vector<std::string> ids{"500001", "500060"};
    // Ids without an icon are skipped, as there would be no picture to look for.
    for (int id = 1; id <= 20; ++id)
        if (!itemInfo(id).icon.empty())
            ids.push_back(std::to_string(id));
    global_data::load(); // without the rows above
    // Drops what has been logged so far, so that the lines reported at the end stem from filling
    // the icons.
    log.clear();
    // The keys of these tables are the ids themselves, which is why the rows are not looked at.
    for (const Value* table : {&global_data::player_only_data, &global_data::buff, &global_data::equip,
             &global_data::item, &global_data::god_component})
        for (const auto& [id, row] : table->fields())
            ids.emplace_back(id);
    for (const std::string& id : ids) {
        const auto widget = icon();
        loadItem(*widget, id);
        // Compares the ends, so the shown picture may carry a path in front of its name.
        EXPECT_THAT(shown(*widget, "Icon_Image"), testing::EndsWith(getItemIconByID(id).image)) << id;
    }
    // Each logged line becomes a failure of its own, so one run lists the troubles of all ids
    // instead of stopping at the first.
    for (const std::string& line : log)
        ADD_FAILURE() << line;
}

TEST_F(IconsTest, ShowsThePlayersOfTheUserAndOfAMatch)
{
    // A head built by hand from the parts that the loaders look up by name. The ground belongs to
    // the head, and the reference to it is good as long as the head lives.
    Widget head;
    auto& ground = head.make<Widget>();
    ground.setName("Players_Avatar_Background");
    const auto add = [](Node& parent, std::shared_ptr<Node> child, std::string_view name) {
        child->setName(name);
        parent.add(child);
    };
    add(ground, std::make_shared<Image>(), "JRV_Head_Demo");
    add(ground, std::make_shared<TextLabel>("?"), "Player_Text");
    // The names run from Evaluate_Star_01 to Evaluate_Star_05; the loaders show as many as the
    // player has stars.
    for (int star = 1; star <= 5; ++star)
        add(ground, std::make_shared<Image>(), text::format("Evaluate_Star_%02d", {star}));

    // The user's own role has to be kept before loadPlayer, which is given nothing but the id and
    // so must find the two stars there.
    kept::takeRoles(Value::list({{{"role_template_id", 100045}, {"level", 30}, {"stars", 2}}}));
    loadPlayer(head, "100045");
    EXPECT_EQ(ground.get<Image>("JRV_Head_Demo").picture()->name, "jrvhead_ip_100045.png");
    EXPECT_TRUE(ground.get<Image>("Evaluate_Star_02").visible());
    EXPECT_FALSE(ground.get<Image>("Evaluate_Star_03").visible());
    EXPECT_EQ(ground.get<Widget>("Player_Text").text(), "?") << "the level has no place of its own here";

    // In a match the data comes with the call, not from the user's roles. The id 120046 shows the
    // head of 100046, and here the level does replace the "?".
    loadFightPlayerNew(head, 120046, {{"level", 41}, {"stars", 4}});
    EXPECT_EQ(ground.get<Image>("JRV_Head_Demo").picture()->name, "jrvhead_ip_100046.png");
    EXPECT_TRUE(ground.get<Image>("Evaluate_Star_04").visible());
    EXPECT_EQ(ground.get<Widget>("Player_Text").text(), "41");
}

TEST_F(IconsTest, FiveExercisesOfALevelMakeTheNextTier)
{
    // The tier is one above the highest level that at least five exercises have reached. {2, 3, 2,
    // 3, 2} has five at 2 or more and gives 3; a sixth exercise at 1 doesn't spoil that. Without
    // exercises it is 1, and five at 15 stay at 15 instead of reaching 16.
    const struct {
        std::vector<int> levels;
        int tier;
    } cases[]{{{}, 1}, {{3, 3, 3, 3, 3}, 4}, {{2, 3, 2, 3, 2}, 3}, {{15, 15, 15, 15, 15}, 15},
        {{1, 2, 2, 2, 2, 2}, 3}};
    for (const auto& [levels, tier] : cases) {
        // A const Value can still be written to: const covers the handle, not the contents, so the
        // pushes below end up in this role.
        const Value role{{"role_template_id", 100045}, {"practice_list", Value::list()}};
        for (const int level : levels)
            role["practice_list"].push({{"level", level}});
        kept::takeRoles(Value::list({role}));
        const TrainingTier* const border = getPlayerBorder("100045");
        // Has to be an ASSERT, because the next line dereferences the pointer.
        ASSERT_TRUE(border);
        EXPECT_EQ(border->lv, tier);
    }
    // The user holds just 100045 at this point, so there is no role to judge and the result is
    // null.
    EXPECT_FALSE(getPlayerBorder(100046));
    // A role passed along takes the place of the user's own. This one lacks a practice_list, and
    // the call adds one to the caller's value.
    const Value untrained{{"level", 1}};
    EXPECT_EQ(getPlayerBorder(100046, untrained)->icon, "Players-Avatar-Quality-Gray-Background-ip.png");
    EXPECT_TRUE(untrained.has("practice_list"));
}
