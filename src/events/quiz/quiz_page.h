// The sports quiz, where the user stakes tickets on matches and other contests, and wins points for its shop.
#pragma once

#include "events/activity/activity_page.h"

class QuizPage : public ActivityPage {
public:
    explicit QuizPage(ActivitieMainLayer& shownIn);

private:
    void showQuizzes(const Value& info);
    static void showQuizShop();
};
