/*
 * Draws the picture lines of one skeleton, lays them on one sheet and returns it as a PNG with an
 * atlas that lists the regions. The constructor collects the lines once, and measures() and both
 * files() work from that list. For each picture, wanted() gathers the options, the kind named by
 * draw supplies a size where the line gives none, and the drawer receives the result as a Wish.
 * The line helpers also serve the code that writes bones and clips.
 */
#include "skeleton_pictures.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "core/text.h"
#include "sheet.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

// A picture's options go to its drawer as they are: numbers, lists of numbers ("4,8"), truths and texts.
Value optionIn(const Word& word)
{
    // The truths are tested before the quotes, so a quoted "true" becomes a truth as well, whereas
    // a quoted number stays text.
    if (word.text == "true" || word.text == "false")
        return word.text == "true";
    const Value list = Value::list();
    for (const std::string_view part : text::split(word.text, ",")) {
        const Value number = Value(part).number(NAN);
        // One part that is no number makes the whole word a text: 4,8 becomes a list, 4,b stays as
        // written.
        if (word.quoted || std::isnan(number.number()))
            return word.text;
        list.push(number);
    }
    return list.size() == 1 ? list.at(1) : list;
}

// "only" is a drawer's option too, but in an "also" line it chooses pictures.
bool isForDrawer(const Word& word, bool also)
{
    return !word.key.empty() && word.key != "name" && word.key != "size" && word.key != "density"
        && !(also && word.key == "only");
}

std::string atlasText(const sheet::Sheet& sheet, const std::string& picture)
{
    const auto pair = [](double a, double b) { return text::number(a) + ", " + text::number(b) + '\n'; };
    std::string text = picture + "\nsize: " + pair(sheet.picture.width(), sheet.picture.height())
        + "format: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
    // The atlas counts the offset from the bottom, while spot.used counts from the top: with
    // height 60, used.y 10 and used.height 30 it is 60 - 10 - 30 = 20.
    for (const sheet::Spot& spot : sheet.spots)
        text += spot.name + "\n  rotate: false\n  xy: " + pair(spot.x, spot.y) + "  size: "
            + pair(spot.used.width, spot.used.height) + "  orig: " + pair(spot.width, spot.height)
            + "  offset: " + pair(spot.used.x, spot.height - spot.used.y - spot.used.height)
            + "  index: -1\n";
    return text;
}

}

const Word* findWord(const Line& line, std::string_view key)
{
    // The result points into line.words, so it holds only until that list grows or the line goes.
    const auto found = std::find_if(
        line.words.rbegin(), line.words.rend(), [&](const Word& word) { return word.key == key; });
    return found == line.words.rend() ? nullptr : &*found;
}

bool saysOnly(const Line& line, std::string_view word)
{
    return std::ranges::any_of(
        line.words, [&](const Word& each) { return each.key.empty() && each.text == word; });
}

std::string nameIn(const Line& line)
{
    const Word* const name = findWord(line, "name");
    if (!name)
        fail(line.place(), "expected a name behind \"" + line.words.front().text + '"');
    return name->text;
}

std::vector<double> pairIn(const Line& line, std::string_view key, double x, double y)
{
    const Word* const word = findWord(line, key);
    if (!word)
        return {x, y};
    // One number stands for both: scale=2 gives 2 and 2, since front and back are then the same
    // element.
    const std::vector<double> n = outline::oneOrTwo(*word);
    return {n.front(), n.back()};
}

std::vector<const Line*> linesOf(const Line& skeleton, std::string_view kind)
{
    std::vector<const Line*> found;
    for (const Line& part : skeleton.children) {
        if (part.words.front().text == kind)
            found.push_back(&part);
        // Clips and looks are not entered, because their inner lines can begin with the name of a
        // slot, and one called "picture" would be taken for a picture.
        if (part.words.front().text != "clip" && part.words.front().text != "look")
            std::ranges::copy(linesOf(part, kind), std::back_inserter(found));
    }
    return found;
}

SkeletonPictures::SkeletonPictures(const Line& line)
    : skeleton(line)
    , density(pairIn(line, "density", 1, 1).front())
{
    std::set<std::string> names; // several parts may bring the same picture
    // The first picture of a name counts. The list points into the skeleton's lines, so the line
    // given here must outlive this object.
    for (const Line* const picture : linesOf(line, "picture"))
        if (names.insert(nameIn(*picture)).second)
            pictures.push_back(picture);
}

// What is said of the whole skeleton, such as a player's club, holds for each picture.
Value SkeletonPictures::wanted(const Line& picture, const Line* more) const
{
    // Later parts overrule earlier ones: with club=3 on the skeleton and club=7 in an also line,
    // the drawer gets 7.
    const Value all = Value::record();
    for (const Line* const part : {&skeleton, &picture, more})
        if (part)
            for (const Word& word : part->words)
                if (isForDrawer(word, part == more))
                    all.set(word.key, optionIn(word));
    return all;
}

SkeletonPictures::Measures SkeletonPictures::measure(const Line& picture, const Kind& kind)
{
    const std::vector<double> size = pairIn(picture, "size", kind.width, kind.height);
    // Without joint= the picture turns about its middle: a size of 40,60 gives 20,30.
    const std::vector<double> joint = pairIn(picture, "joint", size[0] / 2, size[1] / 2);
    return {size[0], size[1], joint[0], joint[1], saysOnly(picture, "exchanged")};
}

std::map<std::string, SkeletonPictures::Measures, std::less<>> SkeletonPictures::measures() const
{
    std::map<std::string, Measures, std::less<>> all;
    for (const Line* const picture : pictures)
        all[nameIn(*picture)] = measure(*picture, kinds::find(wanted(*picture, nullptr)["draw"].text()));
    return all;
}

std::vector<PackageFile> SkeletonPictures::files() const
{
    return made(nameIn(skeleton), nullptr);
}

std::vector<PackageFile> SkeletonPictures::files(const Line& also) const
{
    return made(nameIn(also), &also);
}

std::vector<PackageFile> SkeletonPictures::made(const std::string& name, const Line* more) const
{
    const Word* const only = more ? findWord(*more, "only") : nullptr;
    sheet::Pictures drawn;
    for (const Line* const picture : pictures) {
        const std::string region = nameIn(*picture);
        if (only && !region.starts_with(only->text))
            continue;
        const Value options = wanted(*picture, more);
        const Measures size = measure(*picture, kinds::find(options["draw"].text()));
        // Pixels are cut off, not rounded: a width of 33 at density 1.5 gives 49. The scale lets
        // the drawer work in the figure's points at whatever density.
        Canvas canvas(static_cast<int>(size.width * density), static_cast<int>(size.height * density));
        canvas.scale(density, density);
        kinds::draw(canvas, Wish(options, size.width, size.height));
        drawn.emplace_back(region, std::move(canvas));
    }
    // A skeleton without pictures, or an only= that matches none, makes no files.
    if (drawn.empty())
        return {};
    const sheet::Sheet sheet = sheet::arrange(drawn);
    // The atlas names its image without the folder: a/b gives b.png. Without a slash, npos + 1 is
    // 0 and the whole name stays.
    return {{name + ".png", sheet.picture.png()},
        {name + ".atlas", atlasText(sheet, name.substr(name.rfind('/') + 1) + ".png")}};
}
