// Throws damaged files, messages and texts at everything that reads them, each reader apart. It needs clang
// 16 or later (Debian's packages clang-16 and libclang-rt-16-dev), and is built on request:
//     cmake -S . -B build-fuzz -G Ninja -DCMAKE_CXX_COMPILER=clang++-16 -DFUZZ=ON -DSANITIZE=ON
//     ninja -C build-fuzz fuzz assets
//     mkdir found
//     TMPDIR=/dev/shm build-fuzz/tools/fuzz layout -detect_leaks=0 -max_total_time=300 found SOUND_LAYOUTS
// Without a reader's name it lists them. What follows the name is libFuzzer's own. It begins with the files
// in the folders, keeps new kinds of input in the first of them, and leaves what made a reader fail as
// "crash-..." or "timeout-...", which can be tried again:
//     build-fuzz/tools/fuzz layout crash-...
#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include <google/protobuf/descriptor.pb.h>

#include "core/archive.h"
#include "core/codecs.h"
#include "core/datafile.h"
#include "core/frames.h"
#include "core/json.h"
#include "core/messages.h"
#include "core/store.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/atlas.h"
#include "engine/pictures/painter.h"
#include "engine/pictures/sheets.h"
#include "engine/sprites/skeleton.h"
#include "engine/sprites/sprite.h"
#include "engine/sprites/tile_map.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/settings/game_save.h"
#include "match/simulation/match_report.h"
#include "match/simulation/support_match.h"
#include "render.h"

