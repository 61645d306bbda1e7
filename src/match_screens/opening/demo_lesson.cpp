/*
 * Keeps a queue of the points where the demo match stands still. stop() holds the match and speaks
 * at once only for the first entry; goOn() releases it, runs that entry's callback and turns to
 * the next.
 */
#include "match_screens/opening/demo_lesson.h"

#include <utility>

#include "tutorial/guide_manager.h"

DemoLesson::DemoLesson(court::Match& ownMatch)
    : match(ownMatch)
{
}

void DemoLesson::stop(std::function<void()> afterwards)
{
    match.demo_tutorial_count = 1;
    stops.push_back(std::move(afterwards));
    if (stops.size() == 1)
        speak();
}

void DemoLesson::stopFor(const Node& glow)
{
    stop([this, &glow] {
        // goOn() has just released the match, so it is held again for the tap.
        match.demo_tutorial_count = 1;
        GuideManager::guideMainScene(glow);
    });
}

void DemoLesson::speak()
{
    if (GuideManager::isScript())
        GuideManager::guideScript();
    else
        goOn();
}

void DemoLesson::goOn()
{
    if (stops.empty())
        return;
    const std::function<void()> afterwards = std::move(stops.front());
    stops.pop_front();
    match.demo_tutorial_count = 0;
    afterwards();
    if (stops.empty())
        return;
    match.demo_tutorial_count = 1;
    speak();
}
