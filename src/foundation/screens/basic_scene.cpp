/*
 * A scene that hands what it hears to the one screen it shows. The node tree holds the screen,
 * while the scene keeps only a weak reference, so calls do nothing once the screen is gone or when
 * the node was no Screen.
 */
#include "foundation/screens/basic_scene.h"

BasicScene::BasicScene(std::string_view name)
    : Scene(name)
{
}

BasicScene::BasicScene(std::shared_ptr<Node> screen, std::string_view name)
    : Scene(name)
    , shown(std::dynamic_pointer_cast<Screen>(screen))
{
    add(std::move(screen));
}

void BasicScene::updateUI(std::string_view event, const Value& data)
{
    if (const auto screen = shown.lock())
        screen->updateUI(event, data);
}

void BasicScene::updateTime()
{
    if (const auto screen = shown.lock())
        screen->updateTime();
}

bool BasicScene::showAnew()
{
    const auto screen = shown.lock();
    return screen && screen->seesToItself();
}

void BasicScene::takeOver(const Screen& before)
{
    // The scene before must be a BasicScene too, or the cast throws std::bad_cast.
    const auto screen = shown.lock(), other = dynamic_cast<const BasicScene&>(before).shown.lock();
    if (screen && other)
        screen->takeOver(*other);
}
