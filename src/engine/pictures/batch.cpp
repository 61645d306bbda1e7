/*
 * Gathers shapes into as few draw calls as it can and sends them to the graphics card together.
 * Each shape joins a waiting call of the same kind, or starts a new one, and may pass ahead of
 * calls that it doesn't overlap; a coarse grid of fields over the drawing area tells which those
 * are. A flush uploads all points and indices at once, draws the calls in order and starts again
 * from nothing. Points must lie in the vertex array from vertexCount on, in step with the indices
 * that draw is given.
 */
#include "engine/pictures/batch.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "engine/pictures/redraw.h"
#include "engine/pictures/texture.h"

namespace {

constexpr std::size_t callsLookedBack = 32; // for one that a shape can join

// What programs see as "time": seconds, from 0 again every hour, so that they stay exact.
double programTime()
{
    return std::fmod(clocks::monotonic(), 3600);
}

// The filter belongs to the texture, not to the unit, so it is set at each binding: the same
// texture may be drawn scaled in one call and unscaled in another.
void bind(GLenum unit, GLuint texture, GLint filter)
{
    glActiveTexture(unit);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

void use(const Batch::Kind& kind, const std::array<GLfloat, 16>& projection)
{
    const graphics::Uniforms uniforms = graphics::use(kind.program);
    glUniformMatrix4fv(uniforms.projection, 1, GL_FALSE, projection.data());
    // A location below 0 means that the program has no such uniform.
    if (uniforms.time >= 0) {
        glUniform1f(uniforms.time, GLfloat(programTime()));
        stage::invalidate(); // the next frame looks different
    }
    // Without a second picture the white texel is bound, or the unit would keep the one from an
    // earlier call.
    bind(GL_TEXTURE1, kind.second ? kind.second : white().id(), GL_LINEAR);
    // The same picture, but without a graphics card it takes a third less time.
    bind(GL_TEXTURE0, kind.texture, kind.unscaled ? GL_NEAREST : GL_LINEAR);
    // Colours carry their alpha already, so that both additive factors add what can be seen of the picture.
    glBlendFunc(GL_ONE, kind.blend == Blend::normal ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);
}

}

Batch::Batch()
    : vertices(mostVertices)
{
}

// Buffers and settings belong to a graphics context, so flush calls this again whenever the
// generation has changed.
void Batch::prepareContext()
{
    glGenBuffers(2, buffers.data());
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DITHER);
    glEnable(GL_BLEND);
    preparedIn = graphics::generation();
}

// The matrix is used only when flushing, so shapes still waiting are drawn with the one set last.
void Batch::setProjection(const std::array<GLfloat, 16>& matrix, Size area)
{
    projection = matrix;
    fieldsPerPoint = {double(columnCount) / area.width, double(rowCount) / area.height};
}

// The columns become bits of one number, the rows a range. With 64 columns, left 2 and right 4 set
// bits 2 to 4. What lies outside the area counts to the fields at its edge, which may report an
// overlap too many but doesn't miss one.
Batch::Fields Batch::fieldsOf(const Rect& area) const
{
    const auto field = [](double place, std::size_t count) {
        return place > 0 ? std::size_t(std::min(place, double(count - 1))) : 0;
    };
    const std::size_t left = field(area.left() * fieldsPerPoint.x, columnCount),
                      right = field(area.right() * fieldsPerPoint.x, columnCount);
    constexpr std::uint64_t all = ~std::uint64_t(0);
    return {all << left & all >> (columnCount - 1 - right), field(area.bottom() * fieldsPerPoint.y, rowCount),
        field(area.top() * fieldsPerPoint.y, rowCount)};
}

// Sharing a field is enough, even if the shapes in it don't touch; that costs at most a joined
// call, never the right order.
bool Batch::Call::covers(const Fields& fields) const
{
    for (std::size_t row = fields.firstRow; row <= fields.lastRow; ++row)
        if (drawn[row] & fields.columns)
            return true;
    return false;
}

