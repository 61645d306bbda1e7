/*
 * Writes a match report as JSON text and builds one back from parsed JSON. On the way out,
 * ReportText lends a scratch buffer to a Writer for each piece, such as one turn, and appends what
 * was written to the whole. Writer doesn't check for room, so each piece has to state beforehand
 * the most letters it can need. The reading half goes field by field through the same names, and a
 * field added to one side is needed on the other too. Strategist calls are neither written nor
 * read here.
 */
#include "match/simulation/report_text.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cstdint>
#include <cstring>
#include <utility>

#include "core/json.h"
#include "core/text.h"

namespace simulation {

namespace {

// JSON under way, in room that was made for all of it before.
class Writer {
public:
    explicit Writer(char* start)
        : at(start)
    {
    }

    // Size counts the closing zero of the literal, which must not get into the text.
    template <std::size_t Size> Writer& raw(const char (&letters)[Size])
    {
        std::memcpy(at, letters, Size - 1);
        at += Size - 1;
        return *this;
    }

    Writer& copy(std::string_view letters)
    {
        at = std::ranges::copy(letters, at).out;
        return *this;
    }

    // One digit is by far the simplest case and skips to_chars. Its result needs no check for
    // failure, as an int takes 11 letters at most, sign included, and 24 are offered.
    Writer& whole(int value)
    {
        if (value >= 0 && value < 10)
            *at++ = char('0' + value);
        else
            at = std::to_chars(at, at + longestNumber, value).ptr;
        return *this;
    }

    Writer& number(double value)
    {
        constexpr double few = 1e6;
        // The range is tested before int(value), which would be undefined for a huge number. 12.0
        // goes out as 12, while 12.5, negative numbers and NaN take the slower way through
        // text::number.
        const bool small = value >= 0 && value < few && value == int(value);
        return small ? whole(int(value)) : copy(text::number(value));
    }

    // Puts a comma after each item and then steps back, so that the closing bracket overwrites the
    // last one. An empty list has no comma to take back, and stepping back there would eat the
    // opening bracket.
    template <class List, class Write> Writer& list(const List& items, const Write& write)
    {
        *at++ = '[';
        for (const auto& item : items) {
            write(item);
            *at++ = ',';
        }
        at -= !items.empty();
        *at++ = ']';
        return *this;
    }

    static constexpr std::size_t longestNumber = 24;
    // The next free place. Functions outside move it too, to take back a trailing comma or to put
    // down single letters.
    char* at;
};

// Gathers the text in pieces, so that neither the whole of it is cleared before, nor every letter is
// appended by itself.
class ReportText {
public:
    explicit ReportText(std::size_t expected) { text.reserve(expected); }

    // `write` gets a Writer with room for so many letters.
    template <class Write> ReportText& piece(std::size_t most, const Write& write)
    {
        // The buffer only grows, so later pieces reuse it without clearing it again.
        if (buffer.size() < most)
            buffer.resize(most);
        Writer writer(buffer.data());
        write(writer);
        // Only the letters up to where the writer stopped count; the rest of the buffer is left
        // over from earlier pieces or unused.
        text.append(buffer.data(), writer.at);
        return *this;
    }

    ReportText& copy(std::string_view letters)
    {
        text += letters;
        return *this;
    }

    // For teams 1 and 2.
    ReportText& values(std::string_view name, const std::array<Value, 2>& pair)
    {
        return copy(name).copy("[").copy(json::write(pair[0])).copy(",").copy(json::write(pair[1])).copy("]");
    }

    // For text that has been read as JSON, and so has no damaged characters.
    ReportText& quoted(std::string_view sound);

