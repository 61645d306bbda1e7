/*
 * Fills a scroll view with rows that tell where a player can be won. listSources() clones the
 * list's pattern row, first for the elite matches whose drop packages hold the player, then for
 * the shops named in his "from" field, as long as there is room. The matches come from
 * stagesWith(), which asks dropPackages() for the packages and joins each match with its stage and
 * the user's record of it.
 */
#include "players/stars/fragment_sources.h"

#include <algorithm>
#include <string>
#include <vector>

#include "core/text.h"
#include "engine/texts/label.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/lists.h"
#include "players/stars/stage_entry.h"

namespace players {

namespace {

using league::Campaign;
using league::Stage;

constexpr std::size_t usualRows = 3; // shops fill up what matches leave of them
constexpr double wordsLeft = 22;
constexpr Colour white{255, 255, 255}, yellow{255, 255, 0}, red{255, 0, 0};

// Of the elite campaign, in the order in which they are played.
std::vector<Stage> stagesWith(const Value& player)
{
    // Gathered once, so that each match in the loop costs only a lookup in the set.
    const std::set<int> packages = dropPackages(player);
    const Value open = league::StageMap(SceneManager::getKeepData("JRVStageMapRes")).records(Campaign::elite);
    std::vector<Stage> stages;
    for (const Value& match : global_data::data_jingying_match_schedule())
        if (packages.contains(match["drop"].integer()))
            stages.push_back({Campaign::elite, global_data::elite_stage[match["ID"]], match,
                Global_Config::getTableCell(open, "stage_id", match["ID"])});
    // By stage id, as the rows of the schedule need not come in that order.
    std::ranges::sort(stages, {}, &Stage::id);
    return stages;
}

// Ids count from 1 while the array starts at 0: "3" gives jumpIcon[2]. An id below 1 or beyond the
// array gives nullptr, which listSources() skips without using up a row.
const IconManager::ShopShortcut* shop(const std::string& id)
{
    const int number = Value(id).integer();
    return number >= 1 && number <= int(IconManager::jumpIcon.size())
        ? &IconManager::jumpIcon[std::size_t(number) - 1]
        : nullptr;
}

void showShop(Widget& row, const IconManager::ShopShortcut& shop, const SourceStyle& style)
{
    row.get<Widget>(style.match).setVisible(false);
    auto &icon = row.get<Image>("HeadIcon_02"), &ground = row.get<Image>("HeadIcon");
    icon.setVisible(true);
    icon.setTouchable(false);
    icon.setPicture(shop.image);
    ground.setVisible(true);
    ground.setPicture(shop.background);

    const auto says = [](std::string_view words, Colour colour) {
        return TextRun{std::string(words), {.colour = colour, .alignY = AlignY::centre}};
    };
    std::vector<TextRun> words{says(style.found, white), says(shop.name, yellow), says("中获得。", white)};
    // While the shop's module is locked, three more runs follow the first three and name the team
    // level that opens it, in red.
    if (!Global_Config::isModeUnLock(shop.unlockId, false)) {
        const Value level = global_data::unlock[Value(shop.unlockId)]["level"];
        words.insert(words.end(),
            {says("模块解锁需要球队等级：", white), says(level.text(), red), says("级。", white)});
    }
    // With the anchor at the middle of its left edge, the text starts at wordsLeft and is centred
    // on the row's height.
    auto& text = row.make<RichText>(std::move(words), style.room);
    text.setAnchor({0, 0.5});
    text.setPosition(wordsLeft, row.size().height / 2);
}

}

std::set<int> dropPackages(const Value& player)
{
    return dropPackages(player, global_data::drop_limit["1"]["lower_limit"].number(),
        global_data::drop_limit["2"]["top_limit"].number());
}

std::set<int> dropPackages(const Value& player, double first, double last)
{
    std::set<int> packages;
    for (const auto& [id, package] : global_data::drop_package.fields()) {
        // Ids are compared as numbers and both ends belong to the range: from 100 to 200, package
        // 200 counts and 201 doesn't. A package that lists the player twice still enters the set
        // once.
        const double number = Value(id).number();
        if (number < first || number > last)
            continue;
        for (const Value& thing : package["item_id"])
            if (thing.number() == player.number())
                packages.insert(int(number));
    }
    return packages;
}

void listSources(ScrollView& list, const Value& player, const SourceStyle& style)
{
    auto& pattern = list.get<Widget>("Row");
    std::size_t rows = 0;
    const auto newRow = [&]() -> Widget& {
        const auto row = pattern.clone();
        list.add(row);
        ++rows;
        return *row;
    };
    for (const Stage& stage : stagesWith(player)) {
        Widget& row = newRow();
        showStage(row, stage, "HeadIcon_02", style.lock);
        row.get<Widget>(style.match).setVisible(true);
        auto& motto = row.get<Widget>("Player_Training_Text_02");
        if (style.cutsMotto)
            motto.setText(text::sub(motto.text(), 1, -2));
    }
    // The matches have been counted by now: after two of them one shop still fits, after three or
    // more none does.
    for (const std::string& id : mylib::split(global_data::player_data[player]["from"].text(), ","))
        if (const auto* const found = shop(id); found && rows < usualRows)
            showShop(newRow(), *found, style);
    // Hidden only now, after the last clone has been taken from it.
    pattern.setVisible(false);
    list.lineUp();
}

}
