/*
 * A list of equipment, a board with the pieces of the chosen one, and panels for searching and
 * shields share one scene. The choice is kept in SceneManager under lastChoice; chosen() reads it
 * there, and showPieces() writes it before it redraws the board. Composing starts with a request,
 * goes on in updateUI() with the answer, and is then driven by events of the animations until the
 * card is shown. Meanwhile `locked` turns away taps on the list, the board and the buttons.
 */
#include "modes/snatch/snatch_scene.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/popups.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "modes/snatch/god_detail_layer.h"
#include "modes/snatch/god_pieces.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

using namespace snatch;

namespace {

constexpr int firstChoice = 390001;
constexpr double rowGap = 5;
constexpr double beforeComposing = 0.1; // seconds
constexpr std::size_t fewestPieces = 3; // such equipment is always listed

Colour colourOf(std::size_t pieces)
{
    // Three pieces give the first colour, four the second, five or more the third: six is clamped
    // to five, and 5 - 3 is index 2. The clamp also keeps smaller numbers from running below zero.
    constexpr std::array<Colour, 3> colours{{{55, 170, 255}, {240, 0, 245}, {255, 170, 25}}};
    return colours[std::clamp<std::size_t>(pieces, fewestPieces, fewestPieces + 2) - fewestPieces];
}

Value chosen()
{
    return SceneManager::getKeepData(SnatchScene::lastChoice);
}

}

SnatchScene::SnatchScene(const Value& equipment)
    : BasicScene("mystical_snatch_layer")
    , layer(make<BasicLayer>("Mystical_Equipment.json"))
    , list(layer.get<ScrollView>("ScrollView_Choose"))
    , upArrow(layer.get<Widget>("Button_Up"))
    , downArrow(layer.get<Widget>("Button_Down"))
    , board(
          layer.get<Widget>("ScrollView_Compound"),
          [this] {
              // The board's taps don't pass through onTap(), so they test the lock themselves,
              // here and in seekPiece().
              if (!locked)
                  showDetail();
          },
          [this](int piece) { seekPiece(piece); })
    , shields(*this, layer.get<Widget>("Time_Number"))
    , search(make<SearchPanel>(shields, layer.get<Widget>("Times/Text_01")))
{
    cUIProperty::createUserPropertyOn(layer);
    // Equipment that is passed in replaces the kept choice. Without it the kept one stays, and
    // firstChoice serves only when nothing is kept.
    if (equipment || !chosen())
        SceneManager::keepData(lastChoice, equipment ? equipment : Value(firstChoice));
    onTap("Icon_Silver_Shield", [this] { shields.open(); });
    onTap("Button_Close", [] { SceneManager::tranforScene(scene_mode::main); });
    onTap("Button_Compound", [this] { compose(); });
    onTap("Button_Rule", [] { Global_Config::showRule("神装抢夺规则说明", global_data::god_eqp_rule); });
    // This must exist before showPieces() runs below, which shows or hides it.
    readyGlow = inMiddle(layer.get<Widget>("Button_Compound"), cFX::createGodSnatchAni(3));
    list.onScroll([this](ScrollEvent) { showArrows(); });
    fillList();
    markChosen();
    showPieces(chosen());
}

void SnatchScene::onTap(std::string_view button, std::function<void()> handler)
{
    // The lock is tested at each tap, not when the handler is set.
    layer.get<Widget>(button).onTap([this, handler = std::move(handler)] {
        if (!locked)
            handler();
    });
}

void SnatchScene::updateTime()
{
    shields.showTime();
}

void SnatchScene::updateUI(std::string_view event, const Value& data)
{
    search.updateUI(event, data);
    shields.updateUI(event, data);
    if (event == "healthcenter.GodEquipComposeRes")
        playComposing(data["equip_id"]);
    else if (event == "animation")
        hearAnimation(data);
}

// Its panels stay open, unless what they are for has been done.
bool SnatchScene::showAnew()
{
    search.showAnew();
    shields.showAnew();
    // The rows are made anew, so the glow has to be placed after this, in a row of the new list.
    fillList();
    markChosen();
    showPieces(chosen());
    return true;
}

// --- the list

void SnatchScene::fillList()
{
    items.clear();
    list.removeChildren();
    for (const int equipment : offeredEquipment()) {
        const auto row = layouts::get("Mystical_Equipment_ScrollView_Choose.json");
        IconManager::loadItem(row->get<Widget>("Background_Icon"), equipment);
        auto& name = row->get<TextLabel>("Label_Orange");
        name.setText(global_data::equip[equipment]["equip"].text());
        IconManager::colourName(name, colourOf(piecesOf(equipment).size()));
        row->onTap([this, equipment] {
            if (!locked)
                choose(equipment);
        });
        list.add(row);
        items.push_back({equipment, row});
    }
    list.lineUp(rowGap);
    showArrows();
}

