/*
 * Draws nodes at once into a texture that pictures and sprites share with the canvas. The Image
 * behind it makes its GL objects when an id or a target is first asked for, and again once
 * graphics::generation() has moved on. Drawing opens a graphics::Drawing on that target, paints,
 * then invalidates the stage, since a sprite there may show the texture. Reading passes through
 * the same target and then divides the colours by alpha, which feeds both pixels() and save().
 */
#include "engine/sprites/canvas.h"

#include <algorithm>

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/graphics.h"
#include "engine/pictures/redraw.h"

namespace {

constexpr int longestSide = 8192;

// Pictures are drawn with their colours multiplied by alpha; files hold them straight.
void divideByAlpha(std::vector<std::uint8_t>& rgba)
{
    for (std::size_t i = 0; i < rgba.size(); i += 4) {
        const unsigned alpha = rgba[i + 3];
        // Alpha 0 would divide by zero, and 255 leaves colours as they are.
        if (alpha == 0 || alpha == 255)
            continue;
        // Adding half of alpha rounds to the nearest: 64 at alpha 128 gives (16320 + 64) / 128 =
        // 128. A channel above its alpha would pass 255 and wrap in the cast, hence the min.
        for (std::size_t channel = i; channel < i + 3; ++channel)
            rgba[channel] = std::uint8_t(std::min(255u, (rgba[channel] * 255 + alpha / 2) / alpha));
    }
}

}

// The texture of a canvas, with what is needed to draw into it. Sprites keep it beyond the canvas. When the
// graphics context is lost, so is what was drawn.
class Canvas::Image final : public Texture {
public:
    Image(int wide, int high)
        : width(std::clamp(wide, 1, longestSide))
        , height(std::clamp(high, 1, longestSide))
    {
    }

    ~Image() override
    {
        // The GL names belong to the context they were made in. In a later one the same numbers
        // may name other objects, which deleting would destroy.
        if (madeIn != graphics::generation())
            return;
        graphics::finishWith(texture);
        glDeleteFramebuffers(1, &framebuffer);
        glDeleteRenderbuffers(1, &stencil);
        glDeleteTextures(1, &texture);
    }

    Size size() const override { return {double(width), double(height)}; }

    unsigned id() const override
    {
        if (madeIn != graphics::generation())
            make();
        return texture;
    }

    graphics::Target target() const
    {
        // Called for its effect: without it the framebuffer could still be 0 or come from a lost
        // context.
        id();
        return {framebuffer, 0, 0, width, height, size(), true};
    }

    Pixels read() const
    {
        Pixels result{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
        // glReadPixels takes from the framebuffer that is bound, so this must live until it
        // returns.
        const graphics::Drawing drawing(target());
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, result.rgba.data());
        divideByAlpha(result.rgba);
        return result;
    }

private:
    void make() const
    {
        graphics::needContext();
        // A canvas may be made while something else is being drawn, so the framebuffer bound
        // before is put back at the end.
        GLint before = 0;
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
        const std::vector<std::uint8_t> clear(std::size_t(width) * std::size_t(height) * 4);
        texture = graphics::makeTexture(width, height, GL_UNSIGNED_BYTE, clear.data());

        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        attachStencil();
        glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
        madeIn = graphics::generation();
    }

    // Clipping needs a stencil. Most graphics cards want it together with a depth buffer.
    void attachStencil() const
    {
        glGenRenderbuffers(1, &stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, stencil);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) {
            glClear(GL_STENCIL_BUFFER_BIT);
            return;
        }
        // Storage for stencil alone can't serve as a depth attachment, so that one is taken off
        // before the second try.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            logging::write("images can't be drawn into on this graphics card");
    }

    int width, height;
    mutable GLuint texture = 0, framebuffer = 0, stencil = 0;
    mutable int madeIn = 0;
};

Canvas::Canvas(int width, int height)
    : image(std::make_shared<Image>(width, height))
{
}

Canvas::~Canvas() = default;

void Canvas::clear()
{
    graphics::Drawing(image->target()).clear();
    stage::invalidate();
}

void Canvas::draw(Node& node)
{
    const graphics::Drawing drawing(image->target());
    painting::paint(node, drawing.painter, {});
    stage::invalidate();
}

void Canvas::drawChildren(Node& node)
{
    const graphics::Drawing drawing(image->target());
    // The children get only the inner offset, so the node's own placement doesn't count.
    for (const std::shared_ptr<Node>& child : node.children())
        painting::paint(*child, drawing.painter, Transform{}.shifted(node.innerOffset()));
    stage::invalidate();
}

std::shared_ptr<Sprite> Canvas::sprite() const
{
    return std::make_shared<Sprite>(picture());
}

Picture Canvas::picture() const
{
    return {image, {{0, 0}, image->size()}, false, {}, image->size(), ""};
}

Pixels Canvas::pixels() const
{
    return image->read();
}

bool Canvas::save(std::string_view file) const
{
    const bool saved = files::write(file, pixels().toPng());
    // The cache is asked by full path: a relative name lies under the writable folder, one with a
    // leading slash is taken as it is. Dropping after the write lets the next load find the new
    // file.
    textures::drop(file.starts_with('/') ? std::string(file) : files::writableFolder() + std::string(file));
    return saved;
}
