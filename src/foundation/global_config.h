// Rules that screens of every kind share: how strong players and lineups are, how the roster is sorted, what
// a level unlocks; durations and other texts; and four small popups.
#pragma once

#include <functional>
#include <initializer_list>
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
int player_max_level();                                         // the highest level that a user can reach

// --- combat power, in whole numbers
double getPlayerZhanDouLi(const Value& id, const Value& role = {}); // without a role: of the user's player
double getTeamZhanDouLi(const std::vector<Value>& players); // starters first; those on the bench count half
double getTeamZhanDouLi(std::string_view teamType = "kTeamAttack");

// An attribute of a player who isn't the user's, by his row in the table of players.
double getPlayerPopValue(const Value& card, std::string_view attribute, double level, int stars);

// --- lineups and cards
// The sum of a lineup's salaries. The back-to-back ladder has a lineup of its own, in the ladder's record.
double getAllUserPlayerSalary(const Value& teamType = {}, const Value& backToBack = {});
void getUserPaixu(const Value& roles); // puts the list into the order of the roster
struct GPCard {
    bool ready; // the player can be evolved with it now
    int id;
};
std::optional<GPCard> getIsUpGPPlayer(const Value& role); // none for players who can't be evolved
bool isTraining(const Value& role);                       // tactics; he drinks nothing meanwhile
double getRoleEnergy();                                   // how much the attacking lineup lacks in all
double getRoleMinEnergy();                                // of its most tired player

// Whether the user's level is high enough for a mode, which is given by its id in the table `unlock`. If not,
// a toast tells him which level he needs, in the mode's own words or in general ones.
bool isModeUnLock(int id, bool showToast = true, bool generalText = false);

// --- files. Some layouts have the size that they were drawn for in their names: "Mail_2048x1536.json".
void initData();
const std::string& getJson_suffix();
std::string getFileNameWithSuffix(std::string_view layout);
bool isFileExist(std::string_view path);
std::string getFileNameWithExist(std::string_view name, std::string_view otherwise);

// --- texts
std::string getTimerShow(const Value& seconds, bool hours = false, bool days = false); // usually "61:40"
// A sentence of the table `game_text`, with what belongs into it. One that isn't there is reported.
std::string gameText(std::string_view row, std::initializer_list<Value> values = {});
std::string dayOf(const Value& time); // "06-10-2015": month, day and year where the device is
std::string getIntFromFloat(const Value& a, const Value& b); // a / b without its decimals
std::string getIntPercent(const Value& a, const Value& b);
std::optional<int> findDotInString(const Value& value); // its place, counted from 1
std::string positionName(const Value& position);        // "控卫" for "PG"; "" for none
std::string positionNames(const Value& card);           // of a player's row: "控卫/分卫", or his only one
std::string_view getUserOccupationText(const Value& position);
bool isRightEmail(std::string_view text);
std::shared_ptr<Label> getLabelOutLineWithStr(
    std::string_view text, Colour colour, double fontSize, const Node& place);
void showError(std::string_view text);

// --- tables and time
int getTableLen(const Value& table);
// The first entry whose field holds that number or long id, or the entry's key.
Value getTableCell(const Value& table, std::string_view field, const Value& wanted, bool wantKey = false);
std::vector<std::string> splitString(std::string_view text, char separator); // keeps empty parts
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
void showRule(std::string_view title, const Value& rules); // each of the rows "1", "2" ... has a text `rules`
void showRuleByContent();                                  // the rules of the quiz
// Offers to buy a thing for diamonds, or to use one that the user has. `times` is a text that says how often
// it can still be bought.
void showBuyItem(
    const Value& itemId, const Value& price, std::string_view times, Action onBuy = {}, Action onUse = {});
// Offers to restore so much energy with the user's sports drinks, or tells him that they are not enough.
void showRoleEnergy(double energy, Action onConfirm = {});
bool isPowerupFull(double energy); // the user's drinks can restore that much

// Names of the town's buildings.
inline constexpr std::string_view PVELIANSAI = "PveRoom", XUANXIUDALOU = "RookieRoom", JRVSTORE = "MallRoom",
                                  QIUYUANSHE = "LivingRoom", PVPXUNHUISAI = "PvpRoom",
                                  SHENMISHANGCHENG = "MerchandiseRoom", DONGXIBUTIAOZHANSAI = "AllStarRoom",
                                  ZHUANBEIHOUQINBU = "EquipRoom", TILIYINPINCHANG = "DrinkFactory",
                                  DAOJUGONGCHANG = "ItemFactory", ZHANSHUCHANG = "TacticalRoom",
                                  JINNEGGUAN = "SkillRoom", SANGUOCHUANYUE = "SanGuoRoom";

void install(); // at start-up: the scene manager asks here whether a mode is open

}
