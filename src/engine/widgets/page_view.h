// Pages side by side, turned by the finger one at a time.
#pragma once

#include "engine/widgets/scroll_view.h"

class PageView : public ScrollView {
public:
    PageView();
    explicit PageView(Size size);
    WidgetKind kind() const override { return WidgetKind::pageView; }

    // Every child is a page, in drawing order from 0, each standing in the lower left corner of its place.
    void addPage(std::shared_ptr<Node> page);
    void removePages();
    int pageCount() const { return int(children().size()); }

    static constexpr double turningSeconds = 0.3;
    void turnTo(int page, double seconds = turningSeconds); // the nearest when there is no such page
    int currentPage() const { return current; }
    // Once another page has come to rest in the view, whoever turned it. A new handler replaces the old.
    void onTurned(std::function<void(int page)> handler);

    void setSize(Size size) override;
    std::shared_ptr<Node> copy() const override;

protected:
    void released(Vec2 speed) override;
    void cameToRest() override;
    bool rolled(Vec2 way) override;

private:
    void arrange();

    int current = 0, reported = 0;
    std::function<void(int)> turnHandler;
};