namespace {

void require(bool kept)
{
    // abort ends the process, which libFuzzer records as a crash along with the input; unlike
    // assert it also works in a build with NDEBUG.
    if (!kept)
        std::abort();
}

// Files are cached by name, so each input gets a name of its own for a while.
std::string fileWith(std::string_view input, std::string_view ending)
{
    constexpr int names = 2000;
    static int count = 0;
    // The names go round: inputs 1 to 1999 get their own number, and input 2000 becomes "input0"
    // after the caches are emptied. From then on old names are used again, and without forget() a
    // reader could be given the content of an earlier input.
    if (++count % names == 0)
        files::forget();
    const std::string name = "input" + std::to_string(count % names) + std::string(ending);
    files::write("tmp/" + name, input);
    return name;
}

// Goes through all that drawing takes, without a window.
class BlindPainter : public Painter {
    void picture(const Picture&, const Rect&) override { }
    void triangles(const Texture&, std::span<const Vertex>, std::span<const std::uint16_t>) override { }
    void fill(const Polygon&, Colour, int) override { }
    void pushClip(const Polygon&, bool) override { }
    void popClip() override { }
    Rect visibleArea() const override { return {{0, 0}, stage::visibleSize()}; }
};

void show(const std::shared_ptr<Node>& node)
{
    const auto scene = std::make_shared<Scene>();
    // The copy goes in beside the node, so that copying what was read is tried as well as drawing
    // it.
    scene->add(node);
    scene->add(node->copy());
    stage::replace(scene);
    BlindPainter painter;
    // Several frames, so that timelines and actions get to run and what they changed is painted
    // too.
    for (int frame = 0; frame < 3; ++frame) {
        stage::frame();
        painting::paint(*scene, painter, {});
    }
}

// --- the readers

void readJson(std::string_view input)
{
    const json::Parsed parsed = json::parse(input);
    if (!parsed.value)
        return;
    // The input itself may be spaced or written differently, so it isn't compared. What must hold
    // is that our own writing can be read and comes out the same the second time.
    const std::string written = json::write(*parsed.value);
    const json::Parsed again = json::parse(written);
    require(again.value && json::write(*again.value) == written);
}

void readLayout(std::string_view input)
{
    const std::string file = fileWith(input, ".json");
    const auto root = layouts::load(file);
    if (!root)
        return;
    // A root was loaded from this same text, so it is taken to be sound JSON and the value is used
    // unchecked.
    const Value content = *json::parse(input).value;
    // The timelines are started before show(), whose frames then move them; they are released
    // afterwards so that they don't pile up from input to input.
    for (const auto& [name, timeline] : content["timelines"].fields())
        layouts::playTimeline(*root, file, name);
    show(root);
    layouts::releaseTimelines();
}

void readAtlas(std::string_view input)
{
    // The result doesn't matter here, only that parsing comes to an end without a crash.
    atlases::parse(input);
}

void readSkeleton(std::string_view input)
{
    const std::string file = fileWith(input, ".json");
    const auto data = skeletons::load(file);
    if (!data)
        return;
    const auto figure = std::make_shared<Skeleton>(file, "First-Player.atlas");
    // A listener that does nothing, so that there is someone to deliver the events to.
    figure->onEvent([](const SkeletonEvent&) {});
    for (const auto& [name, clip] : data->clips) {
        for (const bool loop : {false, true}) {
            figure->play(name, loop);
            // A short step and then a very long one, with and without looping, to try both a time
            // near the start and one far along.
            figure->advance(0.3);
            figure->advance(100);
        }
    }
    show(figure);
}

void readSheet(std::string_view input)
{
    const std::string file = fileWith(input, ".plist");
    sheets::load(file);
    for (const std::string& name : sheets::frames(file))
        show(Sprite::create(name, From::frame));
    // Takes the sheet out again, so that its frames aren't there for the next input.
    sheets::remove(file);
}

void readMap(std::string_view input)
{
    if (const auto map = TileMap::load(fileWith(input, ".tmx")))
        show(map);
}

void readFrames(std::string_view input)
{
    for (const auto direction : {frames::Direction::toServer, frames::Direction::toClient}) {
        frames::Reader reader(direction);
        // The input comes in two halves, 7 bytes as 3 and 4, so that a message can be cut anywhere
        // in the middle, as it may be on a connection. Whatever is read must also be fit to be
        // written in the same direction.
        for (const std::string_view part :
            {input.substr(0, input.size() / 2), input.substr(input.size() / 2)}) {
            reader.add(part);
            while (const auto message = reader.next())
                require(frames::write(direction, message->name, message->body).has_value());
        }
    }
}

std::vector<std::string> messagesIn(std::string_view descriptor)
{
    google::protobuf::FileDescriptorProto file;
    file.ParseFromArray(descriptor.data(), int(descriptor.size()));
    std::vector<std::string> names;
    // Only messages at the top level are listed, not those nested in them. With a package "a.b"
    // the message C is called "a.b.C", without one just "C".
    for (const auto& message : file.message_type())
        names.push_back((file.package().empty() ? "" : file.package() + ".") + message.name());
    return names;
}

// The first two bytes say which message the others are.
void readMessage(std::string_view input)
{
    // Done once, at the first input: registers the descriptors of the package and gathers the
    // names of their messages.
    static const std::vector<std::string> names = [] {
        std::vector<std::string> all;
        for (const auto& file : std::filesystem::directory_iterator(files::packageRoot())) {
            if (file.path().extension() != ".pb")
                continue;
            const std::string descriptor = files::readExact(file.path()).value();
            messages::registerFile(descriptor);
            const auto some = messagesIn(descriptor);
            all.insert(all.end(), some.begin(), some.end());
        }
        // Folders are listed in no fixed order. Sorting gives the same two bytes the same message
        // in every run with the same descriptors, so a saved input can be tried again.
        std::ranges::sort(all);
        return all;
    }();
    if (input.size() < 2)
        return;
    // The first byte is the higher one: 1 and 2 make 258, and the remainder picks a name however
    // few there are.
    const auto choice = static_cast<unsigned char>(input[0]) * 256u + static_cast<unsigned char>(input[1]);
    const std::string& name = names[choice % names.size()];
    if (const auto fields = messages::decode(name, input.substr(2)))
        messages::encode(name, *fields);
}

void readDescriptor(std::string_view input)
{
    // A catalogue of its own for each input, so that damaged descriptors don't mix with those that
    // readMessage has registered.
    messages::Catalogue catalogue;
    if (!catalogue.registerFile(input))
        return;
    // Decoding an empty message makes the catalogue look up each type it has just accepted.
    for (const std::string& name : messagesIn(input))
        catalogue.decode(name, "");
}

void readTable(std::string_view input)
{
    datafile::unpack(input);
    // At most 1048576 bytes may come out, so that a small input can't swell without end.
    codecs::inflate(input, 1 << 20);
    // Any bytes at all must survive packing and unpacking unchanged.
    require(datafile::unpack(datafile::pack(input)) == input);
}

void readArchive(std::string_view input)
{
    const std::string folder = files::writableFolder();
    files::write("input.zip", input);
    // The limits keep a small archive from filling the disk; the folder is removed afterwards, so
    // the next input starts without these files.
    archive::unpack(folder + "input.zip", folder + "unpacked", {.bytes = 1 << 20, .files = 50});
    std::filesystem::remove_all(folder + "unpacked");
}

void readSaved(std::string_view input)
{
    // The same bytes serve as both files. forget() comes before reload(), so that these are read
    // and not what was cached from the input before.
    files::write("save.bin", input);
    files::write("store.json", input);
    files::forget();
    cGameSave::reload();
    cGameSave::save_record();
    // Reads one entry as a number, whatever the input made of it, and writes the store back with
    // it.
    store::set("login_user_count", store::get("login_user_count").number() + 1);
}

void readMarkup(std::string_view input)
{
    static const TextLabel pattern("文字");
    // Once with the input as markup and once as text passed through plainText first.
    show(cAlertLayer::richLable(pattern, input).node);
    show(cAlertLayer::richLable(pattern, cAlertLayer::plainText(input)).node);
    // Here the input is the format itself, with a whole number, a text and a fraction to fill in.
    text::format(input, {7, "文字", 0.5});
}

void readPicture(std::string_view input)
{
    if (const auto pixels = Pixels::fromPng(input))
        require(Pixels::fromPng(pixels->toPng()).has_value());
}

// A match input is a list, a report a record.
void readReport(std::string_view input)
{
    // The sound input and the tables are made once and used for all later inputs. Only one side is
    // damaged at a time: a list is checked against a fixed small report, anything else as a report
    // against the sound input.
    static const std::string sound = fixtureInput();
    static const auto tables = bound(fixtureTables());
    match_report::setTableSource([] { return tables; });
    if (input.starts_with("["))
        match_report::checkMatchReport(R"({"turns":[],"scores":[1,0]})", std::string(input));
    else
        match_report::checkMatchReport(std::string(input), sound);
}

// The names are literals, so data() ends with a zero and can be printed with %s.
struct {
    std::string_view name;
    void (*read)(std::string_view input);
} constexpr readers[] = {{"json", readJson}, {"layout", readLayout}, {"atlas", readAtlas},
    {"skeleton", readSkeleton}, {"sheet", readSheet}, {"map", readMap}, {"frames", readFrames},
    {"message", readMessage}, {"descriptor", readDescriptor}, {"table", readTable}, {"archive", readArchive},
    {"saved", readSaved}, {"markup", readMarkup}, {"picture", readPicture}, {"report", readReport}};

// Set once in LLVMFuzzerInitialize, which leaves the program if no reader has the name given, so
// it is never null when inputs arrive.
void (*chosen)(std::string_view input) = nullptr;

}

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments)
{
    // A view of the argument's own characters, which stay where they are when the list of
    // arguments is shifted below.
    const std::string_view wanted = *count > 1 ? (*arguments)[1] : "";
    for (const auto& reader : readers)
        if (reader.name == wanted)
            chosen = reader.read;
    if (!chosen) {
        std::puts("Say first what is to be read:");
        for (const auto& reader : readers)
            std::printf("  %s\n", reader.name.data());
        std::exit(1);
    }
    (*arguments)[1] = (*arguments)[0];
    // Takes the reader's name out of the arguments before libFuzzer reads them: "fuzz json found"
    // becomes "fuzz found", and the count goes from 3 to 2.
    ++*arguments;
    --*count;
    render::openPackage("club-fuzz-" + std::string(wanted));
    pictures::setSubstitute(
        [](std::string_view) { return "0.png"; }); // so that damaged names show something too
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // The view doesn't copy the bytes and no zero follows them, so a reader must go by its size
    // and not keep it after the call.
    chosen({reinterpret_cast<const char*>(data), size});
    return 0;
}
