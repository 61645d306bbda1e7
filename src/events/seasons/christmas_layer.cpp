/*
 * Builds the Christmas window from a table of tabs and keeps the user's count of quiz tickets. The
 * constructor makes a page for each event that is open and then shows the requested one, or the
 * first if that can't be shown. The count lives in the kept XmasQuizInfoRes reply; the pages
 * change it through setTickets or upTicket, so that the number on screen follows.
 */
#include "events/seasons/christmas_layer.h"

#include "core/text.h"
#include "events/seasons/christmas_pages.h"
#include "events/seasons/christmas_quiz.h"
#include "events/seasons/christmas_shops.h"
#include "foundation/data/event_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "hub/mode_open_manager.h"

namespace {

using ModeOpenManager::activitie_mode, ModeOpenManager::Kind;

// Gives the constructors of different pages one signature, so that the table can hold them as
// plain function pointers.
template <class Page> std::shared_ptr<EventPage> pageOf(ChristmasLayer& window)
{
    return std::make_shared<Page>(window);
}

// In the order of the tabs.
constexpr struct {
    int activity;
    std::string_view icon;
    std::shared_ptr<EventPage> (*page)(ChristmasLayer& window);
} kinds[]{
    {event_ids::shirts, "Icon-Activity-Authentic-Uniform-ip.png", pageOf<ShirtPage>},
    {event_ids::quiz, "Icon-Activity-Match-Guess-ip.png", pageOf<ChristmasQuizPage>},
    {event_ids::shopForItems, "Icon-Activity-XMAS-Surprise-ip.png", pageOf<BallShopPage>},
    {event_ids::shopForCurrencies, "Icon-Activity-Limit-Equip-ip.png", pageOf<EquipmentShopPage>},
    {event_ids::rebate, "Icon-Activity-Accumulative-Recharge-ip.png", pageOf<CumulativeRechargePage>},
};

}

ChristmasLayer::ChristmasLayer(const Value& activity)
    : SeasonLayer("chr_Activitie_Frame.json", activitie_mode(Kind::xmas))
{
    for (const auto& [id, icon, page] : kinds)
        if (isOpen(id))
            addPage(id, icon, page(*this));
    if (!showPage(activity.integer()))
        showFirstPage();
}

double ChristmasLayer::tickets()
{
    return SceneManager::getKeepData("XmasQuizInfoRes")["tickets_count"].number();
}

void ChristmasLayer::setTickets(double count) const
{
    // Store and label change together, since the quiz page reads the stored count whenever it
    // draws itself anew.
    SceneManager::getKeepData("XmasQuizInfoRes").set("tickets_count", count);
    get<Widget>("XMAS_Activity_Guess_Introduction_Background/num")
        .setText("剩余竞猜券：" + text::number(count));
}

void ChristmasLayer::upTicket(double more) const
{
    // Without the quiz there is no page to hold the label that setTickets looks up.
    if (isOpen(event_ids::quiz))
        setTickets(tickets() + more);
}
