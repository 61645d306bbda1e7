#include "engine/batch.h"

#include <cmath>

#include "core/clock.h"
#include "engine/stage.h"
#include "engine/texture.h"

namespace {

// What programs see as "time": seconds, from 0 again every hour, so that they stay exact.
double programTime()
{
    return std::fmod(clocks::monotonic(), 3600);
}

}

Batch::Batch()
    : vertices(mostVertices)
    , indices(mostVertices * 3)
{
}

void Batch::prepareContext()
{
    glGenBuffers(2, buffers.data());
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DITHER);
    glEnable(GL_BLEND);
    preparedIn = graphics::generation();
}

void Batch::flush()
{
    if (indexCount == 0)
        return;
    if (preparedIn != graphics::generation())
        prepareContext();

    const graphics::Uniforms uniforms = graphics::use(kind.program);
    glUniformMatrix4fv(uniforms.projection, 1, GL_FALSE, projection.data());
    if (uniforms.time >= 0) {
        glUniform1f(uniforms.time, GLfloat(programTime()));
        stage::invalidate(); // the next frame looks different
    }
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, kind.second ? kind.second : white().id());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, kind.texture);
    // Colours carry their alpha already, so that both additive factors add what can be seen of the picture.
    glBlendFunc(GL_ONE, kind.blend == Blend::normal ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);

    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(
        GL_ARRAY_BUFFER, GLsizeiptr(vertexCount * sizeof(BatchVertex)), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount * 2), indices.data(), GL_STREAM_DRAW);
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
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_SHORT, nullptr);
    indexCount = vertexCount = 0;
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
