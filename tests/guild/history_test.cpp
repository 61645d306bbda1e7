// What members of a guild read: their board, the log, and what the levels bring.
#include "guild/support.h"

#include "core/clock.h"
#include "engine/widgets/scroll_view.h"
#include "guild/guild.h"
#include "guild/inputs.h"

namespace {

// Opens the board, the log and the levels from the home of the guild and reads their rows back.
// Rows are compared from top to bottom, so the tests check what a reader sees and not the order in
// which rows were added.
class HistoryTest : public GuildTest {
protected:
    static ScrollView& list(std::string_view layout)
    {
        return stage::runningScene()->get<Widget>(layout).get<ScrollView>("ScrollView");
    }
    // From the top, as they are seen.
    static std::vector<Widget*> rows(std::string_view layout)
    {
        std::vector<Widget*> found;
        for (const auto& child : list(layout).children())
            found.push_back(dynamic_cast<Widget*>(child.get()));
        // The y axis points upwards, so the greatest y is the top row.
        std::ranges::sort(found, std::greater(), [](const Widget* row) { return row->position().y; });
        return found;
    }
    static std::string sentence(const Widget& row) // of the log
    {
        std::string words;
        for (const auto& part : row.get<Widget>("Label_Person").parent()->children())
            if (!dynamic_cast<const Widget*>(part.get()))
                for (const auto& run : part->children())
                    words += dynamic_cast<Widget&>(*run).text();
        return words;
    }
    // What the guild begins with is as old as the server.
    void setTimes(std::string_view records, std::string_view field)
    {
        const auto world = server.world();
        for (const Value& entry : server::guildOf(*world, legends).list(records))
            entry.set(field, 1);
    }
    static EditBox& input() // of the board
    {
        // Looked up through the parent of the button, so that the box is the one beside it and not
        // another background of the same name.
        const auto& button = stage::runningScene()->get<Widget>("JRV_Union_Message").get<Widget>("Button_02");
        return inputIn(button.parent()->get<Widget>("Slice9_Background"));
    }
    static std::string post(const std::string& words)
    {
        input().setText(words);
        tapOn(stage::runningScene()->get<Widget>("JRV_Union_Message").get<Widget>("Button_02"));
        frames(2);
        return toast();
    }
    void openFromHome(std::string_view button)
    {
        tapOn(button);
        pass(0.3);
    }
};

// Each 球 is one character but three bytes in UTF-8, so 70 and 71 of them tell a limit in
// characters from one in bytes.
std::string balls(int count)
{
    std::string words;
    while (count-- > 0)
        words += "球";
    return words;
}

constexpr auto board = "JRV_Union_Message", logbook = "JRV_Union_Daily";

TEST_F(HistoryTest, MessagesOfAllMembersStandOnTheBoard)
{
    server.user("2")->info().set("user_name", "第二个用户");
    server.user("2")->info().set("guild_id", legends);
    setTimes("messages", "leave_message_time");
    openHome();
    askAs("2", "association.LeaveMessageReq", {{"content", balls(70)}});
    openFromHome("Button_11");
    look("guild-board");
    ASSERT_EQ(rows(board).size(), 2u);
    EXPECT_EQ(rows(board)[0]->get<Widget>("Label_Person").text(), "第二个用户");
    // Seventy characters take several lines, and the row has to grow with them instead of running
    // into the next.
    EXPECT_GT(rows(board)[0]->size().height, rows(board)[1]->size().height + 40);
    EXPECT_EQ(rows(board)[1]->get<Widget>("Label_Time").text(), "") << "of another year than the device's";

    // Empties the list, so that the check below sees only what the two refused posts would have
    // sent.
    server.requests();
    // An empty message is passed over without a word.
    EXPECT_EQ(post(""), "");
    EXPECT_EQ(post(balls(71)), "信息内容过长，长度应该低于70个字符");
    EXPECT_EQ(input().text(), balls(70));
    EXPECT_TRUE(server.requests().empty());
    pass(3);
    // When sending fails the words stay in the box, and the next post goes through. Only success
    // empties it.
    server.next({.fail = 1});
    post("大家好");
    confirmOne();
    EXPECT_EQ(input().text(), "大家好");
    EXPECT_EQ(post("大家好"), "留言发送成功");
    look("guild-board-posted");
    EXPECT_EQ(rows(board)[0]->get<Widget>("Label_Message").text(), "大家好");
    EXPECT_NE(rows(board)[0]->get<Widget>("Label_Time").text(), "");
    EXPECT_EQ(input().text(), "");
    // The one from the beginning, the long one of the second user and this one; the failed try has
    // left nothing.
    EXPECT_EQ(server::guildOf(*server.world(), legends).list("messages").size(), 3u) << "for the others";

    tapOn(stage::runningScene()->get<Widget>(board).get<Widget>("Button_Close"));
    pass(3);
    EXPECT_FALSE(isOpen(board));
    openFromHome("Button_11");
    // The pause between two posts holds even if the board is closed and opened again. The refused
    // words stay in the box.
    EXPECT_EQ(post("又来了"), "留言频率过快");
    EXPECT_EQ(input().text(), "又来了");
    clocks::advance(5);
    pass(3);
    EXPECT_EQ(post("又来了"), "留言发送成功");
}

TEST_F(HistoryTest, AMessageWhoseAnswerWasLostIsNotWrittenTwice)
{
    clocks::advance(60); // since the last one
    openHome();
    openFromHome("Button_11");
    const std::size_t before = rows(board).size();
    EXPECT_EQ(post("大家好"), "留言发送成功");
    clocks::advance(5);
    server.next({.cut = true});
    post("大家好");
    EXPECT_EQ(input().text(), "大家好") << "nobody knows yet";
    confirmOne();
    pass(1);
    // One more for each of the two posts. If the lost one were simply sent again, there would be
    // three.
    EXPECT_EQ(rows(board).size(), before + 2);
    EXPECT_EQ(input().text(), "");
}

TEST_F(HistoryTest, TheLogTellsWhoDidWhat)
{
    server.user("2")->info().set("user_name", "[ff0000]红");
    {
        const auto world = server.world();
        const server::Guild guild = server::guildOf(*world, legends);
        // The log starts empty, and the clock is held for each entry, so that the dates below are
        // known.
        guild.list("log").clear();
        world->clock.hold({2015, 6, 11, 9, 30});
        guild.note("JOIN", world->user("2").info()["user_id"].number());
        world->clock.hold({2015, 6, 12, 23, 5});
        guild.note("TRANSFER", 1000200014, 1000200011);
        guild.note("LEVELUP");
        // An entry without a user shows anonymous, and its early time puts it at the bottom.
        guild.list("log").push({{"log_type", "GUILD_LOG_QUIT"}, {"log_time", 1}});
    }
    openHome();
    openFromHome("Button_01");
    look("guild-log");
    const auto entries = rows(logbook);
    ASSERT_EQ(entries.size(), 4u);
    // The transfer and the new level were noted at the same held time; the later note stands
    // above.
    EXPECT_EQ(sentence(*entries[0]), "联盟等级提升，成员上限增加");
    EXPECT_EQ(sentence(*entries[1]), " 最后一投 将主席之位传给了 铁血防守 ");
    EXPECT_EQ(entries[1]->get<Widget>("Label_16").text(), "06月12日");
    EXPECT_EQ(entries[1]->get<Widget>("Label_Time").text(), "23:05");
    EXPECT_THAT(sentence(*entries[2]), testing::HasSubstr("ff0000")) << "a name colours nothing";
    EXPECT_EQ(sentence(*entries[3]), " anonymous 离开了联盟，江湖再见");
}

TEST_F(HistoryTest, TheLevelsSayWhatTheyBring)
{
    openHome();
    openFromHome("Button_02");
    look("guild-levels");
    const auto levels = rows("JRV_Union_Level");
    ASSERT_EQ(levels.size(), 10u);
    const auto line = [&](std::size_t level, std::string_view name) {
        return levels.at(level - 1)
            ->get<Widget>("Icon_Jurisdiction_Explain_Background")
            .get<Widget>(name)
            .text();
    };
    EXPECT_EQ(line(9, "Label_02"), "1.联盟成员数量60名");
    // The row of level 9 tells what the 10th costs. Level 10 is the last, so it has another
    // sentence there and nothing in the line below.
    EXPECT_EQ(line(9, "Label_03"), "2.升至10级所需经验为360000");
    EXPECT_EQ(line(10, "Label_03"), "2.联盟可以容纳更多伙伴");
    EXPECT_EQ(line(10, "Label_04"), "");
    // The guild is at level 3: index 2 is that level, already reached, and index 3 is the 4th,
    // still to come.
    EXPECT_TRUE(levels[2]->get<Widget>("Label_Already").visible());
    EXPECT_TRUE(levels[3]->get<Widget>("Label_Yet").visible());
    EXPECT_FALSE(levels[3]->get<Widget>("Label_Already").visible());
}

}
