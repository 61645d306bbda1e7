// The help: from its subjects to the answers, and from there into the game.
#include "app/support.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/game_common.h"

namespace {

// Opens the help, chooses a subject by its tab and a question by its number, and checks the answer
// or the way into the game that follows. write() replaces the table of subjects and is called
// before open(), so that the new layer is built from it. Subjects and questions count from 1. A
// test that opens the help several times removes the old layer first.
class HelpTest : public TownTest {
protected:
    void open()
    {
        help = SceneManager::openLayer("help_layer", {}, {}, 1000);
        pass(0.1);
    }

    Widget& tab(int subject) { return help->get<Widget>("Check_Box_0" + std::to_string(subject)); }
    const ScrollView& questions() { return help->get<ScrollView>("BackGround/ScrollView"); }
    void ask(std::size_t question)
    {
        questions().children().at(question - 1)->get<Widget>("Button_Help").tap();
        pass(0.1);
    }

    // One subject after the other, each with the answers of a list.
    static void write(const std::vector<std::vector<Value>>& subjects)
    {
        // Each row holds parallel lists: entry n of name, detail, item_id and goto1 together make
        // question n, so every answer pushes to all four. Rows get the keys 1, 2 and so on, as the
        // tabs count.
        const Value table = Value::record();
        for (const std::vector<Value>& answers : subjects) {
            const Value row{{"tag_name", "主题"}};
            for (const std::string_view column : {"name", "detail", "item_id", "goto1"})
                row.set(column, Value::list());
            for (const Value& answer : answers) {
                row["name"].push("问题");
                row["detail"].push(answer["detail"].text());
                row["item_id"].push(answer["item_id"].integer());
                row["goto1"].push(answer["goto1"].integer());
            }
            table.set(double(table.size() + 1), row);
        }
        global_data::state.fields[global_data::DATA::documentation] = table;
    }

