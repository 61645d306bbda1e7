// Closes a match: how it ended, what it has brought, and the way back to where the user has started it.
#pragma once

#include <functional>
#include <memory>

#include "foundation/screens/basic_layer.h"
#include "match_screens/result/match_outcome.h"
#include "match_screens/result/result_page.h"

class BattleReportLayer : public cUIBaseLayer, public Screen {
public:
    explicit BattleReportLayer(const Value& argument); // {mode, i}: the kind of match and its settlement

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override { return true; } // how the match has ended stays as it is

private:
    void showGeneral(const Value& soul);
    void showPage();
    void showWin();
    void showFailure();
    void show(std::shared_ptr<ResultPage> next);
    void pointAtOk();
    void explainNewThings();
    void offerChest();
    bool isInLesson() const;
    void leave();
    void celebrateLevel(int level);
    void endCelebration();
    void showWhatWaits();

    const MatchOutcome match;
    ResultPage* page = nullptr; // a child, once it is there
    bool endsLesson = false;    // a match that the user has won may be a part of the tutorial
    std::weak_ptr<Node> levelUp;
    int waitingLevel = 0; // to be celebrated with the victory
    // Until the user has seen the page.
    std::shared_ptr<Node> waitingPopup;
    std::function<void()> waitingNews;
};
