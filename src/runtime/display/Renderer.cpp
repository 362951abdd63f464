/*
 * Turns a Batch of quads into OpenGL ES calls and reads the result back as a Bitmap. draw() sends
 * all vertices at once and then walks the commands; for each, use() sets texture, filter, scissor
 * and blending, and calls upload() when the sheet is not on the card yet or has changed areas.
 * Texture names take a detour to their end: forget() queues them and the next draw() deletes them.
 * The state behind contexts() is shared by all renderers and tells whose names are whose.
 */
#include "runtime/display/Renderer.h"

#include "runtime/display/Sheet.h"

#include <GLES3/gl3.h>

#include <numeric>
#include <stdexcept>

namespace zumo {

namespace {

constexpr const char* vertexCode = R"(#version 300 es
uniform vec4 toClip;
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 color;
out vec2 at;
out vec4 tint;
void main() {
    at = place;
    tint = color;
    gl_Position = vec4(position * toClip.xy + toClip.zw, 0.0, 1.0);
})";

constexpr const char* fragmentCode = R"(#version 300 es
precision mediump float;
uniform sampler2D sheet;
in vec2 at;
in vec4 tint;
out vec4 color;
void main() { color = texture(sheet, at) * tint; }
)";

// Numbers start at 1 and are not used twice, so 0 can stand for "no renderer", both here and in a
// Sheet that was never uploaded.
struct Contexts {
    unsigned last = 0;
    unsigned current = 0;
    std::vector<GLuint> garbage;
};
Contexts& contexts() {
    static Contexts contexts;
    return contexts;
}

// The caller owns the shader that is returned. A failure throws with the driver's log, cut to what
// fits into the buffer.
GLuint compile(GLenum kind, const char* code) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &code, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[1024] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        throw std::runtime_error(fmt::format("OpenGL: {}", text));
    }
    return shader;
}

} // namespace

Renderer::Renderer() : _id(++contexts().last) {
    contexts().current = _id;
    // Names queued for an earlier renderer mean nothing here; deleting them could hit new textures
    // that got the same numbers.
    contexts().garbage.clear();
    _program = glCreateProgram();
    for (GLuint shader : {compile(GL_VERTEX_SHADER, vertexCode), compile(GL_FRAGMENT_SHADER, fragmentCode)}) {
        glAttachShader(_program, shader);
        // An attached shader is only marked by this; it goes away together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(_program);
    GLint linked = 0;
    glGetProgramiv(_program, GL_LINK_STATUS, &linked);
    if (!linked) throw std::runtime_error("OpenGL: the program does not link");
    _toClip = glGetUniformLocation(_program, "toClip");

    glGenVertexArrays(1, &_array);
    glGenBuffers(1, &_vertices);
    glGenBuffers(1, &_indexes);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    // The vertex array remembers this binding, so draw() gets the index buffer back by binding the
    // array alone. GL_ARRAY_BUFFER is not remembered that way and is bound again there.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexes);
    auto attribute = [](GLuint index, GLint size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        // Colour bytes are normalized, so that 255 reaches the shader as 1.0; floats pass
        // unchanged.
        glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Batch::Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Batch::Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(Batch::Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Batch::Vertex, color));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glEnable(GL_BLEND);
}

Renderer::~Renderer() {
    // A newer renderer may have taken over already, and its number must stay.
    if (contexts().current == _id) contexts().current = 0;
    glDeleteVertexArrays(1, &_array);
    glDeleteBuffers(1, &_vertices);
    glDeleteBuffers(1, &_indexes);
    glDeleteProgram(_program);
}

void Renderer::forget(unsigned context, unsigned texture) {
    if (context == contexts().current) contexts().garbage.push_back(texture);
}

void Renderer::upload(Sheet& sheet) {
    // The storage made below cannot change its size, so it is made once for each renderer that
    // meets the sheet.
    if (sheet._context != _id) {
        glGenTextures(1, &sheet._name);
        sheet._context = _id;
        // A new texture holds nothing, so one area over the whole sheet replaces those that were
        // pending.
        if (!sheet._pixels.empty()) sheet._changed = {{0, 0, sheet._width, sheet._height}};
        glBindTexture(GL_TEXTURE_2D, sheet._name);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, sheet._width, sheet._height);
        // Cairo's pixels have blue first.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_BLUE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_RED);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    } else {
        glBindTexture(GL_TEXTURE_2D, sheet._name);
    }
    // An area's rows lie a whole sheet width apart in memory. In a sheet 1024 wide, an area at x
    // 10, y 2 starts at pixel 2058 and its next row at 3082.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, sheet._width);
    for (auto& area : sheet._changed)
        glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        &sheet._pixels.pixels[std::size_t(area.y) * sheet._width + area.x]);
    sheet._changed.clear();
    if (!sheet._keepPixels) sheet._pixels = {};
}

