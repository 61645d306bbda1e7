// Tooltips while a thing is held, the card of a tactic, short messages and the banner.
#include "foundation/tips/tips_layer.h"

#include <algorithm>

#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/support.h"
#include "foundation/user/kept.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {

using namespace tips_layer;

// Walks the tree depth first, a node before its children, so the texts come in the order of the
// nodes. Label and TextLabel are tried in turn; a node that is neither, or is empty, adds nothing,
// but its children are still visited.
void collectTexts(const Node& node, std::vector<std::string>& texts)
{
    const auto* const label = dynamic_cast<const Label*>(&node);
    const auto* const widget = dynamic_cast<const TextLabel*>(&node);
    if (const std::string text = label ? label->text() : widget ? widget->text() : ""; !text.empty())
        texts.push_back(text);
    for (const auto& child : node.children())
        collectTexts(*child, texts);
}

std::vector<std::string> textsOf(const Node& node)
{
    std::vector<std::string> texts;
    collectTexts(node, texts);
    return texts;
}

// The icon is the thing that tooltips belong to. It stands on the scene and can be touched, so the
// tests can either build a tooltip directly with createTips or get one by holding the icon.
class TipsTest : public GameTest {
protected:
    TipsTest()
    {
        global_data::load();
        icon.setSize({80, 60});
        icon.setTouchable(true);
    }

    // Reads a tooltip without putting it on the scene, so nothing has to be removed afterwards.
    std::vector<std::string> explained(const Value& id, const Value& subId = {}) const
    {
        return textsOf(*createTips(id, subId, icon));
    }

    // A frame passes with the icon at its new place before the finger comes down, and another
    // after it, so the touch has been handled when this returns.
    void hold(Vec2 point)
    {
        icon.setPosition(point);
        stage::frame();
        stage::touchBegan(point);
        stage::frame();
    }

    // The finger may leave at another point than it came down on, as it does when it slides a
    // little.
    void lift(Vec2 point)
    {
        stage::touchEnded(point);
        stage::frame();
    }

    // What stands on the scene beside the icon.
    std::vector<std::vector<std::string>> shown() const
    {
        std::vector<std::vector<std::string>> all;
        // The icon is told apart by its address. Each other child gives one list of texts, oldest
        // child first.
        for (const auto& child : scene->children())
            if (child.get() != &icon)
                all.push_back(textsOf(*child));
        return all;
    }

    // The scene owns the icon. A test that empties the scene must not use the icon afterwards.
    Widget& icon = scene->make<Widget>();
};

}

TEST_F(TipsTest, TheIdChoosesWhatIsSaid)
{
    // The ids lie at the borders of the ranges: 1000 and 3000 are talents and 3001 is nothing,
    // 100001 and 199999 are players and 200000 is nothing. A currency shows its name, the other
    // kinds a fixed caption.
    const struct {
        Value id;
        std::string_view caption; // "" for an empty tooltip
    } cases[]{{1, "x"}, {100, "x"}, {401, ""}, {999, ""}, {1000, "天赋"}, {3000, "天赋"}, {3001, ""},
        {100000, ""}, {"100001", "球星"}, {199999, "球星"}, {200000, ""}, {200001, "状态增益"},
        {300001, "装备"}, {400001, "道具"}, {500001, "附体技能"}, {600000, ""}};
    // Every table gets a row for every id. An empty tooltip is then due to the id's range and not
    // to a missing row.
    for (const Value& table :
        {global_data::currency, global_data::passiveSkill_data, global_data::player_data, global_data::buff,
            global_data::equip, global_data::item, global_data::activeSkill_data})
        for (const auto& [id, caption] : cases)
            table.set(id.text(), {{"name", "x"}});
    for (const auto& [id, caption] : cases) {
        const auto tip = createTips(id, {}, icon);
        if (caption.empty()) {
            EXPECT_THAT(textsOf(*tip), IsEmpty()) << id.text();
            EXPECT_EQ(tip->size(), Size()) << id.text();
        } else
            EXPECT_THAT(textsOf(*tip), Contains(caption)) << id.text();
    }
    // Without an id there is no tooltip at all, whereas an unknown id gives an empty one of no
    // size.
    EXPECT_FALSE(createTips({}, {}, icon));
}