// They say that there is more above or below.
void SnatchScene::showArrows()
{
    // A list that fits shows neither arrow, whatever its percentage. Otherwise 0 percent hides the
    // upper one and 100 the lower one.
    const bool fits = list.innerSize().height <= list.size().height;
    upArrow.setVisible(!fits && list.percentY() > 0);
    downArrow.setVisible(!fits && list.percentY() < 100);
}

const SnatchScene::Item* SnatchScene::chosenItem() const
{
    // The pointer leads into `items`, so it holds only until that vector changes.
    const auto found = std::ranges::find(items, chosen().integer(), &Item::equipment);
    return found == items.end() ? nullptr : &*found;
}

void SnatchScene::choose(int equipment)
{
    // The order matters: showPieces() keeps the new choice, and markChosen() looks for the kept
    // one.
    showPieces(equipment);
    markChosen();
}

void SnatchScene::markChosen()
{
    if (choiceGlow)
        choiceGlow->removeSelf();
    choiceGlow = nullptr;
    // If the kept choice isn't listed the first row glows, and in an empty list none does. The
    // choice itself is left as it is.
    const Item* const item = chosenItem() ? chosenItem() : items.empty() ? nullptr : &items.front();
    if (item)
        choiceGlow = inMiddle(item->row->get<Widget>("Panel_FX"), cFX::createGodSnatchAni(2));
}

void SnatchScene::showPieces(const Value& equipment)
{
    SceneManager::keepData(lastChoice, equipment);
    board.show(equipment);
    readyGlow->setVisible(board.complete());
    setAvailable(layer.get<Widget>("Button_Compound"), board.complete());
}

void SnatchScene::seekPiece(int piece)
{
    if (locked)
        return;
    if (countOf(piece) > 0)
        mylib::showAlert("该碎片已经存在！");
    else
        search.search(piece);
}

// --- composing

void SnatchScene::compose()
{
    if (board.complete())
        Actions::GodEquipComposeReq(chosen());
}

// The effects show pictures of the pieces and of the card, which are drawn before the pieces are gone. The
// board changes when they begin: else the pieces would turn grey before the user's eyes.
void SnatchScene::playComposing(const Value& equipment)
{
    board.savePieces();
    std::make_shared<GodDetailLayer>(chosen())->savePicture();
    // It is locked before the delay, so that no tap changes the choice between the answer and the
    // effects.
    locked = true;
    after(beforeComposing, [this, equipment] {
        showPieces(equipment);
        board.playComposing();
        inMiddle(layer, cFX::createGodComposeAni(1));
    });
    // The counts fall at once, before the delayed step runs. When that step redraws the board,
    // each piece is already one fewer.
    for (const int piece : piecesOf(equipment))
        kept::changeSacredPieces(piece, -1);
    Actions::currencyReq(Value::list());
}

void SnatchScene::hearAnimation(const Value& event)
{
    const std::string clip = event["animation"].text();
    // Two clips matter here: an event named "huidang" in a "hecheng_" clip makes the board show
    // its pieces, and the end of "tankuang" brings the card.
    if (event["type"] == Value("event") && clip.starts_with("hecheng_")
        && event["eventData"]["name"] == Value("huidang"))
        board.showPieces(true);
    else if (event["type"] == Value("end") && clip == "tankuang") {
        // The card comes first because it is made for chosen(), and checkDisappear() may move the
        // choice to other equipment.
        showDetail();
        checkDisappear();
    }
}

void SnatchScene::showDetail()
{
    // A tap on the board leads here too, not only composing. The card is given the callback that
    // lifts the lock.
    SceneManager::addLayer(std::make_shared<GodDetailLayer>(chosen(), [this] { locked = false; }));
    locked = true;
}

// Larger equipment is listed only while the user holds something of it.
void SnatchScene::checkDisappear()
{
    const Item* const item = chosenItem();
    const auto pieces = piecesOf(chosen());
    // One piece left is enough to keep larger equipment in the list, and the smallest size stays
    // even with none.
    if (!item || pieces.size() == fewestPieces
        || std::ranges::any_of(pieces, [](int piece) { return countOf(piece) > 0; }))
        return;
    locked = false;
    item->row->removeSelf();
    // The position comes from the pointer: an item two places after items.data() is erased at
    // begin() + 2. From here on `item` must not be used.
    items.erase(items.begin() + (item - items.data()));
    // Chosen after the erasure, so that front() can't be the item that has just gone.
    if (!items.empty())
        choose(items.front().equipment);
    list.lineUp(rowGap);
    showArrows();
}
