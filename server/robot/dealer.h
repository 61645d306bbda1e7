// Where a cunning manager buys: he compares all that he is offered, and takes the best of it.
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "server/robot/market.h"

namespace server {

class Manager;

class Dealer {
public:
    explicit Dealer(Manager& manager);

    void comparePrices(); // without buying anything
    void takeBargains();
    void takeWhatIsCheap(); // as it has ever been
    void playLotto();

    double wealth() const;           // what the manager holds is worth in diamonds
    std::map<std::string, int> kept; // diamonds for what is better than any offer
    int spareDiamonds() const;       // the others

    Market market;

private:
    std::vector<Offer> goodsOf(int store) const;
    void lookForProps(std::vector<Offer>& found) const;
    void lookForGold(std::vector<Offer>& found) const;
    void lookForPacks(std::vector<Offer>& found) const;
    std::vector<Offer> allOffers() const;

    int fragmentsMissing(int player) const;
    bool wants(int thing) const;
    bool canPay(const Offer& offer, double gain) const;
    double gainOf(const Offer& offer) const;
    double take(const std::vector<Offer>& offers, double leastGain);
    void search(int store, double leastGain);
    void takeOffers(double leastGain);

    double cardPrice(int turned) const;
    double lottoGain(double worth, int turned) const;
    void turnCards(double worth, int turned);

    Manager& manager;
    std::map<int, std::pair<double, int>> usual; // by store: what he has found there in so many looks
    double usualCard = 0;                        // of the lotto: what one has been worth on average
    int dealsSeen = 0;
};

}
