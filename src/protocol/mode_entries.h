// The ways into the game's modes, into shops and the guild. What their screens show is asked for first; when
// the server refuses any of it, the user has been told why and stays where he is.
#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"

namespace sceneMainMenu {

void openPVEMap(const Value& newest = {}); // the league campaign; at its newest stage (1) or elite stage (2)
void openSanGuoMap(const Value& target = {}); // the Three-Kingdoms map; at a general {cityid, heroIndex}
void openSanGuo();                            // the same for users who may not have come so far
void openEastWest();                          // the all-star challenge
void pvpRequest();                            // the arena
void openBackToBack();                        // the back-to-back ladder
void openTrials();                            // the players' trials
void openDrinkFactory();                      // sports drinks
void openBag();                               // what the user carries
void openEquip();                             // the equipment
void openSkills();                            // the generals' skills
void openJRVStore();                          // the league's shop

// Kept while the next visit to the back-to-back ladder is to turn the current card over before the user's
// eyes: since a schedule has begun or a round has been won, and until he has gone elsewhere.
inline constexpr std::string_view isShowNextAnimation = "GameRoundLayer.isShowNextAnimation";

}

namespace sceneGuild {
bool askMembership(); // before it matters that he is in no guild: one may have let him in meanwhile
void enterGuild();    // the user's own
}

namespace sceneShop {

enum class SHOP_TYPE { jrv, star, honor, backtoback, quiz, guild };

// The currency is the shop's own. `opened` is called just before the shop is shown, `answered` before that
// and also when the server has refused to tell the goods.
void tryEnterShop(int currency, SHOP_TYPE kind, const std::function<void()>& opened = {},
    const std::function<void()>& answered = {});

// The user has been in the quiz's shop: once, the town that he comes back to begins no step of the tutorial.
bool& isEnterQuizShop();

}
