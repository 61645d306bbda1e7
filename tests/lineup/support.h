// The user before a match, with his lineup in front of him.
#pragma once

#include <functional>
#include <ranges>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "app/support.h"
#include "lineup/team_setting_layer.h"
#include "protocol/actions/matches.h"

class LineupTest : public TownTest {
protected:
    static constexpr int centre = 100013; // the first of both lineups

    TeamSettingLayer& openLineup(std::function<void()> start = {}, std::string_view type = kept::attackTeam)
    {
        Actions::BackToBackInfoReq();
        TeamSettingLayer::open(std::move(start), type);
        pass(0.1);
        server.requests();
        for (const auto& layer : std::views::reverse(stage::runningScene()->children()))
            if (auto* const screen = dynamic_cast<TeamSettingLayer*>(layer.get()))
                return *screen;
        throw std::runtime_error("the lineup doesn't open");
    }

    void setRole(int player, std::string_view field, const Value& value)
    {
        server.user("1")->role(player).set(field, value);
    }

    // What the server was asked for since the last call.
    std::vector<std::string> asked()
    {
        std::vector<std::string> names;
        for (const GameServer::Request& request : server.requests())
            names.push_back(request.name);
        return names;
    }

    // Of an alert that asks whether to go on.
    static std::string alertText()
    {
        std::string words;
        for (const auto& part : stage::runningScene()->get<Widget>("Mention_Text").parent()->children())
            if (!dynamic_cast<const Widget*>(part.get())) // the coloured runs
                for (const auto& run : part->children())
                    words += dynamic_cast<Widget&>(*run).text();
        std::erase(words, '\n');
        return words;
    }
    static void confirm() { stage::tap(stage::middle() + Vec2{80, -140}); }
    static void confirmOne() // of an alert that only tells something
    {
        pass(0.2); // it pops in
        stage::tap(stage::middle() + Vec2{0, -140});
        pass(0.3);
    }

    static double number(std::string_view widget) { return Value(text(widget)).number(); }
    static bool isOpen(std::string_view widget) { return stage::runningScene()->find<Widget>(widget); }
};
