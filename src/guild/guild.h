// What the guild's screens share: the guild and its members as the server has last told of them. Both are the
// kept replies themselves: who writes into one changes it for all screens.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"

// Values of a member's `position`.
namespace guildMemberLayer {
inline constexpr int ROLE_UNPREMITTED = 0, ROLE_MEMBER = 1, ROLE_OFFICER = 2, ROLE_PRESIDENT = 3;
}

namespace guild {

Value brief();   // the user's guild: name, level and the like
Value members(); // a list, empty when there is none
Value ranked();  // the same records: presidents, officers, members, and each of them by level
Value self();    // the user's own among them, with his role; nothing when he has left
bool isUser(const Value& member);
// Who has changed one of these tells the other screens.
inline constexpr std::string_view changed = "guildChanged";

std::string_view roleName(const Value& member);
void showMemberName(TextLabel& label, const Value& member); // the user finds himself by his colour

// A row of that layout for each record, from the top. Rows that were there before are gone.
void showRows(ScrollView& list, std::string_view layout, const Value& records,
    const std::function<void(Widget& row, const Value& record)>& fill, double gap = 4);

// --- texts about a guild, by its brief
std::string nameOf(const Value& brief);
std::string manifestoOf(const Value& brief);
std::string headCount(const Value& brief);              // "12/30"
void showFigures(const Node& card, const Value& brief); // all that a sponsorship changes

// --- its sign is a logo before a coloured ground. There are as many of each as there are pictures, from 1.
enum class SignPart { logo, colour };
void showSign(const Node& place, const Value& logo, const Value& colour); // the first ones for unknown ones
int nextSign(SignPart part, int index);                                   // after the last comes the first

// --- what users write in a guild's name
EditBox& addInput(Widget& field, std::string_view label, std::string_view placeholder);
// None when the box is empty or had to be cleaned: the user has been told and sees what is left.
std::optional<std::string> nameIn(EditBox& box);

}

namespace sceneNoGuild {
// Cleans a name or, with its label, a manifesto. Blanks stay only in the manifesto.
void illegalChech(EditBox& box, int limit = 7, std::string_view label = "联盟名称");
}
