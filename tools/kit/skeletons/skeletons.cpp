/*
 * Compiles skeleton outlines into a figure's data, which is bones, slots, attachments and clips as
 * JSON, and into the sheets of its pictures. products() reads style, definitions and skeletons
 * from the assets, fills in what general= stands for, and returns one product per skeleton with a
 * function that does the work when called. That function builds a Maker, whose constructor gathers
 * everything, and files() then writes it out. Bones, slots and looks are read before moves and
 * clips, which are checked against them.
 */
#include "skeletons.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "clubs.h"
#include "core/json.h"
#include "lists.h"
#include "moves.h"
#include "skeleton_pictures.h"
#include "style.h"
#include "swarm.h"
#include "templates.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

// The first word by itself is the name; "40x60" is a size.
std::vector<Word> pairs(const std::vector<Word>& words)
{
    std::vector<Word> result = words;
    bool named = std::ranges::any_of(result, [](const Word& word) { return word.key == "name"; });
    // At most one bare word becomes the name, and none does if name= is given. Of the words head
    // and exchanged, the first turns into name=head and the second stays bare, so that saysOnly
    // can find it.
    for (Word& word : result)
        if (word.key.empty() && !named) {
            word.key = "name";
            named = true;
        }
    return result;
}

std::string textOf(const Line& line, std::string_view key, std::string_view otherwise = "")
{
    const Word* const word = findWord(line, key);
    return word ? word->text : std::string(otherwise);
}

// Puts one skeleton together. It keeps a reference to the line and pointers into it, so the line
// must outlive it.
class Maker {
public:
    explicit Maker(const Line& line)
        : skeleton(line)
        , pictures(line)
    {
        // The whole tree of bones and slots comes first, so a clip may name a bone that is written
        // further down. Stances are added before the moves that may hold them.
        for (const Line& part : line.children)
            read(part, -1);
        for (const Line* const stance : linesOf(line, "stance"))
            moves.addStance(*stance);
        for (const Line* const move : linesOf(line, "move"))
            readMove(*move);
        for (const Line* const clip : linesOf(line, "clip"))
            readClip(*clip);
        // A picture turns about its joint, which lies on the bone.
        for (const auto& [region, picture] : pictures.measures()) {
            // This is the way from the joint to the picture's middle, with y turned from down to
            // up. A picture of 40,60 with its joint at 20,10 gives 0,-20: its middle lies 20 below
            // the joint.
            const Value attachment{{"at",
                Value::list({picture.width / 2 - picture.jointX, picture.jointY - picture.height / 2})}};
            if (!picture.exchanged)
                attachment.set("size", Value::list({picture.width, picture.height}));
            attachments.set(region, attachment);
        }
    }

    std::vector<PackageFile> files() const
    {
        const std::string name = nameIn(skeleton);
        std::vector<PackageFile> all{
            {name + ".json", json::write(data())}, {name + ".bin", "this figure is there\n"}};
        const auto add
            = [&](std::vector<PackageFile> more) { std::ranges::move(more, std::back_inserter(all)); };
        // The skeleton's own sheet comes first, then those of the also lines directly below it.
        add(pictures.files());
        for (const Line& part : skeleton.children)
            if (part.words.front().text == "also")
                add(pictures.files(part));
        return all;
    }

private:
    // Sorts a line by its first word; addBone calls back for the children. The parent is an index
    // into bones, with -1 for none. Pictures, also lines, stances, moves and clips are only let
    // through, as other steps collect them, while an unknown word is an error.
    void read(const Line& line, int parent)
    {
        const std::string& kind = line.words.front().text;
        if (kind == "bone")
            addBone(line, parent);
        else if (kind == "slot")
            addSlot(line, parent);
        else if (kind == "swarm")
            addBone(swarm::members(line), parent);
        else if (kind == "order")
            for (auto word = line.words.begin() + 1; word != line.words.end(); ++word)
                order.push_back(*word);
        else if (kind == "look")
            looks[nameIn(line)] = &line;
        else if (kind != "picture" && kind != "also" && kind != "stance" && kind != "move" && kind != "clip")
            fail(line.place(),
                "expected picture, also, bone, slot, swarm, order, look, stance, move or clip, not \"" + kind
                    + '"');
    }