TEST_F(TipsTest, ValuesStandClearOfTheirCaptions)
{
    constexpr double closest = 4;
    // One id of each kind: talent, player, state, equipment, item and skill.
    for (const int id : {1001, 100007, 200001, 300001, 403001, 500001}) {
        const auto tip = createTips(id, {}, icon);
        const TextLabel* before = nullptr; // a caption comes right before its value
        // The lambda calls itself and shares "before" over the whole walk. That text may belong to
        // another part of the tree, so two texts are compared only if they have the same parent
        // and the same height.
        const std::function<void(const Node&)> look = [&](const Node& node) {
            for (const auto& child : node.children()) {
                look(*child);
                const auto* const text = dynamic_cast<const TextLabel*>(child.get());
                if (text && before && before->parent() == text->parent()
                    && before->position().y == text->position().y) {
                    // Both x are taken as left edges, so the gap runs from the caption's right
                    // edge to the start of its value.
                    const double end = before->position().x + before->size().width;
                    EXPECT_GE(text->position().x - end, closest) << before->text() << text->text();
                }
                before = text;
            }
        };
        look(*tip);
    }
}

TEST_F(TipsTest, FragmentsOfStrategistsSkillsAreItems)
{
    // The id lies in the range of skills, but it is looked up among the items. With an empty row,
    // or with none as for 519999, nothing is said.
    EXPECT_THAT(explained(514011), IsSupersetOf({"道具", "空城计残卷"}));
    global_data::item.set("514011", {});
    EXPECT_THAT(explained(514011), IsEmpty());
    EXPECT_THAT(explained(519999), IsEmpty());
}

TEST_F(TipsTest, TheHintTellsWhereThereIsMoreAndSetsTheWidth)
{
    const std::string props = "道具详情可在【菜单】【道具】中查看",
                      equipment = "道具详情可在【菜单】【装备】中查看";
    // The ids on both sides of each border: 407001 to 408999 and those from 421001 are equipment,
    // while the round numbers 407000, 409000, 421000 and 422000 are not.
    const std::pair<int, std::string> cases[]{{407000, props}, {407001, equipment}, {408999, equipment},
        {409000, props}, {421000, props}, {421001, equipment}, {422000, props}};
    for (const auto& [id, hint] : cases) {
        global_data::item.set(id, {{"NAME", "x"}});
        const auto tip = createTips(id, {}, icon);
        const auto& label = tip->get<TextLabel>("Text");
        EXPECT_EQ(label.text(), hint) << id;
        // The tooltip is as wide as its hint and 7 more, so the two hints may give different
        // widths. The height is fixed.
        EXPECT_EQ(tip->size(), (Size{label.size().width + 7, 150}));
    }
}

TEST_F(TipsTest, APlayersValuesAreTheUsersOwn)
{
    // A Value shares its record, so setting a field here changes the row in the table, which
    // createTips reads.
    const Value row = global_data::player_data["100007"];
    row.set("position2", "SG");
    const std::string position = global_data::posCstr[row["position"].text()]["pos_c"].text() + "/分卫";
    // The user doesn't have this player yet, so the values come from the table and the level is 1.
    // Once the role is kept below, its own level, salary and skills are shown instead.
    EXPECT_THAT(explained("100007"),
        IsSupersetOf(
            {row["name"].text(), std::string("1"), position, row["salary"].text(), row["dunk"].text()}));
    kept::takeRoles(Value::list({{{"role_template_id", 100007}, {"level", 34}, {"stars", 2}, {"salary", 12.5},
        {"dunk", 181}, {"point3", 7003}}}));
    EXPECT_THAT(explained(100007), IsSupersetOf({"34", "12.5", "181", "7003"}));
}

