// Small helpers that screens of every kind call: file names, texts, tables, and sprites of single frames.
#include <algorithm>
#include <cctype>
#include <cmath>
#include <limits>

#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/random.h"
#include "core/text.h"
#include "engine/sheets.h"
#include "foundation/data/global_data.h"
#include "foundation/global_config.h"
#include "foundation/icon_manager.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"

namespace {

// Only the file names use this size: with it initData builds the suffix "_2048x1536".
constexpr Size layoutSize{2048, 1536};
constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

// The suffix lives inside a function so that it exists from its first use, whichever file's
// start-up code asks first. Empty means that initData hasn't built it yet.
std::string& suffix()
{
    static std::string suffix;
    return suffix;
}

// This cuts and doesn't round: "12.7" gives "12". Without a dot, find returns npos and substr
// keeps the whole text.
std::string beforeDot(const std::string& number)
{
    return number.substr(0, number.find('.'));
}

// The test for emptiness is needed because all_of is true for an empty range, so "@site.com" would
// pass without it.
bool isUserPart(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'
            || c == '.';
    });
}

// The caller splits at the first "@", so a second one ends up in this part and is refused here.
// "mail.site.com" passes with two dots; "site" has none and fails.
bool isDomain(std::string_view text)
{
    const auto dots = std::ranges::count(text, '.');
    return dots >= 1 && dots <= 3 && !text.starts_with('.') && !text.ends_with('.')
        && text.find("..") == std::string_view::npos && text.find('@') == std::string_view::npos;
}

// Numbers may be written as texts. Long ids are 8 bytes, which are no number: they equal only themselves.
bool isSame(const Value& a, const Value& b)
{
    // NaN isn't equal even to itself. Two different values that are both no numbers therefore stay
    // different, where a default of 0 would make them match.
    constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
    return a == b || a.number(notANumber) == b.number(notANumber);
}

std::shared_ptr<Sprite> spriteFrom(std::string_view sheet, std::string_view frame)
{
    // The sheet has to be loaded first, because the sprite is then created from a frame by its
    // name alone.
    sheets::load(sheet);
    return Sprite::create(frame, From::frame);
}

std::shared_ptr<Sprite> spriteOf(const IconManager::SheetPicture& picture)
{
    return spriteFrom(picture.sheet, picture.frame);
}

}

