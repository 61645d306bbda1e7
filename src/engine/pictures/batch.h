// Collects what is to be drawn and hands it to OpenGL in as few calls as possible: a shape joins an earlier
// call for its look, unless it would come to lie below something that was drawn in between. Only the drawing
// modules include this.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/pictures/graphics.h"

struct BatchVertex {
    float x, y, u, v;
    std::array<std::uint8_t, 4> colour; // multiplied by its alpha, as pictures are
    std::uint16_t secondU, secondV;     // across the picture, for masks; 65535 is 1
};

class Batch {
public:
    static constexpr std::size_t mostVertices = 65536; // what 16-bit indices reach

    struct Kind {
        GLuint texture = 0, second = 0;
        const Program* program = nullptr;
        Blend blend = Blend::normal;
        bool unscaled = false; // texels fall on pixels, so that nothing is to be smoothed
        friend bool operator==(const Kind&, const Kind&) = default;
    };

    Batch();

    // The corners of the next shape, at most `mostVertices`: the caller's to fill in.
    BatchVertex* corners(std::size_t count)
    {
        if (vertexCount + count > vertices.size())
            flush();
        return vertices.data() + vertexCount;
    }
    // Draws them as triangles; the order counts from their first one. They cover nothing outside the area.
    void draw(const Kind& kind, const Rect& area, std::size_t count, std::span<const std::uint16_t> order);

    void finishWith(GLuint texture);
    void setProjection(const std::array<GLfloat, 16>& matrix, Size area);
    void flush();
    void forget(); // undrawn

private:
    // The target is parted into so many fields, to tell roughly which shapes may overlap.
    static constexpr std::size_t columnCount = 64, rowCount = 128;
    struct Fields {
        std::uint64_t columns; // a bit for each
        std::size_t firstRow, lastRow;
    };
    struct Call {
        Kind kind;
        std::vector<std::uint16_t> order;
        std::array<std::uint64_t, rowCount> drawn; // the fields that it covers

        bool covers(const Fields& fields) const;
    };

    void prepareContext();
    Fields fieldsOf(const Rect& area) const;
    Call& callFor(const Kind& kind, const Fields& fields);
    void upload();

    std::vector<BatchVertex> vertices;
    std::size_t vertexCount = 0;
    std::vector<std::unique_ptr<Call>> calls; // those in use come first; the others keep their memory
    std::size_t callCount = 0;
    std::vector<std::uint16_t> order; // of all calls
    std::array<GLfloat, 16> projection{};
    Vec2 fieldsPerPoint;
    std::array<GLuint, 2> buffers{};
    int preparedIn = 0;
};

// The one that all painters draw with, in turn.
Batch& batch();

// The one white texel that plain areas are filled with.
const Texture& white();
