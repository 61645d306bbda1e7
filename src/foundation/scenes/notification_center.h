// Lets a screen wait for a reply: it registers under a name before it sends the request, and is called once
// when that name is posted.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/stage/node.h"

struct NotificationObserver {
    std::weak_ptr<Node> obj_; // when it is gone, nobody is called
    std::function<void(Node& object, const Value& sender)> func_;
    std::string name_;
};

namespace ObserverName {
inline constexpr std::string_view LoginArchieve = "LoginArchieve";
inline constexpr std::string_view LoginGameArchieve = "GameServerDataBackForLogin";
inline constexpr std::string_view PlayerPowerUpLingQu = "PlayerPowerUpLingQu";
inline constexpr std::string_view PlayerPowerUpProducerLock = "PlayerPowerUpProducerLock";
inline constexpr std::string_view PlayerPowerUpNodeUpgrade = "PlayerPowerUpNodeUpgrade";
inline constexpr std::string_view PlayerPowerUpRecordRes = "PlayerPowerUpRecordRes";
inline constexpr std::string_view UpdatePlayerInformation = "UpdatePlayerInformation";
inline constexpr std::string_view UpdatePlayerCenterNode = "UpdatePlayerCenterNode%d"; // with a number
inline constexpr std::string_view PlayerTelentUpgrade = "PlayerTelentUpgrade";
}

namespace NotificationCenter {

void initNotificationCenter(); // forgets observers and posts
void registeObserver(NotificationObserver observer);
int getObserverNum();
void removeObserver(std::string_view name);

void postNotification(std::string_view name, const Value& sender);
// Comes after the handler that posts has returned: every tick delivers the oldest post. One without a sender
// is dropped.
void postNotificationWithDelay(std::string_view name, const Value& sender);
void callPost(); // delivers the oldest post

}
