/*
 * Fills one player's card in the lineup editor with his portrait, level, power, positions, energy
 * and marks. fill() can run again on the same card, so each helper has to undo what an earlier
 * player left: labels are written anew, the energy effect is reused and the marks are cleared.
 * Whether the lineup is the ladder's is settled at construction and decides which marks may
 * appear.
 */
#include "lineup/team_change_player_node.h"

#include <string>

#include "core/text.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/star_row.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/power.h"
#include "foundation/user/roster.h"
#include "lineup/looks.h"

namespace {

constexpr double energyScale = 0.6, evolvedScale = 0.5, outScale = 0.7, trainingScale = 0.5;
constexpr double aloneLower = 12; // points; a player's only position stands in the middle of two
constexpr Vec2 evolvedPlace{0, 40}, trainingPlace{-8, -28}; // from the middle of his portrait

}

// firstOfTwo is read from the layout here, before fill() can move that label.
TeamChangePlayerNode::TeamChangePlayerNode(Node& editor, std::string_view teamType)
    : PlayerCard(editor, "player_node.json")
    , ofLadder(teamType == kept::backToBackTeam)
    , firstOfTwo(card->get<Widget>("Player_Text_1").position())
    , marks(make<Node>())
{
}

void TeamChangePlayerNode::fill(const Role& role)
{
    const Value row = role.card();
    lineup::showPortrait(
        card->get<Image>("JRV_Head_Demo"), card->get<Image>("Avatar_Quality_Violet_2_Background"), role);
    card->get<Widget>("Player_Text").setText(role["level"].text());
    card->get<Widget>("Player_Power_Number").setText(text::number(role.power()));
    star_row::show(*card, role.stars(), star_row::onCards);
    BasicLayer::replaceRankSpriteWithIndex(card->get<Widget>("Image_Power_Level"), row["rank_id"].integer());
    showPositions(row);
    showEnergy();
    showMarks();
}

void TeamChangePlayerNode::showPositions(const Value& row)
{
    const std::string second = Global_Config::positionName(row["position2"]);
    auto& first = card->get<Widget>("Player_Text_1");
    first.setText(Global_Config::positionName(row["position"]));
    // Reckoned from the layout's place and not from the present one, or each filling would lower
    // the label by another 12 points. With a second position it goes back up to where it was.
    first.setPosition(firstOfTwo - Vec2{0, second.empty() ? aloneLower : 0});
    card->get<Widget>("Player_Text_2").setText(second);
}

void TeamChangePlayerNode::showEnergy()
{
    const std::string_view clip = lineup::energyLook(lineup::energyShare(getInfo())).clip;
    // A later filling only changes the clip; creating the effect again would lay a second one over
    // the first.
    if (energy)
        energy->play(clip, true);
    else
        energy = inMiddle(card->get<Widget>("tx"), cFX::createPowerStatusFX(clip, energyScale));
}

void TeamChangePlayerNode::showMarks()
{
    const Vec2 portrait = card->get<Node>("JRV_Head_Demo").position();
    const auto mark = [&](const std::shared_ptr<Node>& sign, Vec2 moved) {
        if (sign)
            sign->setPosition(portrait + moved);
        marks.add(sign);
    };
    const Role& role = getInfo();
    marks.removeChildren();
    if (role.isEvolved())
        mark(lineup::evolvedMark(evolvedScale), evolvedPlace);
    // Being out is shown only in the ladder and training only elsewhere, so these two never meet
    // on one card, while the evolved mark can join either.
    if (ofLadder && lineup::isOut(role))
        mark(lineup::outMark(outScale), {});
    if (!ofLadder && Global_Config::isTraining(role)) {
        const EffectPtr training = cFX::createPlayerTrain();
        training->setScale(trainingScale);
        mark(training, trainingPlace);
    }
}
