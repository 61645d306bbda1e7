// Collects quads of one look, until something else is to be drawn; then OpenGL gets them in one call. Only
// the drawing modules include this.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/graphics.h"

struct BatchVertex {
    float x, y, u, v;
    std::array<std::uint8_t, 4> colour; // multiplied by its alpha, as pictures are
    std::uint16_t secondU, secondV;     // across the picture, for masks; 65535 is 1
};

class Batch {
public:
    static constexpr std::size_t mostVertices = 65536; // what 16-bit indices reach

    Batch();

    struct Kind {
        GLuint texture = 0, second = 0;
        const Program* program = nullptr;
        Blend blend = Blend::normal;
        friend bool operator==(const Kind&, const Kind&) = default;
    };

    // Room for so many more corners and indices of that kind.
    void begin(const Kind& wanted, std::size_t corners, std::size_t order)
    {
        if (kind != wanted || vertexCount + corners > vertices.size()
            || indexCount + order > indices.size()) {
            flush();
            kind = wanted;
        }
    }

    void add(const BatchVertex& vertex) { vertices[vertexCount++] = vertex; }
    void index(std::size_t vertex) { indices[indexCount++] = std::uint16_t(vertex); }
    std::size_t size() const { return vertexCount; }
    // The corners are the caller's to fill in: upper left and right, lower left and right.
    BatchVertex* addQuad()
    {
        const std::size_t first = vertexCount;
        std::uint16_t* const order = &indices[indexCount];
        order[0] = std::uint16_t(first);
        order[1] = order[3] = std::uint16_t(first + 1);
        order[2] = order[4] = std::uint16_t(first + 2);
        order[5] = std::uint16_t(first + 3);
        vertexCount += 4;
        indexCount += 6;
        return &vertices[first];
    }

    void finishWith(GLuint texture)
    {
        if (texture == kind.texture || texture == kind.second)
            flush();
    }

    void setProjection(const std::array<GLfloat, 16>& matrix) { projection = matrix; }
    void flush();
    void forget() { indexCount = vertexCount = 0; } // undrawn

private:
    void prepareContext();

    std::vector<BatchVertex> vertices;
    std::vector<std::uint16_t> indices;
    std::size_t vertexCount = 0, indexCount = 0;
    Kind kind;
    std::array<GLfloat, 16> projection{};
    std::array<GLuint, 2> buffers{};
    int preparedIn = 0;
};

// The one that all painters draw with, in turn.
Batch& batch();

// The one white texel that plain areas are filled with.
const Texture& white();
