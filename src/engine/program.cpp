/*
 * Compiles and links shader programs, keeps them by name and makes one current for drawing.
 * Callers share the registry's object for a name, so it can get other files or a new graphics
 * context without being fetched again. A count of contexts tells which OpenGL ids still hold: once
 * it has moved on, a program is built anew at its next use. One whose files fail to build falls
 * back on the built-in shaders.
 */
#include "engine/program.h"

#include <map>

#include <SDL.h>

#include "core/files.h"
#include "core/log.h"
#include "engine/graphics.h"

namespace {

constexpr std::string_view plainVertex = R"(
attribute vec2 position;
attribute vec4 colour;
attribute vec2 coordinate;
uniform mat4 projection;
varying lowp vec4 tint;
varying highp vec2 place;
void main()
{
    gl_Position = projection * vec4(position, 0.0, 1.0);
    tint = colour;
    place = coordinate;
}
)";

constexpr std::string_view plainFragment = R"(
precision mediump float;
uniform sampler2D picture;
varying lowp vec4 tint;
varying highp vec2 place;
void main()
{
    gl_FragColor = tint * texture2D(picture, place);
}
)";

// A name's place in this list is the attribute number it is bound to: position gets 0,
// secondCoordinate 3. The order therefore has to match the numbers under which vertices are fed
// in.
constexpr const char* attributes[] = {"position", "colour", "coordinate", "secondCoordinate"};

GLuint compile(GLenum type, std::string_view source, std::string& complaint)
{
    const GLuint shader = glCreateShader(type);
    const char* const text = source.data();
    const auto length = GLint(source.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
        char answer[512] = "";
        glGetShaderInfoLog(shader, sizeof answer, nullptr, answer);
        complaint = answer;
        glDeleteShader(shader);
        return 0;
    }
    return shader;
}

class GlProgram final : public Program {
public:
    explicit GlProgram(std::string_view name)
        : title(name)
    {
    }

    const std::string& name() const override { return title; }

    // Contexts are counted from 1, so a 0 matches none of them and the next use() builds from the
    // new files, even in the same context.
    void setFiles(std::string_view vertex, std::string_view fragment)
    {
        vertexFile = vertex;
        fragmentFile = fragment;
        builtIn = 0;
    }

    graphics::Uniforms use()
    {
        if (builtIn != graphics::generation())
            build();
        glUseProgram(id);
        return uniforms;
    }

    void build()
    {
        // Only an id made in the present context is deleted. An older number may stand for another
        // program by now.
        if (id != 0 && idIn == graphics::generation())
            glDeleteProgram(id);
        id = 0;
        if (!vertexFile.empty())
            id = buildFromFiles();
        // Also reached without any files, which is how the plain program is made.
        if (id == 0) {
            std::string complaint;
            id = link(plainVertex, plainFragment, complaint);
        }
        // Noted after a failure too, so broken files are tried and logged once a build, not at
        // every use.
        idIn = builtIn = graphics::generation();
        uniforms = {glGetUniformLocation(id, "projection"), glGetUniformLocation(id, "time")};
        // Samplers are set on the current program and stay with it, so once a build is enough:
        // picture reads texture unit 0, second reads unit 1. Where a shader lacks one, its
        // location is -1, which OpenGL ignores.
        glUseProgram(id);
        glUniform1i(glGetUniformLocation(id, "picture"), 0);
        glUniform1i(glGetUniformLocation(id, "second"), 1);
    }

private:
    GLuint buildFromFiles() const
    {
        for (const std::string& file : {vertexFile, fragmentFile}) {
            if (!files::exists(file)) {
                logging::write("shader " + title + ": there is no " + file);
                return 0;
            }
        }
        std::string complaint;
        const GLuint made
            = link(files::read(vertexFile).value_or(""), files::read(fragmentFile).value_or(""), complaint);
        if (made == 0)
            logging::write("shader " + title + " (" + vertexFile + ", " + fragmentFile + "): " + complaint);
        return made;
    }

    static GLuint link(std::string_view vertex, std::string_view fragment, std::string& complaint)
    {
        const GLuint first = compile(GL_VERTEX_SHADER, vertex, complaint);
        const GLuint second = first ? compile(GL_FRAGMENT_SHADER, fragment, complaint) : 0;
        GLuint made = 0;
        if (second) {
            made = glCreateProgram();
            glAttachShader(made, first);
            glAttachShader(made, second);
            // Binding takes effect only at linking, so it has to come first. Names that the
            // shaders don't have do no harm.
            for (GLuint place = 0; place < std::size(attributes); ++place)
                glBindAttribLocation(made, place, attributes[place]);
            glLinkProgram(made);
            GLint done = 0;
            glGetProgramiv(made, GL_LINK_STATUS, &done);
            if (!done) {
                char answer[512] = "";
                glGetProgramInfoLog(made, sizeof answer, nullptr, answer);
                complaint = answer;
                glDeleteProgram(made);
                made = 0;
            }
        }
        // Attached shaders live on until their program is deleted, and a 0 from a failed compile
        // is ignored.
        glDeleteShader(first);
        glDeleteShader(second);
        return made;
    }

    std::string title, vertexFile, fragmentFile;
    GLuint id = 0;
    int idIn = 0, builtIn = 0;
    graphics::Uniforms uniforms;
};

std::map<std::string, std::shared_ptr<GlProgram>, std::less<>>& registry()
{
    static std::map<std::string, std::shared_ptr<GlProgram>, std::less<>> programs{
        {std::string(programs::plain), std::make_shared<GlProgram>(programs::plain)}};
    return programs;
}

int contexts = 1;
bool recreated = false;

}

namespace graphics {

int generation()
{
    return contexts;
}

void nextGeneration(bool lost)
{
    ++contexts;
    recreated = lost;
}

// Null means the plain program. The const is cast away because use() may have to build first. The
// kept reference stays good, as add() changes a known entry in place.
Uniforms use(const Program* program)
{
    static GlProgram& usual = *registry().find(programs::plain)->second;
    return program ? static_cast<GlProgram&>(const_cast<Program&>(*program)).use() : usual.use();
}

}

namespace programs {

std::shared_ptr<Program> add(
    std::string_view name, std::string_view vertexFile, std::string_view fragmentFile)
{
    auto& entry = registry()[std::string(name)];
    if (!entry)
        entry = std::make_shared<GlProgram>(name);
    entry->setFiles(vertexFile, fragmentFile);
    // Without a context nothing can be compiled yet; use() does it later.
    if (SDL_GL_GetCurrentContext())
        entry->build();
    return entry;
}

std::shared_ptr<Program> get(std::string_view name)
{
    const auto found = registry().find(name);
    return found == registry().end() ? nullptr : found->second;
}

bool contextWasRecreated()
{
    return recreated;
}

void rebuild()
{
    recreated = false;
    if (!SDL_GL_GetCurrentContext())
        return; // they are built when first used
    for (const auto& [name, program] : registry())
        program->build();
}

}
