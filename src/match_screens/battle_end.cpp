/*
 * Reduces a finished match to its input, seed, scores and decisions, and hands that to the server
 * or to a local check. Both ways go through submittedReport, so what is checked has the same form
 * as what is sent. Submission packs the text and picks the request by the match's mode.
 */
#include "match_screens/battle_end.h"

#include "core/codecs.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "foundation/screens/mylib.h"
#include "match/simulation/match_report.h"
#include "match/simulation/report_text.h"
#include "protocol/actions/matches.h"

namespace {

using court::MATCH_MODE;

// A mode not named here falls to the JRV request. TRIAL must not come here, since its request
// needs the stage as well; submitMatch handles it before asking.
const Actions::Request& requestOf(MATCH_MODE mode)
{
    switch (mode) {
    case MATCH_MODE::SANGUO:
        return Actions::SanGuoBattleEndReq;
    case MATCH_MODE::EAST_WEST:
        return Actions::AllStarBattleEndReq;
    case MATCH_MODE::VIP_TRIAL:
        return Actions::VipTrainBattleEndReq;
    case MATCH_MODE::BB:
        return Actions::BackToBackBattleEndReq;
    default:
        return Actions::JRVBattleEndReq;
    }
}

}

std::string submittedReport(const simulation::MatchReport& report, const std::string& input)
{
    // The values are picked from the written report, so they keep the form that writeReport gives
    // them. Text that doesn't parse leaves an empty Value here.
    const Value whole = json::parse(simulation::writeReport(report)).value.value_or(Value());
    const Value turns = Value::list();
    for (const Value& turn : whole["turns"]) {
        const Value decisions{{"activeSkill_triggered", turn["activeSkill_triggered"]}};
        if (turn.has("subs"))
            decisions.set("subs", turn["subs"]);
        turns.push(decisions);
    }
    const Value submitted{{"str_input_data", input}, {"input_randome_seed", whole["input_randome_seed"]},
        {"scores", whole["scores"]}, {"turns", turns}};
    const Value calls = Value::list();
    for (const simulation::StrategistCall& call : report.strategistCalls)
        calls.push({{"turn_cnt", call.turnCnt}, {"casts_before", call.castsBefore}});
    // The key is left out altogether when the strategist was never called.
    if (!calls.empty())
        submitted.set("junshiSkill_triggered", calls);
    return json::write(submitted);
}

bool submitMatch(const MatchEntry& entry, const simulation::MatchReport& report, const std::string& input)
{
    const Value told{{"attack_score", report.scores[0]}, {"defend_score", report.scores[1]},
        {"report", codecs::deflate(submittedReport(report, input))}};
    return entry.mode == MATCH_MODE::TRIAL ? Actions::WEMatchBattleEndReq(entry.stage, told)
                                           : requestOf(entry.mode)(told);
}

void verifyMatch(const simulation::MatchReport& report, const std::string& input)
{
    const std::string text = submittedReport(report, report.inputData);
    if (match_report::checkMatchReport(text, input))
        return logging::write("match verified");
    mylib::showAlert("比赛校验失败 client！！！");
    files::write("tmp/battle_report.bin", text);
}
