#pragma once

#include "runtime/display/Batch.h"

namespace zumo {

/// Brings a batch to the screen with OpenGL ES 3. Needs a current context for as long as it lives.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    /// Clears the window's picture to a colour and draws the batch over it.
    void draw(const Batch& batch, Color background = 0);
    /// What the last draw() left.
    Bitmap picture(int width, int height);

    /// Deletes a texture at the next frame, if the renderer that made it is still there.
    static void forget(unsigned context, unsigned texture);

private:
    void upload(Sheet& sheet);
    void use(const Batch::Command& command, int height);

    unsigned _id;
    unsigned _program = 0;
    unsigned _vertices = 0;
    unsigned _indexes = 0;
    unsigned _array = 0;
    int _toClip = -1;
    std::size_t _quadsIndexed = 0;
    std::size_t _room = 0;
};

} // namespace zumo
