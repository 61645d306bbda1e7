/*
 * Puts the loading screen together: an opaque black layer with a random tip near the lower edge
 * and a skeleton animation that carries a badge. The music starts while the layer is being built,
 * before the caller adds it to a scene.
 */
#include "foundation/popups/loading_layer.h"

#include <algorithm>

#include "core/random.h"
#include "core/text.h"
#include "engine/sprites/skeleton.h"
#include "engine/texts/label.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/run_time_atlas.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/user_data.h"

namespace {

constexpr int opaque = 255;
constexpr double tipSize = 25, tipHeight = 50; // points
constexpr std::string_view music = "KORVAN-Loading.mp3";

std::string randomTip()
{
    // The seconds turned round: two loadings that follow each other start far apart.
    std::string time = std::to_string(chance::now());
    // The fastest digit comes first: 1700000123 gives the seed 321000, and a second later it is
    // 421000.
    std::ranges::reverse(time);
    chance::seed(std::stoul(time.substr(0, 6)));
    const Value tips = Value::list();
    // Tips are numbered from 1, and the first missing number ends the search. Those that
    // namesMissing reports are left out, so the list is counted afresh.
    for (int n = 1; global_data::loadingtips.has(n); ++n)
        if (const Value tip = global_data::loadingtips[n]["desc"]; !Global_Config::namesMissing(tip.text()))
            tips.push(tip);
    // Places in the list count from 1, so 0 stands for no tip.
    const int chosen = tips.empty() ? 0 : chance::integer(1, int(tips.size()));
    DEBUG_LOG("tablesize = %d", {tips.size()});
    DEBUG_LOG("rand = %d", {chosen});
    return tips.at(std::size_t(chosen)).text();
}

std::shared_ptr<Label> tipLabel()
{
    auto label = std::make_shared<Label>(randomTip(),
        TextStyle{.font = std::string(game_config::GAME_FONT), .size = tipSize, .alignX = AlignX::centre});
    // The visible area need not start at 0, hence its origin is added.
    label->setPosition(stage::visibleOrigin() + Vec2{stage::visibleSize().width / 2, tipHeight});
    return label;
}

// Before the user is known the ball has no club.
std::string badge()
{
    // The club can be read only after UserInfoRes has been kept.
    return SceneManager::getKeepData("UserInfoRes") ? cUserData::clubLogo(cUserData::user().jrv_team_id)
                                                    : "jrvloading.png";
}

std::shared_ptr<Node> animation()
{
    const std::string atlas = cFX::createAtlasFile("loading.atlas", "JRV-Newbie-LOGO-1-ip", badge());
    auto node = std::make_shared<Node>();
    // An empty name means that no atlas with the badge was made, and the plain one serves instead.
    auto& skeleton = node->make<Skeleton>(
        "loading.json", atlas.empty() ? "loading.atlas" : atlas, game_config::ANIM_SIZE_SCALE);
    skeleton.setPosition(stage::middle());
    skeleton.play("diedao", true);
    return node;
}

}

namespace mylib {

std::shared_ptr<cUIBaseLayer> addLoadingInfoLayer()
{
    auto layer = std::make_shared<cUIBaseLayer>(Colour{0, 0, 0}, opaque);
    layer->add(tipLabel());
    soundManager::playBackgroundMusic(music);
    layer->add(animation());
    return layer;
}

}