    void addBone(const Line& line, int parent)
    {
        const std::vector<double> at = pairIn(line, "at", 0, 0), scale = pairIn(line, "scale", 1, 1);
        const double turn = pairIn(line, "turn", 0, 0).front();
        // Children get an index and not a reference, because bones grows while they are read. A
        // bone is listed before its children, so a parent stands ahead of them.
        const int index = static_cast<int>(bones.size());
        bones.push_back(nameIn(line));
        const Value bone{{"name", bones.back()}, {"at", Value::list({at[0], at[1]})}};
        if (parent >= 0)
            bone.set("parent", bones[static_cast<std::size_t>(parent)]);
        // Values that change nothing are left out, here a turn of 0 and below a scale of 1,1.
        if (turn != 0)
            bone.set("rotation", turn);
        if (scale[0] != 1 || scale[1] != 1)
            bone.set("scale", Value::list({scale[0], scale[1]}));
        boneList.push(bone);
        for (const Line& child : line.children)
            read(child, index);
    }

    // A slot with a place of its own gets a bone, so that clips can move it.
    void addSlot(const Line& line, int parent)
    {
        // The new bone takes the slot's name: slot ball at=0,5 inside bone hand makes a bone ball
        // on hand and hangs the slot on that. A slot outside every bone needs one in any case. The
        // bone is made without children, so it is the last in bones afterwards.
        if (parent < 0 || findWord(line, "at") || findWord(line, "turn") || findWord(line, "scale")) {
            addBone({line.words, {}}, parent);
            parent = static_cast<int>(bones.size()) - 1;
        }
        const Value slot{{"name", nameIn(line)}, {"bone", bones[static_cast<std::size_t>(parent)]}};
        const std::string shows = textOf(line, "shows", nameIn(line));
        if (shows != "-")
            slot.set("attachment", shows);
        if (const Word* const fade = findWord(line, "fade"))
            slot.set("colour", whiteAt(outline::number(*fade)));
        if (saysOnly(line, "adds"))
            slot.set("adds", true);
        slots.push_back(slot);
    }

    // The percentage is what stays visible: 40 gives white with an alpha of 0.4, and 100 is
    // opaque.
    static std::string whiteAt(double percent) { return colours::hex(colours::white.alpha(percent / 100)); }

    bool hasBone(std::string_view bone) const { return std::ranges::find(bones, bone) != bones.end(); }
    bool hasSlot(std::string_view slot) const
    {
        return std::ranges::any_of(slots, [&](const Value& each) { return each["name"].text() == slot; });
    }

    // Seen from each side, a figure wears the pictures of the look with that number.
    void readMove(const Line& line)
    {
        // The look is found by the clip's view, so Run3 gets what look 3 says. A view without a
        // look adds nothing.
        for (const Moves::Clip& clip : moves.clips(line)) {
            if (const auto look = looks.find(clip.view); look != looks.end())
                for (const Line& shown : look->second->children)
                    readShown(shown, clip.data["slots"]);
            clips.set(clip.name, clip.data);
        }
    }

    void readClip(const Line& line)
    {
        const Value events = Value::list(), boneTracks = Value::record(), slotTracks = Value::record();
        std::vector<const Line*> tracks;
        // A child that begins with a number is a moment, and each further word in it an event:
        // "0.26 step shout" makes two events at 0.26. The other children are tracks.
        for (const Line& part : line.children)
            if (const std::optional<double> time = outline::asNumber(part.words.front().text))
                for (auto word = part.words.begin() + 1; word != part.words.end(); ++word)
                    events.push(Value::list({*time, word->text}));
            else
                tracks.push_back(&part);
        const Value clip = Value::record();
        // The name has a key by now, so a bare word behind the kind is the length: clip Idle 1.5
        // gets 1.5. This has to be read before the tracks, since a flight needs it.
        for (const Word& word : line.words)
            if (word.key.empty() && &word != &line.words.front())
                clip.set("length", outline::number(word));
        for (const Line* track : tracks)
            if (track->words.size() > 1 && track->words[1].text == "fly")
                readFlight(*track, clip["length"].number(), boneTracks, slotTracks);
            else
                readTrack(*track, boneTracks, slotTracks);
        for (const auto& [field, value] :
            {std::pair("bones", boneTracks), std::pair("slots", slotTracks), std::pair("events", events)})
            if (!value.empty())
                clip.set(field, value);
        clips.set(nameIn(line), clip);
    }

