// Images on the graphics card, and the cache of those that come from files.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/geometry.h"

class Texture {
public:
    Texture();
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    virtual Size size() const = 0; // in points; one texel is one point
    virtual unsigned id() const = 0;
    virtual bool isOpaque() const { return false; } // true: nothing can be seen through it
};
using TexturePtr = std::shared_ptr<Texture>;

namespace textures {

// None when it is missing, cut short or no picture, with a log line that names it. What else is damaged shows
// when it is first drawn: it is blank then.
TexturePtr load(std::string_view file);
// The picture that a file names: it lies beside that file, or is found as any picture is.
TexturePtr loadBeside(std::string_view file, std::string_view picture);
TexturePtr fromPixels(int width, int height, const std::uint8_t* rgba); // straight alpha, rows from the top
// An empty image that is written piece by piece, as glyph pages are; rows from the top, straight alpha.
TexturePtr createPage(int width, int height);
void writePage(Texture& page, int x, int y, int width, int height, const std::uint8_t* rgba);
// Reports on the main thread, also on failure, and whatever has become of the caller: `done` holds weakly
// what may go.
void loadInBackground(std::string_view file, std::function<void(bool loaded)> done);
void drop(std::string_view file); // from the cache; what shows it goes on doing so
void dropUnused();
void hold(std::string_view file); // for the whole run
std::vector<std::string> names(); // the resolved files
int count();                      // of all images alive, canvases too
void use16Bit(bool on);           // for new textures
void contextLost();               // all images are read again, programs rebuilt in place

}
