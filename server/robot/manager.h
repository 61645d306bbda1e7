// A manager who plays by himself through the requests that the game sends: as a diligent user would, or as a
// cunning one. Shows where an evening, or weeks, lead with the tables and rules as they are.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "server/robot/dealer.h"
#include "server/robot/ledger.h"
#include "server/user.h"

namespace server {

class Manager {
public:
    Manager(World& world, std::string account);
    Manager(const Manager&) = delete;

    User user() const;
    // Whether the server allows it.
    bool does(const std::string& message, const Value& request = {});
    Value ask(const std::string& message, const Value& request = {}); // the reply; nothing when it is refused

    void foundClub(int club);
    void becomeVip(int level); // he pays for it

    void logIn(); // each time that he begins to play

    // Takes what is there for him, and makes of his players what he can.
    void lookAfterClub();
    void refreshTeam();                 // with drinks, as before each match
    std::vector<Value> players() const; // whom he has signed, the best first

    // The next one of the league, which he needn't win. Who has lost twice looks for training books in a
    // stage that he has won before he tries again. Gives the stage, or 0 when he has only swept one.
    int playLeague();
    Value stages() const; // of the league, the newest last
    // Any other match; false when it may not begin. How it went stands in `last`.
    bool plays(const std::string& begin, const Value& what, const std::string& end);

    // Everything else that a day has: other modes, shops, guilds, gifts.
    void enjoyDay();

    struct Played {
        int own = 0, other = 0;
    };
    Played last;
    int lessons = 0;
    int mostLevelsAtOnce = 0; // of the club; what a level opens is told when it is reached
    Ledger ledger;
    Dealer dealer{*this};
    bool isCunning = false; // he goes to all shops, and pays for whatever brings more than it costs

    std::vector<Value> starters() const;
    bool supports(int player) const; // he wants him to gain stars

private:
    // --- his players
    std::vector<Value> lineup() const;
    // Who wears a piece or carries a skill; its list is told by package and name.
    int ownerOf(
        std::string_view package, std::string_view list, std::string_view number, const Value& thing) const;
    std::vector<Value> favourites() const;
    std::vector<Value> supported() const;
    Value grown(const Value& role) const; // as he would be with the drinks that there are for him
    Value bestTeam(const std::vector<Value>& from, std::size_t size) const; // as lineups tell it
    void fieldBetterPlayers();
    void drink(int player, const std::string& message, const std::array<int, 3>& bottles,
        std::string_view field, double limit); // as long as the field of his record is below the limit
    void train(const Value& player);
    void giveLessons();
    int stageForBooks() const; // one that he has won, and that has them
    void addStars();
    void equip();
    void strengthenEquipment();
    void strengthenSpares();
    void improveGodEquipment();
    void giveSkills();
    void chooseTactics();
    void raiseSalaryCap();
    int reserve() const; // gold that isn't for spending
    struct Star {
        int medal = 0, gold = 0;
        bool hasFragments = false, hasMedals = false;
    };
    Star nextStar(const Value& player) const;

    // --- his club
    void pay(const Value& package); // money, for diamonds
    void takeRewards();
    void takePaidRewards();
    void takeTasks(const Value& tasks, const std::string& message);
    void takeChapterChests();
    void openChests();
    void sellJunk();
    bool hasEnoughEnergy() const; // in bottles
    void buyDrinks();
    void runFactory();
    void buyGoldAndActionPoints();
    void spendCoins();
    void recruit();
    void joinGuild();
    void turnOneCard();
    void takePartInEvents();

    // --- matches
    struct MoreTries {
        std::string message;
        std::string_view prices; // a table
        std::string made;        // counts the day's purchases
        Value request = {};
    };
    void playOn(const std::function<void()>& play, const MoreTries& more);
    void playElite();
    void collectFragments();
    void attackCities();
    void playTrials();
    void playVipTrials();
    void playAllStars();
    bool fieldOnLadder(bool isBest);
    void openLadderChest(int chest);
    void climbLadder();
    void challengeArena();
    void playContest();
    void robDrinks();
    void snatchPieces();

    World& world;
    const std::string account;
    int lostInRow = 0;
};

}
