/*
 * Remembers the questions about the user, by the reply each expects, and tracks which of them are
 * still open once doubt is raised. questions gives the frames to send, ask marks their replies as
 * missing, and ends strikes them off until the last one closes the doubt. giveUp stops the waiting
 * but leaves the doubt raised.
 */
#include "protocol/doubt.h"

#include "core/clock.h"
#include "core/messages.h"
#include "protocol/actions/user.h"
#include "protocol/session.h"

namespace cNetwork {

namespace {

constexpr std::string_view balances = "user.UserResValueReq";
constexpr double patience = 9; // seconds, as long as a request waits
constexpr int mostSilences = 2;

// Each screen asks for the balances that it shows. In doubt are all.
std::string askForBalances()
{
    using namespace Actions::CURRENCY_ID;
    const Value all = Value::list({gold, gem, acition_point, gift_gem, velmor_gem, velmor_gift_gem, honor,
        reputation, backtoback, quiz, guild});
    const auto body = messages::encode(balances, {{"res_id_list", all}});
    return frames::write(frames::Direction::toServer, balances, body.value_or("")).value_or("");
}

}

void Doubt::remember(std::string_view request, const std::string& frame)
{
    if (Actions::isUserQuestion(request))
        known.insert_or_assign(replyTo(request), Question{request == balances ? askForBalances() : frame});
}

std::string Doubt::questions() const
{
    std::string frames;
    for (const auto& [reply, question] : known)
        frames += question.frame;
    return frames;
}

void Doubt::ask()
{
    for (const auto& [reply, question] : known)
        missing.insert(reply);
    asked = clocks::monotonic();
}

bool Doubt::isOverdue() const
{
    return isAsked() && !isServerSilent() && clocks::monotonic() - asked > patience;
}

void Doubt::giveUp()
{
    // If nothing at all has come, no question is blamed. Otherwise each missing reply gains one
    // silence, and the second in a row drops its question; an answer in between sets the count
    // back to 0.
    if (!isServerSilent())
        for (const std::string& reply : missing)
            if (++known[reply].silences == mostSilences)
                known.erase(reply);
    missing.clear();
}

bool Doubt::ends(const frames::Message& answer)
{
    const std::string reply = replyIn(answer);
    if (missing.erase(reply) == 0)
        return false;
    known[reply].silences = 0;
    exists = !missing.empty();
    return !exists;
}

}
