/*
 * Fills a scrolling list with a cell for each game server, the newest area first, and repeats the
 * current server in the header. Name, colour and icon follow from one status table, which
 * statusOf() reads and showIcon() applies. The header is laid out first, and createCell() fills it
 * when it meets the current server. A tap on a cell saves the choice, tells the caller and closes
 * the popup.
 */
#include "startup/choose_area.h"

#include <array>

#include "engine/layouts/layout.h"
#include "engine/pictures/program.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/device/shader.h"
#include "foundation/settings/game_save.h"

namespace {

// The index is the status code from the server data, and CODE_FULL and CODE_MAINTAINNING point
// into this order, so entries must not be moved.
constexpr std::array<cChooseArea::Status, 5> str_status{{
    {"新服", {0, 255, 0}, "Icon-Server-Status-Green-ip.png"},
    {"推荐", {255, 180, 0}, "Icon-Server-Status-Yellow-ip.png"},
    {"爆满", {230, 80, 82}, "Icon-Server-Status-Red-ip.png"},
    {"维护", {128, 128, 128}, ""},
    {"新服", {0, 255, 0}, "Icon-Server-Status-Green-ip.png"},
}};
constexpr double rowGap = 24, cellNameX = 65, iconToName = 30;

void showText(Node& cell, std::string_view name, const std::string& text, Colour colour)
{
    auto& label = cell.get<TextLabel>(name);
    label.setText(text);
    label.setColour(colour);
}

// Anchored at its left middle, the label grows to the right from x, whatever the length of the
// name.
void startAt(Widget& label, double x)
{
    label.setAnchor({0, 0.5});
    label.setPosition(x, label.position().y);
}

}

cChooseArea::cChooseArea(std::function<void()> call)
    : BasicLayer("Account_Server_Choice.json")
    , chosen(std::move(call))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    prepareHeader();
    auto& list = get<ScrollView>("ScrollView");
    const Value& areas = global_data::game_servers;
    // Areas and places count from 1, so the unsigned counters stop at 0 without wrapping. The same
    // numbers make up the place that is saved.
    for (std::size_t area = areas.size(); area > 0; --area) // the newest first
        for (std::size_t place = areas.at(area).size(); place > 0; --place)
            list.add(createCell(areas.at(area).at(place), {int(area), int(place)}));
    list.lineUp(rowGap, 2);
}

const cChooseArea::Status& cChooseArea::statusOf(const Value& server)
{
    const int status = server["status"].integer();
    // Codes such as -1 or 7 give entry 0; the sign is tested before the cast, which would make a
    // negative code huge.
    return str_status[status >= 0 && status < int(str_status.size()) ? std::size_t(status) : 0];
}

void cChooseArea::showIcon(Image& icon, const Status& status)
{
    // The program is set in either case, so an icon that was grey before doesn't stay so.
    icon.setProgram(status.img.empty() ? programs::get(cShader::gray) : nullptr);
    if (!status.img.empty())
        icon.setPicture(status.img);
}

std::shared_ptr<Widget> cChooseArea::createCell(const Value& server, std::array<int, 2> place)
{
    const auto cell = layouts::get("Account_Server_Choice_ScrollView.json");
    const Status& status = statusOf(server);
    cell->get<Widget>("Text_02").setVisible(false);
    startAt(cell->get<Widget>("Text_03"), cellNameX);
    showText(*cell, "Text_03", server["name"].text(), status.color);
    showText(*cell, "Text_04", std::string(status.str), status.color);
    showIcon(cell->get<Image>("Icon_Server_Status_Yellow"), status);
    // Area and place must both match the saved choice. If no server matches, the header keeps the
    // layout's texts.
    const bool isCurrent = place == cGameSave::settings().cur_server;
    cell->get<Widget>("Recharge_Red_Background").setVisible(isCurrent);
    if (isCurrent)
        showCurrent(server);
    cell->onTap([this, server, place] { choose(server, place); });
    return cell;
}

void cChooseArea::prepareHeader()
{
    auto& header = get<Widget>("Last_Server");
    const auto& caption = header.get<Widget>("Text_01");
    auto& icon = header.get<Widget>("Icon_Skill_Frame");
    header.get<Widget>("Text_02").setVisible(false);
    // The icon follows the caption's width: a caption at 40 that is 100 wide puts the icon at 140
    // and the name at 170.
    icon.setPosition(caption.position().x + caption.size().width, icon.position().y);
    startAt(header.get<Widget>("Text_03"), icon.position().x + iconToName);
}

void cChooseArea::showCurrent(const Value& server)
{
    auto& header = get<Widget>("Last_Server");
    const Status& status = statusOf(server);
    showText(header, "Text_03", server["name"].text(), status.color);
    showText(header, "Text_04", std::string(status.str), status.color);
    // Compares addresses, not contents: the last entry looks like the first but doesn't count as
    // it. Code 0 and unknown codes do.
    if (&status == &str_status.front()) // others keep the icon that the layout has
        showIcon(header.get<Image>("Icon_Server_Status_Yellow"), status);
}

void cChooseArea::choose(const Value& server, std::array<int, 2> place)
{
    cGameSave::settings().cur_server = place;
    cGameSave::settings().serverid = server["serverid"].text();
    // Place and id are both set by now, so the record is saved with a matching pair, and the
    // caller already finds the new choice.
    cGameSave::save_record();
    if (chosen)
        chosen();
    // Comes last, because `server` belongs to the tap handler of a cell in this popup.
    removeSelf();
}
