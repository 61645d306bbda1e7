// Texts that screens of every kind show: durations, dates, positions, and the sentences of the table
// `game_text`.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace Global_Config {

std::string getTimerShow(const Value& seconds, bool hours = false, bool days = false); // usually "61:40"
// A sentence of the table `game_text`, with what belongs into it. One that is missing is reported.
std::string gameText(std::string_view row, std::initializer_list<Value> values = {});
std::string dayOf(const Value& time);            // "06-10-2015": month, day and year where the device is
std::string positionName(const Value& position); // "控卫" for "PG"; "" for none
std::string positionNames(const Value& card);    // of a player's row: "控卫/分卫", or his only one
std::string_view getUserOccupationText(const Value& position);
bool isRightEmail(std::string_view text);
std::vector<std::string> splitString(std::string_view text, char separator); // keeps empty parts

}
