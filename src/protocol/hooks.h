// What the server's messages set off in the folders above this one. Each folder fills in its own calls once,
// when the game starts; until then they do nothing.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/value.h"
#include "engine/node.h"

namespace cNetwork {

inline constexpr auto nothing = [](auto&&...) {};

struct Account { // as saved on this device; what was never saved is nothing
    Value uid, token, channel, userName;
};

enum class RedDot { sign, activity, openActivity, vip };

struct Hooks {
    struct {
        std::function<void(const Value& settlement)> openMatchResultLayer = nothing;
    } sceneGame;

    struct {
        std::function<Account()> account = [] { return Account(); };
        std::function<bool()> isTemp = [] { return false; }; // it is a guest's
    } LoginManager;
    struct {
        std::function<std::shared_ptr<Node>()> create = [] { return std::make_shared<Node>(); };
        std::function<bool()> isLoginLoading = [] { return false; };
    } LoginLoading;
    struct {
        std::function<std::string()> manifestFile = [] { return ""; }; // "" when there is none
    } assetsDownLoad;

    struct {
        std::function<bool(int section)> isSection = [](int) { return false; };
        std::function<void(int section)> setSection = nothing; // sets modeSection
        std::function<void()> switchOff = nothing;             // sets guideCount to 0
        std::function<void()> guideFinish = nothing;
        std::function<void()> openDemoMatch = nothing; // after setting guideStep and guideID to 1
    } GuideManager;
    struct {
        std::function<bool(int guide)> isFinish = [](int) { return true; };
        std::function<bool(const Value& card)> canGuidePlayer = [](const Value&) { return false; };
        // Queues the guide (newGuideId) and shows its popup (guide_layer.createGuide) on the running scene.
        std::function<void(int guide, const Value& parameter)> open = nothing;
    } NewGuideManager;
    struct {
        std::function<void(RedDot dot, bool visible)> showRedDot = nothing; // if the town is there
        std::function<void()> upNoticeList = nothing;
    } MainScene;

    struct {
        std::function<void()> resetCDSuccessfully = nothing;
        std::function<void(const Value& reply)> openRankLayer = nothing;
        std::function<void(const Value& opponents)> updateOpponentInfo = nothing;
        std::function<void(const Value& seconds)> acquireCDSuccessfully = nothing;
        std::function<void(const Value& left, const Value& most)> purchaseChallengeTimesSuccessfully
            = nothing;
    } scenePVP;
    struct {
        std::function<void(bool on)> showNextAnimation = nothing; // sets isShowNextAnimation
        std::function<void(const Value& reply)> onObtainAward = nothing;
    } GameRoundLayer;
    struct {
        std::function<void()> forgetScroll = nothing; // clears scrollView_x
    } BackToBackScene;

    struct {
        std::function<void(const Value& reply)> updateWithMessage = nothing;
    } bigStar_layer;

    struct {
        std::function<std::string()> getVelmorPayInfo = [] { return ""; };
        std::function<void(const std::string& order)> sendVelmorPayInfo = nothing; // again, until it is known
        std::function<void(const std::string& order)> saveVelmorPayInfo = nothing;
        std::function<void(const std::string& status)> saveSendPayStatus = nothing;
        std::function<void(
            const Value& order, double amount, const std::string& currency, const std::string& payment)>
            onPaySuccess = nothing;
    } RechargeManager;
    struct {
        std::function<void()> UpdateUI = nothing; // if it is open
    } recharge_layer;
};
Hooks& hooks();

}
