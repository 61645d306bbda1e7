/*
 * Leads the user out of an editor: to the lineup screen when a match waits or there is no screen
 * to return to, and back to the hidden screen if that still exists.
 */
#include "lineup/lineup_editor.h"

#include <utility>

#include "foundation/scenes/scene_manager.h"
#include "lineup/team_setting_layer.h"

LineupEditor::LineupEditor(std::string_view layout, std::function<void()> start, std::string_view type,
    const std::shared_ptr<Node>& hidden)
    : BasicLayer(layout)
    , teamType(type)
    , startMatch(std::move(start))
    , hiddenScreen(hidden)
{
    get<Widget>("Button_close").onTap([this] { leave(); });
}

void LineupEditor::leave()
{
    // Locked once, so that both tests below agree and the screen lives until the function ends.
    const auto screen = hiddenScreen.lock();
    if (startMatch || !screen)
        SceneManager::openLayer<TeamSettingLayer>(startMatch, teamType);
    if (screen)
        screen->setVisible(true);
    removeSelf();
}

bool LineupEditor::isShown() const
{
    // Climbs to the topmost ancestor; an editor without a parent ends at itself and so doesn't
    // count as shown.
    const Node* root = this;
    while (root->parent())
        root = root->parent();
    return root == stage::runningScene().get();
}