    // Shared ownership keeps the layer alive after it has closed, so that a test can still ask
    // whether it is on stage or has a parent.
    std::shared_ptr<Node> help;
};

TEST_F(HelpTest, ASubjectHasItsQuestions)
{
    open();
    look("help");
    const Value& table = global_data::documentation;
    for (int subject = 1; subject <= int(table.size()); ++subject) {
        const auto& caption = tab(subject).get<Widget>("Text_Check_Box");
        // The chosen tab's caption stands 10 further right. Subject 1 is chosen on opening, so its
        // 10 are taken off first: a caption at 50 has its usual place at 40 and must be at 50
        // again after the tap.
        const double usual = caption.position().x - (subject == 1 ? 10 : 0); // it is chosen already
        tapOn(tab(subject));
        look("help-" + std::to_string(subject));
        EXPECT_EQ(questions().children().size(), table[subject]["detail"].size());
        EXPECT_EQ(caption.text(), table[subject]["tag_name"].text());
        EXPECT_EQ(caption.position().x, usual + 10);
        for (int other = 1; other <= 7; ++other)
            EXPECT_EQ(dynamic_cast<CheckBox&>(tab(other)).checked(), other == subject);
    }
    tapOn(help->get<Widget>("BackGround/Button_Close"));
    EXPECT_FALSE(help->onStage());
}

TEST_F(HelpTest, BeginnersSeePictures)
{
    open();
    // Page n - 1 belongs to question n, and the numbers in the names follow no order. Questions
    // from the tenth on are answered with text.
    const char* const pages[]{"Novice_3", "Novice_2", "Novice_9", "Novice_4", "Novice_1", "Novice_6",
        "Novice_8", "Novice_5", "Novice_7"};
    for (std::size_t question = 1; question <= std::size(pages); ++question) {
        ask(question);
        for (const char* const page : pages)
            EXPECT_EQ(help->get<Widget>(page).visible(), page == pages[question - 1]);
        if (question == 1)
            look("help-page");
        tapOn(help->get<Widget>("Button_OK"));
        EXPECT_FALSE(help->find<Widget>("Novice_1"));
    }
    ask(10);
    look("help-answer");
    EXPECT_TRUE(help->find<Widget>("Label_Answer"));
}

TEST_F(HelpTest, ALongAnswerHasRoom)
{
    // Counts down before each further line, so lines(4) is one line and three more. Four lines
    // still fit into a height of 100 and the fifth needs 200.
    const auto lines = [](int count) {
        std::string text = "行";
        while (--count > 0)
            text += "\n行";
        return text;
    };
    const struct {
        std::string answer;
        double room; // 0 for as much as it needs
    } cases[]{{std::string(200, 'i'), 100}, {lines(4), 100}, {lines(5), 200}, {lines(10), 300},
        {lines(15), 400}, {std::string(3000, 'W'), 0}};
    for (const auto& [answer, room] : cases) {
        // The first subject stays empty because its first questions open pictures; the answer goes
        // to the second, where it is shown as text.
        write({{}, {{{"detail", answer}}}});
        open();
        tapOn(tab(2));
        ask(1);
        const auto& label = help->get<TextLabel>("Label_Answer");
        const auto& view = dynamic_cast<const ScrollView&>(*label.parent()->parent());
        const double top = label.position().y + label.parent()->position().y;
        // The label's upper edge must meet the top of the scrolled area, and its height must fit
        // below that edge, or the end of the answer couldn't be reached.
        EXPECT_EQ(top, view.innerSize().height);
        EXPECT_GE(top, label.box().height);
        EXPECT_EQ(label.screenPoint({0, 0}).x, view.screenPoint({0, 0}).x);
        // In the other branch 39 / 5 is a division of integers and gives 7, so the label must be
        // higher than 700.
        if (room > 0)
            EXPECT_EQ(label.box(), (Size{520, room}));
        else
            EXPECT_GT(label.box().height, 39 / 5 * 100) << "wide letters need more than was reckoned";
        help->removeSelf();
    }
}

TEST_F(HelpTest, AnswersLeadIntoTheGame)
{
    const auto way = [](int code, int item = 0) {
        return Value{{"detail", "答案"}, {"goto1", code}, {"item_id", item}};
    };
    // Nine entries fill the places of the pictures, so that the two with items become questions 10
    // and 11.
    std::vector<Value> beginners(9, way(0)); // these have pictures
    beginners.push_back(way(0, 1));
    beginners.push_back(way(0, 6));
    write({beginners, {way(2), way(5), way(6), way(7), way(8), way(9), way(12), way(19), way(20)},
        {way(0, 1), way(99)}});

    std::string asked; // first; it is refused, so the user stays where he is
    // Keeps the first request and ignores later ones until asked is cleared. Returning false
    // refuses the request, so no scene changes between the cases.
    SceneManager::hooks().send = [&](std::string_view request, const Value&) {
        asked = asked.empty() ? request : asked;
        return false;
    };
    game_common::hooks().exchangeLayer.showExchange
        = [&](int kind) { asked = "sells " + std::to_string(kind); };
    // Code 2 as the first question of subject 2 must ask for role.RoleInfoReq. Item 1 leads to the
    // exchange from subject 1 but nowhere from subject 3, and neither does the code 99; there the
    // button is hidden and the help stays open.
    const struct {
        int subject;
        std::size_t question;
        std::string asks; // "": there is no way
    } cases[]{{1, 10, "sells 2"}, {1, 11, "user.UserResValueReq"}, {2, 1, "role.RoleInfoReq"},
        {2, 2, "user.UserResValueReq"}, {2, 3, "card.CardInfoReq"}, {2, 4, "user.UserResValueReq"},
        {2, 5, "user.UserResValueReq"}, {2, 6, "item.ItemInfoReq"},
        {2, 7, "healthcenter.HealthCenterInfoReq"}, {2, 8, "wematch.WEMatchInfoReq"},
        {2, 9, "pve.BackToBackInfoReq"}, {3, 1, ""}, {3, 2, ""}};
    for (const auto& [subject, question, asks] : cases) {
        open();
        tapOn(tab(subject));
        ask(question);
        // Cleared after the question is open, so that what was asked on the way there doesn't
        // count as the button's request.
        asked.clear();
        const auto& button = help->get<Widget>("Button_Go");
        EXPECT_EQ(button.visible(), !asks.empty());
        tapOn(button);
        EXPECT_EQ(asked, asks) << subject << " " << question;
        EXPECT_EQ(help->onStage(), asks.empty());
        help->removeSelf();
    }
    // The hook refers to the local string, so it has to go before the test ends.
    game_common::hooks() = {};
}

// Nothing half open stays behind that nobody could close.
TEST_F(HelpTest, WithoutItsLayoutAnAnswerDoesntOpen)
{
    // Damaged copies in this folder take the place of the real layouts, and files::forget() makes
    // the next opening read them. The first layout stays damaged in the second round, which
    // therefore uses a tab that doesn't need it.
    files::insertSearchPath(files::writableFolder() + "tmp/");
    for (const std::string layout : {"Novice_Guide.json", "Help_Info01_ScrollView.json"}) {
        files::write("tmp/" + layout, "damaged");
        files::forget();
        open();
        tapOn(tab(layout == "Novice_Guide.json" ? 1 : 2));
        const std::size_t before = help->children().size();
        ask(1);
        EXPECT_EQ(help->children().size(), before) << layout;
        // Exchanging takes the errors out, so the next round starts with none and must again find
        // exactly one, naming its own layout.
        EXPECT_THAT(std::exchange(errors, {}), testing::ElementsAre(testing::HasSubstr(layout)));
        confirm(); // that something has gone wrong
        tapOn(help->get<Widget>("BackGround/Button_Close"));
        EXPECT_FALSE(help->parent());
    }
}

}
