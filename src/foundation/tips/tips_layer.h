// What the game tells in passing: tooltips while the finger rests on a thing, short messages that rise and
// fade, and the banner that scrolls the server's notices.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/panel.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"

namespace tips_layer {

// --- tooltips of all that a user can own, by its id. For most icons one line is enough:
//
//     tips_layer::explainWhileHeld(icon, itemId);
//
// Without an id, the icon's tag is taken as the id when it is touched. This uses the icon's onTouch handler,
// but not its onTap handler.
void explainWhileHeld(Widget& icon, const Value& id = {}, const Value& subId = {}, int z = heights::popup);

// The tooltip stands beside the place where the finger has touched the anchor. The caller adds it to the
// running scene. Without an id there is none. The sub id is the player who has the talent, or the user's own
// piece of equipment. For a tactic the tooltip is empty: a card opens instead and stays until it is touched.
std::shared_ptr<Panel> createTips(
    const Value& id, const Value& subId, const Widget& anchor, bool atSide = false);
std::shared_ptr<Panel> createSuperSigninTips(
    const Widget& anchor, std::string_view title, std::string_view text);
void tipsRemove(); // removes the tooltip that was made last

// --- short messages
void createFadeTips(std::string_view text, Colour colour = mylib::redColor, bool noFrame = false);
// Shows a message for each reward, {res_id, res_val}. Both fields are turned into numbers in the given list.
void createGetCodeTips(const Value& rewards);
// These messages wait while the celebration is on stage, and so does the one that has come with it.
void holdRewardsDuring(Node& celebration);
void takeRewardsAlong(); // into the scene that comes; otherwise those that wait go with the old one

// --- tags. The caller places them above what they explain, and removes them.
std::shared_ptr<Panel> createSkillTagTips(
    int tag, int kind); // kind 1: it goes with skills, else with players
void explainTagWhileHeld(Widget& image, int tag, int kind, double height); // so high above its lower edge

// --- the banner. When its text has passed, `done` is called; the banner stays until somebody removes it. The
// text may be coloured as in alerts, so texts that users have written go through cAlertLayer::plainText.
std::shared_ptr<Widget> createNoticeTips(std::string_view text, std::function<void()> done = {});

}
