#pragma once

#include "runtime/display/Texture.h"

#include <memory>

namespace zumo {

/// How new colours meet those that are there: two OpenGL blend factors, for colours multiplied by their alpha.
struct Blend {
    std::uint32_t source = 1;
    std::uint32_t destination = 0x0303;
    bool operator==(const Blend&) const = default;
};

/// A colour with its transparency, ready for a vertex: multiplied by alpha, red in the lowest byte.
std::uint32_t packColor(Color color, double alpha);

/// What one frame shows: textured quads in the order of drawing, gathered so that few draw calls are needed.
/// Both display trees write into the same batch. It is plain memory; the Renderer brings it to the screen.
class Batch {
public:
    struct Vertex {
        float x, y; ///< in pixels of the window
        float u, v;
        std::uint32_t color;
    };
    struct Clip {
        int x = 0, y = 0, width = 0, height = 0;
        bool operator==(const Clip&) const = default;
    };
    /// Quads in a row that share everything.
    struct Command {
        Ref<Sheet> sheet;
        Blend blend;
        bool smooth;
        Clip clip;
        std::uint32_t firstQuad;
        std::uint32_t quads;
    };

    /// Forgets the last frame, but keeps the memory.
    void begin(int width, int height);

    /// Shows a texture in the box, which is mapped to pixels by `toScreen`. Trimmed margins stay free.
    void add(const Texture& texture, const Matrix& toScreen, const Rectangle& box, std::uint32_t color,
             bool smooth = true, Blend blend = {});
    /// Four corners of one's own: left above, right above, left below, right below.
    Vertex* addQuads(const Texture& texture, std::size_t count, bool smooth = true, Blend blend = {}) {
        if (_count + count * 4 > _room) grow(count);
        Sheet& sheet = texture.sheet();
        if (!_current || _current->sheet.get() != &sheet || _current->smooth != smooth || !(_current->blend == blend))
            beginCommand(sheet, smooth, blend);
        _current->quads += static_cast<std::uint32_t>(count);
        Vertex* corners = &_vertices[_count];
        _count += count * 4;
        return corners;
    }
    /// A plain colour.
    void fill(const Matrix& toScreen, const Rectangle& box, std::uint32_t color);

    /// Until popClip(), only what lies in the mapped rectangle is drawn. Clips nest.
    void pushClip(const Matrix& toScreen, const Rectangle& rectangle);
    void popClip();
    void clearClips();
    /// Whether the clip leaves nothing: what lies below need not be walked.
    bool clippedAway() const { return _clip.width <= 0 || _clip.height <= 0; }

    int width() const { return _width; }
    int height() const { return _height; }
    std::span<const Vertex> vertices() const { return {_vertices.get(), _count}; }
    const std::vector<Command>& commands() const { return _commands; }

private:
    void grow(std::size_t quads);
    void beginCommand(Sheet& sheet, bool smooth, Blend blend);

    int _width = 0;
    int _height = 0;
    std::unique_ptr<Vertex[]> _vertices;
    std::size_t _count = 0;
    std::size_t _room = 0;
    std::vector<Command> _commands;
    Command* _current = nullptr; ///< what further quads may join
    std::vector<Clip> _clips;
    Clip _clip;
    Ref<Texture> _white;
};

} // namespace zumo
