// What the server tells of one player after the user has done something for him goes into his kept record,
// from which every screen reads.
//
//     if (Actions::UpgradeRoleQualityReq(player)) {
//         const Value told = SceneManager::getKeepData("UpgradeRoleQualityRes")["role_info"];
//         role_update::write(player, told, {"stars", "salary", "same_role_num"});
//         role_update::write(player, told, role_update::attributes);
//     }
//
// After a time-out the late reply for one player can end the request for another. Nobody's record is changed
// then: all players are asked for anew, which makes new records. So a screen keeps the player's id, reads his
// record with kept::role(id) each time, and goes on in both cases.
#pragma once

#include <array>
#include <initializer_list>
#include <span>
#include <string_view>

#include "core/value.h"

namespace role_update {

// The nine attributes that players have, in the order in which screens compare them.
inline constexpr std::array<std::string_view, 9> attributes{
    "rebound", "dunk", "disturb", "steal", "block", "point2", "point3", "pass", "dribble"};

// Whether the record that the server has told is this player's. If not, the players are asked for anew.
bool isAbout(const Value& player, const Value& told);

// Writes these fields into the record of that player; those that weren't told stay. False when it is somebody
// else's.
bool write(const Value& player, const Value& told, std::span<const std::string_view> fields);
bool write(const Value& player, const Value& told, std::initializer_list<std::string_view> fields);

}
