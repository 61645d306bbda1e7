// One of the user's players, opened from the roster.
#pragma once

#include "core/text.h"
#include "foundation/user/kept.h"
#include "modes/support.h"
#include "players/stars/star_costs.h"
#include "players/team_player_info.h"

class PlayerTest : public ModeTest {
protected:
    static constexpr int star = 100005; // of rank 1, with three lessons to go in the third tier
    // What screens say of his fragments: how many there are, and how many his fourth star takes.
    static std::string fragments(int held)
    {
        return std::to_string(held) + "/" + text::number(players::starCost(star, 4).fragments);
    }

    // What the roster asks for is kept by then.
    TeamPlayerInfo& open(int player)
    {
        SceneManager::tranforScene(scene_mode::player_cover);
        pass(1.5);
        return show(player);
    }
    TeamPlayerInfo& show(int player)
    {
        SceneManager::openLayer(
            "TeamPlayerInfo", {{"id", player}}, [this](const Value& news) { told.push_back(news.text()); },
            -1);
        pass(0.1);
        server.requests();
        return screen();
    }

    static TeamPlayerInfo* find()
    {
        for (const auto& child : stage::runningScene()->children())
            if (auto* const layer = dynamic_cast<TeamPlayerInfo*>(child.get()))
                return layer;
        return nullptr;
    }
    static TeamPlayerInfo& screen()
    {
        if (auto* const found = find())
            return *found;
        throw std::runtime_error("no player is shown");
    }

    static Widget& part(std::string_view name) { return screen().get<Widget>(name); }
    static std::string says(std::string_view name) { return part(name).text(); }
    static bool shows(std::string_view name) { return part(name).visible(); }
    static void tap(std::string_view name) { tapOn(part(name)); }
    static std::string tab(int page) { return "Background/PageCut_0" + std::to_string(page); }

    // What a short message says.
    static bool isTold(std::string_view words)
    {
        const std::function<bool(const Node&)> tells = [&](const Node& node) {
            const auto* const label = dynamic_cast<const Label*>(&node);
            const auto* const widget = dynamic_cast<const Widget*>(&node);
            return (label && label->text() == words) || (widget && widget->text() == words)
                || std::ranges::any_of(node.children(), [&](const auto& child) { return tells(*child); });
        };
        return tells(*stage::runningScene());
    }

    std::vector<std::string> told; // to the roster
};
