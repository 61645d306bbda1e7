// Images on the graphics card, the sheets that cut them into frames, and the cache of both.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"

class Texture {
public:
    Texture();
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    virtual Size size() const = 0; // in points; one texel is one point
    virtual unsigned id() const = 0;
};
using TexturePtr = std::shared_ptr<Texture>;

// A whole image or a frame of a sheet: what sprites and widgets show.
struct Picture {
    TexturePtr texture;
    Rect texels; // in the image, y down from its upper left corner; as stored, so turned when rotated
    bool rotated = false; // stored turned by 90 degrees clockwise
    Vec2 trim;            // the trimmed picture's centre, seen from the original's
    Size original;        // with the trimmed borders: the size that it is laid out with
    std::string name;
};

// Where a name is looked for.
enum class From { either, file, frame };

namespace textures {

TexturePtr load(std::string_view file); // none when missing or damaged, with a log line that names it
// The picture that a file names: it lies beside that file, or is found as any picture is.
TexturePtr loadBeside(std::string_view file, std::string_view picture);
TexturePtr fromPixels(int width, int height, const std::uint8_t* rgba); // straight alpha, rows from the top
// An empty image that is written piece by piece, as glyph pages are; rows from the top, straight alpha.
TexturePtr createPage(int width, int height);
void writePage(Texture& page, int x, int y, int width, int height, const std::uint8_t* rgba);
// Reports on the main thread, also on failure, and whatever has become of the caller: `done` holds weakly
// what may go.
void loadInBackground(std::string_view file, std::function<void(bool loaded)> done);
void drop(std::string_view file); // whoever shows it keeps it
void dropUnused();
void hold(std::string_view file); // for the whole run
std::vector<std::string> names(); // the resolved files
int count();                      // of all images alive, canvases too
void use16Bit(bool on);           // for new textures
void contextLost();               // all images are read again, programs rebuilt in place

}

// A sheet is a picture that holds many, its frames. Its ".plist" file is a property list:
//   <plist><dict>
//     <key>picture</key><string>Mail.png</string>        beside the list, else found as any picture is
//     <key>frames</key><dict>
//       <key>coin.png</key><dict>
//         <key>area</key><string>2 2 60 40</string>        x, y, width, height as stored, from the upper left
//         <key>rotated</key><true/>                          stored turned by 90 degrees clockwise
//         <key>trim</key><string>0 -3</string>               the stored part's centre from the whole's, y up
//         <key>size</key><string>64 48</string>              of the whole, with the borders that were trimmed
//       </dict></dict></dict></plist>
// Only "area" is needed. A clear pixel between frames keeps neighbours out when they are drawn scaled.
namespace sheets {

// False when the hook skips it or it is damaged, with a log line. Twice is harmless. Of frames with the
// same name the one loaded last counts.
bool load(std::string_view plist);
void remove(std::string_view plist);
std::vector<std::string> frames(std::string_view plist);
// Sees every sheet load; answering false skips it.
void setHook(std::function<bool(std::string_view plist)> hook);

}

namespace pictures {

std::optional<Picture> find(std::string_view name, From from = From::either);
// What widgets show: when the picture is missing the game-wide hook is asked for the name of another
// one. Names under 2 bytes answer none at once. Missing pictures are logged.
std::optional<Picture> orSubstitute(std::string_view name, From from = From::either);
void setSubstitute(std::function<std::string(std::string_view missing)> hook);

}
