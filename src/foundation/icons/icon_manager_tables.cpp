// The icon manager's tables: what currencies, grades, ranks and steps of training look like.
#include <algorithm>
#include <array>

#include "foundation/icons/icon_manager.h"

namespace {

using namespace IconManager;

// Counted from 1; `otherwise` outside of it.
template <class Row, std::size_t count>
Row rowAt(const std::array<Row, count>& table, int number, Row otherwise = {})
{
    // The range is checked before the cast, since a negative number would turn into a huge index.
    // Number 1 reads the first row; 0 and count + 1 give `otherwise`, which by default is an empty
    // Row.
    return number >= 1 && number <= int(count) ? table[std::size_t(number) - 1] : otherwise;
}

// Shared by the colours of equipment, ranks and sacred grades. The training tiers take only blue
// from here and have their own shades for the rest.
constexpr Colour grey{185, 185, 185}, green{100, 240, 95}, blue{55, 170, 255}, violet{245, 70, 240},
    orange{255, 170, 25};

// Trained cards have five colours, with up to four steps in each.
constexpr std::array<int, 15> colourOfTier{0, 1, 1, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 4};

// Takes two steps, from the tier to one of five colours and from there to the row. Tier 9 has
// colour 3, so it gets the fourth row, violet.
template <class Row> Row byTierColour(const std::array<Row, 5>& colours, int tier)
{
    // The -1 is needed because 0 is a real colour, grey. With the default, tier 0 or 16 would look
    // like tier 1 instead of giving an empty Row.
    const int colour = rowAt(colourOfTier, tier, -1);
    return colour < 0 ? Row() : colours[std::size_t(colour)];
}

// In the order that colourOfTier counts in. Both the tiers below and title_color read it, so a
// name and its frame keep the same colour.
constexpr std::array<Colour, 5> tierColours{
    {{205, 210, 214}, {70, 215, 60}, blue, {230, 90, 245}, {255, 190, 15}}};

// playerBorder finds a row by its place and not by `lv`, so the two must stay equal. Tier 0 has a
// row of its own that looks like tier 1, which is why there are 16 rows for 15 tiers.
constexpr std::array<TrainingTier, 16> trainingTiers{{
    {0, "Players-Dormitory-Gray-Frame-Background-ip.png", "Players-Avatar-Quality-Gray-Background-ip.png", "",
        "", tierColours[0]},
    {1, "Players-Dormitory-Gray-Frame-Background-ip.png", "Players-Avatar-Quality-Gray-Background-ip.png", "",
        "", tierColours[0]},
    {2, "Players-Dormitory-Green-Frame-Background-ip.png", "Players-Avatar-Quality-Green-Background-ip.png",
        "", "绿", tierColours[1]},
    {3, "Players-Dormitory-Green-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Green-1-Background-ip.png", "+1", "绿", tierColours[1]},
    {4, "Players-Dormitory-Blue-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-Background-ip.png", "",
        "蓝", tierColours[2]},
    {5, "Players-Dormitory-Blue-1-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-1-Background-ip.png",
        "+1", "蓝", tierColours[2]},
    {6, "Players-Dormitory-Blue-2-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-2-Background-ip.png",
        "+2", "蓝", tierColours[2]},
    {7, "Players-Dormitory-Violet-Frame-Background-ip.png", "Players-Avatar-Quality-Violet-Background-ip.png",
        "", "紫", tierColours[3]},
    {8, "Players-Dormitory-Violet-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-1-Background-ip.png", "+1", "紫", tierColours[3]},
    {9, "Players-Dormitory-Violet-2-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-2-Background-ip.png", "+2", "紫", tierColours[3]},
    {10, "Players-Dormitory-Violet-3-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-3-Background-ip.png", "+3", "紫", tierColours[3]},
    {11, "Players-Dormitory-Orange-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-Background-ip.png", "", "橙", tierColours[4]},
    {12, "Players-Dormitory-Orange-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-1-Background-ip.png", "+1", "橙", tierColours[4]},
    {13, "Players-Dormitory-Orange-2-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-2-Background-ip.png", "+2", "橙", tierColours[4]},
    {14, "Players-Dormitory-Orange-3-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-3-Background-ip.png", "+3", "橙", tierColours[4]},
    {15, "Players-Dormitory-Orange-4-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-4-Background-ip.png", "+4", "橙", tierColours[4]},
}};

}

