// Gift codes: each user gets a gift once, and some codes serve one user only.
#include "server/support.h"

TEST_F(WorldTest, AGiftCodeIsRedeemedOnce)
{
    // Changes the account for good, so whatever is asked afterwards comes from this user too.
    const auto redeem = [this](const char* user, const char* code) {
        account = user;
        return refusal("exchange.ExchangeCodeActiveReq", {{"code_id", code}});
    };
    // The order counts, as each try builds on those before. User 1 has the gift of QIUMI001 and is
    // refused that of QIUMI002, which leaves this code unused, and so user 2 gets it next.
    const struct {
        const char *user, *code;
        Refusal refusal;
    } tries[]{
        {"1", "JIAYOU", Refusal::none},
        {"1", "JIAYOU", Refusal::giftTakenBefore},
        {"2", "JIAYOU", Refusal::none},
        {"1", "QIUMI001", Refusal::none},
        {"2", "QIUMI001", Refusal::giftCodeIsUsed},
        {"1", "QIUMI002", Refusal::giftTakenBefore}, // it isn't lost for others
        {"2", "QIUMI002", Refusal::none},
        {"3", "KAISAI", Refusal::giftCodeIsOutdated},
        {"3", "JIA YOU", Refusal::noSuchGiftCode},
        {"3", "", Refusal::noSuchGiftCode},
    };
    for (const auto& [user, code, expected] : tries)
        EXPECT_EQ(redeem(user, code), int(expected)) << user << " " << code;
    account = "3";
    const int gold = user().count(id::gold);
    // Blanks around the code and small letters don't matter, while a blank within it did above.
    // The earlier refusals haven't cost user 3 his gift.
    const Value gifts = ask("exchange.ExchangeCodeActiveReq", {{"code_id", " Jiayou\n"}})["res_value_list"];
    EXPECT_EQ(user().count(id::gold), gold + server::find(gifts, "res_id", id::gold)["res_val"].integer());
}