    // Moves the text out, so it has to be the last call.
    std::string take() { return std::move(text); }

private:
    std::string text;
    std::vector<char> buffer;
};

// Eight letters at a time: how many stand before the first that needs a backslash.
std::size_t plainLetters(std::uint64_t letters)
{
    // The first letter in memory has to be the lowest byte of the word, because the search below
    // starts from the lowest bit.
    static_assert(std::endian::native == std::endian::little);
    constexpr std::uint64_t ones = 0x0101010101010101;
    constexpr std::uint64_t highest = ones * 0x80;
    // Sets the highest bit of a byte that is zero. A borrow can also mark the byte above a zero
    // one wrongly, but never one below the first hit, and only the first hit is used.
    const auto zeros = [](std::uint64_t word) { return (word - ones) & ~word; };
    // XOR turns a quote or backslash into a zero byte. The third part marks letters below the
    // space; `& ~letters` keeps bytes from 0x80 on out of it, so UTF-8 passes as plain.
    const std::uint64_t special
        = (zeros(letters ^ ones * '"') | zeros(letters ^ ones * '\\') | ((letters - ones * ' ') & ~letters))
        & highest;
    // A quote as the third letter sets bit 23, and 23 / 8 gives 2 plain letters before it. With
    // nothing marked, countr_zero gives 64 and the answer is 8.
    return std::size_t(std::countr_zero(special)) / 8;
}

void escape(Writer& out, char letter)
{
    constexpr std::string_view digits = "0123456789abcdef";
    // Where char is signed, bytes from 0x80 on are negative and would pass for control characters
    // without this cast.
    const auto code = static_cast<unsigned char>(letter);
    if (code < ' ') {
        out.raw("\\u00");
        *out.at++ = digits[code / 16u];
        *out.at++ = digits[code % 16u];
        return;
    }
    if (letter == '"' || letter == '\\')
        *out.at++ = '\\';
    *out.at++ = letter;
}

ReportText& ReportText::quoted(std::string_view sound)
{
    // Portions keep the buffer at 256 * 6 = 1536 letters however long the text is. A cut may fall
    // anywhere, even inside a UTF-8 character, since each byte is escaped or copied by itself.
    constexpr std::size_t portion = 256;
    constexpr std::size_t longest = 6; // of an escaped letter
    copy("\"");
    for (; !sound.empty(); sound.remove_prefix(std::min(portion, sound.size())))
        piece(portion * longest, [letters = sound.substr(0, portion)](Writer& out) {
            std::size_t place = 0;
            for (std::uint64_t next; place + sizeof next <= letters.size();) {
                std::memcpy(&next, letters.data() + place, sizeof next);
                // Copies all eight letters before it is known how many are plain. `out.at` then
                // moves past the plain ones only, so whatever comes next overwrites the others.
                // For ab"cdefg that is 2, then the quote is escaped and the next round starts at
                // c.
                std::memcpy(out.at, &next, sizeof next);
                const std::size_t plain = plainLetters(next);
                out.at += plain;
                place += plain;
                if (plain < sizeof next)
                    escape(out, letters[place++]);
            }
            // Fewer than eight letters are left, too few to load a whole word.
            for (; place < letters.size(); ++place)
                escape(out, letters[place]);
        });
    return copy("\"");
}

// The fixed text of a player takes 60 letters, which leaves 140 for his numbers.
constexpr std::size_t playerLength = 200;

void writePlayer(Writer& out, const ReportPlayer& player)
{
    out.raw(R"({"player_id":)").whole(player.playerId);
    out.raw(R"(,"energy":)").number(player.energy);
    out.raw(R"(,"max_energy":)").number(player.maxEnergy);
    out.raw(R"(,"activeSkill":[)");
    player.skillId ? out.whole(*player.skillId) : out.raw("null");
    out.raw(",");
    player.skillLevel ? out.number(*player.skillLevel) : out.raw("null");
    out.raw(",0,0]}");
}

void writeTrigger(Writer& out, const PassiveTrigger& trigger)
{
    out.raw("[").whole(trigger.team).raw(",").whole(trigger.slot).raw(",");
    out.whole(trigger.skillId).raw("],");
}

// Groups the triggers by event, as in {"3":[...],"1":[...]}. Events 3, 1, 3 give that order: keys
// by first firing, and both triggers of 3 together. With no triggers it is an empty list, not an
// empty object.
void writePassiveSkills(Writer& out, const ShortList<PassiveTrigger, 4>& triggers)
{
    if (triggers.empty()) {
        out.raw("[]");
        return;
    }
    out.raw("{");
    // Events are counted from 1, hence the extra place. An event above eventCount would write past
    // the end.
    std::array<bool, eventCount + 1> listed{};
    for (const PassiveTrigger& opener : triggers) {
        if (std::exchange(listed[std::size_t(opener.event)], true))
            continue;
        out.raw("\"").whole(opener.event).raw("\":[");
        for (const PassiveTrigger& trigger : triggers)
            if (trigger.event == opener.event)
                writeTrigger(out, trigger);
        // Takes back the comma that writeTrigger leaves; there is one for sure, as the opener
        // itself is among those written.
        --out.at;
        out.raw("],");
    }
    --out.at;
    out.raw("}");
}

void writeCast(Writer& out, const ActiveCast& cast)
{
    out.raw(R"({"pos":)").whole(cast.pos).raw(R"(,"skill_id":)").whole(cast.skillId);
    if (cast.manuel)
        out.raw(R"(,"manuel":true)");
    out.raw("}");
}

void writePairs(Writer& out, const Pairs& pairs)
{
    out.list(pairs,
        [&](const Substitution& pair) { out.raw("[").whole(pair.out).raw(",").whole(pair.in).raw("]"); });
}

// An upper bound, which writeTurn relies on. The longest cast takes 56 letters and a comma, a
// trigger with its own event key no more than that. A new field in writeTurn has to fit into
// `fields`, or that has to grow.
std::size_t turnLength(const TurnRecord& turn)
{
    constexpr std::size_t fields = 400;
    constexpr std::size_t item = 80; // a cast, a talent or a substitution
    const ActiveCasts& casts = turn.activeSkillTriggered;
    const std::size_t pairs = turn.subs ? (*turn.subs)[0].size() + (*turn.subs)[1].size() : 0;
    return fields + item * (turn.skillTriggered.size() + casts[0].size() + casts[1].size() + pairs);
}

void writeTurn(Writer& out, const TurnRecord& turn)
{
    out.raw(R"({"turn_cnt":)").whole(turn.turnCnt);
    out.raw(R"(,"pos":)").whole(turn.pos);
    out.raw(R"(,"runoff":)").whole(turn.runoff);
    out.raw(R"(,"exp_score":)").whole(turn.expScore);
    out.raw(R"(,"score":)").whole(turn.score);
    out.raw(R"(,"fail_id":)").whole(int(turn.failId));
    out.raw(R"(,"fail_rel_pos":)").whole(turn.failRelPos);
    if (turn.expScore2)
        out.raw(R"(,"exp_score2":)").whole(*turn.expScore2);
    if (turn.failRelPos2)
        out.raw(R"(,"fail_rel_pos2":)").whole(*turn.failRelPos2);
    out.raw(R"(,"skill_triggered":)");
    writePassiveSkills(out, turn.skillTriggered);
    out.raw(R"(,"activeSkill_triggered":)");
    out.list(turn.activeSkillTriggered,
        [&](const auto& casts) { out.list(casts, [&](const ActiveCast& cast) { writeCast(out, cast); }); });
    if (turn.subs) {
        out.raw(R"(,"subs":)");
        out.list(*turn.subs, [&](const Pairs& pairs) { writePairs(out, pairs); });
    }
    out.raw("}");
}

int readInt(const Value& record, std::string_view field)
{
    return record[field].integer();
}

// Keeps a missing field apart from a 0, so that writeTurn leaves it out again.
std::optional<int> readOptional(const Value& record, std::string_view field)
{
    return record.has(field) ? std::optional(readInt(record, field)) : std::nullopt;
}

ReportPlayer readPlayer(const Value& player)
{
    const Value skill = player["activeSkill"];
    ReportPlayer read;
    read.playerId = readInt(player, "player_id");
    read.energy = player["energy"].number();
    read.maxEnergy = player["max_energy"].number();
    // Id and level are looked at separately: a null for either stays empty and is written as null
    // again.
    if (!skill.at(1).isNone())
        read.skillId = skill.at(1).integer();
    if (!skill.at(2).isNone())
        read.skillLevel = skill.at(2).number();
    return read;
}

TurnRecord readTurn(const Value& turn)
{
    TurnRecord read;
    read.turnCnt = readInt(turn, "turn_cnt");
    read.pos = readInt(turn, "pos");
    read.runoff = readInt(turn, "runoff");
    read.expScore = readInt(turn, "exp_score");
    read.score = readInt(turn, "score");
    // Numbers outside the enum are pulled to its nearest end: -1 becomes none, 9 becomes
    // defensiveRebound.
    read.failId = static_cast<FailId>(std::clamp(readInt(turn, "fail_id"), 0, 4));
    read.failRelPos = readInt(turn, "fail_rel_pos");
    read.expScore2 = readOptional(turn, "exp_score2");
    read.failRelPos2 = readOptional(turn, "fail_rel_pos2");
    // The order within an event survives, but not that between events: 3, 1, 3 comes back with
    // both 3s side by side. Events out of range are dropped, which writePassiveSkills depends on
    // for its array.
    for (const auto& [name, triggers] : turn["skill_triggered"].fields()) {
        const int event = Value(name).integer();
        if (event >= 1 && event <= eventCount)
            for (const Value& trigger : triggers)
                read.skillTriggered.push_back(
                    {event, trigger.at(1).integer(), trigger.at(2).integer(), trigger.at(3).integer()});
    }
    // Has to exist before the loop stores pairs through it. Two empty lists still count as
    // present, so they are written again.
    if (turn.has("subs"))
        read.subs.emplace();
    for (std::size_t team = 0; team < 2; ++team) {
        for (const Value& cast : turn["activeSkill_triggered"].at(team + 1))
            read.activeSkillTriggered[team].push_back(
                {readInt(cast, "pos"), readInt(cast, "skill_id"), cast["manuel"].truth()});
        for (const Value& pair : turn["subs"].at(team + 1))
            (*read.subs)[team].push_back({pair.at(1).integer(), pair.at(2).integer()});
    }
    return read;
}

}

std::string writeReport(const MatchReport& report)
{
    constexpr std::size_t usualTurn = 270;
    // Only a guess to save reallocations: escaping makes the input data longer, by one letter for
    // each quote.
    ReportText out(report.inputData.size() * 3 / 2 + (report.turns.size() + 20) * usualTurn);
    out.copy(R"({"report_players":)");
    const std::size_t players = report.reportPlayers[0].size() + report.reportPlayers[1].size();
    // The room of one more player is for the brackets and commas around the lists.
    out.piece((players + 1) * playerLength, [&](Writer& lists) {
        lists.list(report.reportPlayers, [&](const std::vector<ReportPlayer>& team) {
            lists.list(team, [&](const ReportPlayer& player) { writePlayer(lists, player); });
        });
    });
    out.values(R"(,"team_ids":)", report.teamIds).values(R"(,"team_names":)", report.teamNames);
    out.values(R"(,"tactics":)", report.tactics).values(R"(,"junshiSkills":)", report.junshiSkills);
    out.piece(playerLength, [&](Writer& line) {
        line.raw(R"(,"attack_team_index":)").whole(report.attackTeamIndex);
        line.raw(R"(,"scores":)").list(report.scores, [&](int score) { line.whole(score); });
    });
    out.copy(R"(,"turns":[)");
    for (const TurnRecord& turn : report.turns)
        out.piece(turnLength(turn), [&](Writer& line) {
            // The comma goes in front here, because a finished piece is already appended and the
            // next writer can't step back over it.
            if (&turn != report.turns.data())
                line.raw(",");
            writeTurn(line, turn);
        });
    out.copy(R"(],"str_input_data":)").quoted(report.inputData);
    out.copy(R"(,"input_randome_seed":)").copy(text::number(report.seed)).copy("}");
    return out.take();
}

MatchReport readReport(const Value& report)
{
    MatchReport read;
    // Teams are 0 and 1 in the arrays but 1 and 2 in the report's lists, hence `team + 1`.
    for (std::size_t team = 0; team < 2; ++team) {
        for (const Value& player : report["report_players"].at(team + 1))
            read.reportPlayers[team].push_back(readPlayer(player));
        read.teamIds[team] = report["team_ids"].at(team + 1);
        read.teamNames[team] = report["team_names"].at(team + 1);
        read.tactics[team] = report["tactics"].at(team + 1);
        read.junshiSkills[team] = report["junshiSkills"].at(team + 1);
        read.scores[team] = report["scores"].at(team + 1).integer();
    }
    read.attackTeamIndex = readInt(report, "attack_team_index");
    for (const Value& turn : report["turns"])
        read.turns.push_back(readTurn(turn));
    read.inputData = report["str_input_data"].text();
    read.seed = report["input_randome_seed"].number();
    return read;
}

}