namespace IconManager {

const TrainingTier& playerBorder(int tier)
{
    // Clamped while still an int, so that a negative tier becomes 0 and 20 becomes 15. The
    // reference stays valid, as the table lives as long as the program; getPlayerBorder hands out
    // its address.
    return trainingTiers[std::size_t(std::clamp(tier, 0, int(trainingTiers.size()) - 1))];
}

// The empty rows keep the later ids in their places: 12 to 14 and 19 have neither picture nor
// name. Only the first two have a small icon.
ItemInfo itemInfo(int id)
{
    static constexpr std::array<ItemInfo, 20> things{{
        {"Item-Gold-1.png", "金币", "Icon-Gold-ip.png"},
        {"Item-Diamond-1.png", "钻石", "Icon-Diamond-ip.png"},
        {"Item-Honor-1.png", "荣誉", ""},
        {"Icon-Prestige-ip.png", "威望", ""},
        {"Item-PhysicalPower-1.png", "行动力", ""},
        {"MainInterface-Icon-Diamond-ip.png", "球员体力", ""},
        {"Item-Exp-1.png", "球队经验", ""},
        {"Item-Exp-Player.png", "球员经验", ""},
        {"Item-Diamond-1.png", "钻石", ""},
        {"Item-Back-To-Back-1.png", "巅峰币", ""},
        {"Item-Token-1.png", "三国令牌", ""},
        {},
        {},
        {},
        {"Item-Luxury-Signin.png", "豪华签到礼包", ""},
        {"Item-Ticket-4.png", "刷新券", ""},
        {"Icon-Quizpoint-1.png", "竞猜点", ""},
        {"Item-Currency-1.png", "联盟币", ""},
        {},
        {"Icon-Letou-1.png", "乐透签", ""},
    }};
    return rowAt(things, id);
}

// Neighbouring grades share a picture: 5 and 6 differ only in the frame. Grades 7 and 8 have no
// frame, so loadItem hides it unless the thing is sacred. Grade 9 has nothing, and row 10 serves
// the souls in getQuality.
GradePictures equipQuality(int grade)
{
    static constexpr std::array<GradePictures, 10> grades{{
        {"Icon-Quality-White-ip.png", "Icon-Equip-Grey-Background-ip.png"},
        {"Icon-Quality-Green-ip.png", "Icon-Equip-Green-Background-ip.png"},
        {"Icon-Quality-Blue-ip.png", "Icon-Equip-Blue-Background-ip.png"},
        {"Icon-Quality-Blue-ip.png", "Icon-Equip-Blue-Background-ip.png"},
        {"Icon-Quality-Purple-ip.png", "Icon-Equip-Violet-0-Background-ip.png"},
        {"Icon-Quality-Purple-ip.png", "Icon-Equip-Violet-1-Background-ip.png"},
        {"Icon-Quality-Orange-ip.png", ""},
        {"Icon-Quality-Orange-ip.png", ""},
        {},
        {"Icon-SanGuo-Soul-Background-ip.png", ""},
    }};
    return rowAt(grades, grade);
}

// Follows the pairs of equipQuality: 3 and 4 are blue, 5 and 6 violet, 7 and 8 orange. For 9 it is
// the default colour, as for a number outside the table.
Colour equipColor(int quality)
{
    static constexpr std::array<Colour, 9> colours{
        grey, green, blue, blue, violet, violet, orange, orange, Colour{}};
    return rowAt(colours, quality);
}

// Runs the other way than equipColor: rank 1 is orange and 5 is grey. Ranks 6 to 9 have a letter
// in playerQualityIcon but only the default colour here.
Colour player_rank_color(int rank)
{
    static constexpr std::array<Colour, 5> colours{orange, violet, blue, green, grey};
    return rowAt(colours, rank);
}

// Only odd grades have a colour of their own. The gaps between them hold the default, so that the
// grade can be used as the place.
Colour god_equip_font_color(int grade)
{
    static constexpr std::array<Colour, 7> colours{green, Colour{}, blue, Colour{}, violet, Colour{}, orange};
    return rowAt(colours, grade);
}

void colourName(TextLabel& name, Colour colour)
{
    constexpr Colour darkEdge{19, 26, 72};
    constexpr double narrowest = 2; // points
    // Starts from the label's present style, because setStyle takes a whole one and the font
    // settings of the layout are to stay.
    TextStyle style = name.style();
    style.colour = colour;
    // Only widens the edge: an outline of 1 becomes 2, one of 3 stays 3.
    style.outline = std::max(style.outline, narrowest);
    style.outlineColour = darkEdge;
    name.setStyle(style);
}

// Unlike playerBorder it doesn't clamp: tier 0 gives the default colour here, but grey there.
Colour title_color(int tier)
{
    return byTierColour(tierColours, tier);
}

// Several ranks share a letter: 5 to 7 are D, and 8 and 9 are S like 1. Rank 0, which
// getItemIconByID leaves for things other than cards, gives "", and showPieceMark relies on that.
// It also knows a letter by the beginning of these file names, so a new one has to begin the same
// way.
std::string_view playerQualityIcon(int rank)
{
    static constexpr std::string_view S = "Text-Character-S-ip.png", D = "Text-Character-D-ip.png";
    static constexpr std::array<std::string_view, 9> letters{
        S, "Text-Character-A-ip.png", "Text-Character-B-ip.png", "Text-Character-C-ip.png", D, D, D, S, S};
    return rowAt(letters, rank);
}

std::string_view skill_tag_img(int tag)
{
    static constexpr std::array<std::string_view, 7> images{"Icon-Defender-ip.png", "Icon-Middleshot-ip.png",
        "Icon-Breakthrough-ip.png", "Icon-Threeshot-ip.png", "Icon-Flyers-ip.png", "Icon-Control-ip.png",
        "Icon-Allround-ip.png"};
    // Tags count from 1 to 7; any other gives "".
    return rowAt(images, tag);
}

// Depends on the colour and not on the step: tiers 11 to 15 all give the orange picture. The step
// itself is in the `p` of TrainingTier.
std::string_view title_rank_img(int tier)
{
    static constexpr std::array<std::string_view, 5> images{"Icon-Training-Name-Quality-Gray-ip.png",
        "Icon-Training-Name-Quality-Green-ip.png", "Icon-Training-Name-Quality-Blue-ip.png",
        "Icon-Training-Name-Quality-Violet-ip.png", "Icon-Training-Name-Quality-Orange-ip.png"};
    return byTierColour(images, tier);
}

std::string_view title_rank_img_2(int tier)
{
    // Has to keep the same order of colours as title_rank_img, since both are read through
    // colourOfTier.
    static constexpr std::array<std::string_view, 5> images{"Icon-Superstar-Quality-Colour-Grey-ip.png",
        "Icon-Superstar-Quality-Colour-Green-ip.png", "Icon-Superstar-Quality-Colour-Blue-ip.png",
        "Icon-Superstar-Quality-Colour-Violet-ip.png", "Icon-Superstar-Quality-Colour-Orange-ip.png"};
    return byTierColour(images, tier);
}

}
