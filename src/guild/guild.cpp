/*
 * Gives the guild's screens their common data, drawing and checks of input. The readers fetch the
 * kept replies anew on each call and ranked, self and isUser build on them, so no state is held
 * here. The show functions write such records into widgets, which the caller's layout must contain
 * under the names used. nameIn and illegalChech work on the edit box itself, so the user sees what
 * cleaning has left.
 */
#include "guild/guild.h"

#include <array>

#include "core/files.h"
#include "core/names.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/written_text.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"

namespace {

// Weight of one step in position. It must stay greater than any level, or a high level would
// outrank a higher role.
constexpr double aboveLevels = 1 << 24;
constexpr std::array<std::string_view, 4> roleNames{"未批准", "会员", "官员", "主席"}; // by position
constexpr Colour ownName{239, 163, 50}, otherName{};
constexpr double ownOutline = 2; // points; carries the colour on the blue row
constexpr double inputSize = 24, inputMargin = 12;

std::string signPicture(guild::SignPart part, int index)
{
    return text::format(part == guild::SignPart::logo ? "Icon-Ball-Society-Logo-%d-ip.png"
                                                      : "Icon-Ball-Society-%d-Background-ip.png",
        {index});
}

// One number that sorts by role first and level second. An officer at level 5 gets 2 * 16777216 +
// 5 = 33554437 and comes before a member at level 90 with 16777306.
double rankOf(const Value& member)
{
    return member["position"].number() * aboveLevels + member["player_lv"].number();
}

}

namespace guild {

Value brief()
{
    return kept::guildBrief();
}

Value members()
{
    // Before the reply has come there is nothing to read, and a fresh empty list lets callers
    // loop, sort and count without a check.
    const Value all = SceneManager::getKeepData("association.GetAssociationRes")["association_player"];
    return all ? all : Value::list();
}

Value ranked()
{
    return mylib::sorted(members(), [](const Value& a, const Value& b) { return rankOf(a) > rankOf(b); });
}

Value self()
{
    // The guild ids are compared first, because the kept list may still contain a user who has
    // left.
    const Value user = kept::userInfo();
    return user["guild_id"] == brief()["association_id"]
        ? Global_Config::getTableCell(members(), "member_id", user["user_id"])
        : Value();
}

bool isUser(const Value& member)
{
    return member["member_id"] == kept::userInfo()["user_id"];
}

std::string_view roleName(const Value& member)
{
    // A negative position turns into a huge unsigned number, so the one comparison below catches
    // both ends of the range.
    const auto position = std::size_t(member["position"].integer());
    return position < roleNames.size() ? roleNames[position] : "";
}

void showMemberName(TextLabel& label, const Value& member)
{
    // Colour and outline are set in both cases, so a label that showed the user before loses his
    // marking when it gets another member.
    TextStyle style = label.style();
    style.colour = isUser(member) ? ownName : otherName;
    style.outline = isUser(member) ? ownOutline : 0;
    label.setStyle(style);
    label.setText(member["name"].text());
}

void showRows(ScrollView& list, std::string_view layout, const Value& records,
    const std::function<void(Widget& row, const Value& record)>& fill, double gap)
{
    // The layout is fetched once and cloned for each record. Rows are filled in the order of the
    // records, and all of them before the return, so fill may count or refer to the caller's
    // locals. Lining up comes last, when all rows are in the list; a negative gap makes them
    // overlap.
    list.removeChildren();
    const std::shared_ptr<Widget> pattern = layouts::get(layout);
    for (const Value& record : records) {
        const std::shared_ptr<Widget> row = pattern->clone();
        fill(*row, record);
        list.add(row);
    }
    list.lineUp(gap);
}

std::string nameOf(const Value& brief)
{
    return brief["name"].text("unknown");
}

std::string manifestoOf(const Value& brief)
{
    return brief["manifesto"].text("无联盟宣言");
}

std::string headCount(const Value& brief)
{
    return text::format("%2d/%2d", {brief["cur_number"].number(), brief["max_number"].number()});
}

void showFigures(const Node& card, const Value& brief)
{
    // A level's own row holds the experience needed for the next level. Where that isn't above 0,
    // "MAX" stands after the slash instead.
    const double level = brief["lv"].number(1);
    const Value nextLevel = global_data::guild_guild[level]["level_exp"];
    card.get<Widget>("Union_Level_Num").setText(text::format("Lv.%d", {level}));
    card.get<Widget>("Union_Exper_Num")
        .setText(text::number(brief["exp"].number()) + "/"
            + (nextLevel.number() > 0 ? text::number(nextLevel.number()) : "MAX"));
    card.get<Widget>("Union_Member_Num").setText(headCount(brief));
    card.get<Widget>("Union_Num").setText(text::format("%d", {brief["activeness"].number()}));
}

void showSign(const Node& place, const Value& logo, const Value& colour)
{
    const auto show = [&place](std::string_view image, SignPart part, const Value& index) {
        // A missing index counts as 1, and an index without a picture falls back to picture 1,
        // which therefore has to exist for both parts.
        const std::string picture = signPicture(part, index.integer(1));
        place.get<Image>(image).setPicture(
            files::exists(picture) ? picture : signPicture(part, 1), From::file);
    };
    show("Union_Logo", SignPart::logo, logo);
    show("Color", SignPart::colour, colour);
}

// Looks for the next file instead of knowing a count, so the pictures must be numbered without
// gaps. With pictures 1 to 5, 4 leads to 5, and 5 leads to 1 because there is no 6.
int nextSign(SignPart part, int index)
{
    return files::exists(signPicture(part, index + 1)) ? index + 1 : 1;
}

// The layout shows where the user types; the box takes the place of its label.
EditBox& addInput(Widget& field, std::string_view label, std::string_view placeholder)
{
    field.get<Widget>(label).setVisible(false);
    // The margin is left free on both sides: a field 200 wide gets a box of 176 that starts at 12.
    const auto [width, height] = field.size();
    const auto box = mylib::createEditBox({width - 2 * inputMargin, height}, {inputMargin, height / 2},
        {.fontSize = inputSize, .colour = {255, 255, 255}, .placeholder = std::string(placeholder)});
    field.add(box);
    return *box;
}

std::optional<std::string> nameIn(EditBox& box)
{
    // Blanks are taken out before the comparison below, so they alone don't make a name fail. "Red
    // Fox" is cleaned to "RedFox", equals name and is accepted; if cleaning changes more than
    // blanks, the texts differ and the caller gets none.
    const std::string name = names::withoutBlanks(box.text());
    if (name.empty()) {
        tips_layer::createFadeTips(Global_Config::gameText("GUILD_NAME_CANT_BE_EMPTY"));
        return {};
    }
    sceneNoGuild::illegalChech(box);
    return box.text() == name ? std::optional(name) : std::nullopt;
}

}

void sceneNoGuild::illegalChech(EditBox& box, int limit, std::string_view label)
{
    // The label opens the messages and also decides about blanks: any label other than the
    // manifesto's has them removed.
    const std::string subject(label), forbidden = subject + "含有敏感词", tooLong = subject + "太长";
    cleanWriting(box,
        {.limit = limit,
            .forbiddenWord = forbidden,
            .tooLong = tooLong,
            .strangeSign = "不能使用特殊符号",
            .keepsBlanks = label == "联盟宣言"});
}
