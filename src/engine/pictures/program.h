// Shader programs by name. Each is built when something is first drawn with it, and keeps its identity when
// the graphics context is recreated.
#pragma once

#include <memory>
#include <string>
#include <string_view>

class Program {
public:
    virtual ~Program() = default;
    virtual const std::string& name() const = 0;
};

namespace programs {

inline constexpr std::string_view plain = "ShaderDefaultTextured";

// A missing or faulty file gives the plain program's look under that name, and a log line.
std::shared_ptr<Program> add(
    std::string_view name, std::string_view vertexFile, std::string_view fragmentFile);
std::shared_ptr<Program> get(std::string_view name); // none when unknown; the plain one always exists
bool contextWasRecreated();                          // true from the loss of a context until rebuild()
void rebuild();

}

// What the files of a program may use:
//   attribute vec2 position          a corner in points of the screen
//   attribute vec4 colour            tint and opacity; like all colours here multiplied by its alpha
//   attribute vec2 coordinate        where it lies in the picture, 0 to 1 from the upper left
//   attribute vec2 secondCoordinate  the same in the second texture, which lies over the whole drawn picture
//   uniform mat4 projection          from points of the screen to what OpenGL wants
//   uniform float time               seconds; a program that uses it is drawn anew in every frame
//   uniform sampler2D picture, second  the second one is white when the node has none
