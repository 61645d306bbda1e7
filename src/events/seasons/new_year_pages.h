// The pages of the New Year: a gift for each day, the shop that takes red envelopes and firecrackers, the
// ranking's rewards, and those for what is paid each day.
#pragma once

#include <map>

#include "events/seasons/new_year_layer.h"

class SpringDaysPage : public EventPage {
public:
    explicit SpringDaysPage(NewYearLayer& shownIn);

    bool hasNews() const override;

private:
    bool isTaken(int day) const; // counted from 1
    int today() const;
    void addDay(int day, const Value& gift);
    void claim(int day, const Value& rewards, Widget& button);

    NewYearLayer& window;
};

class RedBagPage : public EventPage {
public:
    explicit RedBagPage(NewYearLayer& shownIn);

private:
    void addGoods(int id, const Value& goods);
    void showButton(int id, const Value& goods, Widget& button);
    void buy(int id, const Value& goods, Widget& button);

    NewYearLayer& window;
    std::map<int, int> bought; // how often, by the goods' ids
};

class RankingPage : public EventPage {
public:
    explicit RankingPage(NewYearLayer& shownIn);
};

class DailyRechargePage : public EventPage {
public:
    explicit DailyRechargePage(NewYearLayer& shownIn);

private:
    void addDay(const Value& day);
    void claim(const Value& day, Widget& button);

    NewYearLayer& window;
    const Value days; // as the server tells them, in their order
};
