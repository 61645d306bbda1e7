// Tells about the chosen piece of equipment: what it gives, who may wear it and who does, and its price.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/widgets/text_label.h"

class InfoPanel {
public:
    explicit InfoPanel(Node& place);

    void show(const Value& piece);
    void clear();          // no piece is chosen
    void setOpen(bool on); // closed while another panel has its place

private:
    void update() { panel->setVisible(open && filled); }
    void showNames(const Value& row, const Value& piece);
    Vec2 below(int lines) const; // of attributes
    void showExtra(const Value& row, int level, int linesAbove);

    const std::shared_ptr<Widget> panel;
    Widget &ordinary, &god; // each has a name and a level of its own
    bool open = true, filled = false;
};
