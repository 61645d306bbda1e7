// One range of numbers names everything that can be a price or a reward: these, players' fragments (100001
// and on), equipment (300001), items (400001), generals' souls (500001), strategist fragments (510001), god
// pieces (600001).
#pragma once

namespace server::id {

inline constexpr int gold = 1, diamonds = 2, honour = 3, prestige = 4, actionPoints = 5, userExperience = 7,
                     playerExperience = 8, giftDiamonds = 9, peakCoins = 10, cityTokens = 11,
                     channelDiamonds = 14, channelGiftDiamonds = 15, refreshTickets = 16, quizPoints = 17,
                     guildCoins = 18, lottoSlips = 20;

}
