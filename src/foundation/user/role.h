// One of a user's players: his record, as the server tells it and kept::role() hands it out, with a name for
// each thing that one asks of him.
//
//     const Role role = kept::role(player);
//     if (role.isSigned() && role.energy() < needed)
//
// It is the record itself: it goes wherever a Value goes, and a field that is set is set for every other
// reader. A player who isn't there has nothing, and 0 of it.
#pragma once

#include <initializer_list>
#include <utility>

#include "core/value.h"

class Role : public Value {
public:
    Role() = default;
    Role(Value record)
        : Value(std::move(record))
    {
    }
    Role(std::initializer_list<Field> fields)
        : Value(fields)
    {
    }

    int id() const { return (*this)["role_template_id"].integer(); }
    Value card() const; // his row in the table of players
    int level() const { return (*this)["level"].integer(); }
    double experience() const { return (*this)["exp"].number(); } // towards the next level
    double power() const;                                         // in combat
    double energy() const { return (*this)["energy"].number(); }
    int salary() const { return (*this)["salary"].integer(); }

    bool isSigned() const { return stars() > 0; } // else the user has only fragments of him
    int stars() const { return (*this)["stars"].integer(); }
    int fragments() const { return (*this)["same_role_num"].integer(); }
    int superstarLevel() const { return (*this)["superstar_level"].integer(); }
    double superstarPoints() const
    {
        return (*this)["superstar_exp"].number();
    } // towards the next such level
    bool isEvolved() const { return !(*this)["gp_list"].empty(); }

    Value talents() const { return (*this)["passive_skill_vec"]; }
    Value lessons() const { return (*this)["practice_list"]; }       // that he has taken
    Value skills() const { return (*this)["baskball_skill_vec"]; }   // of generals: one at most
    Value equipment() const { return (*this)["equipped_info_vec"]; } // that he wears
};
