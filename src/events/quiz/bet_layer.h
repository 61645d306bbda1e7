// The two dialogs of a bet: how many tickets the user stakes on a side, and whether he really wants to.
#pragma once

#include <memory>

#include "engine/widgets/edit_box.h"
#include "events/quiz/quiz_row.h"
#include "foundation/screens/basic_layer.h"

class QuizDialog : public BasicLayer {
protected:
    QuizDialog(std::string_view layout, std::shared_ptr<QuizRow> shownRow, quiz::Side chosenSide);

    std::string choice() const;          // with its odds
    std::string income(int count) const; // if it wins

    const std::shared_ptr<QuizRow> row;
    const quiz::Side side;
    Widget& texts;
};

class QuizBetLayer : public QuizDialog {
public:
    QuizBetLayer(std::shared_ptr<QuizRow> shownRow, quiz::Side chosenSide);

    void updateUI(std::string_view event, const Value& data) override;

private:
    void countTickets(); // anew
    EditBox& makeBox() const;
    void typed(const std::string& text);
    void setCount(int wanted);
    void showCount();
    void confirm();
    void showTipsQuizConfirm();
    void goToDiamondShop();

    const int remaining; // he may stake so many more
    int count;
    EditBox& box;
};

class QuizConfirmLayer : public QuizDialog {
public:
    QuizConfirmLayer(std::shared_ptr<QuizRow> shownRow, quiz::Side chosenSide, int tickets);

private:
    void showBet(int tickets);
};
