// Constants that the match, the screens and the protocol share.
#pragma once

#include <array>
#include <string_view>

#include "core/bridge.h"

namespace game_config {

// --- the court
inline constexpr int NUM_PLAYERS = 5, NUM_SUBS_PLAYERS = 5;    // starters and substitutes of a team
inline constexpr std::string_view KEY_MAX_SPEED = "max_speed"; // doesn't count for a player's power
inline constexpr double PROJECT_ANGLE = 35;                    // degrees, of the slanted view
inline constexpr int ACTOR_INITIAL_Z_ORDER = 4000; // an actor is drawn at this z order minus his y
inline bool B_USE_FULL_3D = false;                 // the formation editor turns it on
inline constexpr bool bTeam0_on_left = true;
inline constexpr bool SHORT_MATCH = false;
inline constexpr int MATCH_QUARTER_TURN = SHORT_MATCH ? 12 : 30;
inline constexpr int MATCH_QUARTER_TIME_LENGTH = MATCH_QUARTER_TURN * 24; // seconds of the match clock
inline constexpr double BALL_PASS_PROTECT_TIME = 0.3; // seconds in which a pass can't be picked off
inline constexpr int NUM_STAMINA_SLOT = 5;
inline constexpr double SKILL_PAUSE_TIME = 1; // seconds
inline constexpr double SKILL_GLOBAL_CD = 3;  // shared by a team
inline constexpr std::string_view KEY_DEF_POS = "def";
inline constexpr bool bCheckeFormation = false;
inline constexpr bool DEBUG_INFO = false; // names over the players' heads

enum { ID_C, ID_PF, ID_SF, ID_SG, ID_PG };
struct Position {
    std::string_view name, chinese;
    int inEditor; // the formation editor numbers them otherwise
};
inline constexpr std::array<Position, 5> ALL_POSITION{
    {{"C", "中锋", 1}, {"PF", "大前", 0}, {"SF", "小前", 2}, {"SG", "分卫", 3}, {"PG", "控卫", 4}}};

// --- the picture
inline constexpr std::string_view GAME_FONT = "FZCuYuan.TTF";
inline constexpr double DESIGN_RESOLUTION_WIDTH = 960, DESIGN_RESOLUTION_HEIGHT = 640;
inline constexpr double ANIM_SIZE_SCALE = 0.5; // of skeletons
inline constexpr std::string_view PATH_TRAIN_ICON = "all_train_icon/";

// --- this edition
enum class Platform { other, android, iphone, ipad };
inline constexpr Platform targetPlatform = Platform::other;
constexpr bool isApple(Platform platform)
{
    return platform == Platform::iphone || platform == Platform::ipad;
}
inline constexpr int SERVER_VERSION = 20; // of the protocol
// An edition for a season has its look and its events, and the one that publishers review has other halls in
// its town. Which one this is stands in the settings of its servers; the names are those of its folders in
// the package.
inline bool IS_XMAS_VERSION = false, IS_NEWYEAR_VERSION = false;
inline constexpr bool IS_LANTERN_VERSION = false;
inline constexpr std::string_view christmas = "XMAS", newYear = "NewYear", review = "Review";
inline std::string_view season() // "" for the usual one
{
    if (bridge::settings().publisherAdmin)
        return review;
    return IS_XMAS_VERSION ? christmas : IS_NEWYEAR_VERSION || IS_LANTERN_VERSION ? newYear : "";
}
inline void setSeason(std::string_view name)
{
    IS_XMAS_VERSION = name == christmas;
    IS_NEWYEAR_VERSION = name == newYear;
    bridge::settings().publisherAdmin = name == review;
}
// Matches are not replayed here to check them, and the server isn't told the user's team. The tool
// match_input can turn this off.
inline bool NO_VERIFY_PVE = true;
inline constexpr bool SWITCHER_TMP_CLOSE_TRIAL_BB = false; // hides trials and the back-to-back ladder
inline constexpr bool IS_TEST_SERVER_CONFIG = false;       // no registering and binding of accounts

}
