// What the server has last told of the user and his things, each under the name that one would look for.
// Whatever isn't there reads as nothing.
//
// Records are the kept ones themselves: a screen that changes one changes it for every other reader, as when
// a trained player's new attributes are written into his record.
//
// Not every way into a screen asks the server for the user's players and items. Who needs them there says so
// with askRoles() or askItems(); who reads them though the server hasn't told of them finds none, and a line
// in the log.
#pragma once

#include <string_view>

#include "core/value.h"

namespace kept {

void install(); // at start-up: tells the reply cache what is kept from here

// What the user has just been given, a list of {res_id, res_val}, is counted into all that is kept from here.
// Players stand in it for their fragments; who has come whole has been signed. Screens that show the user's
// things hear "updateItem". Balances are asked for apart.
void receive(const Value& rewards, bool hasSigned = false);

Value userInfo(); // level, exp, vip_level and the like; name and balances stand in cUserData::user()
int userLevel();  // at least 1
int vipLevel();
Value guildBrief(); // of his guild, as it was last asked for: name, lv and the like

// --- players, by template id
void takeRoles(const Value& all); // as the server has told them
bool askRoles();                  // unless it has told them already; false when it doesn't answer
Value roles();                    // a list of all his cards, also of those that he has only fragments of
Value role(const Value& id);
void replaceRole(const Value& role); // by what the server has told of this one player

// --- items, by template id. What is used up leaves the list, what is new comes to its end.
void takeItems(const Value& all); // as the server has told them
bool askItems();                  // unless it has told them already; false when it doesn't answer
Value items();                    // a list of {item_template_id, item_count}
double itemCount(const Value& id);
double countOf(const Value& id); // the same for fragments of equipment and training books, too
void setItemCount(const Value& id, double count); // as the server has told it
void changeItemCount(const Value& id, double by); // until the server tells the counts anew

// --- pieces of god equipment, by their id: {piece_id, piece_num}, of which there may be 0
Value sacredPiece(const Value& id); // nothing when it was never held
void changeSacredPieces(const Value& id, double by);

// --- skills by template id, equipment by the id of the piece, tactics by their id
Value skills();
Value skill(const Value& id);
Value equipment();
Value equipment(const Value& id);
Value tactics();
Value tactic(const Value& id);

// What a request has changed of a skill or a piece shows at once wherever it stands: in the kept list and in
// the record of the player who carries it. The record may hold only some of the fields. What the server tells
// of equipment is written down by the dispatcher.
//
// A skill whose record names a player moves to him: whoever carried it loses it, and the one that he carried
// is free. With 0 nobody carries it any more.
void updateSkill(const Value& record);
// A piece whose record names a player moves to him: whoever wore it loses it, and what he wore in its place
// is free. With 0 nobody wears it any more.
void updateEquipment(const Value& record);
void addEquipment(const Value& record);
void removeEquipment(const Value& id); // a piece that was sold or used up
bool isEquipmentFull();                // no piece more finds a place

// --- lineups
inline constexpr std::string_view attackTeam = "kTeamAttack", defenceTeam = "kTeamDefend",
                                  backToBackTeam = "kTeamBackToBack", innerTrialTeam = "kTeamWMInner",
                                  outerTrialTeam = "kTeamWMOuter";
Value team(std::string_view type = attackTeam); // ten places in its role_info_vec, with 0 for an empty one
Value teamOrFirst(std::string_view type = attackTeam); // the user's first lineup where that one is missing

}
