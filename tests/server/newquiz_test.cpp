// The sports quiz: stakes, their limits, and what they bring when it is over.
#include "server/support.h"

namespace {

constexpr int ticket = 406029;

class QuizTest : public WorldTest {
protected:
    QuizTest()
    {
        user().give(ticket, 20);
        user().info().set("vip_level", 3);
    }

    Value firstOpen()
    {
        for (const Value& quiz : ask("newquiz.NewQuizInfoReq")["quiz_list"])
            if (quiz["can_confirm"])
                return quiz;
        return {};
    }
    static Value stakes(const Value& quiz, int left, int right)
    {
        return {{"quiz_id", quiz["quiz_id"]}, {"left_count", left}, {"right_count", right}};
    }
};

}

TEST_F(QuizTest, WhoeverIsRightGetsPointsByMail)
{
    const Value quiz = firstOpen();
    ask("newquiz.NewQuizConfirmReq", stakes(quiz, 3, 0));
    const Value after = ask("newquiz.NewQuizConfirmReq", stakes(quiz, 0, 2));
    EXPECT_EQ(after["ticket_count"].integer(), user().count(ticket));
    EXPECT_EQ(after["quiz_info"]["bet_list"].size(), 2u);
    pushed();

    const std::size_t mails = ask("mail.MailListReq")["mail_list"].size();
    world.clock.advance(std::int64_t(quiz["start_time"].number()) - world.clock.now());
    EXPECT_EQ(refusal("newquiz.NewQuizConfirmReq", stakes(quiz, 1, 0)), int(Refusal::quizIsClosed));
    server::letHappen(world);
    EXPECT_EQ(ask("mail.MailListReq")["mail_list"].size(), mails) << "it has only begun";
    world.clock.advance(7 * 86400); // nobody has looked meanwhile
    server::letHappen(world);
    server::letHappen(world);
    const Value list = ask("mail.MailListReq")["mail_list"];
    ASSERT_EQ(list.size(), mails + 1);

    const int points = user().count(id::quizPoints);
    ask("mail.GetMailAttachReq", {{"mail_id", list.at(list.size())["mail_id"]}});
    const int left = int(std::ceil(3 * quiz["left_odds"].number() / 1000));
    const int right = int(std::ceil(2 * quiz["right_odds"].number() / 1000));
    EXPECT_THAT(user().count(id::quizPoints) - points, testing::AnyOf(left, right));
}

TEST_F(QuizTest, StakesAreLimited)
{
    const Value quiz = firstOpen();
    const int limit = ask("newquiz.NewQuizInfoReq")["bet_limit"].integer();
    const auto refused = [&](int left, int right) {
        return refusal("newquiz.NewQuizConfirmReq", stakes(quiz, left, right));
    };
    EXPECT_EQ(refused(0, 0), int(Refusal::badRequest));
    EXPECT_EQ(refused(5, -3), int(Refusal::badRequest));
    EXPECT_EQ(refused(2000000000, 2000000000), int(Refusal::quizLimitReached));
    EXPECT_EQ(refused(limit - 1, 0), 0);
    EXPECT_EQ(refused(1, 1), int(Refusal::quizLimitReached));
    user().pay(ticket, user().count(ticket));
    EXPECT_EQ(refused(0, 1), int(Refusal::notEnoughQuizTickets));
}

// Or else whoever has backed the outsider would look on until he is none.
TEST_F(QuizTest, OddsMoveWhileOthersStakeButAnOutsiderStaysOne)
{
    const Value list = ask("newquiz.NewQuizInfoReq")["quiz_list"], night = list.at(list.size());
    ASSERT_GT(night["right_odds"].number(), 1.5 * night["left_odds"].number());
    double odds = 0;
    bool moved = false;
    for (int look = 0; look < 400; ++look) {
        odds = ask("newquiz.NewQuizOddsReq", {{"quiz_id", night["quiz_id"]}})["quiz_info"]["right_odds"]
                   .number();
        moved |= odds != night["right_odds"].number();
    }
    EXPECT_TRUE(moved);
    EXPECT_NEAR(odds / night["right_odds"].number(), 1, 0.2);
}
