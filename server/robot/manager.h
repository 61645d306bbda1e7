// A manager who plays by himself, as a sensible newcomer would, through the requests that the game sends.
// Shows where an evening, or weeks, lead with the tables and rules as they are.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "server/user.h"

namespace server {

class Manager {
public:
    Manager(World& world, std::string account);

    User user() const;
    // Whether the server allows it.
    bool does(const std::string& message, const Value& request = {});
    Value ask(const std::string& message, const Value& request = {}); // the reply; nothing when it is refused

    void foundClub(int club);

    // Takes what is there for him, and makes of his players what he can.
    void lookAfterClub();
    std::vector<Value> players() const; // whom he has signed, the best first

    // The next one of the league, which he needn't win. Who has lost twice plays the one before once more.
    void playLeague();
    Value stages() const; // of the league, the newest last
    // Any other match; false when it may not begin. How it went stands in `last`.
    bool plays(const std::string& begin, const Value& what, const std::string& end);

    // Everything else that a day has: other modes, guilds, equipment, gifts.
    void enjoyDay();

    struct Played {
        int own = 0, other = 0;
    };
    Played last;
    int lessons = 0;
    int mostLevelsAtOnce = 0; // of the club; what a level opens is told when it is reached

private:
    std::vector<Value> lineup() const;
    void fieldBetterPlayers();
    void takeRewards();
    // As long as the field of his record is below the limit.
    void drink(const Value& player, const std::string& message, const std::array<int, 3>& bottles,
        std::string_view field, double limit);
    void train(const Value& player);
    void giveLessons();
    void buyDrinks();
    void equip();
    void joinGuild();
    void recruit();

    World& world;
    const std::string account;
    int lostInRow = 0;
};

}
