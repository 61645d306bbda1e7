// Rules that screens of every kind share: how strong players and lineups are, how the roster is sorted, what
// a level unlocks; durations and other texts; and four small popups.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/label.h"
#include "engine/sprite.h"

namespace Global_Config {

inline constexpr bool RESOURCE_HD = false;
inline constexpr int player_tili_lingqu_nowait_zuanshicost = 2; // diamonds, to collect energy without waiting
double player_total_tili();                                     // a player's full energy
int player_max_level();                                         // of the user

// --- how strong. Powers are whole numbers.
double getPlayerZhanDouLi(const Value& id, const Value& role = {}); // of the user's own player without a role
double getTeamZhanDouLi(std::string_view teamType = "kTeamAttack"); // players on the bench count half

// --- lineups and cards
// The salaries of a lineup. A back-to-back record brings its own team and players.
double getAllUserPlayerSalary(const Value& teamType = {}, const Value& backToBack = {});
void getUserPaixu(const Value& roles); // sorts the list itself, as the roster shows it
struct GPCard {
    bool ready; // the player can be evolved with it now
    int id;
};
std::optional<GPCard> getIsUpGPPlayer(const Value& role); // none when there is no such card of him
double getRoleEnergy();                                   // what the attacking lineup lacks
double getRoleMinEnergy();                                // the most tired one's

// Whether the user's level has opened a mode, by its id in the table `unlock`. If not, he is told, unless
// that isn't wanted: in the mode's own words, or in general ones.
bool isModeUnLock(int id, bool showToast = true, bool generalText = false);

// --- files. Layouts come for a size of the screen, which their names tell: "Mail_2048x1536.json".
void initData();
const std::string& getJson_suffix();
std::string getFileNameWithSuffix(std::string_view layout);
bool isFileExist(std::string_view path);
std::string getFileNameWithExist(std::string_view name, std::string_view otherwise);

// --- texts
std::string getTimerShow(const Value& seconds, bool hours = false, bool days = false); // "61:40"
std::string getIntFromFloat(const Value& a, const Value& b); // a / b, cut at the dot
std::string getIntPercent(const Value& a, const Value& b);
std::optional<int> findDotInString(const Value& value); // from 1
std::string_view getUserOccupationText(const Value& position);
bool isRightEmail(std::string_view text);
std::shared_ptr<Label> getLabelOutLineWithStr(
    std::string_view text, Colour colour, double fontSize, const Node& place);
void showError(std::string_view text);

// --- tables and time
int getTableLen(const Value& table);
// The first entry with that number in that field, or its key.
Value getTableCell(const Value& table, std::string_view field, const Value& number, bool wantKey = false);
std::vector<std::string> splitString(std::string_view text, char separator); // empty parts remain
double getCurrentTimeInSecs();                                               // with fractions

// --- sprites of single frames; none when there is no such picture
std::shared_ptr<Sprite> getPlayerTXSprite(int id);
std::shared_ptr<Sprite> getEquipSprite(std::string_view frame);
std::shared_ptr<Sprite> getItemSprite(std::string_view frame);
std::shared_ptr<Sprite> getTianFuSprite(int id);
std::shared_ptr<Sprite> getActiveSkillSprite(int id);
std::shared_ptr<Sprite> getJunShiJiSprite(int id);
std::shared_ptr<Sprite> getTacticsSprite(int id);
Colour getColorWithQuality(int quality);

// --- popups. Each becomes the scene manager's current layer; every button closes it first.
using Action = std::function<void()>;
void showRule(std::string_view title, const Value& rules); // rows "1", "2" ... with a text `rules`
void showRuleByContent();                                  // the rules of the quiz
// Offers to buy a thing for diamonds or to use one; `times` says how often it can still be bought.
void showBuyItem(
    const Value& itemId, const Value& price, std::string_view times, Action onBuy = {}, Action onUse = {});
// Offers to refill that much energy with the user's sports drinks, if they are enough.
void showRoleEnergy(double energy, Action onConfirm = {});
bool isPowerupFull(double energy); // the drinks are enough

// Names of the town's buildings.
inline constexpr std::string_view PVELIANSAI = "PveRoom", XUANXIUDALOU = "RookieRoom", JRVSTORE = "MallRoom",
                                  QIUYUANSHE = "LivingRoom", PVPXUNHUISAI = "PvpRoom",
                                  SHENMISHANGCHENG = "MerchandiseRoom", DONGXIBUTIAOZHANSAI = "AllStarRoom",
                                  ZHUANBEIHOUQINBU = "EquipRoom", TILIYINPINCHANG = "DrinkFactory",
                                  DAOJUGONGCHANG = "ItemFactory", ZHANSHUCHANG = "TacticalRoom",
                                  JINNEGGUAN = "SkillRoom", SANGUOCHUANYUE = "SanGuoRoom";

void install(); // at start-up: the scene manager asks here whether a mode is open

}