namespace Global_Config {

void install()
{
    chance::seed(std::uint64_t(clocks::now()));
    // The lambda passes only the id, so the defaults of isModeUnLock hold here: a locked mode
    // shows its toast, in the mode's own words.
    SceneManager::hooks().isModeUnLock = [](int id) { return isModeUnLock(id); };
}

void initData()
{
    // The text is built once; later calls find it filled and change nothing.
    if (suffix().empty())
        suffix() = text::format("_%dx%d", {layoutSize.width, layoutSize.height});
}

const std::string& getJson_suffix()
{
    initData();
    return suffix();
}

std::string getFileNameWithSuffix(std::string_view layout)
{
    std::string name(layout);
    // The suffix goes before the first dot, so folder names in a layout's path must not have one.
    // A name without a dot gets it at the end: min turns npos into the length.
    return name.insert(std::min(name.find('.'), name.size()), getJson_suffix());
}

bool isFileExist(std::string_view path)
{
    return files::exists(path);
}

std::string getFileNameWithExist(std::string_view name, std::string_view otherwise)
{
    // Only `name` is looked up. `otherwise` comes back unchecked, even if there is no such file
    // either.
    return std::string(isFileExist(name) ? name : otherwise);
}

// `hours` wins when both flags are set. 3700 seconds give "61:40", or "01:01:40" with hours; 90061
// give "1天01:01:01" with days. Without `days` the largest unit isn't wrapped, so 90000 seconds
// with hours are "25:00:00".
std::string getTimerShow(const Value& seconds, bool hours, bool days)
{
    const double all = seconds.number();
    const auto whole = [all](double unit) { return std::trunc(all / unit); };
    const auto rest = [all](double unit) { return std::fmod(all, unit); };
    // The minutes within the current hour: 3700 leaves 100 seconds after the full hour, which is 1
    // whole minute.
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
    // A missing row is only reported; the function goes on and still returns a text.
    if (sentence.isNone())
        errors::report("game_text lacks " + std::string(row));
    return text::format(sentence.text(), values);
}

std::string dayOf(const Value& time)
{
    const clocks::Date date = clocks::date(std::int64_t(time.number()), clocks::Zone::device);
    return text::format("%02d-%02d-%d", {date.month, date.day, date.year});
}

std::string getIntFromFloat(const Value& a, const Value& b)
{
    return beforeDot(text::number(a.number() / b.number()));
}

std::string getIntPercent(const Value& a, const Value& b)
{
    // Multiplying before dividing keeps the decimals out of the way: 1 of 3 is 33.33, which is cut
    // to "33". If either value is missing the result is "0".
    return a.isNone() || b.isNone() ? "0" : beforeDot(text::number(a.number() * 100 / b.number()));
}

std::optional<int> findDotInString(const Value& value)
{
    const std::size_t dot = value.text().find('.');
    // find counts from 0, so "12.5" gives 2 there and 3 here.
    return dot == std::string::npos ? std::nullopt : std::optional(int(dot) + 1);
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
    // The place in the list is the code, from 0 to 5. Codes are compared as texts, so a position
    // stored as the text "1" finds the second name. Other values give an empty text.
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

std::shared_ptr<Label> getLabelOutLineWithStr(
    std::string_view text, Colour colour, double fontSize, const Node& place)
{
    auto label = mylib::LabelOutline(text, fontSize, colour, {0, 0, 0});
    // Only the position is taken from `place`; the label isn't added to it.
    label->setPosition(place.position());
    return label;
}

void showError(std::string_view text)
{
    mylib::showAlert(text);
}

int getTableLen(const Value& table)
{
    return int(table.size());
}

Value getTableCell(const Value& table, std::string_view field, const Value& wanted, bool wantKey)
{
    // Entries that are skipped are counted too, so `place` stays the entry's real position, from
    // 1. In a list that number is itself the key; for other tables keyAt turns it into one.
    std::size_t place = 0;
    for (const Value& entry : table) {
        ++place;
        if (!entry.has(field) || !isSame(entry[field], wanted))
            continue;
        if (!wantKey)
            return entry;
        return table.kind() == Value::Kind::list ? Value(place) : Value(table.keyAt(place));
    }
    return {};
}

std::vector<std::string> splitString(std::string_view text, char separator)
{
    // A single char has no closing zero, so the view is built with its length of 1.
    const auto parts = text::split(text, {&separator, 1});
    return {parts.begin(), parts.end()};
}

double getCurrentTimeInSecs()
{
    return double(clocks::microseconds()) / 1e6;
}

std::shared_ptr<Sprite> getPlayerTXSprite(int id)
{
    return spriteOf(IconManager::playerPortrait(id));
}

std::shared_ptr<Sprite> getEquipSprite(std::string_view frame)
{
    return spriteFrom("all_equipment_icon.plist", frame);
}

std::shared_ptr<Sprite> getItemSprite(std::string_view frame)
{
    return spriteFrom("all_item_icon.plist", frame);
}

std::shared_ptr<Sprite> getTianFuSprite(int id)
{
    return spriteOf(IconManager::talent(id));
}

std::shared_ptr<Sprite> getActiveSkillSprite(int id)
{
    return spriteOf(IconManager::generalSkill(id));
}

std::shared_ptr<Sprite> getJunShiJiSprite(int id)
{
    return spriteOf(IconManager::generalPortrait(id));
}

std::shared_ptr<Sprite> getTacticsSprite(int id)
{
    return spriteOf(IconManager::tactic(id));
}

Colour getColorWithQuality(int quality)
{
    // Here 1 is the best quality: orange, then violet, blue and green. Numbers outside 1 to 4 get
    // the default colour.
    constexpr std::array<Colour, 4> colours{{{255, 165, 0}, {148, 0, 211}, {67, 110, 238}, {0, 255, 0}}};
    return quality >= 1 && quality <= int(colours.size()) ? colours[std::size_t(quality) - 1] : Colour{};
}

}
