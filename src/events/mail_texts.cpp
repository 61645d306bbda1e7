#include "events/mail_texts.h"

#include <array>
#include <vector>

#include "core/text.h"
#include "foundation/data/global_data.h"

namespace {

using Arguments = std::vector<std::string>;

struct Template {
    Value row; // nothing for mails that somebody has written
    std::string id;
    Arguments arguments;
};

Template templateOf(const Value& mail)
{
    if (mail["mail_type"] != Value("kMailNeedConv"))
        return {};
    Arguments parts = text::split(mail["mail_title"].text(), "|");
    const std::string id = parts.front();
    parts.erase(parts.begin());
    return {global_data::mail[id], id, std::move(parts)};
}

// --- results of the quiz. Two teams and a kind of bet are numbers. Those beyond the last club or kind are
// about something else than a match, and further arguments say what.

constexpr std::array<std::string_view, 2> quizResults{"10016", "10017"};
constexpr double lastClub = 30, lastKind = 4;

struct QuizNumber {
    double last;
    const Value& table;
    std::string_view column;
};
const std::array<QuizNumber, 3> quizNumbers{{
    {lastClub, global_data::select_star, "CLUB"},
    {lastClub, global_data::select_star, "CLUB"},
    {lastKind, global_data::quiz_type, "quiz_type"},
}};

double numberAt(const Arguments& arguments, std::size_t place)
{
    return place < arguments.size() ? Value(arguments[place]).number() : 0;
}

bool isAboutMatch(const Arguments& arguments)
{
    return numberAt(arguments, 0) <= lastClub && numberAt(arguments, 2) <= lastClub;
}

// What has no name stays as it came.
Arguments named(const Arguments& arguments)
{
    Arguments names = arguments;
    for (std::size_t place = 0; place < quizNumbers.size() && place < names.size(); ++place) {
        const auto& [last, table, column] = quizNumbers[place];
        const double number = numberAt(arguments, place);
        const std::size_t words = place + quizNumbers.size();
        if (number <= last)
            names[place] = table[number][column].text(arguments[place]);
        else if (words < arguments.size())
            names[place] = arguments[words];
    }
    return names;
}

std::string quizResult(std::string pattern, const Arguments& arguments)
{
    if (!isAboutMatch(arguments))
        pattern = text::replace(text::replace(pattern, "对阵", "或"), "比赛", "竞猜");
    return text::insert(pattern, named(arguments));
}

}

std::string mail_texts::title(const Value& mail)
{
    const auto [row, id, arguments] = templateOf(mail);
    if (!row)
        return mail["mail_title"].text();
    return text::insert(row["title"].text(), {arguments.begin(), arguments.begin() + !arguments.empty()});
}

std::string mail_texts::text(const Value& mail)
{
    const auto [row, id, arguments] = templateOf(mail);
    if (!row)
        return mail["mail_content"].text();
    const std::string pattern = row["text"].text();
    const bool isQuizResult = id == quizResults[0] || id == quizResults[1];
    return isQuizResult ? quizResult(pattern, arguments) : text::insert(pattern, arguments);
}