TEST_F(TipsTest, EquipmentIsWeighedWithItsLevel)
{
    global_data::equip.set("300001",
        {{"equip", "护腕"}, {"grade", 4}, {"type_id", 7}, {"type", "神装"}, {"rebound", 30}, {"pass", 6},
            {"value", 2}, {"act_value", 5}});
    // The second argument of explained() picks a piece by its equip_id. Without one the level is 0
    // and the value 10. Level 9 gives 20 and level 10 gives 23, so the tenth level adds more than
    // an average one of the nine before it.
    const Value pieces = Value::list({{{"equip_id", 8}, {"level", 9}}, {{"equip_id", 9}, {"level", 10}}});
    SceneManager::keepData("EquipInfoRes", {{"equip_info_vec", pieces}});
    EXPECT_THAT(explained(300001), IsSupersetOf({"完美", "神装", "0", "10", "篮板", "30", "传球", "6"}));
    EXPECT_THAT(explained(300001, 8), IsSupersetOf({"9", "20"}));
    EXPECT_THAT(explained(300001, 9), IsSupersetOf({"10", "23"}));
}

TEST_F(TipsTest, ATalentsLevelIsThatOfItsPlayer)
{
    const Value skills = Value::list({{{"skill_template_id", 1005}, {"level", 3}}});
    kept::takeRoles(Value::list({{{"role_template_id", 100007}, {"passive_skill_vec", skills}}}));
    const Value texts = global_data::passiveSkill_data["1005"]["REMARK"];
    // REMARK holds a text for each level, counted from 1. The player given as second id has the
    // talent at level 3; without a player, level 1 is explained.
    EXPECT_THAT(explained(1005, 100007), IsSupersetOf({std::string("3"), texts.at(3).text()}));
    EXPECT_THAT(explained(1005), IsSupersetOf({std::string("1"), texts.at(1).text()}));
}

TEST_F(TipsTest, StandsBesideTheFingerWithinTheScreen)
{
    // The corner is the lower left one of a tooltip 260 wide and 150 high. It is centred on the
    // finger and 30 above it, then pushed back inside: 950 - 130 would be 820, but 960 - 260 is
    // 700. From y = 460 it just fits, as 490 + 150 is 640. One higher it goes below the finger, to
    // 461 - 30 - 150 = 281.
    const struct {
        Vec2 finger, corner;
    } cases[]{{{480, 200}, {350, 230}}, {{950, 200}, {700, 230}}, {{20, 200}, {0, 230}},
        {{480, 460}, {350, 490}}, {{480, 461}, {350, 281}}};
    for (const auto& [finger, corner] : cases) {
        hold(finger);
        EXPECT_EQ(createSuperSigninTips(icon, "标题", "内容")->position(), corner) << finger.x << finger.y;
        lift(finger);
    }
    hold({480, 200});
    const auto atSide = createTips(100007, {}, icon, true);
    // At the side it starts 80 to the right of the finger, and its middle is level with it.
    EXPECT_EQ(atSide->position(), (Vec2{560, 200 - atSide->size().height / 2}));
    icon.setSize({80, 1000}); // neither above nor below
    const auto tall = createTips(100007, {}, icon);
    // Where neither side has room, the tooltip is moved until its top touches the edge of the
    // screen at 640.
    EXPECT_EQ(tall->position().y + tall->size().height, 640);
}

TEST_F(TipsTest, ExplainsAThingWhileItIsHeld)
{
    explainWhileHeld(icon);
    // The tag is set after the icon was prepared, so it must be read when the touch begins, not in
    // explainWhileHeld.
    icon.setTag(1);
    hold({300, 100});
    ASSERT_EQ(shown().size(), 1U);
    EXPECT_THAT(shown()[0], Contains("金币"));
    lift({310, 110});
    EXPECT_THAT(shown(), IsEmpty());

    scene->add(createTips(2, {}, icon));
    scene->add(createTips(3, {}, icon));
    // Only the latest tooltip is remembered. The second call finds nothing more to remove, and the
    // older one stays.
    tipsRemove();
    tipsRemove();
    ASSERT_EQ(shown().size(), 1U) << "only the last one goes";
    EXPECT_THAT(shown()[0], Contains("钻石"));
}

