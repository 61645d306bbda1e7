// The asset package's figures play a match.
#include "match/court/court_view.h"

#include "core/files.h"
#include "engine/label.h"
#include "engine/support.h"
#include "support_court.h"

namespace {

// Searches depth first below the node, not the node itself, and gives nullptr if nothing fits. A
// label with another text is still searched for children.
const Label* labelIn(const Node& node, std::string_view text)
{
    for (const auto& child : node.children()) {
        const auto* const label = dynamic_cast<const Label*>(child.get());
        const Label* const found = label && label->text() == text ? label : labelIn(*child, text);
        if (found)
            return found;
    }
    return nullptr;
}

class CourtViewTest : public StageTest {
protected:
    CourtViewTest()
    {
        // The process id keeps tests that run at the same time out of one another's folder.
        files::start(BUILD_DIR "/kit", testing::TempDir() + "court_" + std::to_string(getpid()));
        scene->add(view);
    }

    // As the game does it.
    void runUntil(const std::function<bool()>& done)
    {
        // The view follows the match and a frame runs before done() looks, so the labels it finds
        // belong to the current step.
        staged->runUntil([&] {
            view->follow();
            stage::frame();
            return done();
        });
    }

    std::unique_ptr<Staged> staged;
    const std::shared_ptr<court::CourtView> view = std::make_shared<court::CourtView>();
};

}

TEST_F(CourtViewTest, ShowsASteal)
{
    simulation::MatchReport report = serverReport();
    report.turns[0] = turnOf({.pos = 1, .score = 0, .failId = simulation::FailId::steal, .failRelPos = 5}, 1);
    staged = std::make_unique<Staged>(report);
    staged->match.setView(view.get());
    view->show(staged->match);
    const auto label = [&] { return labelIn(*view, "抢断"); };
    runUntil([&] { return label(); });
    EXPECT_EQ(staged->match.turn_cnt, 2);
    runUntil([&] { return !label(); });
    // The view leaves the scene before the match it shows is destroyed. The frames that follow run
    // without either.
    view->removeSelf();
    staged.reset();
    frames(2);
}
