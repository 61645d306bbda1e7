/*
 * Turns the server's rows into finished texts and hands them out one at a time as they fall due.
 * plan() fills the queue, and next() takes the earliest notice and moves it on by its interval
 * until no showings are left. skipUntil() does the same moving in bulk, without showing anything.
 */
#include "hub/town/notices.h"

#include <algorithm>
#include <cmath>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/alert_layer.h"

namespace {

// The last piece is the player whom the notice is about. What users have named themselves colours nothing.
std::string shownPiece(const std::string& piece, bool isPlayer)
{
    const Value player = isPlayer ? global_data::player_data[piece] : Value();
    return player ? "[fdc300]" + cAlertLayer::plainText(player["name"].text()) + "[-]"
                  : cAlertLayer::plainText(piece);
}

// Pieces are parted by commas. Somebody's name may have some, too: it stands first.
std::vector<std::string> piecesOf(const Value& context, const std::string& format)
{
    // With two places in the format, "A,B,10" is split into three pieces, and the first two are
    // joined again to "A,B" and "10".
    std::vector<std::string> pieces = text::split(context.text(), ",");
    std::size_t places = 0;
    while (format.find("$" + std::to_string(places + 1)) != std::string::npos)
        ++places;
    while (places >= 2 && pieces.size() > places) {
        pieces[0] += "," + pieces[1];
        pieces.erase(pieces.begin() + 1);
    }
    return pieces;
}

std::string textOf(const Value& row)
{
    const std::string context = row["context"].text();
    const Value format = global_data::notice[row["format_id"]];
    // Without a format the context itself is the text.
    if (!format)
        return context;
    std::vector<std::string> pieces = piecesOf(row["context"], format["text"].text());
    for (std::string& piece : pieces)
        piece = shownPiece(piece, &piece == &pieces.back());
    return text::insert(format["text"].text(), pieces);
}

}

void Notices::plan(const Value& rows, double now)
{
    for (const Value& row : rows) {
        const double interval = row["interval"].number();
        // From 100 to 3700 at an interval of 1000 there are 3 showings. Without a positive
        // interval there are none, which also keeps skipUntil() from dividing by zero.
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
        // Due at 100, every 60, now 230: 3 are missed and the next is due at 280. One that is due
        // right now is kept.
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
    // Copied first, since erasing ends the life of the notice it belongs to.
    const std::string text = first->text;
    first->due += first->interval;
    if (--first->times < 1)
        planned.erase(first);
    return text;
}
