/*
 * Gets the list of game servers and settles which one is chosen. refreshServerList() first puts a
 * stand-by entry into global_data::game_servers; download() replaces it only after the fetched
 * text has been read and checked as a whole. choose() then writes the choice to the saved
 * settings, and keepInList() fits it to whichever list is there in the end.
 */
#include "startup/server_list.h"

#include <array>
#include <functional>
#include <stdexcept>
#include <string>

#include "core/codecs.h"
#include "core/http.h"
#include "core/log.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/settings/game_save.h"
#include "startup/choose_area.h"
#include "startup/services.h"
#include "startup/update/table_text.h"

namespace {

constexpr double requestLimit = 8;                    // seconds, for all requests from here on
constexpr std::string_view firstOpening = "00001230"; // no server has opened before
constexpr int reviewPort = 7100;

// One area with one server, in the same two levels as a fetched list, so readers needn't tell them
// apart.
Value listOf(const Value& server)
{
    return Value::list({Value::list({server})});
}

// Empty lists may be written as [], and names as escapes.
std::string plainText(std::string body)
{
    // "[ ]" becomes "{}", while "[1]" stays, since the first character after the bracket that
    // isn't blank is no "]".
    for (std::size_t start = 0; (start = body.find('[', start)) != std::string::npos; ++start) {
        const std::size_t next = body.find_first_not_of(" \t\r\n\f\v", start + 1);
        if (next != std::string::npos && body[next] == ']')
            body.replace(start, next + 1 - start, "{}");
    }
    // Decoded last, so brackets that a name has as %5B%5D aren't taken for an empty list.
    return codecs::urlDecode(body);
}

Value readAreas(const std::string& body)
{
    const Value areas = table_text::read(plainText(body))["global_data.game_servers"];
    std::size_t servers = 0;
    for (const Value& area : areas)
        for (const Value& server : area) {
            // Both exceptions leave this function before download() touches the current list, so a
            // broken reply changes neither the list nor the choice.
            if (server.kind() != Value::Kind::record)
                throw std::runtime_error("an entry of the server list is no server");
            ++servers;
        }
    if (servers == 0)
        throw std::runtime_error("the server list is empty");
    return areas;
}

using Place = std::array<int, 2>;
using Visitor = std::function<void(const Value& server, Place place)>;

// Areas and places count from 1: {2, 3} is the third server of the second area.
void forEachServer(const Value& areas, const Visitor& visit)
{
    for (std::size_t area = 1; area <= areas.size(); ++area)
        for (std::size_t place = 1; place <= areas.at(area).size(); ++place)
            visit(areas.at(area).at(place), {int(area), int(place)});
}

// Of several that fit, the last one counts, but of several that have opened last the first.
void choose(const Value& areas)
{
    cGameSave::Settings& saved = cGameSave::settings();
    // Each visit overwrites the last, so this ends at the last server: {2, 3} for two areas with 2
    // and 3 servers. It stands if nothing below fits.
    forEachServer(areas, [&](const Value&, Place place) { saved.cur_server = place; });
    if (!saved.serverid.empty()) {
        forEachServer(areas, [&](const Value& server, Place place) {
            if (server["serverid"].text() == saved.serverid)
                saved.cur_server = place;
        });
        // Leaves even if the saved id isn't in the list. Then the last server is chosen, but the
        // id is kept, so a later list that has it leads back to it.
        return;
    }
    bool found = false;
    const auto take = [&](const Value& server, Place place) {
        found = true;
        saved.cur_server = place;
        saved.serverid = server["serverid"].text();
    };
    forEachServer(areas, [&](const Value& server, Place place) {
        if (server["isDefault"])
            take(server, place);
    });
    if (found)
        return;
    forEachServer(areas, [&](const Value& server, Place place) {
        if (server["status"].number() < cChooseArea::CODE_FULL)
            take(server, place);
    });
    if (found)
        return;
    // The times are compared as text, which gives their order as long as they are written alike.
    // From "00001230" on, "20231230" is taken, then "20240105"; a second "20240105" isn't greater
    // and is passed over.
    std::string latest(firstOpening);
    forEachServer(areas, [&](const Value& server, Place place) {
        if (server["start_time"].text() > latest) {
            latest = server["start_time"].text();
            take(server, place);
        }
    });
}

void download()
{
    const http::Reply reply = http::get(services::updateServer() + "/download/server_configs/server_config_"
        + services::pathChannel() + ".txt");
    // Nothing is thrown here: the entry without an address stays, and the login scene offers to
    // try again.
    if (!reply.succeeded())
        return;
    errors::guard("server list", [&] {
        const Value areas = readAreas(reply.body);
        global_data::game_servers = areas;
        choose(areas);
        cGameSave::save_record();
    });
}

// The saved choice may be from a longer list.
void keepInList(Place& place)
{
    const Value& areas = global_data::game_servers;
    // The area has to be put right first, because the next check looks into it. A saved {2, 3}
    // with the stand-by list becomes {1, 3}, then {1, 1}. The saved server id isn't touched, so
    // the next download can find the server again.
    if (place[0] > int(areas.size()))
        place[0] = 1;
    if (place[1] > int(areas.at(std::size_t(place[0])).size()))
        place[1] = 1;
}

}

void sceneLaunchLoaing::refreshServerList()
{
    // Has to come before the list is assigned, as the list is kept among the tables.
    if (!global_data::loaded())
        global_data::load();
    http::setLimit(requestLimit);
    // The review build fetches nothing and doesn't call choose(); keepInList() brings any saved
    // place to its only server.
    if (cTools::isPubAdminVersion())
        global_data::game_servers
            = listOf({{"name", "版署审核服务器"}, {"ip", services::settings()["reviewServer"]},
                {"port", reviewPort}, {"serverid", "pubAdmin_7100"}});
    else {
        // Set before the download, so that a failure leaves an entry that can be shown but has
        // neither ip nor port.
        global_data::game_servers = listOf({{"name", "无服务器列表"}});
        download();
    }
    keepInList(cGameSave::settings().cur_server);
}
