/*
 * Draws one card of the ladder and takes it from face down to revealed. The constructor reveals
 * rounds up to the current one at once, unless the current card is to be turned over: then it
 * shows an empty face, and doPlayAnimation reveals the rest after the announcement. Chest and
 * challenge button follow ladder::record(). Whether there is an animation is a single kept flag
 * for the whole ladder, not a state of the card.
 */
#include "modes/ladder/game_round_layer.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/image.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/user_data.h"
#include "match/court/view/player_skeleton.h"
#include "modes/ladder/back_competitor_information_layer.h"
#include "modes/ladder/back_to_back_award_again_layer.h"
#include "modes/ladder/back_to_back_award_layer.h"
#include "modes/ladder/record.h"
#include "protocol/mode_entries.h"

using ladder::Chest;

namespace {

constexpr Vec2 playerPlace{130, 180}, chestPlace{40, 40};
constexpr double chestSize = 1.2, playerSize = 0.88; // he may jump without leaving the card
constexpr Vec2 announcementMoved{0, 27};             // from the card's middle
constexpr double appearing = 0.3;                    // seconds, once the round is announced
constexpr int clubs = 30;

// Clubs of other seasons have ids of their own, which end in the number of their badge.
int badgeOf(const Value& club)
{
    // The last two digits count. The remainder of a negative id is negative in C++, so 100 is
    // added: -5 becomes 95.
    const int number = (club.integer() % 100 + 100) % 100;
    // Numbers from 1 to 30 are taken as they are, and others are wrapped into that range: 1045
    // ends in 45 and gives 45 % 30 + 1 = 16, while 0 gives 1.
    return number == 0 || number > clubs ? number % clubs + 1 : number;
}

}

bool GameRoundLayer::isShowNextAnimation()
{
    return SceneManager::getKeepData(sceneMainMenu::isShowNextAnimation).truth();
}

void GameRoundLayer::showNoAnimation()
{
    // The empty value replaces the flag, and isShowNextAnimation then reads it as false.
    SceneManager::keepData(sceneMainMenu::isShowNextAnimation, {});
}

GameRoundLayer::GameRoundLayer(int ownRound)
    : round(ownRound)
    , opponent(ladder::opponent(ladder::record(), round))
    , card(layouts::get("Back_To_Back_Mian_Interface_ScrollView.json"))
    , back(card->get<Widget>("Avatar_Back_To_Back_Players_Back_Background"))
    , face(card->get<Widget>("Avatar_Back_To_Back_Players_Front_Background"))
    , details(card->get<Widget>("Panel_Opponent"))
    , chest(card->get<Widget>("Icon_Rewards_Chests_Gold"))
    , challengeButton(card->get<Widget>("Button_Battle_Prepare"))
{
    setSize(card->size());
    card->setAnchor({0, 0});
    card->setPosition(0, 0);
    add(card);
    card->get<Widget>("Title").setText(text::format("第%d场", {round}));
    face.setVisible(false);
    details.setVisible(false);

    const int current = ladder::currentRound(ladder::record());
    // Opponent, chest and button stay hidden until the announcement is over. A card without an
    // opponent stays face down whatever its round.
    if (round == current && opponent && isShowNextAnimation()) {
        back.setVisible(false);
        face.setVisible(true); // still empty
    } else if (round <= current && opponent)
        reveal();
}

void GameRoundLayer::reveal()
{
    back.setVisible(false);
    face.setVisible(true);
    details.setVisible(true);
    showOpponent();
    showChest();
    // The layer gets no round, since it looks up the current one itself. That fits because the
    // button is available only on the current card.
    challengeButton.onTap([] { SceneManager::openLayer<BackCompetitorInformationLayer>(); });
    setAvailable(challengeButton, round == ladder::currentRound(ladder::record()));
}

// Who shows himself as his club is played by a sample.
void GameRoundLayer::showOpponent()
{
    const int badge = badgeOf(opponent["jrv_team_id"]);
    const Value head = opponent["head"];
    const int id = IconManager::isJRVPlayer(head) ? head.integer() : 0;
    player = &cPlayer::showBBPlayerAnimation(id, face, playerPlace, badge);
    player->setScale(playerSize);
    card->get<Image>("JRV_Battle_LOGO_22").setPicture(cUserData::clubLogo(badge, true));
    card->get<Widget>("Player_Name").setText(opponent["user_name"].text());
    card->get<Widget>("Power_Number").setText(opponent["fighting_capacity"].text());
}

void GameRoundLayer::doPlayAnimation()
{
    const EffectPtr announcement = cFX::createNewGameRound();
    inMiddle(face, announcement, announcementMoved);
    cFX::addAnimationEndEventHandle(announcement, [this] {
        // This has to come before the loop: it creates the player, whose pointer is null until
        // then.
        reveal();
        for (Node* const shown : {static_cast<Node*>(&details), player}) {
            // The opacity is passed on to the children, so that each node fades in as a whole.
            shown->passOpacity(true);
            shown->setOpacity(0);
            shown->run(act::fadeIn(appearing));
        }
    });
}

// --- the chest

void GameRoundLayer::showChest()
{
    const Chest state = ladder::chest(ladder::record(), round);
    // The chest is drawn again after each draw, and without this the effects would pile up.
    chest.removeChildren();
    // The number of the state selects the effect, so the values of ladder::Chest must keep
    // matching it.
    const EffectPtr shown = cFX::createBackToBackBaoXiang(int(state));
    shown->setPosition(chestPlace);
    shown->setScale(chestSize);
    chest.add(shown);
    chest.onTap([this] { openChest(); });
    // A chest that is done no longer reacts. One that isn't won yet can still be opened, to see
    // what it holds.
    chest.setTouchable(state != Chest::done);
}

// What has been drawn meanwhile isn't offered any more.
void GameRoundLayer::openChest() const
{
    const Chest state = ladder::chest(ladder::record(), round);
    // The state from the tap is compared with the one at opening. If a ready chest has become
    // drawnOnce in between, null is returned and no outdated offer is made.
    SceneManager::openLayer([state, shown = round]() -> std::shared_ptr<Node> {
        if (ladder::chest(ladder::record(), shown) != state)
            return nullptr;
        if (state == Chest::drawnOnce)
            return std::make_shared<BackToBackAwardAgainLayer>(shown);
        return std::make_shared<BackToBackAwardLayer>(shown, state == Chest::ready);
    });
}