// The earliest call that the shape can join, or a new one as early as it may come: that leaves most room for
// what follows to join later ones.
Batch::Call& Batch::callFor(const Kind& kind, const Fields& fields)
{
    const std::size_t oldest = callCount > callsLookedBack ? callCount - callsLookedBack : 0;
    std::size_t place = callCount;
    Call* known = nullptr;
    // Goes back from the newest call and stops at the first that the shape overlaps, as it must
    // not be drawn before that one. The kind is compared first, because joining the overlapped
    // call itself is fine: the shape comes last in it. With calls A, B and C, a shape of a new
    // kind that overlaps only A gets place 1, between A and B.
    for (; place > oldest; --place) {
        Call& call = *calls[place - 1];
        if (call.kind == kind)
            known = &call;
        if (call.covers(fields))
            break;
    }
    if (known)
        return *known;
    if (callCount == calls.size())
        calls.push_back(std::make_unique<Call>());
    // Calls behind callCount are spare ones from earlier batches. The first of these is turned
    // into its place and the later ones move up by one; only pointers move.
    const auto first = calls.begin();
    std::rotate(first + std::ptrdiff_t(place), first + std::ptrdiff_t(callCount),
        first + std::ptrdiff_t(callCount + 1));
    ++callCount;
    Call& call = *calls[place];
    call.kind = kind;
    // A spare call still holds the indices and fields of its last use.
    call.order.clear();
    call.drawn.fill(0);
    return call;
}

void Batch::draw(
    const Kind& kind, const Rect& area, std::size_t count, std::span<const std::uint16_t> shapeOrder)
{
    const Fields fields = fieldsOf(area);
    Call& call = callFor(kind, fields);
    for (std::size_t row = fields.firstRow; row <= fields.lastRow; ++row)
        call.drawn[row] |= fields.columns;
    // Shapes count their corners from 0: with 100 points waiting, 0, 1, 2 become 100, 101, 102. As
    // indices have 16 bits, a batch can't address more than 65536 points.
    for (const std::uint16_t corner : shapeOrder)
        call.order.push_back(std::uint16_t(vertexCount + corner));
    vertexCount += count;
}

// Calls hold a texture only by its number, so those that use it have to be drawn before it changes
// or goes. Spare calls are left out, as their kinds are old.
void Batch::finishWith(GLuint texture)
{
    const auto uses = [texture](const auto& call) {
        return call->kind.texture == texture || call->kind.second == texture;
    };
    if (std::any_of(calls.begin(), calls.begin() + std::ptrdiff_t(callCount), uses))
        flush();
}

void Batch::upload()
{
    // Joined in the order of the calls, which flush relies on to find where each one's indices
    // begin.
    order.clear();
    for (std::size_t n = 0; n < callCount; ++n)
        order.insert(order.end(), calls[n]->order.begin(), calls[n]->order.end());
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(
        GL_ARRAY_BUFFER, GLsizeiptr(vertexCount * sizeof(BatchVertex)), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 2), order.data(), GL_STREAM_DRAW);
    // The offset counts from the start of the buffer bound at this moment, so the binding above
    // has to come first. Normalised colours and second coordinates reach the program as 0 to 1.
    const auto attribute
        = [](GLuint place, GLint size, GLenum type, GLboolean normalised, std::size_t offset) {
              glEnableVertexAttribArray(place);
              glVertexAttribPointer(
                  place, size, type, normalised, sizeof(BatchVertex), reinterpret_cast<const void*>(offset));
          };
    attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(BatchVertex, x));
    attribute(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(BatchVertex, colour));
    attribute(2, 2, GL_FLOAT, GL_FALSE, offsetof(BatchVertex, u));
    attribute(3, 2, GL_UNSIGNED_SHORT, GL_TRUE, offsetof(BatchVertex, secondU));
}

void Batch::flush()
{
    if (callCount == 0)
        return;
    if (preparedIn != graphics::generation())
        prepareContext();
    graphics::sendRewritten();
    upload();
    std::size_t drawn = 0;
    for (std::size_t n = 0; n < callCount; ++n) {
        const Call& call = *calls[n];
        use(call.kind, projection);
        // The last argument is a place in the index buffer in bytes, two per index: after a call
        // of 6 indices the next begins at 12.
        glDrawElements(GL_TRIANGLES, GLsizei(call.order.size()), GL_UNSIGNED_SHORT,
            reinterpret_cast<const void*>(drawn * 2));
        drawn += call.order.size();
    }
    forget();
}

// Only the counts go back to 0; the calls stay, so that the next batch can reuse their memory.
void Batch::forget()
{
    callCount = vertexCount = 0;
}

// Never taken down: images that are freed when the program ends still ask for it.
Batch& batch()
{
    static Batch& only = *new Batch;
    return only;
}

const Texture& white()
{
    static const TexturePtr texel = [] {
        const std::uint8_t rgba[] = {255, 255, 255, 255};
        return textures::fromPixels(1, 1, rgba);
    }();
    return *texel;
}
