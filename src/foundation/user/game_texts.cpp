/*
 * Turns raw values into what the user reads: seconds into clock strings, times into dates, codes
 * into position names, and table rows into filled-in sentences. Nothing is remembered between
 * calls. The names of a card's positions are put together from single ones, and the check of an
 * email address splits it at the @ and judges each half by rules of its own.
 */
#include "foundation/user/game_texts.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/clock.h"
#include "core/log.h"
#include "core/text.h"
#include "foundation/data/global_data.h"

namespace {

constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

bool isUserPart(std::string_view text)
{
    // all_of holds for an empty text, so that one has to be refused apart.
    return !text.empty() && std::ranges::all_of(text, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'
            || c == '.';
    });
}

bool isDomain(std::string_view text)
{
    const auto dots = std::ranges::count(text, '.');
    return dots >= 1 && dots <= 3 && !text.starts_with('.') && !text.ends_with('.')
        && text.find("..") == std::string_view::npos && text.find('@') == std::string_view::npos;
}

}

namespace Global_Config {

// `hours` wins over `days`, and the largest unit shown isn't cut: 90061 seconds are "25:01:01"
// with hours, "1天01:01:01" with days and "1501:01" with neither.
std::string getTimerShow(const Value& seconds, bool hours, bool days)
{
    const double all = seconds.number();
    const auto whole = [all](double unit) { return std::trunc(all / unit); };
    const auto rest = [all](double unit) { return std::fmod(all, unit); };
    const auto inHour = [&] { return std::trunc(rest(hour) / minute); };
    if (hours)
        return text::format("%02d:%02d:%02d", {whole(hour), inHour(), rest(minute)});
    if (days)
        return text::format(
            "%d天%02d:%02d:%02d", {whole(day), std::trunc(rest(day) / hour), inHour(), rest(minute)});
    return text::format("%02d:%02d", {whole(minute), rest(minute)});
}

std::string gameText(std::string_view row, std::initializer_list<Value> values)
{
    const Value sentence = global_data::game_text[row]["TEXT"];
    if (sentence.isNone())
        errors::report("game_text lacks " + std::string(row));
    return text::format(sentence.text(), values);
}

std::string dayOf(const Value& time)
{
    const clocks::Date date = clocks::date(std::int64_t(time.number()), clocks::Zone::device);
    return text::format("%02d-%02d-%d", {date.month, date.day, date.year});
}

std::string positionName(const Value& position)
{
    return global_data::posCstr[position]["pos_c"].text();
}

std::string positionNames(const Value& card)
{
    const std::string second = positionName(card["position2"]);
    return positionName(card["position"]) + (second.empty() ? "" : "/" + second);
}

std::string_view getUserOccupationText(const Value& position)
{
    // The index is the code: "3" gives 小前, "6" gives nothing. The returned views point to
    // literals, so they outlast this array.
    constexpr std::array<std::string_view, 6> names{"通用", "中锋", "大前", "小前", "分卫", "控卫"};
    for (std::size_t code = 0; code < names.size(); ++code)
        if (position.text() == std::to_string(code))
            return names[code];
    return "";
}

bool isRightEmail(std::string_view text)
{
    constexpr std::size_t shortest = 6;
    const std::size_t at = text.find('@');
    return text.size() >= shortest && at != std::string_view::npos && isUserPart(text.substr(0, at))
        && isDomain(text.substr(at + 1));
}

std::vector<std::string> splitString(std::string_view text, char separator)
{
    const auto parts = text::split(text, {&separator, 1});
    return {parts.begin(), parts.end()};
}

}
