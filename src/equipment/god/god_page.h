// What both pages of the window for god equipment have in common: the piece, a line for each attribute that
// it has, and what is done when the server has made more of it.
#pragma once

#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/widget.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class GodPage : public BasicLayer {
public:
    enum class Kind { strengthening, refining }; // some attributes have another name on each

    // The answer hears of the pieces that are used up for this one.
    GodPage(Kind kind, std::string_view layoutFile, const Value& id, SceneManager::Answer answer);

protected:
    struct Line {
        std::string_view attribute; // its column in the table `equip`
        Widget &now, &marker, &gain;
    };

    // What stands directly on the page, whose panels use some of the names again.
    Widget& own(std::string_view name) const { return children().front()->get<Widget>(name); }
    void celebrate() const;
    void finish(const Value& used) const;

    Value piece() const; // as it is kept now

    const Value id;
    std::vector<Line> lines;

private:
    void showIcons();
    void makeLines(Kind kind);

    const SceneManager::Answer answer;
};
