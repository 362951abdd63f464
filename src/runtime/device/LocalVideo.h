#pragma once

#include "runtime/display/Program.h"
#include "runtime/storage/Folder.h"
#include "runtime/vector/Clip.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

namespace zumo {

/// The screen of the local video service. It lies over the whole window, where only it hears the pointer, and has a
/// cross for those who have seen enough.
class LocalVideo final : public Object {
public:
    /// Its one video is the application's "builtin/video.svg".
    LocalVideo(Program& program, Folder application) : _program(&program), _application(std::move(application)) {}
    ~LocalVideo() override;

    /// `ended` hears once whether the player has seen it to its end. Where it cannot be shown, he has not.
    void play(std::function<void(bool)> ended);

private:
    /// Into the middle of the window, whose size may change while it plays.
    void fit();
    void tellTime();
    void end(bool whole);

    Program* _program;
    Folder _application;
    Ref<vec::Stage> _stage;
    Ref<vec::Clip> _screen;
    Point _size; ///< as it is drawn
    vec::Clip* _video = nullptr;
    vec::TextField* _left = nullptr;
    std::function<void(bool)> _ended;
};

} // namespace zumo
