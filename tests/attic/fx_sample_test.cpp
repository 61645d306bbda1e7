// The showcase of effects.
#include "attic/fx_sample_layer.h"

#include "foundation/support.h"

using testing::HasSubstr;

// Each tap on the button plays the next skill and logs its name, so the last line of the log tells
// which one was shown.
TEST_F(GameTest, TheShowcasePlaysSkillsInTurn)
{
    const auto showcase = std::make_shared<FX_sample_layer>();
    scene->add(showcase);
    frames(2);
    for (const char* skill : {"skill_1", "skill_2"}) {
        showcase->get<Widget>("createSkillEffect").tap();
        EXPECT_THAT(log.back(), HasSubstr(std::string("show skill ") + skill));
    }
    showcase->get<Widget>("createUnlockMode").tap(); // two at once
    frames(2);
}
