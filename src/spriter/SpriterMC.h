#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/Sprite.h"
#include "spriter/Animation.h"
#include "spriter/TexturePack.h"

#include <functional>

namespace zumo {

/// A rig on its way from the file to the clips that wait for it.
class SpriterRig final : public EventDispatcher {
public:
    static constexpr EventType READY{"scml_ready"};

    SpriterRig(std::string name, spriter::TexturePack pack) : name(std::move(name)), pack(std::move(pack)) {}

    const std::string name;
    const spriter::TexturePack pack;
    /// Nothing until the file is read. Empty when it could not be.
    Ref<spriter::ScmlData> data;
    std::vector<Ref<Texture>> textures;

    void setData(Ref<spriter::ScmlData> read);
};

/// A skeletal animation on the screen. Shows one of its rig's animations at a time.
///
/// It can be made, placed and played before its rig has arrived: what is asked of it until then is done in order when
/// it is READY. A rig that cannot be read leaves a clip that shows nothing, but ends when it should.
///
/// It moves only while its owner advances it; SpriterAnimation does that by itself.
class SpriterMC : public Sprite, public Animated {
public:
    static constexpr EventType READY{"spriterMCReady"};
    /// A run that does not loop has reached its end.
    static constexpr EventType COMPLETE{"complete"};

    explicit SpriterMC(Ref<SpriterRig> rig, double scale = 1)
        : _rig(std::move(rig)), _scale(scale), _pack(_rig->pack) {}
    void postConstruct() override;

    bool isReady() const { return _ready; }
    /// Calls at once when the clip is ready, else as soon as it is.
    void whenReady(std::function<void()> call);
    /// Hides what stands in its place as soon as it has something to show. Where a rig cannot be read, that stays.
    void takePlaceOf(const Ref<DisplayObject>& still);

    virtual void play();
    void pause();
    /// Back to the first frame.
    virtual void stop();
    void setAnimationByName(const std::string& name, bool playImmediately = true);
    std::vector<std::string> getAnimationNames() const;

    bool loop() const { return _current && _current->loop(); }
    void setLoop(bool loop);
    double playbackSpeed() const { return _current ? _current->playbackSpeed() : 1; }
    void setPlaybackSpeed(double speed);
    int currentFrame() const { return _current ? _current->currentFrame() : 0; }
    void setCurrentFrame(int frame);
    int numFrames() const { return _current ? _current->numFrames() : 1; }
    bool isPlaying() const { return _current && _current->isPlaying(); }
    bool isComplete() const { return _current && _current->isComplete(); }

    /// The one that is shown; nothing before the clip is ready. Time, calls at frames and objects are its own.
    spriter::Animation* currentAnimation() const { return _current.get(); }

    /// Shows the digits of a text in place of the pictures that the rig numbers 1, 2, 3 and so on; those beyond the
    /// text stay blank. Only in this clip.
    void replaceTextures(const std::string& digits);
    /// Draws from another pack from now on.
    void applyTexturePack(spriter::TexturePack pack);
    /// What this clip draws, file by file.
    const std::vector<Ref<Texture>>& textures() const { return _textures; }
    void setTexture(std::size_t file, Ref<Texture> texture);
    /// The same by the file's name in the rig, if it has one of this name.
    void setTexture(std::string_view fileName, Ref<Texture> texture);

    void advanceTime(double seconds) override;
    void cleanUp() override;

private:
    void becomeReady();
    void show(const Ref<spriter::Animation>& animation);

    Ref<SpriterRig> _rig;
    double _scale;
    spriter::TexturePack _pack;
    std::vector<Ref<Texture>> _textures;
    std::vector<Ref<spriter::Animation>> _animations;
    Ref<spriter::Animation> _current;
    std::vector<std::function<void()>> _waiting;
    bool _ready = false;
    bool _emptyRun = false; ///< played without anything to play
};

/// A skeletal animation that moves by itself while it is on the stage. Nearly every one in the game is of this kind.
class SpriterAnimation : public SpriterMC {
public:
    using SpriterMC::SpriterMC;
    void postConstruct() override;

    void play() override;
    void stop() override;
    /// Stands still from now on, though it still counts as playing.
    void purge() { _moving = false; }

private:
    void onFrame(FrameEvent& event);
    bool _moving = false;
};

} // namespace zumo
