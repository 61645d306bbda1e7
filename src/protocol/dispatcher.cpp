/*
 * Carries a server message from its raw body to the steps listed for it. dispatchMessage finds the
 * branch by name, decodes the body, runs the steps in order and then asks the branch's outcome
 * function, if it has one, how the request ended. The catalogue it searches is gathered from the
 * six families at the first use. install walks the same catalogue to announce the keys that
 * replies will be kept under. The step factories return closures that work on the reply they are
 * handed, and several build on the plain calls at the end.
 */
#include "protocol/dispatcher.h"

#include <map>
#include <utility>

#include "core/log.h"
#include "core/messages.h"
#include "foundation/data/guide_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/notification_center.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "match/simulation/match_report.h"
#include "protocol/actions/user.h"
#include "protocol/hooks.h"
#include "protocol/mode_entries.h"
#include "protocol/session.h"

namespace dispatcher {

namespace {

constexpr double afterTheWait = 0.01; // seconds

// Kept by calls of their own, or by the screens.
constexpr std::string_view furtherKeys[]{"MilitarySkillInfoRes", "NewNoticeNotify",
    sceneMainMenu::isShowNextAnimation, "signPoint", "activitePoint", "openActivitePoint", "diamondShopPoint",
    "user_define_pvp_battle_report", "reward_box_item", "pvp_battle_item", "pvp_battle_value",
    "equip_god_item"};

using Catalogue = std::map<std::string_view, Branch>;

Catalogue allBranches()
{
    Catalogue branches;
    for (const auto family :
        {outcomeBranches, loginBranches, userBranches, matchBranches, shopBranches, eventBranches}) {
        for (Branch& branch : family()) {
            // When a name comes twice, the first branch stays and the second is only reported. Its
            // message can still be read after the move, because moving a string_view just copies
            // it.
            if (!branches.emplace(branch.message, std::move(branch)).second)
                errors::report("two branches for " + std::string(branch.message));
        }
    }
    return branches;
}

const Catalogue& catalogue()
{
    // Built by the first call and const from then on, so the pointers that branchOf hands out stay
    // valid.
    static const Catalogue branches = allBranches();
    return branches;
}

const Branch* branchOf(std::string_view name)
{
    const auto found = catalogue().find(name);
    return found == catalogue().end() ? nullptr : &found->second;
}

// They name the server to go to and let the user in: a message that anybody can send must not.
bool isLoginReply(std::string_view name)
{
    return name == "login.LoginRes" || name == "login.LoginGameRes" || name == "login.ReLoginGameRes";
}

// For "mail.MailInfoRes", fullName gives the whole name, shortName gives "MailInfoRes", and
// "signPoint" comes back as it is. A name without a dot stays whole: find gives npos, and npos + 1
// wraps round to 0.
std::string_view nameFor(std::string_view wanted, std::string_view message)
{
    if (wanted == fullName)
        return message;
    return wanted == shortName ? message.substr(message.find('.') + 1) : wanted;
}

Value part(const Reply& reply, std::string_view field)
{
    return field == wholeReply ? reply.fields : reply[field];
}

}

void install()
{
    // target finds a keep only where it is the step itself. One wrapped in whenAwaited, later or a
    // lambda stays hidden here, so its key has to stand in furtherKeys.
    for (const auto& [message, branch] : catalogue())
        for (const Step& step : branch.steps)
            if (const auto* keeps = step.target<keep>())
                SceneManager::expectData(nameFor(keeps->key, message));
    for (const std::string_view key : furtherKeys)
        SceneManager::expectData(key);
    kept::install();
}

bool dispatchMessage(std::string_view name, std::string_view body, Origin origin)
{
    const Branch* branch = branchOf(name);
    if (!branch || (isLoginReply(name) && origin != Origin::loginExchange)) {
        logging::write("nothing to do for the message " + std::string(name));
        return true;
    }
    const std::optional<Value> fields = messages::decode(name, body);
    if (!fields) {
        errors::report("the server's message " + std::string(name) + " can't be read");
        return false;
    }
    // The name is taken from the branch rather than from the argument, since a step from later
    // still uses it when the caller's text may be gone.
    const Reply reply{branch->message, *fields};
    errors::guard(name, [&] {
        for (const Step& step : branch->steps)
            step(reply);
    });
    // With an outcome function this starts as false, so the request counts as failed until that
    // function has returned true.
    bool succeeded = !branch->outcome;
    if (branch->outcome)
        errors::guard(name, [&] { succeeded = branch->outcome(reply); });
    return succeeded;
}

void keep::operator()(const Reply& reply) const
{
    SceneManager::keepData(nameFor(key, reply.name), part(reply, field));
}

Step event(std::string_view name, std::string_view field)
{
    // Only the views are copied into the closure, not their text. Names and fields must therefore
    // outlive the catalogue, as literals do.
    return [=](const Reply& reply) {
        SceneManager::notifyUpdateUI(nameFor(name, reply.name), part(reply, field));
    };
}

Step bus(std::string_view observerName)
{
    return [=](const Reply&) { NotificationCenter::postNotificationWithDelay(observerName, "cNetwork"); };
}

Step whenAwaited(Step step)
{
    return [step = std::move(step)](const Reply& reply) {
        if (cNetwork::isAwaited(reply.name))
            step(reply);
    };
}

Step scene(scene_mode mode, std::string_view field)
{
    return whenAwaited([=](const Reply& reply) { SceneManager::tranforScene(mode, part(reply, field)); });
}

Step sceneWithNothing(scene_mode mode)
{
    return whenAwaited([=](const Reply&) { SceneManager::tranforScene(mode); });
}

Step seed()
{
    return [](const Reply& reply) { match_report::setRandomSeed(reply["rand_seed"].number()); };
}

Step shopBalances()
{
    return [](const Reply&) {
        using namespace Actions::CURRENCY_ID;
        Actions::currencyReq(Value::list({honor, backtoback, quiz, guild}));
    };
}

Step later(Step step)
{
    // The callback holds copies of both step and reply, because the caller's Reply ends with
    // dispatchMessage.
    return [step = std::move(step)](const Reply& reply) {
        mylib::callLater([step, reply] { step(reply); }, afterTheWait, reply.name);
    };
}

Step toast(std::string_view listField, Amounts amounts, const RewardFields& fields)
{
    // This copies the RewardFields itself, though the parameter is a reference, so the default
    // temporary may end before the step runs.
    return [=](const Reply& reply) {
        tips_layer::createGetCodeTips(rewardList(reply[listField], amounts, fields));
    };
}

Step receive(std::string_view listField, const RewardFields& fields)
{
    return [=](const Reply& reply) {
        const Value told = reply[listField];
        const bool isList = told.kind() == Value::Kind::list;
        kept::receive(rewardList(isList ? told : Value::list({told}), Amounts::positive, fields));
    };
}

// With the fields "item_id" and "item_num", the entries (5, 0) and (8, 3) become one reward under
// positive, res_id 8 with res_val 3, and two under all.
Value rewardList(const Value& entries, Amounts amounts, const RewardFields& fields)
{
    Value rewards = Value::list();
    for (const Value& entry : entries) {
        const Value amount = entry[fields.amount];
        if (amounts == Amounts::all || amount.number() > 0)
            rewards.push({{"res_id", entry[fields.id]}, {"res_val", amount}});
    }
    return rewards;
}

bool isRunning(std::string_view sceneName)
{
    const std::shared_ptr<Scene> running = stage::runningScene();
    return running && running->name() == sceneName;
}

bool isCurrent(std::string_view sceneName)
{
    const std::shared_ptr<Scene> current = SceneManager::getCurScene();
    return current && current->name() == sceneName;
}

void markFullStore(bool isFull)
{
    bool& mark = cUserData::user().bag_flag;
    // exchange returns the former mark, so repeated news of the same state stays quiet, while a
    // change either way reaches the screens.
    if (std::exchange(mark, isFull) != isFull)
        SceneManager::notifyUpdateUI("new_bg_event", isFull);
}

void offerNewCard(const Value& itemId)
{
    const auto& tutorial = cNetwork::hooks().NewGuideManager;
    if (IconManager::isJRVPlayer(itemId) && !tutorial.isFinish(guide_ids::newCard)
        && tutorial.canGuidePlayer(itemId))
        tutorial.open(guide_ids::newCard, itemId);
}

void offerLastNewCard(const Value& rewards)
{
    // Three rewards are looked at as 3, 2, 1. The first card found ends the search, even if
    // offerNewCard then opens nothing for it.
    for (std::size_t n = rewards.size(); n > 0; --n) {
        const Value itemId = rewards.at(n)["res_id"];
        if (IconManager::isJRVPlayer(itemId))
            return offerNewCard(itemId);
    }
}

}