TEST_F(TipsTest, ATacticsCardStaysUntilItIsTouched)
{
    // The three rows below are chosen so that at level 3 one effect is above 100%, one below and
    // one exactly there.
    const Value tactic = global_data::all_tactics["101"];
    tactic.set("PG_effect", 1.1);
    tactic.set("pg_up", 0.05);
    tactic.set("SG_effect", 0.5);
    tactic.set("sg_up", 0);
    tactic.set("SF_effect", 1);
    tactic.set("sf_up", 0);
    explainWhileHeld(icon, 101);
    hold({60, 60});
    lift({60, 60});
    // The user's tactics are not known yet, so opening the card asks for them and shows level 1
    // meanwhile. Lifting the finger doesn't close the card; a tap on it does.
    EXPECT_THAT(requests, ElementsAre("tactics.TacticsInfoReq"));
    EXPECT_EQ(scene->get<Widget>("Label_userlevel_01").text(), "1");
    tapOn("Tactics_Attack_Info");
    EXPECT_THAT(shown(), IsEmpty());

    // With the answer kept, the next two cards ask for nothing, and the number of requests stays
    // at 1.
    SceneManager::keepData(
        "TacticsInfoRes", {{"tactics_info_vec", Value::list({{{"tactics_id", 101}, {"level", 3}}})}});
    hold({60, 60});
    lift({60, 60});
    hold({60, 60});
    lift({60, 60});
    EXPECT_EQ(requests.size(), 1U);
    EXPECT_EQ(shown().size(), 1U) << "the next card takes the place of the last one";
    const struct {
        std::string_view position, text;
        Colour colour;
        // Level 3 adds the step twice: 1.1 + 2 * 0.05 is 120%. The bar begins at 50% and is full
        // at 200%, so 120% fills 70 / 150 of it, or 140 / 3 percent. The text is green above 100%,
        // red below and white at exactly 100%.
        double bar;
    } effects[]{{"Position_01", "120%", {0, 255, 0}, 140 / 3.0}, {"Position_02", "50%", {255, 0, 0}, 0},
        {"Position_03", "100%", {255, 255, 255}, 100 / 3.0}};
    for (const auto& [position, text, colour, bar] : effects) {
        const auto& line = scene->get<Widget>(position);
        EXPECT_EQ(line.get<TextLabel>("Value_Per").text(), text);
        EXPECT_EQ(line.get<TextLabel>("Value_Per").style().colour, colour);
        EXPECT_NEAR(line.get<LoadingBar>("Value_Advanced").percent(), bar, 1e-9);
    }
}

TEST_F(TipsTest, ATacticsCardNamesItsRivals)
{
    // Returns a shared pointer, so the card can still be read after it has left the scene.
    const auto open = [&](int id) {
        scene->add(createTips(id, {}, icon));
        return scene->get<Widget>("Tactics_Attack_Info").shared_from_this();
    };
    const auto name = [](int id) { return global_data::all_tactics[id]["tac_name"].text(); };
    const auto label = [](const Node& card, std::string_view group) -> TextLabel& {
        return card.get<Node>(group).get<Node>("Label01").get<TextLabel>("Label_Name");
    };
    // The restraint is added for the rival that the tactic beats and taken off for the one that
    // beats it: 115% and 85%.
    global_data::initial["tacitic_restraint"].set("value", 0.15);
    const auto attack = open(101);
    EXPECT_EQ(label(*attack, "Tactics_PK1").text(), name(204));
    EXPECT_EQ(label(*attack, "Tactics_PK3").text(), name(202));
    EXPECT_EQ(attack->get<Node>("Tactics_PK1").get<Widget>("Label_Value").text(), "115%");
    EXPECT_EQ(attack->get<Node>("Tactics_PK3").get<Widget>("Label_Value").text(), "85%");
    // The rival in the middle may be any defence that is neither strong nor weak against this
    // tactic, so all candidates are gathered and the name only has to be among them.
    std::vector<std::string> neutral;
    for (const auto& [key, row] : global_data::all_tactics.fields())
        if (row["ATT_ID"].integer() == 2 && row["ID"].number() < 300
            && std::ranges::count(std::array{202, 204, 205, 206}, row["ID"].integer()) == 0)
            neutral.push_back(row["tac_name"].text());
    EXPECT_THAT(neutral, Contains(label(*attack, "Tactics_PK2").text()));

    const Colour own = attack->get<TextLabel>("Tactics_Name").style().colour;
    const Colour rival = label(*attack, "Tactics_PK1").style().colour;
    // Both cards have the same name, by which open() looks them up, so the first has to go before
    // the second is opened.
    attack->removeSelf();
    const auto defence = open(201);
    // The colours belong to attack and defence and not to a place on the card, so on a defence's
    // card they change places.
    EXPECT_EQ(defence->get<TextLabel>("Tactics_Name").style().colour, rival);
    EXPECT_EQ(label(*defence, "Tactics_PK3").style().colour, own);
}

