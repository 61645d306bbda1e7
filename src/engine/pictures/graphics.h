// What the drawing modules share about the one OpenGL context. Only they include this.
#pragma once

#include <array>

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include "engine/pictures/painter.h"
#include "engine/pictures/program.h"

namespace graphics {

// Makes the context if there is none yet: a stage that nobody sees does without until something is drawn.
// Throws std::runtime_error when that can't be done.
void needContext();
// False while only pictures that are asked for are drawn.
bool drawsFrames();

// Counts the contexts there have been: what was made in an earlier one is gone with it.
int generation();
void nextGeneration(bool lost); // lost: the game's programs are to be rebuilt, and it is told so

// Bound, scaled smoothly, and filled with pixels of that type: GL_UNSIGNED_BYTE or 4 bits a channel.
GLuint makeTexture(int width, int height, GLenum type, const void* rgba);

// Quads that wait to be drawn with this texture go out before it is changed or freed.
void finishWith(GLuint texture);
// What was written into images since they were last drawn with goes to the graphics card.
void sendRewritten();

struct Uniforms {
    GLint projection = -1, time = -1;
};
// Makes the program current; it is built first where that is still to be done in this context.
Uniforms use(const Program* program); // none: the plain one

// What is drawn on: a part of a framebuffer, `area` points large.
struct Target {
    GLuint framebuffer = 0;
    int x = 0, y = 0, width = 0, height = 0;
    Size area;
    bool rowsFromTop = false; // as images are stored; windows begin at the bottom
};

// Draws on a target for as long as it lives; then what was being drawn before goes on.
class Drawing {
public:
    explicit Drawing(const Target& target);
    ~Drawing();
    Drawing(const Drawing&) = delete;
    Drawing& operator=(const Drawing&) = delete;
    void clear();

private:
    std::array<GLint, 4> before; // the window's viewport

public:
    Painter& painter;
};

}
