// A popup in which the president changes the guild's record. What he has chosen stays until it is saved.
#pragma once

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class GuildEditor : public BasicLayer {
public:
    bool showAnew() override;

protected:
    using BasicLayer::BasicLayer;

    // Some of {name, manifesto, logo_id, background_id, need_confirm, min_lv}. Then the popup closes, unless
    // the server hasn't agreed.
    void save(const Value& terms);

private:
    Value sent;
};