void Renderer::use(const Batch::Command& command, int height) {
    Sheet& sheet = *command.sheet;
    if (sheet._context != _id || !sheet._changed.empty())
        upload(sheet);
    else
        glBindTexture(GL_TEXTURE_2D, sheet._name);
    // The filter belongs to the texture, not to the command, and two commands may show one sheet
    // differently; hence it is set each time.
    GLint filter = command.smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    auto& clip = command.clip;
    // OpenGL counts from the bottom: in a picture 800 high, a clip at y 100 with height 50 starts
    // at 650.
    glScissor(clip.x, height - clip.y - clip.height, clip.width, clip.height);
    glBlendFunc(command.blend.source, command.blend.destination);
}

void Renderer::draw(const Batch& batch, Color background) {
    auto& garbage = contexts().garbage;
    if (!garbage.empty()) glDeleteTextures(GLsizei(garbage.size()), garbage.data());
    garbage.clear();

    glViewport(0, 0, batch.width(), batch.height());
    // The scissor of the last command would otherwise limit the clearing too.
    glDisable(GL_SCISSOR_TEST);
    glClearColor((background >> 16 & 0xFF) / 255.0f, (background >> 8 & 0xFF) / 255.0f, (background & 0xFF) / 255.0f,
                 1);
    glClear(GL_COLOR_BUFFER_BIT);
    auto vertices = batch.vertices();
    if (vertices.empty()) return;

    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    // Counted in vertices and never shrinking, so the size of the buffer settles at the largest
    // frame so far.
    _room = std::max(_room, vertices.size());
    // New storage each frame, so that the last frame may still be drawn from the old one.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_room * sizeof(Batch::Vertex)), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(vertices.size_bytes()), vertices.data());
    // The indexes depend only on the number of quads, so they are rebuilt only when a frame has
    // more than ever before. Quad 1 gets 4, 5, 6 and 6, 5, 7.
    if (_quadsIndexed < vertices.size() / 4) {
        _quadsIndexed = _room / 4;
        std::vector<std::uint32_t> indexes;
        indexes.reserve(_quadsIndexed * 6);
        for (std::uint32_t corner = 0; corner < _quadsIndexed * 4; corner += 4)
            for (std::uint32_t next : {0, 1, 2, 2, 1, 3}) indexes.push_back(corner + next);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexes.size() * 4), indexes.data(), GL_STATIC_DRAW);
    }

    glUseProgram(_program);
    // Maps pixels to clip space and turns y over. At 1280 by 800, x 0 becomes -1 and 1280 becomes
    // 1, while y 0 becomes 1 and 800 becomes -1.
    glUniform4f(_toClip, 2.0f / float(batch.width()), -2.0f / float(batch.height()), -1, 1);
    glEnable(GL_SCISSOR_TEST);
    for (auto& command : batch.commands()) {
        use(command, batch.height());
        // A quad has six indexes of four bytes, so quad 3 starts at byte 72.
        glDrawElements(GL_TRIANGLES, GLsizei(command.quads * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(command.firstQuad) * 24));
    }
}

Bitmap Renderer::picture(int width, int height) {
    Bitmap bitmap(width, height);
    std::vector<std::uint32_t> rows(bitmap.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // The lowest row comes first from OpenGL, so y 0 takes the last one. Red and blue then
            // change places and alpha becomes full: 0x80332211 turns into 0xFF112233.
            std::uint32_t pixel = rows[std::size_t(height - 1 - y) * width + x];
            bitmap.pixels[std::size_t(y) * width + x] =
                0xFF000000u | (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
        }
    return bitmap;
}

} // namespace zumo