TEST_F(TipsTest, MessagesRiseAndFadeInTheirFrame)
{
    createFadeTips("钻石不足\n赶紧去购买吧");
    const Node& message = *scene->children().back();
    const Node& text = *message.children().front();
    EXPECT_EQ(message.size(), (Size{text.size().width + 100, text.size().height + 10}));
    EXPECT_EQ(message.position(), (Vec2{480, 320}));
    pass(1);
    // Half of the two seconds is over. The message has risen 100 of its way and is half
    // transparent, and its text fades with it. The tolerances allow for the length of a frame.
    EXPECT_NEAR(message.position().y, 420, 8);
    EXPECT_NEAR(message.opacity(), 127, 10);
    EXPECT_NEAR(text.opacity(), 127, 10);
    pass(1.1);
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(TipsTest, MessagesNeverLieOnEachOther)
{
    const std::string_view told[]{"球员等级不足", "金币不足", "球员等级不足"};
    // The same message twice in a moment is shown once. The third message equals the first, but
    // another came between them, so it is shown.
    for (const std::string_view message : told) {
        createFadeTips(message);
        createFadeTips(message); // by a double click
        pass(0.1);
    }
    EXPECT_THAT(shown(), ElementsAre(ElementsAre(told[0]), ElementsAre(told[1]), ElementsAre(told[2])));
    const auto& messages = scene->children();
    // Goes from the newest message back to the first one after the icon. Each older message must
    // be higher by at least the height of the newer one, so they don't overlap.
    for (std::size_t n = messages.size() - 1; messages[n - 1].get() != &icon; --n)
        EXPECT_GE(messages[n - 1]->position().y - messages[n]->position().y, messages[n]->size().height);
    pass(1);
    // A second later the same text counts as a new request. The earlier three last two seconds and
    // are still there, which makes four.
    createFadeTips(told[2]);
    EXPECT_EQ(shown().size(), 4) << "he asks once more";
}

TEST_F(TipsTest, TellsOfOneRewardAfterTheOther)
{
    const Value rewards = Value::list({{{"res_id", "5"}, {"res_val", "20"}},
        {{"res_id", 200001}, {"res_val", 1}}, {{"res_id", 500001}, {"res_val", 2}}});
    createGetCodeTips(rewards);
    // The ids and amounts given as text are turned into numbers in the caller's own list, not in a
    // copy.
    EXPECT_EQ(rewards.at(1), (Value{{"res_id", 5}, {"res_val", 20}}));
    stage::frame();
    EXPECT_THAT(shown(), ElementsAre(ElementsAre("获得 行动力 x 20")));
    // The rewards wait in a queue and come about 0.4 seconds apart. A state is named without an
    // amount.
    pass(0.4);
    EXPECT_THAT(shown(), ElementsAre(testing::_, ElementsAre("获得 主场呐喊 增益状态")));
    pass(0.4);
    EXPECT_THAT(shown().back(), ElementsAre("获得 关羽·青龙偃月将魂 x 2"));
    pass(3);
    EXPECT_THAT(shown(), IsEmpty());

    createGetCodeTips(rewards);
    stage::frame();
    // One reward has been shown and two are waiting when the scene goes. They must not appear on
    // the next one.
    stage::replace(std::make_shared<Scene>());
    pass(1);
    EXPECT_THAT(stage::runningScene()->children(), IsEmpty()) << "the rest went with its scene";
}

TEST_F(TipsTest, WhoOpensChestsQuicklyReadsWhatHeHasGot)
{
    for (int chest = 0; chest < 10; ++chest) {
        createGetCodeTips(
            Value::list({{{"res_id", 5}, {"res_val", 20}}, {{"res_id", 403001}, {"res_val", 1}}}));
        pass(0.1);
    }
    // Waiting rewards of one kind are added up. The first 20 are shown at once. At 0.4 seconds
    // five chests are open and five drinks wait; at 0.8 nine are open, and the eight since the
    // first message make 8 * 20 = 160.
    EXPECT_THAT(shown(),
        ElementsAre(ElementsAre("获得 行动力 x 20"), ElementsAre("获得 小瓶运动饮料 x 5"),
            ElementsAre("获得 行动力 x 160")));
    for (const auto& child : scene->children())
        EXPECT_GE(child->position().y, icon.position().y);
}

TEST_F(TipsTest, NamesEveryKindOfReward)
{
    const std::pair<int, std::string> cases[]{
        {100007, "获得 " + global_data::player_data["100007"]["name"].text() + " 球员碎片 x 3"},
        {350004, "获得 普通篮板球衣 x 3"}, {401003, "获得 褪色的海报 x 3"}, {514011, "获得 空城计残卷 x 3"},
        {600001, "获得 " + global_data::god_component["600001"]["name"].text() + " x 3"}, {700001, "获得 "}};
    for (const auto& [id, text] : cases) {
        // This removes the icon, too, so only the scene is read from here on.
        scene->removeChildren();
        createGetCodeTips(Value::list({{{"res_id", id}, {"res_val", 3}}}));
        stage::frame();
        EXPECT_THAT(textsOf(*scene), ElementsAre(text));
        // Longer than the gap between two rewards, so the next case finds the queue idle and shows
        // its text in the next frame.
        pass(0.5);
    }
}

TEST_F(TipsTest, TheBannerStaysUntilItsTextHasPassed)
{
    int calls = 0;
    std::shared_ptr<Widget> banner;
    // The callback may leave the banner alone or remove it while the banner is still calling it.
    // In both cases it is called once.
    for (const bool removed : {false, true}) {
        calls = 0;
        banner = createNoticeTips("", [&] {
            ++calls;
            if (removed)
                banner->removeSelf();
        });
        EXPECT_EQ(banner->position(), (Vec2{633, 560}));
        // An empty text has 540 to go at 90 a second, which takes 6 seconds. The callback follows
        // about half a second later.
        pass(6.4);
        EXPECT_EQ(calls, 0);
        pass(0.2);
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(banner->parent() == nullptr, removed);
        pass(8);
        EXPECT_EQ(calls, 1);
    }
    // Measures the same text at the same size. Its width is needed below, and the colour marks
    // take no room in it.
    const TextLabel markup("[ff0000]红[-]", {.size = 25});
    banner = createNoticeTips("[ff0000]红[-]");
    const Node& notice = *banner->children().front()->children().front();
    const double start = notice.position().x, way = 540 + markup.size().width;
    // The position is that of the text's middle, so the text starts with its left edge at 540,
    // just outside the frame.
    EXPECT_EQ(start, 540 + markup.size().width / 2);
    // The text moves until its right edge has passed 0. The time is cut to whole seconds: with a
    // text 30 wide, 570 / 90 is 6.3 and the move takes 6. A tenth of a second before the end about
    // 10 are left, within the tolerance of 15.
    pass(std::floor(way / 90) - 0.1);
    EXPECT_NEAR(notice.position().x, start - way, 15);
    EXPECT_THAT(textsOf(*banner), ElementsAre("红"));
}
