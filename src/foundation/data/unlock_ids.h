// Parts of the game that open at a level, by their numbers in the table `unlock`.
#pragma once

namespace unlock_ids {

inline constexpr int scouts = 1002, signingIn = 1006, events = 1007;
inline constexpr int sanguo = 1101, sweeping = 1104, equipment = 1105, talents = 1109, missions = 1111,
                     achievements = 1114, tactics = 1115, weeklyTrials = 1120, stars = 1131, arena = 1134,
                     sellingEquipment = 1135, ladder = 1136, contest = 1137, refining = 1140, snatch = 1141,
                     tacticsTraining = 1142, guilds = 1144, superstars = 1146, vipTrials = 1147;
inline constexpr int leagueShop = 1201, honourShop = 1203, ladderShop = 1206;
inline constexpr int drinkFactory = 1402, robbingDrinks = 1404;

}
