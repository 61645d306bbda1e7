/*
 * Turns a player's record into a skeleton and puts it on a node when he performs alone. The id
 * range and the show decide on a figure, that is a skeleton name, an atlas name and whether head
 * and kit are replaced. Replacement heads and kit are gathered as atlas text and composed with the
 * figure's own atlas before the skeleton is made. Kit pages stay cached while the program runs,
 * and head pages are put together anew for each skeleton.
 */
#include "match/court/view/player_skeleton.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdlib>
#include <string>
#include <string_view>
#include <utility>

#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/random.h"
#include "core/text.h"
#include "engine/pictures/file_cache.h"
#include "engine/pictures/texture.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/run_time_atlas.h"

namespace cPlayer {

namespace {

// Used as a divisor, not as a bit mask: 100472 % 1000 gives 472, the number in file names.
constexpr int PLAYER_ID_MASK = 1000;
// Each range ends before the next begins: 110999 is still a general, 111000 a soldier. Ids outside
// both, also those from 120000 on, are league players.
constexpr int firstGeneral = 110000, firstSoldier = 111000, afterSoldiers = 120000;
constexpr int generalSkills = 500000, generalCards = 10000;
constexpr int usualGeneral = 40, usualSoldier = 5;
constexpr double generalSize = 0.55;

constexpr int usualFigure = 9;
constexpr std::array usualAtlases{355, 354, 7, 160}; // of that figure, by skin
constexpr std::array headsInOrder{1, 2, 3, 5};       // away from us, and so on to towards us

constexpr int clubs = 30;
constexpr double showSize = 2;
constexpr int shows = 8;

// What a figure is made from.
struct Figure {
    std::string name, atlas;
    double size = game_config::ANIM_SIZE_SCALE;
    bool bHeadAvatar = false, bBodyAvatar = false; // head and kit are put in
};

// Anything outside 1 to `most` becomes 1, so a caller can use the result less one as an index.
int numberOf(const Value& row, std::string_view column, int most)
{
    const int number = row[column].integer();
    return number >= 1 && number <= most ? number : 1;
}

int skinOf(int playerId)
{
    return numberOf(global_data::player_data[playerId], "skin", int(usualAtlases.size()));
}

// A skill id in the record goes before the mapping table: 500007 gives sanguo_007. Otherwise id
// 110012 is looked up as 100012.
Figure generalOf(const Record& record)
{
    const Value mapped = global_data::player_general_mapping_data[record.player_id - generalCards];
    const int number = record.report_skill_id ? *record.report_skill_id - generalSkills : mapped.integer();
    std::string name = text::format("sanguo_%03d", {number});
    // A missing mapping only matters when no skill id was given. A number without a skeleton file
    // ends at the usual general too.
    if ((!record.report_skill_id && mapped.isNone()) || !Skeleton::exists(name)) {
        logging::write("三国人物动画不存在，使用默认 040");
        name = text::format("sanguo_%03d", {usualGeneral});
    }
    return {name, name + ".atlas", generalSize};
}

// The last digit chooses among five figures: 111003 gives soldier_003, while 111008 and 111010
// both give soldier_005. Neither head nor kit is replaced.
Figure soldierOf(int playerId)
{
    const int digit = playerId % 10;
    const std::string name = text::format("soldier_%03d", {digit >= 1 && digit <= 5 ? digit : usualSoldier});
    return {name, name + ".atlas"};
}

// A show goes first, even if the player has a figure of his own: skin 2 in training gives
// xunlian_2. Otherwise his own skeleton is used, which keeps its head and gets only the kit.
// Without one he gets the usual skeleton with the atlas of his skin, so skin 3 pairs player009
// with player007.atlas.
Figure leaguePlayerOf(const Record& record)
{
    const std::string own = text::format("player%03d", {record.player_id % PLAYER_ID_MASK});
    Figure figure{own, own + ".atlas", game_config::ANIM_SIZE_SCALE, false, true};
    if (record.show != Record::Show::none) {
        figure.name = (record.show == Record::Show::bb ? "rsyz_" : "xunlian_")
            + std::to_string(skinOf(record.player_id));
        figure.atlas = figure.name + ".atlas";
        figure.bHeadAvatar = true;
    } else if (!Skeleton::exists(own)) {
        figure.name = text::format("player%03d", {usualFigure});
        figure.atlas
            = text::format("player%03d.atlas", {usualAtlases.at(std::size_t(skinOf(record.player_id)) - 1)});
        figure.bHeadAvatar = true;
    }
    return figure;
}

Figure figureOf(const Record& record)
{
    if (record.player_id >= firstGeneral && record.player_id < firstSoldier)
        return generalOf(record);
    if (record.player_id >= firstSoldier && record.player_id < afterSoldiers)
        return soldierOf(record.player_id);
    return leaguePlayerOf(record);
}

// The number in the names of the figure's own heads, "head/head9_5": those are the ones to be replaced.
std::string templateHead(const std::string& atlas)
{
    constexpr std::string_view start = "head/head";
    // An atlas that can't be read counts as empty. The answer is then empty as well, and headPages
    // adds no heads.
    const std::string content = files::read(atlas).value_or("");
    for (const std::string_view line : text::split(content, "\n")) {
        if (!line.starts_with(start))
            continue;
        const std::string_view rest = line.substr(start.size());
        const std::size_t digits = rest.find_first_not_of("0123456789");
        // For "9_5" one digit is found and the length is 1 + 2, so "9" is returned. A longer
        // ending such as "9_12" is passed over. The test for npos must come before rest[digits] is
        // read.
        if (digits != 0 && digits != std::string_view::npos && rest[digits] == '_'
            && rest.size() == digits + 2 && std::isdigit(static_cast<unsigned char>(rest.back())))
            return std::string(rest.substr(0, digits));
    }
    return "";
}

// Who performs alone is drawn so large that what he wears on the court would be blurred.
std::string largeOne(const std::string& file)
{
    // The folder goes in before the file name: all_player_heads/head472_1.png becomes
    // all_player_heads/large/head472_1.png. Without a slash, npos + 1 wraps to 0 and the folder
    // comes first.
    std::string large = file;
    large.insert(file.rfind('/') + 1, "large/");
    return files::exists(large) ? large : file;
}

// The new images get the names that the figure's atlas already uses, such as head/head9_5, so the
// skeleton finds them without being changed.
std::string headPages(int playerId, const std::string& figureAtlas, bool isAlone)
{
    const std::string replaced = templateHead(figureAtlas);
    std::string pages;
    if (replaced.empty())
        return pages;
    for (const int head : headsInOrder) {
        const auto imageOf = [&](int number) {
            const std::string usual = text::format("all_player_heads/head%d_%d.png", {number, head});
            return isAlone ? largeOne(usual) : usual;
        };
        // A missing head is replaced by head 1 seen from the same side. If that can't be loaded
        // either, this side is left out and the others still go in.
        std::string image = imageOf(playerId % PLAYER_ID_MASK);
        TexturePtr picture = textures::load(image);
        if (!picture) {
            image = imageOf(1);
            picture = textures::load(image);
        }
        // Each entry goes in front of the earlier ones, so the text lists the sides as 5, 3, 2, 1.
        if (picture)
            pages.insert(0,
                run_time_atlas::entry(
                    image, "head/head" + replaced + '_' + std::to_string(head), picture->size())
                    + '\n');
    }
    return pages;
}

// The device's own time zone decides the day. It is asked for each kit, so a skeleton made before
// midnight keeps what it has.
bool isChristmas()
{
    const clocks::Date today = clocks::date(clocks::now(), clocks::Zone::device);
    return today.month == 12 && today.day == 25;
}

// The page says which image it belongs to, wherever the composed atlas lies.
std::shared_ptr<const std::string> readBodyPage(std::string_view atlas)
{
    std::optional<std::string> page = files::read(atlas);
    if (!page) {
        logging::write("there is no kit " + std::string(atlas));
        return nullptr;
    }
    constexpr std::string_view image = "body.png", ending = ".atlas";
    // The page names its image without a folder. For all_player_bodys/zhuchang/5/body.atlas the
    // first "body.png" becomes all_player_bodys/zhuchang/5/body.png. The path must end in
    // ".atlas", since that many letters are cut off.
    if (const std::size_t found = page->find(image); found != std::string::npos)
        page->replace(
            found, image.size(), std::string(atlas.substr(0, atlas.size() - ending.size())) + ".png");
    return std::make_shared<const std::string>(*std::move(page));
}

std::string bodyPage(int teamId, int club, bool home, bool isAlone)
{
    // Made once and never destroyed, so it can still be used while the program shuts down. The
    // path is the key, which keeps large and usual kits apart.
    static FileCache<std::string>& pages = *new FileCache<std::string>(readBodyPage);
    // With `home` set, team 0 gets the home kit and any other team the away kit. With it unset,
    // this is reversed.
    const bool isHost = home == (teamId == 0);
    const std::string path = isChristmas()
        ? text::format("all_player_chrismas/%d/body.atlas", {club})
        : text::format("all_player_bodys/%s/%d/body.atlas", {isHost ? "zhuchang" : "kechang", club});
    const auto page = pages.load(isAlone ? largeOne(path) : path);
    return page ? *page + '\n' : "";
}

// --- performing alone

int clubFor(int playerId, std::optional<int> wanted)
{
    if (!wanted)
        return global_data::player_data[playerId]["club_id"].integer();
    // Only the last two digits count, so 105 means club 5. What is still out of range is folded
    // back: 45 gives 45 % 30 + 1 = 16, and 0 gives 1. The remainder keeps its sign, hence
    // std::abs: -7 gives 8.
    const int club = *wanted % 100;
    return club >= 1 && club <= clubs ? club : std::abs(club) % clubs + 1;
}

}

// Figures without replacements pass an empty text on. If no atlas was composed, the figure's own
// one is used.
std::shared_ptr<Skeleton> createPlayerSkeleton(const Record& record, int teamId, int club, bool home)
{
    const Figure figure = figureOf(record);
    const bool isAlone = record.show != Record::Show::none;
    std::string pages; // of one name the first counts
    // The head names are looked up in the atlas named after the skeleton, which for the usual
    // figure isn't the atlas it is drawn with.
    if (figure.bHeadAvatar)
        pages += headPages(record.player_id, figure.name + ".atlas", isAlone);
    if (figure.bBodyAvatar)
        pages += bodyPage(teamId, club, home, isAlone);
    const std::string composed = run_time_atlas::write(pages, figure.atlas);
    return std::make_shared<Skeleton>(
        figure.name + ".json", composed.empty() ? figure.atlas : composed, figure.size);
}

// Bones and clips don't depend on head or kit, so no atlas is composed here.
std::shared_ptr<const SkeletonData> figureData(const Record& record)
{
    return skeletons::load(figureOf(record).name + ".json");
}

// Team 1 with `home` set makes this the away kit, except at Christmas.
Performer put(Node& parent, Vec2 position, const Record& record, std::optional<int> club)
{
    const auto skeleton = createPlayerSkeleton(record, 1, clubFor(record.player_id, club), true);
    // The frame callback below advances the skeleton, so it must not run by itself as well.
    skeleton->runByItself(false);
    skeleton->setScale(showSize);
    Node& node = parent.make<Node>();
    node.setPosition(position);
    node.add(skeleton);
    // The callback holds only a reference and relies on the node to keep the skeleton.
    node.everyFrame([&skeleton = *skeleton](const Tick& tick) { skeleton.advance(tick.step); });
    return {node, *skeleton};
}

// The end of each clip starts another one chosen at random from 1 to 8, so the same can come twice
// in a row.
Node& showBBPlayerAnimation(int playerId, Node& parent, Vec2 position, std::optional<int> club)
{
    const auto [node, skeleton]
        = put(parent, position, {playerId == 0 ? sampleId : playerId, {}, Record::Show::bb}, club);
    const auto next
        = [&skeleton = skeleton] { skeleton.play(std::to_string(chance::integer(1, shows)), false); };
    skeleton.onEvent([next](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            next();
    });
    // The first clip starts only after the handler is in place; its end keeps the chain going.
    next();
    return node;
}

}