    void readFlight(
        const Line& line, double clipLength, const Value& boneTracks, const Value& slotTracks) const
    {
        // The slash keeps similar names out: confetti takes confetti/1 but not confetti2/1. One
        // name serves for both bone and slot below, so each member needs a bone of its own, named
        // like its slot.
        const std::string members = line.words.front().text + '/';
        std::vector<std::string> names;
        for (const Value& slot : slots)
            if (const std::string name = slot["name"].text(); name.starts_with(members))
                names.push_back(name);
        if (names.empty() || clipLength <= 0)
            fail(line.place(), "only a swarm can fly, in a clip whose length is given");
        for (std::size_t i = 0; i < names.size(); ++i) {
            const swarm::Tracks tracks = swarm::flight(line, i, names.size(), clipLength);
            boneTracks.set(names[i], tracks.bone);
            slotTracks.set(names[i], tracks.slot);
        }
    }

    // A look says for some slots what they show during a whole clip: face head/back, or - for nothing.
    void readShown(const Line& shown, const Value& slotTracks) const
    {
        const std::string& slot = shown.words.front().text;
        if (shown.words.size() != 2 || !hasSlot(slot))
            fail(shown.place(), "expected a slot and the picture that it shows");
        const std::string& picture = shown.words[1].text;
        slotTracks.set(
            slot, {{"attachment", Value::list({Value::list({0, picture == "-" ? "" : picture})})}});
    }

    // BONE move|turn|scale TIME:VALUE ... or SLOT fade|show|colour TIME:VALUE ...; a value may end with ~ for
    // a smooth way to it, or with ! for a jump.
    void readTrack(const Line& track, const Value& boneTracks, const Value& slotTracks)
    {
        const std::string& target = track.words.front().text;
        if (track.words.size() < 3)
            fail(track.place(), "expected: WHAT move|turn|scale|fade|show|colour TIME:VALUE ...");
        const std::string& property = track.words[1].text;
        const bool ofBone = property == "move" || property == "turn" || property == "scale";
        // The property decides where the target is looked up, as a bone and a slot may share a
        // name: "ball move" means the bone, "ball fade" the slot.
        if (ofBone ? !hasBone(target) : !hasSlot(target))
            fail(track.place(),
                std::string("there is no ") + (ofBone ? "bone" : "slot") + " \"" + target + '"');
        const Value keys = Value::list();
        for (auto word = track.words.begin() + 2; word != track.words.end(); ++word)
            keys.push(keyIn(*word, property));
        const Value& all = ofBone ? boneTracks : slotTracks;
        // Several lines may name one target; the first makes its record and the others add to it.
        if (!all.has(target))
            all.set(target, Value::record());
        // Some properties have another name in the clip's data. As fade and colour both go to the
        // field colour, they are not two independent tracks.
        all[target].set(property == "turn" ? "rotate"
                : property == "fade"       ? "colour"
                : property == "show"       ? "attachment"
                                           : property,
            keys);
    }

    static Value keyIn(const Word& word, const std::string& property)
    {
        // Time and value part at the first colon, and the ending comes off before the value is
        // read: for move, 0.4:10,20~ becomes 0.4, 10, 20, "smooth". Without an ending the key
        // stops after its value.
        const std::size_t colon = word.text.find(':');
        const std::optional<double> time = outline::asNumber(std::string_view(word.text).substr(0, colon));
        if (colon == std::string::npos || !time)
            fail(word.place, "expected TIME:VALUE, not \"" + word.text + '"');
        std::string value = word.text.substr(colon + 1);
        std::string how;
        if (value.ends_with('~') || value.ends_with('!')) {
            how = value.back() == '~' ? "smooth" : "hold";
            value.pop_back();
        }
        const Value key = Value::list({*time});
        // The value becomes a word of its own that keeps the place of the whole, so that an error
        // in the number can point to where it is written.
        const Word number{property, value, false, word.place};
        if (property == "show")
            key.push(value == "-" ? "" : value);
        else if (property == "colour")
            key.push(colours::hex(
                value.starts_with("club-") ? clubs::find(value.substr(5)).main : style::colour(value)));
        else if (property == "fade")
            key.push(whiteAt(outline::number(number)));
        else if (property == "turn")
            key.push(outline::number(number));
        else {
            // A scale may be one number for both directions, so 1.5 gives 1.5 and 1.5; a move has
            // to name two.
            const bool one = property == "scale" && value.find(',') == std::string::npos;
            const std::vector<double> n = outline::numbers(number, one ? 1 : 2, "two numbers");
            key.push(n.front());
            key.push(n.back());
        }
        if (!how.empty())
            key.push(how);
        return key;
    }

