#include "hub/town/notices.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "core/text.h"
#include "foundation/alert_layer.h"
#include "foundation/data/global_data.h"

namespace {

// The last piece is the player whom the notice is about. What users have named themselves colours nothing.
std::string shownPiece(const std::string& piece, bool isPlayer)
{
    const Value player = isPlayer ? global_data::player_data[piece] : Value();
    return player ? "[fdc300]" + cAlertLayer::plainText(player["name"].text()) + "[-]"
                  : cAlertLayer::plainText(piece);
}

// "$1" stands for the first piece, and so on. All are put in at one go: a piece may hold a "$" itself.
std::string fillIn(const std::string& pattern, const std::vector<std::string>& pieces)
{
    std::string filled;
    for (std::size_t at = 0; at < pattern.size();) {
        std::size_t end = at + 1;
        while (pattern[at] == '$' && end < pattern.size()
            && std::isdigit(static_cast<unsigned char>(pattern[end])))
            ++end;
        const std::string_view part = std::string_view(pattern).substr(at, end - at);
        const auto number = std::size_t(Value(part.substr(1)).integer());
        if (number >= 1 && number <= pieces.size())
            filled += shownPiece(pieces[number - 1], number == pieces.size());
        else
            filled += part;
        at = end;
    }
    return filled;
}

std::string textOf(const Value& row)
{
    const std::string context = row["context"].text();
    const Value format = global_data::notice[row["format_id"]];
    return format ? fillIn(format["text"].text(), text::split(std::string(context), ",")) : context;
}

}

void Notices::plan(const Value& rows, double now)
{
    for (const Value& row : rows) {
        const double interval = row["interval"].number();
        const double times = interval > 0
            ? std::floor((row["end_time"].number() - row["start_time"].number()) / interval)
            : 0;
        if (times >= 1)
            planned.push_back({textOf(row), now, interval, times});
    }
}

void Notices::skipUntil(double now)
{
    for (Planned& notice : planned) {
        const double missed = std::max(0.0, std::ceil((now - notice.due) / notice.interval));
        notice.due += missed * notice.interval;
        notice.times -= missed;
    }
    std::erase_if(planned, [](const Planned& notice) { return notice.times < 1; });
}

std::optional<std::string> Notices::next(double now)
{
    const auto first = std::ranges::min_element(planned, {}, &Planned::due);
    if (first == planned.end() || first->due > now)
        return std::nullopt;
    const std::string text = first->text;
    first->due += first->interval;
    if (--first->times < 1)
        planned.erase(first);
    return text;
}
