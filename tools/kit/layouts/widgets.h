// What can be said of a widget in a layout, kind by kind, and the widget that results.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "facts.h"
#include "flow.h"
#include "outline.h"

// What the widgets of one layout know of what is around them, and find out for the whole.
struct LayoutFacts {
    const PictureFacts& pictures;
    std::vector<std::string_view> definitions = {};
    std::vector<std::string> sheets = {}; // those that must be loaded
    Value sliders = Value::record();      // those of the scroll views, by the views' names
};

class LayoutWidget : public FlowBox {
public:
    LayoutWidget(const outline::Line& line, LayoutFacts& known);

    Extent content(std::optional<double> room) const override;
    std::vector<FlowBox*> inside() const override;

    // As the game reads it, after arrange(). The screen's code places the outermost one.
    Value written(bool outermost = true) const;
    std::vector<std::string> tooLarge() const; // what has no room, as lines for the author

private:
    struct Kind;
    struct Point {
        double x = 0, y = 0;
    };
    struct Special;
    static const std::vector<Kind>& kinds();
    static const std::vector<Special>& specials();
    friend std::vector<std::string_view> optionsOf(const LayoutWidget& widget);

    void read(const outline::Word& word, LayoutFacts& known);
    void readSize(const outline::Word& word);
    void readPicture(const outline::Word& word, std::string_view field, LayoutFacts& known);
    void addRun(const outline::Line& line, LayoutFacts& known);
    void writeText(const Value& result) const;
    bool isText() const;
    Extent textExtent(std::optional<double> room) const; // of whatever may stand there

    outline::Place place;
    const Kind* kind;
    Value fields = Value::record();
    std::vector<std::unique_ptr<LayoutWidget>> children;
    std::string text, longest; // there is room for the longest that may stand there
    double fontSize = 20;
    Extent picture; // or of whatever else gives a widget its size
    std::optional<Point> at, anchor;
    Point shift;
    bool upright = false;
};

namespace widgets {

// The words after a line's first as key=value pairs; a word that is no option is the widget's name.
std::vector<outline::Word> pairs(const std::vector<outline::Word>& words);

}
