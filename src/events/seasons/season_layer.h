// A window with the events of a season.
#pragma once

#include "core/value.h"
#include "events/event_window.h"
#include "hub/mode_open_manager.h"

class SeasonLayer : public EventWindow {
public:
    bool isOpen(int activity) const;
    void jumpTo(int activity); // tells the user when it has no page

protected:
    SeasonLayer(std::string_view layout, Value openActivities); // a list of their ids, as texts

    // With what the server has now told to be on. When nothing is any more, the user hears that.
    static void openAs(std::string_view name, ModeOpenManager::Kind kind, int activity);

private:
    const Value open;
};
