#include "engine/pictures/texture.h"

#include <algorithm>
#include <future>
#include <map>
#include <set>
#include <utility>

#include "core/background.h"
#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/graphics.h"

namespace {

// Pictures with as many pixels, such as backgrounds and sheets, are decoded beside the frame loop.
constexpr int large = 1 << 18;

int alive = 0; // textures

// Colours are multiplied by their alpha once here, so that edges stay clean when a picture is scaled.
void premultiply(std::uint8_t* rgba, std::size_t pixels)
{
    for (std::uint8_t* const end = rgba + pixels * 4; rgba != end; rgba += 4) {
        const unsigned alpha = rgba[3];
        if (alpha == 255)
            continue;
        for (int channel = 0; channel < 3; ++channel)
            rgba[channel] = std::uint8_t((rgba[channel] * alpha + 127) / 255);
    }
}

// 4 bits a channel.
std::vector<std::uint16_t> reduced(const std::vector<std::uint8_t>& rgba)
{
    std::vector<std::uint16_t> result(rgba.size() / 4);
    const auto four = [](std::uint8_t value) { return (value * 15 + 127) / 255; };
    for (std::size_t i = 0; i < result.size(); ++i) {
        const std::uint8_t* const p = &rgba[i * 4];
        result[i] = std::uint16_t(four(p[0]) << 12 | four(p[1]) << 8 | four(p[2]) << 4 | four(p[3]));
    }
    return result;
}

std::optional<Pixels> decode(std::string_view png)
{
    std::optional<Pixels> pixels = Pixels::fromPng(png);
    if (pixels && !pixels->isOpaque)
        premultiply(pixels->rgba.data(), pixels->rgba.size() / 4);
    return pixels;
}

std::optional<Pixels> readImage(const std::string& path)
{
    const std::optional<std::string> png = files::read(path);
    return png ? decode(*png) : std::nullopt;
}

std::optional<Pixels> readSize(const std::string& path)
{
    const std::optional<std::string> png = files::read(path);
    return png ? Pixels::sizeFromPng(*png) : std::nullopt;
}

// Lies in memory until it is first drawn, and again after the graphics context was lost.
class Image final : public Texture {
public:
    // With a file, the image in memory is let go once the graphics card has it. Without pixels it is a size
    // only, and the rest is read when it is first drawn.
    Image(Pixels&& premultiplied, std::string path, bool sixteenBit)
        : width(premultiplied.width)
        , height(premultiplied.height)
        , opaque(premultiplied.isOpaque)
        , pixels(std::move(premultiplied))
        , file(std::move(path))
        , isReduced(sixteenBit)
    {
    }

    ~Image() override
    {
        if (uploadedIn == graphics::generation()) {
            graphics::finishWith(name);
            glDeleteTextures(1, &name);
        }
        std::erase(rewritten(), this);
    }

    // What the file holds. Most screens have pictures that nobody gets to see, on other pages and further
    // down in lists: small ones wait as they are until they are first drawn. Large ones take so long that
    // another thread begins at once, while the screen is still being made.
    void decodeLater(std::string content)
    {
        if (width * height < large || !graphics::drawsFrames())
            png = std::move(content);
        else
            decoding = std::async(std::launch::async, [png = std::move(content)] { return decode(png); });
    }

    Size size() const override { return {double(width), double(height)}; }
    bool isOpaque() const override { return opaque; }

    unsigned id() const override
    {
        if (uploadedIn != graphics::generation())
            upload();
        return name;
    }

    // The graphics card gets it with the next quads that are drawn, all that was written until then at once:
    // in the middle of a frame it has to finish first what it was drawing with the image.
    void write(int x, int y, int columns, int rows, const std::uint8_t* rgba)
    {
        std::vector<std::uint8_t> part(rgba, rgba + std::size_t(columns) * std::size_t(rows) * 4);
        premultiply(part.data(), part.size() / 4);
        const bool isOnCard = uploadedIn == graphics::generation();
        if (isOnCard && !isBlank(x, y, columns, rows))
            graphics::finishWith(name); // quads that wait show what was there
        for (int row = 0; row < rows; ++row)
            std::copy_n(&part[std::size_t(row) * std::size_t(columns) * 4], columns * 4, texel(x, y + row));
        if (!isOnCard)
            return;
        if (std::ranges::find(rewritten(), this) == rewritten().end()) {
            rewritten().push_back(this);
            firstRewritten = y;
            endRewritten = y + rows;
        }
        firstRewritten = std::min(firstRewritten, y);
        endRewritten = std::max(endRewritten, y + rows);
    }

    static void sendRewritten()
    {
        for (Image* const image : rewritten())
            if (image->uploadedIn == graphics::generation()) {
                glBindTexture(GL_TEXTURE_2D, image->name);
                glTexSubImage2D(GL_TEXTURE_2D, 0, 0, image->firstRewritten, image->width,
                    image->endRewritten - image->firstRewritten, GL_RGBA, GL_UNSIGNED_BYTE,
                    image->texel(0, image->firstRewritten));
            }
        rewritten().clear();
    }

private:
    // Images that the graphics card doesn't have as they are now.
    static std::vector<Image*>& rewritten()
    {
        static std::vector<Image*>& images = *new std::vector<Image*>;
        return images;
    }

    std::uint8_t* texel(int x, int y)
    {
        return &pixels.rgba[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4];
    }

    bool isBlank(int x, int y, int columns, int rows)
    {
        for (int row = y; row < y + rows; ++row)
            if (std::any_of(texel(x, row), texel(x, row) + columns * 4, [](int part) { return part != 0; }))
                return false;
        return true;
    }

