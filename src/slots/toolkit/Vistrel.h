#pragma once

#include "runtime/display/FrameClip.h"
#include "runtime/display/Sprite.h"
#include "runtime/display/Touch.h"
#include "slots/core/GameEvent.h"

#include <numbers>

namespace zumo {

/// What the game adds to the display tree's classes: a channel of the view's own, on which it speaks to its mediator,
/// and rotation in degrees. Touches and all that bubbles stay on the tree.
template<class Base>
class Vistrel : public Base {
public:
    using Base::Base;

    /// Made when somebody first listens or speaks.
    EventDispatcher& nativeDispatcher() {
        if (!_native) _native = make<EventDispatcher>();
        return *_native;
    }
    template<class E = GameEvent, class... Args>
    bool dispatchNativeEvent(EventType type, Args&&... args) {
        return _native && _native->template dispatch<E>(type, std::forward<Args>(args)...);
    }

    double rotationDegree() const { return this->rotation() * 180 / std::numbers::pi; }
    void setRotationDegree(double degrees) {
        this->setRotation(std::fmod(360 + degrees, 360) * std::numbers::pi / 180);
    }

    void cleanUp() override {
        if (_native) _native->removeAllListeners();
        Base::cleanUp();
    }

private:
    Ref<EventDispatcher> _native;
};

/// The base of nearly every view. Cleaning up the root of a screen cleans the whole screen.
using VistrelSprite = Vistrel<Sprite>;
using VistrelImage = Vistrel<Image>;

/// A film that moves by itself from the moment it is on the stage.
class VistrelMovieClip : public Vistrel<FrameClip> {
public:
    explicit VistrelMovieClip(std::vector<Ref<Texture>> textures, double framesPerSecond = 24, bool isPlaying = true);
    void postConstruct() override;

    /// Pauses when it comes to this frame; they count from 1.
    void stopAt(int frame) { _stopFrame = frame; }
    void advanceTime(double seconds) override;

private:
    void onFrame(FrameEvent& event) { advanceTime(event.seconds); }
    int _stopFrame = -1;
};

/// A sprite that is pressed as a whole. It looks the same whatever happens to it.
class VistrelInteractiveObject : public VistrelSprite {
public:
    /// On the tree and on the own channel.
    static constexpr EventType TRIGGERED{"VistrelInteractiveObject.triggered"};

    void postConstruct() override;

    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled);

protected:
    virtual void onTouch(TouchEvent& event);
    virtual void trigger();

private:
    bool _enabled = true;
    bool _isDown = false;
};

/// A straight line with a round beginning.
class VistrelLine final : public VistrelSprite {
public:
    explicit VistrelLine(double thickness = 1, Color color = 0) : _thickness(thickness), _color(color) {}

    void moveTo(double x, double y) { setPosition(x, y); }
    void lineTo(double x, double y);

private:
    double _thickness;
    Color _color;
};

/// A picture of which only a part is seen: so much from the left, or from the bottom.
class VistrelProgressBar final : public VistrelSprite {
public:
    explicit VistrelProgressBar(Ref<Texture> texture) : _image(make<Image>(std::move(texture))) {}
    void postConstruct() override { addChild(_image); }

    double ratioH() const { return _ratioH; }
    double ratioV() const { return _ratioV; }
    void setRatioH(double ratio);
    void setRatioV(double ratio);

private:
    void show();
    Ref<Image> _image;
    double _ratioH = 1;
    double _ratioV = 1;
};

} // namespace zumo
