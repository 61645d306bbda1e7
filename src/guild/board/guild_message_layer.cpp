/*
 * Shows the guild's messages and lets the user add one. The rows are built from the kept answer to
 * the list request, so post() asks for that list again before it redraws. A message whose request
 * failed stays in sent, with the number of equal ones before it, and showAnew() uses both to find
 * out whether it has arrived after all. The time of the last post is shared by all boards that are
 * opened in one run.
 */
#include "guild/board/guild_message_layer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/written_text.h"
#include "foundation/user/user_data.h"
#include "guild/board/history.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"

namespace {

constexpr std::string_view rowLayout = "JRV_Union_Message_ScrollView.json";
constexpr double rowGap = 5, textWidth = 600;
constexpr int longest = 70;        // Chinese characters
constexpr double betweenPosts = 5; // seconds

// By the steady clock, and beyond the board's life: closing it doesn't let the user write again sooner.
double lastPost = -std::numeric_limits<double>::infinity();

// All but the ground keeps to the row's top.
void grow(Widget& row, double height)
{
    auto& ground = row.get<Widget>("Slice9_Data_Information_Background");
    // Positions count from the bottom, so the parts move up by the whole growth to keep their
    // distance from the top. The ground grows too and moves only by its anchor's share: with
    // anchor 0.5 and 40 more height it rises by 20, and its lower edge stays where it was.
    for (const auto& part : row.children())
        part->setPosition(
            part->position() + Vec2{0, part.get() == &ground ? height * ground.anchor().y : height});
    for (Widget* const each : {&row, &ground})
        each->setSize({each->size().width, each->size().height + height});
}

void write(Widget& row, const std::string& message)
{
    auto& label = row.get<TextLabel>("Label_Message");
    label.setText(message);
    // The height of a single line has to be read before setBox() changes it. A text 1300 wide
    // gives 3 lines at a width of 600.
    const double line = label.size().height, lines = std::ceil(label.naturalWidth() / textWidth);
    if (lines <= 1)
        return;
    label.setBox({textWidth, 0}); // as high as it has to be
    // The layout already has room for one line, so that is taken off. For 3 lines of 20 the text
    // counts as at least 21 * 3 = 63 high, and the row grows by 43 or more.
    grow(row, std::max((line + 1) * lines, label.size().height) - line);
}

void fillRow(Widget& row, const Value& message)
{
    write(row, message["leave_message"].text());
    row.get<Widget>("Slice9_Background/Label").setText(message["player_lv"].text());
    row.get<Widget>("Label_Person").setText(message["name"].text());
    const auto dateOf = [](double time) { return clocks::date(std::int64_t(time), clocks::Zone::device); };
    const clocks::Date date = dateOf(message["leave_message_time"].number());
    if (date.year == dateOf(cUserData::serverNow()).year)
        row.get<Widget>("Label_Time")
            .setText(text::format("%2d月%2d日%02d:%02d", {date.month, date.day, date.hour, date.minute}));
}

Value messages()
{
    const Value board = SceneManager::getKeepData("association.GetLeaveMessageListRes");
    // A board without messages gets an empty list, so that sorting and counting have something to
    // work on.
    if (!board.has("message"))
        board.set("message", Value::list());
    return board["message"];
}

std::ptrdiff_t timesWritten(const std::string& message) // by the user
{
    const Value all = messages();
    return std::count_if(all.begin(), all.end(), [&](const Value& each) {
        return each["leave_message"].text() == message && each["name"].text() == cUserData::user().user_name;
    });
}

bool isClean(EditBox& input)
{
    const std::string tooLong = "信息内容过长，长度应该低于" + std::to_string(longest) + "个字符";
    // Any result but nothing counts as unclean, even if the text that is left could be sent.
    return cleanWriting(input,
               {.limit = longest,
                   .forbiddenWord = "输入信息中有敏感词",
                   .tooLong = tooLong,
                   .strangeSign = "输入信息中含有特殊字符",
                   .tellsOfEachCharacter = true})
        == Cleaned::nothing;
}

}

GuildMessageLayer::GuildMessageLayer(const Value& ownGuildId)
    : BasicLayer("JRV_Union_Message.json")
    , guildId(ownGuildId)
    , list(get<ScrollView>("ScrollView"))
    , input(guild::addInput(get<Widget>("Slice9_Background"), "Label", "请输入留言内容"))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_02").onTap([this] { post(); });
    showMessages();
    upMessageList();
}

void GuildMessageLayer::showMessages()
{
    guild::showRows(list, rowLayout, guild::oldestFirst(messages(), "leave_message_time"), fillRow);
    guild::stackRows(list, rowGap);
    sayWhenEmpty(list, "还没有留言，来写第一条吧");
}

// What has arrived, though the answer was lost, needn't be sent again.
bool GuildMessageLayer::showAnew()
{
    // The place has to be read before showMessages() rebuilds the rows.
    const double place = list.percentY();
    showMessages();
    list.jumpTo({.y = place});
    // If he had written the same text twice before, only a third one in the list proves that it
    // arrived. An input that he has changed since is left alone.
    if (!sent.empty() && sent == input.text() && timesWritten(sent) > sentBefore)
        input.setText("");
    return true;
}

void GuildMessageLayer::upMessageList()
{
    constexpr double untilTop = 0.1; // seconds
    if (list.percentY() > 0)
        list.scrollTo({.y = 0}, untilTop);
}

// When something had to go from the text, the user sees first what is left.
void GuildMessageLayer::post()
{
    if (input.text().empty())
        return;
    // The first post always passes, because the time since minus infinity is infinite.
    if (clocks::monotonic() - lastPost < betweenPosts)
        return tips_layer::createFadeTips("留言频率过快");
    if (!isClean(input))
        return;
    // Both are noted before the request, as the count must not include the new message. If the
    // request fails they stay for showAnew().
    sent = input.text();
    sentBefore = timesWritten(sent);
    if (!Actions::LeaveMessageReq(guildId, sent))
        return;
    tips_layer::createFadeTips("留言发送成功", mylib::greenColor);
    sent.clear();
    if (Actions::GetLeaveMessageListReq(guildId)) // others may have answered meanwhile
        showMessages();
    upMessageList();
    input.setText("");
    // Only a message that went through starts the waiting time, so a failed one can be sent again
    // at once.
    lastPost = clocks::monotonic();
}
