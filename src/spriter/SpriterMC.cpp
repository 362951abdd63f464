/*
 * Lets a clip be placed, played and changed before its rig has been read. Requests pass through
 * whenReady, which runs them at once or keeps them in _waiting until becomeReady has made an
 * animation for each one in the rig, shown the first and then worked off the list in order. From
 * then on _current is the child on show, and advanceTime moves it on. Each clip draws from its own
 * _textures, so changing them leaves other clips of the rig alone.
 */
#include "spriter/SpriterMC.h"

#include "runtime/core/Log.h"

namespace zumo {

// Both fields are filled before READY goes out, since becomeReady reads them while it is being
// told.
void SpriterRig::setData(Ref<spriter::ScmlData> read) {
    data = std::move(read);
    textures = pack.texturesOf(*data);
    dispatch(READY);
}

void SpriterMC::postConstruct() {
    Sprite::postConstruct();
    // The rig tells READY as it is read; a clip made later would wait in vain, so it starts here.
    if (_rig->data)
        becomeReady();
    else
        _rig->addListener(SpriterRig::READY, this, &SpriterMC::becomeReady);
}

void SpriterMC::becomeReady() {
    if (cleaned()) return;
    _textures = _rig->textures;
    for (auto& data : _rig->data->animations) _animations.push_back(make<spriter::Animation>(*this, data, _scale));
    // Set before the waiting calls run: setTexture by name calls whenReady again from inside one,
    // and that inner call has to run now, as the list has already been emptied.
    _ready = true;
    if (!_animations.empty()) show(_animations.front());
    for (auto& call : std::exchange(_waiting, {})) call();
    dispatch(READY);
}

void SpriterMC::whenReady(std::function<void()> call) {
    if (_ready)
        call();
    else
        _waiting.push_back(std::move(call));
}

void SpriterMC::takePlaceOf(const Ref<DisplayObject>& still) {
    whenReady([this, still] {
        if (_current) still->setVisible(false);
    });
}

void SpriterMC::show(const Ref<spriter::Animation>& animation) {
    if (_current == animation) return;
    if (_current) removeChild(_current.get());
    _current = animation;
    addChild(animation);
    animation->updateVisuals();
}

// Without an animation there is no end to reach, so _emptyRun makes the next advanceTime send
// COMPLETE once.
void SpriterMC::play() {
    whenReady([this] {
        if (_current)
            _current->play();
        else
            _emptyRun = true;
    });
}
void SpriterMC::pause() {
    whenReady([this] {
        if (_current) _current->pause();
    });
}
void SpriterMC::stop() {
    whenReady([this] {
        _emptyRun = false;
        if (!_current) return;
        _current->stop();
        _current->updateVisuals();
    });
}
void SpriterMC::setLoop(bool loop) {
    whenReady([this, loop] {
        if (_current) _current->setLoop(loop);
    });
}
void SpriterMC::setPlaybackSpeed(double speed) {
    whenReady([this, speed] {
        if (_current) _current->setPlaybackSpeed(speed);
    });
}
void SpriterMC::setCurrentFrame(int frame) {
    whenReady([this, frame] {
        if (_current) _current->setCurrentFrame(frame);
    });
}

void SpriterMC::setAnimationByName(const std::string& name, bool playImmediately) {
    whenReady([this, name, playImmediately] {
        auto found = std::ranges::find(_animations, name, [](auto& animation) { return animation->name(); });
        if (found == _animations.end()) return log::error("SpriterMC", "Animation \"{}\" not found.", name);
        // The animation on show goes on as it is and is not started again, even with
        // playImmediately.
        if (*found == _current) return;
        show(*found);
        if (playImmediately) _current->play();
    });
}

std::vector<std::string> SpriterMC::getAnimationNames() const {
    std::vector<std::string> names;
    for (auto& animation : _animations) names.push_back(animation->name());
    return names;
}

void SpriterMC::replaceTextures(const std::string& digits) {
    if (digits.empty()) return;
    whenReady([this, digits] {
        _textures = _pack.texturesOf(*_rig->data, digits);
        if (_current) _current->updateVisuals();
    });
}

void SpriterMC::applyTexturePack(spriter::TexturePack pack) {
    _pack = std::move(pack);
    whenReady([this] {
        _textures = _pack.texturesOf(*_rig->data);
        if (_current) _current->updateVisuals();
    });
}

void SpriterMC::setTexture(std::size_t file, Ref<Texture> texture) {
    whenReady([this, file, texture] {
        if (file >= _textures.size() || !texture) return;
        _textures[file] = texture;
        if (_current) _current->updateVisuals();
    });
}

void SpriterMC::setTexture(std::string_view fileName, Ref<Texture> texture) {
    // The name is copied because the view may have ended by the time a waiting call runs. An
    // unknown name gives files.size(), which the other setTexture turns away as out of range.
    whenReady([this, name = std::string(fileName), texture] {
        auto& files = _rig->data->files;
        auto file = std::ranges::find(files, name, &spriter::File::name) - files.begin();
        setTexture(static_cast<std::size_t>(file), texture);
    });
}

void SpriterMC::advanceTime(double seconds) {
    if (_current) _current->advance(seconds);
    // The flag is cleared before COMPLETE goes out, so a listener that plays again gets its own
    // ending at the next step.
    if (std::exchange(_emptyRun, false)) dispatch(COMPLETE);
}

void SpriterMC::cleanUp() {
    _rig->removeListeners(this);
    _waiting.clear();
    if (_current) _current->pause();
    Sprite::cleanUp();
}

void SpriterAnimation::postConstruct() {
    addListener(ENTER_FRAME, this, &SpriterAnimation::onFrame);
    SpriterMC::postConstruct();
}

void SpriterAnimation::play() {
    _moving = true;
    SpriterMC::play();
}

void SpriterAnimation::stop() {
    _moving = false;
    SpriterMC::stop();
}

void SpriterAnimation::onFrame(FrameEvent& event) {
    if (_moving) advanceTime(event.seconds);
}

} // namespace zumo
