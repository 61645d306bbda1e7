// 5,000 sprites of one sheet: what the walk over the tree and the batching cost, compared with handing the
// same corners to OpenGL in one call. The tree may cost at most twice as much. Both draw into the same
// window, with the same program; the sprites are small, so that filling them hides nothing.
#include <array>
#include <memory>
#include <vector>

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "engine/pictures/painter.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"

namespace {

// At four corners each, 5,000 sprites need 20,000 indices. inOneCall keeps them in 16 bits, so
// count can't go beyond 16,384 there.
constexpr int count = 5000, columns = 100, side = 8;

// The sheet has eight rows of eight frames, and place 64 starts again at the first. Place 13 is
// column 5 of row 1, so its texels begin at 40, 8.
Picture frameOfSheet(const TexturePtr& sheet, int place)
{
    return {sheet, {{double(place % 8 * side), double(place / 8 % 8 * side)}, {side, side}}, false, {},
        {side, side}, ""};
}

Vec2 placeOf(int place)
{
    // Middles are 9 apart, which leaves a gap of 1 between sprites. The last one, 4999, is at 895,
    // 445, still inside the window.
    return {4 + 9.0 * (place % columns), 4 + 9.0 * (place / columns)};
}

// One stage and one sheet for all measurements.
TexturePtr openStage()
{
    stage::open({.width = 960, .height = 640, .headless = true, .title = ""});
    stage::drawFrames(true); // else there is no OpenGL yet
    // 64 is eight frames of 8; frameOfSheet and the division by 64 in inOneCall rely on this size.
    const std::vector<std::uint8_t> pixels(64 * 64 * 4, 200);
    return textures::fromPixels(64, 64, pixels.data());
}

void throughTheTree(benchmark::State& state)
{
    const TexturePtr sheet = openStage();
    {
        // The inner block lets the scene and its sprites go before the stage closes.
        const auto scene = std::make_shared<Scene>();
        for (int place = 0; place < count; ++place)
            scene->make<Sprite>(frameOfSheet(sheet, place)).setPosition(placeOf(place));
        for (auto _ : state) {
            // The scene is painted directly and never put on the stage, so stage::frame has no
            // part in the result.
            painting::paint(*scene, painting::begin({960, 640}), {});
            painting::end();
            glFinish();
        }
    }
    stage::close();
}

GLuint shader(GLenum type, const char* source)
{
    const GLuint made = glCreateShader(type);
    glShaderSource(made, 1, &source, nullptr);
    glCompileShader(made);
    return made;
}

void inOneCall(benchmark::State& state)
{
    const TexturePtr sheet = openStage();
    // Four floats take 16 bytes and the colour 4 more. The offsets 8 and 16 given to
    // glVertexAttribPointer below depend on this layout.
    struct Corner {
        float x, y, u, v;
        std::array<std::uint8_t, 4> colour;
    };
    std::vector<Corner> corners;
    std::vector<std::uint16_t> order;
    // Corners and indices are worked out once, before the timing, so the loop only measures
    // handing them over and drawing them.
    for (int place = 0; place < count; ++place) {
        const Vec2 middle = placeOf(place);
        const Rect texels = frameOfSheet(sheet, place).texels;
        // Two triangles that share the corners 1 and 2: place 2 gives 8, 9, 10 and 10, 9, 11.
        for (const int step : {0, 1, 2, 2, 1, 3})
            order.push_back(std::uint16_t(place * 4 + step));
        // The order has to fit the indices above: upper left, upper right, lower left, lower
        // right. Dividing by half the window's size and taking away 1 turns window positions into
        // OpenGL's range of -1 to 1: the first sprite reaches from x = 0 to 8, which becomes -1 to
        // about -0.983.
        for (const auto& [right, down] : {std::pair{0, 0}, {1, 0}, {0, 1}, {1, 1}})
            corners.push_back({float((middle.x + (right - 0.5) * side) / 480 - 1),
                float((middle.y + (0.5 - down) * side) / 320 - 1), float((texels.left() + right * side) / 64),
                float((texels.bottom() + down * side) / 64), {255, 255, 255, 255}});
    }
    const GLuint program = glCreateProgram();
    glAttachShader(program, shader(GL_VERTEX_SHADER, R"(
        attribute vec2 position; attribute vec4 colour; attribute vec2 coordinate;
        varying lowp vec4 tint; varying highp vec2 place;
        void main() { gl_Position = vec4(position, 0.0, 1.0); tint = colour; place = coordinate; })"));
    glAttachShader(program, shader(GL_FRAGMENT_SHADER, R"(
        precision mediump float; uniform sampler2D picture; varying lowp vec4 tint; varying highp vec2 place;
        void main() { gl_FragColor = tint * texture2D(picture, place); })"));
    // Locations only take effect when the program is linked, so these calls must come before
    // glLinkProgram. The loop below uses the same numbers.
    glBindAttribLocation(program, 0, "position");
    glBindAttribLocation(program, 1, "colour");
    glBindAttribLocation(program, 2, "coordinate");
    glLinkProgram(program);
    // The sampler is never set and so keeps its initial 0, which means that the sheet has to be
    // bound to texture unit 0.
    glUseProgram(program);
    glBindTexture(GL_TEXTURE_2D, sheet->id());
    glEnable(GL_BLEND);
    // Expects colours that are already multiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    std::array<GLuint, 2> buffers{};
    glGenBuffers(2, buffers.data());
    // Both buffers stay bound, so the uploads in the loop go to them and the pointers given there
    // are offsets into them.
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    for (GLuint attribute = 0; attribute < 3; ++attribute)
        glEnableVertexAttribArray(attribute);
    for (auto _ : state) {
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glBufferData(
            GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(Corner)), corners.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 2), order.data(), GL_STREAM_DRAW);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
        // GL_TRUE scales the bytes to 0 to 1, so a colour of 255 leaves the texture as it is.
        glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), reinterpret_cast<void*>(16));
        glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(8));
        glDrawElements(GL_TRIANGLES, GLsizei(order.size()), GL_UNSIGNED_SHORT, nullptr);
        // As in throughTheTree, so that both times include the finished drawing.
        glFinish();
    }
    stage::close();
}

}

BENCHMARK(inOneCall)->Unit(benchmark::kMicrosecond);
BENCHMARK(throughTheTree)->Unit(benchmark::kMicrosecond);