    std::optional<Pixels> decoded() const
    {
        if (decoding.valid())
            return decoding.get();
        return png.empty() ? readImage(file) : decode(std::exchange(png, {}));
    }

    void upload() const
    {
        if (pixels.rgba.empty())
            pixels = decoded().value_or(Pixels{});
        if (pixels.width != width || pixels.height != height) {
            logging::write(
                "picture " + file + " is damaged, has changed or gone; it is blank until it is loaded anew");
            pixels = {width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
            opaque = false;
        }
        name = isReduced
            ? graphics::makeTexture(width, height, GL_UNSIGNED_SHORT_4_4_4_4, reduced(pixels.rgba).data())
            : graphics::makeTexture(width, height, GL_UNSIGNED_BYTE, pixels.rgba.data());
        uploadedIn = graphics::generation();
        if (!file.empty())
            pixels = {};
    }

    int width, height;
    mutable bool opaque;     // until it turns out to be damaged
    mutable Pixels pixels;   // premultiplied
    mutable std::string png; // until it is first drawn, as is the other thread's result
    mutable std::future<std::optional<Pixels>> decoding;
    std::string file;
    bool isReduced;
    mutable GLuint name = 0;
    mutable int uploadedIn = 0;
    int firstRewritten = 0, endRewritten = 0; // rows, while it is in the list
};

struct Cache {
    Cache()
    {
        files::onForget([this] { images.clear(); });
    }
    std::map<std::string, TexturePtr, std::less<>> images; // by resolved file
    std::set<std::string, std::less<>> held;
    bool sixteenBit = false;
};

Cache& cache()
{
    static Cache only;
    return only;
}

TexturePtr keep(const std::string& path, Pixels&& pixels, std::string png = "")
{
    TexturePtr& texture = cache().images[path];
    if (!texture) {
        const auto image = std::make_shared<Image>(std::move(pixels), path, cache().sixteenBit);
        if (!png.empty())
            image->decodeLater(std::move(png));
        texture = image;
    }
    return texture;
}

void logMissing(std::string_view file, bool found)
{
    logging::write((found ? "picture " + std::string(file) + " is damaged or too large"
                          : "there is no picture " + std::string(file)));
}

}

Texture::Texture()
{
    ++alive;
}

Texture::~Texture()
{
    --alive;
}

GLuint graphics::makeTexture(int width, int height, GLenum type, const void* rgba)
{
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, type, rgba);
    return name;
}

void graphics::sendRewritten()
{
    Image::sendRewritten();
}

namespace textures {

TexturePtr load(std::string_view file)
{
    const std::optional<std::string> path = files::fullPath(file);
    if (path) {
        if (const auto known = cache().images.find(*path); known != cache().images.end())
            return known->second;
        if (std::optional<std::string> png = files::read(*path))
            if (std::optional<Pixels> size = Pixels::sizeFromPng(*png))
                return keep(*path, std::move(*size), std::move(*png));
    }
    logMissing(file, path.has_value());
    return nullptr;
}

TexturePtr loadBeside(std::string_view file, std::string_view picture)
{
    if (!files::isSafeName(picture)) {
        logging::write("picture " + std::string(picture) + " is refused: it leads out of its folder");
        return nullptr;
    }
    const std::string beside = std::string(file.substr(0, file.rfind('/') + 1)) + std::string(picture);
    return load(files::exists(beside) ? std::string_view(beside) : picture);
}

TexturePtr fromPixels(int width, int height, const std::uint8_t* rgba)
{
    const TexturePtr page = createPage(width, height);
    writePage(*page, 0, 0, width, height, rgba);
    return page;
}

TexturePtr createPage(int width, int height)
{
    Pixels blank{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
    return std::make_shared<Image>(std::move(blank), "", false);
}

void writePage(Texture& page, int x, int y, int width, int height, const std::uint8_t* rgba)
{
    static_cast<Image&>(page).write(x, y, width, height, rgba);
}

void loadInBackground(std::string_view file, std::function<void(bool loaded)> done)
{
    const std::optional<std::string> path = files::fullPath(file);
    if (!path || cache().images.contains(*path)) {
        if (!path)
            logMissing(file, false);
        background::post([done = std::move(done), found = path.has_value()] { done(found); });
        return;
    }
    const auto result = std::make_shared<std::optional<Pixels>>();
    const auto read = graphics::drawsFrames() ? readImage : readSize;
    background::run([result, read, path = *path] { *result = read(path); },
        [result, path = *path, done = std::move(done)] {
            if (*result)
                keep(path, std::move(**result));
            else
                logMissing(path, true);
            done(result->has_value());
        });
}

void drop(std::string_view file)
{
    if (const std::optional<std::string> path = files::fullPath(file))
        cache().images.erase(*path);
    else if (const auto known = cache().images.find(file); known != cache().images.end())
        cache().images.erase(known); // the file itself may have gone
}

void dropUnused()
{
    std::erase_if(cache().images, [](const auto& image) {
        return image.second.use_count() == 1 && !cache().held.contains(image.first);
    });
}

void hold(std::string_view file)
{
    if (load(file))
        cache().held.insert(*files::fullPath(file));
}

std::vector<std::string> names()
{
    std::vector<std::string> result;
    for (const auto& [path, image] : cache().images)
        result.push_back(path);
    return result;
}

int count()
{
    return alive;
}

void use16Bit(bool on)
{
    cache().sixteenBit = on;
}

void contextLost()
{
    graphics::nextGeneration(true);
}

}
