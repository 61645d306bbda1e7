/*
 * Keeps shader programs by name and builds each one when it is first used in the present context.
 * A number that grows with every new context tells whether a program's OpenGL id still holds:
 * use() compares it with the one noted at the last build and builds again when they differ.
 * Setting other files or calling rebuild() only resets that note, so the work waits for the next
 * use. Sources that can't be read, compiled or linked are logged, and the plain program is built
 * in their place.
 */
#include "engine/pictures/program.h"

#include <map>
#include <stdexcept>

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/graphics.h"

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

// The index in this list is the attribute's location in every program, so vertex data can be set
// up the same way whichever one is in use: position is 0, secondCoordinate 3.
constexpr const char* attributes[] = {"position", "colour", "coordinate", "secondCoordinate"};

// One of a program's two halves, only needed until they are linked. What is wrong with it is thrown.
class Shader {
public:
    Shader(GLenum type, std::string_view source)
        : id(glCreateShader(type))
    {
        const char* const text = source.data();
        const auto length = GLint(source.size());
        // The length is passed along because a string_view need not end with a zero byte.
        glShaderSource(id, 1, &text, &length);
        glCompileShader(id);
        GLint done = 0;
        glGetShaderiv(id, GL_COMPILE_STATUS, &done);
        if (done)
            return;
        char complaint[512] = "";
        glGetShaderInfoLog(id, sizeof complaint, nullptr, complaint);
        // The destructor doesn't run for an object whose constructor throws, so the shader has to
        // be deleted here.
        glDeleteShader(id);
        throw std::runtime_error(complaint);
    }
    ~Shader() { glDeleteShader(id); }
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    const GLuint id;
};

GLuint link(std::string_view vertexSource, std::string_view fragmentSource)
{
    const Shader vertex(GL_VERTEX_SHADER, vertexSource);
    const Shader fragment(GL_FRAGMENT_SHADER, fragmentSource);
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertex.id);
    glAttachShader(program, fragment.id);
    // Locations take effect at linking, so they are bound before it. Naming an attribute that the
    // program lacks, as the plain one lacks secondCoordinate, is no error.
    for (GLuint place = 0; place < std::size(attributes); ++place)
        glBindAttribLocation(program, place, attributes[place]);
    glLinkProgram(program);
    GLint done = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &done);
    if (done)
        return program;
    char complaint[512] = "";
    glGetProgramInfoLog(program, sizeof complaint, nullptr, complaint);
    glDeleteProgram(program);
    throw std::runtime_error(complaint);
}

std::string readSource(const std::string& file)
{
    if (auto source = files::read(file))
        return std::move(*source);
    throw std::runtime_error("there is no " + file);
}

class GlProgram final : public Program {
public:
    explicit GlProgram(std::string_view name)
        : title(name)
    {
    }

    const std::string& name() const override { return title; }

    void setFiles(std::string_view vertex, std::string_view fragment)
    {
        vertexFile = vertex;
        fragmentFile = fragment;
        forget();
    }

    // Generations start at 1, so 0 never equals the present one. The id stays, for build() to
    // delete.
    void forget() { builtIn = 0; } // it is built again when next used

    graphics::Uniforms use()
    {
        if (builtIn != graphics::generation())
            build();
        glUseProgram(id);
        return uniforms;
    }

private:
    void build()
    {
        // An id is only deleted in the context that made it. After a change of context the old
        // number means nothing there, or may already belong to a new program.
        if (id != 0 && idIn == graphics::generation())
            glDeleteProgram(id);
        id = vertexFile.empty() ? 0 : buildFromFiles();
        if (id == 0)
            id = link(plainVertex, plainFragment);
        // Noted after a fallback to the plain program as well, so faulty files are tried and
        // logged once, not at every use, until forget() or a new context.
        idIn = builtIn = graphics::generation();
        uniforms = {glGetUniformLocation(id, "projection"), glGetUniformLocation(id, "time")};
        // glUniform1i sets the program in use, so this one is made current first. The samplers get
        // texture units 0 and 1; a uniform that the program lacks has location -1, which OpenGL
        // ignores.
        glUseProgram(id);
        glUniform1i(glGetUniformLocation(id, "picture"), 0);
        glUniform1i(glGetUniformLocation(id, "second"), 1);
    }

    // 0 when that can't be done, with a log line.
    GLuint buildFromFiles() const
    {
        try {
            return link(readSource(vertexFile), readSource(fragmentFile));
        } catch (const std::runtime_error& error) {
            logging::write(
                "shader " + title + " (" + vertexFile + ", " + fragmentFile + "): " + error.what());
            return 0;
        }
    }

    std::string title, vertexFile, fragmentFile;
    GLuint id = 0;
    int idIn = 0, builtIn = 0;
    graphics::Uniforms uniforms;
};

std::map<std::string, std::shared_ptr<GlProgram>, std::less<>>& registry()
{
    // Made at the first call, so it is there however early it is asked for, and the plain program
    // with it. Entries are never erased, which lets use() keep a reference to one.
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
    // Every program is built anew either way; this only decides what contextWasRecreated()
    // answers.
    recreated = lost;
}

Uniforms use(const Program* program)
{
    static GlProgram& usual = *registry().find(programs::plain)->second;
    // Using a program may build it, hence the const_cast. The static_cast holds only for programs
    // that were made here, as those from add and get are.
    return program ? static_cast<GlProgram&>(const_cast<Program&>(*program)).use() : usual.use();
}

}

namespace programs {

std::shared_ptr<Program> add(
    std::string_view name, std::string_view vertexFile, std::string_view fragmentFile)
{
    // A known name keeps its object and only gets other files, so pointers that nodes already hold
    // show the new shader from their next use on.
    auto& entry = registry()[std::string(name)];
    if (!entry)
        entry = std::make_shared<GlProgram>(name);
    entry->setFiles(vertexFile, fragmentFile);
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
    for (const auto& [name, program] : registry())
        program->forget();
}

}
