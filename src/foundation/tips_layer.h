// What the game tells in passing: tooltips while the finger rests on a thing, short messages that rise and
// fade, and the banner that scrolls the server's notices.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "core/value.h"
#include "engine/panel.h"
#include "foundation/mylib.h"

namespace tips_layer {

// --- tooltips of all that a user can own, by its id. For most icons one line is enough:
//
//     tips_layer::explainWhileHeld(icon, itemId);
//
// Without an id it is the icon's tag at the time of the touch. The icon's handler of touches is taken; what
// onTap sets stays.
void explainWhileHeld(Widget& icon, const Value& id = {}, const Value& subId = {}, int z = 1000);

// Made beside the place where the finger has touched the anchor; the caller adds it to the running scene.
// None without an id. The sub id says whose talent it is, or which of the user's pieces of equipment. For a
// tactic the tooltip is empty: a card opens that stays until it is touched.
std::shared_ptr<Panel> createTips(
    const Value& id, const Value& subId, const Widget& anchor, bool atSide = false);
std::shared_ptr<Panel> createSuperSigninTips(
    const Widget& anchor, std::string_view title, std::string_view text);
void tipsRemove(); // the one made last; others are their makers' to remove

// --- short messages
void createFadeTips(std::string_view text, Colour colour = mylib::redColor, bool noFrame = false);
void createFadeTipsByPosition(std::string_view text, Colour colour = mylib::redColor,
    std::optional<Vec2> position = {}); // of the lower left corner
// One for each reward, {res_id, res_val}; both become numbers in the list itself.
void createGetCodeTips(const Value& rewards);

// --- tags, to be placed above what they explain, and removed, by their maker
std::shared_ptr<Panel> createSkillTagTips(
    int tag, int kind); // kind 1: it goes with skills, else with players
std::shared_ptr<Panel> createMVPTagTips(int kind);

// --- the banner. It stays when its text has passed: `done` is called then, and may remove it. The text may
// be coloured as in alerts; what users have written in it goes through cAlertLayer::plainText.
std::shared_ptr<Widget> createNoticeTips(std::string_view text, std::function<void()> done = {});

}
