#pragma once

#include "slots/toolkit/VistrelButton.h"

namespace zumo {

/// A named animation of the settings: its pictures, and how they are to be shown.
struct AnimationModel final : Object {
    AnimationModel(std::string id, Value settings) : id(std::move(id)), settings(std::move(settings)) {}
    const std::string id;
    std::vector<std::string> textureNames; ///< first frame first
    std::vector<Ref<Texture>> textures;    ///< up to the first that no sheet holds
    const Value settings;                  ///< {prefix, length, classname, and any of the display's properties}

    bool isButton() const { return settings["classname"] == Value("VistrelButton"); }
};

/// What an AnimationModel looks like on the screen: a still picture, a film that plays from the start, or a button with
/// pictures for up, down and disabled. What does not suit the one at hand does nothing.
///
/// Films say FrameClip::COMPLETE each time they have played through, buttons Button::TRIGGERED.
class Animation final : public VistrelSprite {
public:
    explicit Animation(const AnimationModel& model, double framesPerSecond = 24);
    void postConstruct() override;

    const std::string& id() const { return _id; }
    void play();
    /// Holds the present frame.
    void stop();
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    /// Pauses when it comes to this frame; they count from 1.
    void stopAt(int frame);
    /// From 0. Frames that there are not are ignored.
    void setCurrentFrame(int frame);
    int currentFrame() const { return _clip ? _clip->currentFrame() : 0; }
    bool loop() const { return _clip && _clip->loop(); }
    void setLoop(bool loop);
    void setEnabled(bool enabled);
    void forgetPress();

    /// Nothing for a button.
    Ref<Texture> getTexture(int frame = 0) const;
    /// The picture, film or button itself.
    DisplayObject& display() const { return *_display; }

private:
    void applySettings(const Value& settings);

    std::string _id;
    Value _settings;
    Ref<DisplayObject> _display;
    Ref<VistrelMovieClip> _clip;
    Ref<VistrelButton> _button;
};

} // namespace zumo
