/*
 * Turns the kept answer to the log request into a list of dated sentences. The constructor sorts
 * the entries, fillRow() writes each one, and the rows are then stacked with the oldest at the
 * bottom. The sentence comes from a table pattern chosen by log_type, with the names put in as
 * coloured markup.
 */
#include "guild/board/guild_log_layer.h"

#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "guild/board/history.h"
#include "guild/guild.h"

namespace {

constexpr double overlap = 40; // of the rows, in points
constexpr Colour sentenceColour{253, 195, 0};

std::string marked(const Value& name)
{
    // Only the name goes through plainText; the colour tags are added afterwards so that they
    // still work as markup.
    return " [FFFFFF]" + cAlertLayer::plainText(name.text("anonymous")) + "[-] ";
}

// The kind of event names a sentence with room for who did it, and mostly for whom it concerned.
std::string sentenceOf(const Value& entry)
{
    const std::string pattern = global_data::game_text[entry["log_type"]]["TEXT"].text();
    // Splitting gives one piece more than there are places: "a%sb%sc" has 3 pieces and so takes 2
    // names. A pattern with no place is shown as it stands.
    switch (text::split(std::string_view(pattern), "%s").size() - 1) {
    case 1:
        return text::format(pattern, {marked(entry["name"])});
    case 2:
        return text::format(pattern, {marked(entry["name"]), marked(entry["passivity_name"])});
    default:
        return pattern;
    }
}

void fillRow(Widget& row, const Value& entry)
{
    const clocks::Date date = clocks::date(std::int64_t(entry["log_time"].number()), clocks::Zone::server);
    row.get<Widget>("Label_16").setText(text::format("%02d月%02d日", {date.month, date.day}));
    row.get<Widget>("Label_Time").setText(text::format("%02d:%02d", {date.hour, date.minute}));
    row.get<Widget>("Label_Thing").setVisible(false);
    auto& pattern = row.get<TextLabel>("Label_Person");
    pattern.setVisible(false);
    const auto sentence = cAlertLayer::richLable(pattern, sentenceOf(entry), sentenceColour);
    // Taking off the bounds brings the left edge and the vertical middle to the label's position:
    // with top 20 and bottom 0 the node goes 10 lower.
    sentence.node->setPosition( // it begins where the label does
        pattern.position() - Vec2{sentence.left, (sentence.top + sentence.bottom) / 2});
    pattern.parent()->add(sentence.node);
}

}

GuildLogLayer::GuildLogLayer()
    : BasicLayer("JRV_Union_Daily.json")
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    auto& list = get<ScrollView>("ScrollView");
    const Value log = SceneManager::getKeepData("association.GetAssociationLogRes")["association_log"];
    guild::showRows(list, "JRV_Union_Daily_ScrollView.json", guild::oldestFirst(log, "log_time"), fillRow);
    guild::stackRows(list, -overlap);
}
