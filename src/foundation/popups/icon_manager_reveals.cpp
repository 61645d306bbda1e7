// How rewards are shown off: one after another as they pop up, a drawn player on the whole screen, and the
// images of names and icons that these effects carry.
#include <cmath>

#include "engine/sprites/canvas.h"
#include "engine/texts/label.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/show_layer.h"
#include "foundation/screens/mylib.h"

namespace {

using namespace IconManager;

constexpr double writingTime = 0.1; // seconds that an image gets before its effect reads it
constexpr int glowingGrade = 5;     // and better ones

// Rounded up so that no edge is cut off: a width of 40.2 gets 41 pixels.
Canvas canvasOf(Size size)
{
    return {int(std::ceil(size.width)), int(std::ceil(size.height))};
}

void saveName(std::string_view name, double size, std::string_view file)
{
    Label label(name, {.font = std::string(game_config::GAME_FONT), .size = size});
    // The lower left corner is the anchor, so the text starts in the corner of a canvas that is
    // just as large.
    label.setAnchor({0, 0});
    Canvas canvas = canvasOf(label.size());
    canvas.draw(label);
    canvas.save(file);
}

// Callbacks hold this by weak pointers, so once present() lets go of it they can tell that it is
// over.
struct Reveal {
    std::vector<Gift> gifts; // the first one is being shown
    std::function<void()> done;
};

// There is one at a time. Effects of an earlier one come to their end, but nothing follows them.
std::shared_ptr<Reveal>& present()
{
    static std::shared_ptr<Reveal> reveal;
    return reveal;
}

// The icon's children and the name are set one by one, and the rest of the panel keeps its
// opacity.
void setGiftOpacity(const Widget& panel, int opacity)
{
    auto& icon = panel.get<Widget>("Equipment");
    icon.setOpacity(opacity);
    for (const auto& part : icon.children())
        part->setOpacity(opacity);
    panel.get<Widget>("Label_Name").setOpacity(opacity);
}

void savePicture(const Widget& panel)
{
    Canvas canvas = canvasOf(panel.size());
    canvas.draw(panel.get<Widget>("Equipment"));
    canvas.save("tmp/item_tex.png");
}

void showNextGift();

// Finishes the gift on show and then starts the next one, or calls `done` after the last.
void endGift(const std::weak_ptr<Reveal>& of, Widget& panel, const Value& itemID)
{
    setGiftOpacity(panel, 255);
    // An item without a grade counts as 0 and doesn't glow.
    if (getQuality(itemID).grade.value_or(0) >= glowingGrade)
        inMiddle(panel, cFX::createGiftAni(2), {}, -1);
    const std::shared_ptr<Reveal> reveal = of.lock();
    if (!reveal)
        return;
    reveal->gifts.erase(reveal->gifts.begin());
    if (!reveal->gifts.empty())
        return showNextGift();
    // `done` is taken out and present() is emptied before the call, since `done` may start a new
    // reveal, which a later reset would throw away.
    const std::function<void()> done = std::move(reveal->done);
    present().reset();
    if (done)
        done();
}

void popUp(const std::weak_ptr<Reveal>& reveal, const Gift& gift)
{
    const std::shared_ptr<Widget> panel = gift.panel.lock();
    if (!panel)
        return; // its screen is closed
    const EffectPtr effect = cFX::createGiftAni(1);
    cFX::addAnimationHandleByEvent(effect, [shown = panel.get()] { setGiftOpacity(*shown, 255); });
    cFX::addAnimationEndEventHandle(
        effect, [reveal, shown = panel.get(), id = gift.itemID] { endGift(reveal, *shown, id); });
    inMiddle(*panel, effect);
}

// Prepares the first gift of the list and leaves the effect to popUp after a short wait. If the
// panel is gone, the chain stops here and `done` isn't called.
void showNextGift()
{
    const std::shared_ptr<Reveal> reveal = present();
    const Gift gift = reveal->gifts.front();
    const std::shared_ptr<Widget> panel = gift.panel.lock();
    if (!panel)
        return;
    panel->get<Widget>("Label_Name").setText(getItemName(gift.itemID));
    // The icon is drawn while it is still opaque, as after the next line the picture would be
    // blank. Every gift writes to the same file, so each is saved only when its turn comes.
    savePicture(*panel);
    setGiftOpacity(*panel, 0);
    panel->setVisible(true);
    // The delayed call may outlive the screen, so it holds the list and the panel weakly.
    mylib::callLater([of = std::weak_ptr(reveal), gift] { popUp(of, gift); }, writingTime, "gift");
}

}

namespace IconManager {

void playGiftAniList(std::vector<Gift> gifts, std::function<void()> done)
{
    // This drops an earlier list, whose callbacks then find their weak pointer empty and go no
    // further.
    present() = std::make_shared<Reveal>(std::move(gifts), std::move(done));
    if (!present()->gifts.empty())
        showNextGift();
}

void drawCardAni(const Value& playerId, std::function<void()> done)
{
    const Value player = global_data::player_data[playerId];
    // Written before the layer's wait begins, so that the file is there when the effects are
    // created.
    saveName(player["name"].text(), 17, "tmp/player_name_1.png");
    const auto layer = ShowLayer::open(std::move(done));
    layer->after(
        writingTime, [&show = *layer, playerId, stars = player["start_star"].integer()](const Tick&) {
            show.play([=](Node& stand) {
                inMiddle(stand, cFX::createDrawPlayerNew(playerId));
                return inMiddle(stand, cFX::createDrawFontAni(1, stars));
            });
        });
}

void saveSanguoName(const Value& id)
{
    saveName(global_data::activeSkill_data[id]["GENERAL"].text(), 34, "tmp/hero_name.png");
}

// Only the children are drawn, on a canvas of the node's own size.
void savePng(Node& node, std::string_view file)
{
    Canvas canvas = canvasOf(node.size());
    canvas.drawChildren(node);
    canvas.save(file);
}

}
