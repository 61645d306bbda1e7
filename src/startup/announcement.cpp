/*
 * Asks the server for announcements, picks the first one meant for this channel and shows it in a
 * popup that scrolls. requestAnnouncement() doesn't wait: the reply goes through showFrom() and
 * decoded(), and a delayed call adds the layer to the scene. A reply that failed or has another
 * form is dropped without a message.
 */
#include "startup/announcement.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/codecs.h"
#include "core/http.h"
#include "core/json.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/device/native.h"
#include "foundation/screens/mylib.h"
#include "startup/services.h"

namespace {

constexpr double showDelay = 0.3;         // seconds
constexpr std::ptrdiff_t longest = 20000; // characters
constexpr double fontSize = 24, margin = 0.05, spareLines = 4;

// The login channel names the user's channel, except that "plon" with payment by "appstore" asks
// as "plon_appstore".
std::string channelCode()
{
    const std::string login = services::loginChannel();
    return login == "plon" && SdkManager::getPaymentChannel() == "appstore" ? "plon_appstore" : login;
}

// The order counts: "&amp;lt;" ends as "<".
std::string decoded(std::string text)
{
    // The pluses go first: "a+b%2Bc" becomes "a b+c". After the decoding, an encoded plus would
    // turn into a space as well.
    text = codecs::urlDecode(text::replace(text, "+", " "));
    constexpr std::string_view entities[][2]{
        {"&nbsp;", " "}, {"&amp;", "&"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&#039;", "'"}};
    for (const auto& [entity, character] : entities)
        text = text::replace(text, entity, character);
    // Cut after the decoding, so the limit counts characters as shown and no entity is split.
    return std::string(text::sub(std::string_view(text), 1, longest));
}

void showFrom(const http::Reply& reply, const std::string& channel)
{
    // An error page or a JSON object ends here, before it is parsed as a list.
    if (reply.status != 200 || !reply.body.starts_with('['))
        return;
    const Value entries = json::parse(reply.body).value.value_or(Value());
    for (const Value& entry : entries) {
        const std::vector<std::string> channels = text::split(entry["channel"].text(), ",");
        // Whole names are compared, so an entry for "plon_appstore" is not taken for "plon".
        if (std::ranges::find(channels, channel) == channels.end())
            continue;
        mylib::callLater(
            [content = decoded(entry["wd_content"].text())] {
                stage::runningScene()->add(std::make_shared<gamePostLayer>(content));
            },
            showDelay, "announcement");
        return;
    }
}

}

void requestAnnouncement()
{
    const std::string server = services::announcementServer();
    if (server.empty())
        return;
    static const auto forEver = std::make_shared<int>(); // the answer may come when the login has been left
    const std::string channel = channelCode();
    http::post(server + "/show_game_post.php", "channel=" + codecs::urlEncode(channel), http::Wanted::json,
        forEver, [channel](const http::Reply& reply) { showFrom(reply, channel); });
}

gamePostLayer::gamePostLayer(std::string_view text)
    : cUIBaseLayer({0, 0, 0}, 0)
{
    const auto layout = layouts::get("Login_Post_BG.json");
    add(layout);
    mylib::setUI2Center(*layout);
    layout->get<Widget>("Post_0/Button_OK").onTap([this] { removeSelf(); });

    auto& view = layout->get<ScrollView>("Post_0/ScrollView");
    const Size room = view.size();
    // In a view 600 wide the edge is 30, which leaves the text 540.
    const double edge = std::floor(margin * room.width);
    auto& label = view.make<TextLabel>(text, TextStyle{.size = fontSize}, Size{room.width - 2 * edge, 0});
    // A text 500 high needs 596 with its four spare lines; in a view 700 high the content still
    // fills all 700.
    const double height = std::max(room.height, label.size().height + spareLines * fontSize);
    view.setInnerSize({room.width, height});
    // Anchored at its top, the text begins just below the upper edge, however long it is.
    label.setAnchor({0.5, 1});
    label.setPosition(room.width / 2, height - edge);
}
