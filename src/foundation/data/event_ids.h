// The events that run for a time, by their numbers in the table `limit_time`.
#pragma once

namespace event_ids {

inline constexpr int quiz = 10003, rebate = 10004, shopForCurrencies = 10005, shopForItems = 10006,
                     shirts = 10007, loginDays = 10008, meals = 10009, levelGifts = 10010,
                     firstRecharge = 10011, tenDraws = 10012, checkIn = 10013, recharge = 10014, fund = 10016;
inline constexpr int springDays = 20001, rankings = 20005, carnival = 20008, moreDraws = 20009,
                     activeness = 20011, gathering = 20012, sponsor = 20014, starCards = 20018, lotto = 20019,
                     ultimateTrials = 20020;
inline constexpr int ring = 21001;

}