    // Slots are drawn in the order in which they are written, unless "order" names them from back to front.
    Value data() const
    {
        // The order is resolved only now, because it may be written above the slots that it names.
        // With slots a, b, c, the order c a gives c, a, b: those left out follow as written, and
        // so lie in front. A name given twice counts where it first stands.
        std::vector<Value> sorted;
        std::set<std::string> named;
        for (const Word& word : order) {
            const auto found = std::ranges::find_if(
                slots, [&](const Value& slot) { return slot["name"].text() == word.text; });
            if (found == slots.end())
                fail(word.place, "there is no slot \"" + word.text + '"');
            if (named.insert(word.text).second)
                sorted.push_back(*found);
        }
        for (const Value& slot : slots)
            if (!named.contains(slot["name"].text()))
                sorted.push_back(slot);
        const Value list = Value::list();
        for (const Value& slot : sorted)
            list.push(slot);
        return {{"bones", boneList}, {"slots", list}, {"attachments", attachments}, {"clips", clips}};
    }

    const Line& skeleton;
    SkeletonPictures pictures;
    // Points into the skeleton's lines; of two looks with the same name the later one stays.
    std::map<std::string, const Line*, std::less<>> looks;
    std::vector<std::string> bones;
    Value boneList = Value::list(), attachments = Value::record(), clips = Value::record();
    std::vector<Value> slots;
    std::vector<Word> order;
    Moves moves;
};

// "general=007" stands for all that everybody knows of him; what the line says itself overrules that.
void takeLooks(Line& skeleton, const Value& families)
{
    const Word* const general = findWord(skeleton, "general");
    if (!general)
        return;
    // The loop below lengthens the list that general points into, which can move its words, so the
    // place is copied first.
    const outline::Place place = general->place;
    // findWord takes the last word of a key, so one added here would overrule the line's own; keys
    // that are already there are therefore passed over. A truth is added as the word true or
    // false, which optionIn turns back.
    for (const auto& [key, value] : lists::looksOf(general->text, families).fields())
        if (!findWord(skeleton, key))
            skeleton.words.push_back(
                {std::string(key), value.text(value.truth() ? "true" : "false"), false, place});
}

}

namespace skeletons {

std::vector<PackageFile> compile(const Line& skeleton)
{
    return Maker(skeleton).files();
}

std::vector<Product> products(const std::string& assets)
{
    std::string style; // pictures change with it
    for (const outline::Source& source : outline::readFolder(assets + "/pictures/style", ".json"))
        style += source.text;
    // A definition may be used in every file.
    Templates templates(pairs, {"clip", "look", "move"});
    // All files are read before anything is expanded, so a skeleton may use a definition from a
    // file that comes later.
    std::vector<Line> lines;
    for (const outline::Source& source : outline::readFolder(assets + "/skeletons", ".skel"))
        for (Line& line : outline::parse(source.text, source.file))
            if (line.words.front().text == "define")
                templates.define(line);
            else
                lines.push_back(std::move(line));

    const Value families = lists::readFamilies(assets);
    std::vector<Product> products;
    for (Line& skeleton : templates.expand(lines)) {
        if (skeleton.words.front().text != "skeleton")
            fail(skeleton.place(), "there is no definition \"" + skeleton.words.front().text + '"');
        // The looks must be in before everyWord runs, so that they count in the product's text,
        // and before the function copies the line. Maker points into that copy, which lives on
        // when this loop's lines are gone.
        takeLooks(skeleton, families);
        products.push_back({"skeleton " + nameIn(skeleton), style + everyWord(skeleton),
            [skeleton] { return compile(skeleton); }});
    }
    return products;
}

}
