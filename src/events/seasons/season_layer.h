// A window with the events of a season.
#pragma once

#include "core/value.h"
#include "events/event_window.h"

class SeasonLayer : public EventWindow {
public:
    bool isOpen(int activity) const;
    void jumpTo(int activity); // tells the user when it has no page

protected:
    SeasonLayer(std::string_view layout, Value openActivities); // a list of their ids, as texts

private:
    const Value open;
};
