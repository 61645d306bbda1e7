// Everything that a user can own has an id in one common range of numbers, and the number tells what kind of
// thing it is. What client or server ask for by itself has a name here.
#pragma once

#include <array>

#include "core/value.h"

namespace thing_ids {

struct Range {
    double first, last;

    // Ids come as numbers or as decimal text.
    bool holds(const Value& id) const
    {
        const double number = id.number();
        return number >= first && number <= last;
    }
};

inline constexpr Range currencies{1, 100}, players{100001, 199999}, buffs{200001, 299999},
    equipment{300001, 399999}, sacredPieces{600001, 699999};
// Fragments of equipment and training books are items.
inline constexpr Range items{400001, 499999}, equipmentPieces{407001, 408999}, trainingBooks{421000, 421999},
    chests{410000, 419999}, peakCards{420000, 420999};
// All that has to do with generals; souls and fragments of strategists' skills are parts of it.
inline constexpr Range generals{500001, 599999}, souls{500001, 509999}, strategistFragments{510001, 519999};

// Currencies, and what else is counted like one. 1 to 20; 12 and 13 are nothing.
inline constexpr int gold = 1, diamonds = 2, honour = 3, prestige = 4, actionPoints = 5, playerEnergy = 6,
                     userExperience = 7, playerExperience = 8, giftDiamonds = 9, peakCoins = 10,
                     cityTokens = 11, channelDiamonds = 14, channelGiftDiamonds = 15, refreshTickets = 16,
                     quizPoints = 17, guildCoins = 18, lottoSlips = 20;

// Items. Drinks come small, middle and large.
inline constexpr std::array energyDrinks{403001, 403002, 403003}, experienceDrinks{403004, 403005, 403006};
inline constexpr int scoutTicket = 406001, tenScoutsTicket = 406002, sweepTicket = 406014;
inline constexpr int silverShield = 406021, goldenShield = 406022; // for the snatch of sacred equipment
inline constexpr int luckStone = 406026, ringBlank = 406027,
                     ringInscription = 406028;                       // a ring is forged of them
inline constexpr int superstarStone = 406031, anyFragments = 410011; // the latter turn into a player's
inline constexpr int jerseyVoucher = 406030; // the code that it is exchanged for comes by mail
inline constexpr int christmasBall = 406015, redBag = 406017, firecracker = 406018; // of the seasons' shops
inline constexpr int christmasQuizTicket = 406016, quizTicket = 406029;

}
