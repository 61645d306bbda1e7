// What the server's messages need of the folders above this one, or set off there. Each folder fills in its
// own calls once, when the game starts; until then they do nothing. News for screens don't go this way: they
// are kept in the reply cache, and updateUI tells of them.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/value.h"
#include "engine/stage/node.h"

namespace cNetwork {

inline constexpr auto nothing = [](auto&&...) {};

struct Account { // as saved on this device; what was never saved is nothing
    Value uid, token, channel, userName;
};

struct Hooks {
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
        // Reads anew when events run, and calls back then.
        std::function<void(std::function<void()> then)> readEventDates
            = [](const std::function<void()>& then) { then(); };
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
        std::function<void()> sendWaitingOrders = nothing; // again, until the server knows them
        std::function<void(const std::string& number)> hearAcknowledgement = nothing; // of a paid order
        std::function<bool()> hearRefusal = [] { return true; }; // whether the user is to read of it
        std::function<void(
            const Value& order, double amount, const std::string& currency, const std::string& payment)>
            onPaySuccess = nothing;
    } RechargeManager;
};
Hooks& hooks();

}
