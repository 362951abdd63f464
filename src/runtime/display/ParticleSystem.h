#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/Batch.h"
#include "runtime/display/DisplayObject.h"

#include <limits>

namespace zumo {

/// One spark. Systems that need to know more about each derive from it.
struct Particle {
    virtual ~Particle() = default;
    double x = 0;
    double y = 0;
    double scale = 1;
    double rotation = 0;
    Color color = 0xFFFFFF;
    double alpha = 1;
    double currentTime = 0;
    double totalTime = 1; ///< in seconds; the particle is gone when its time is over
};

/// Sends out particles while it is on a clock. Subclasses say what a particle is, how it begins and how it moves.
/// All particles are made before the first one flies.
class ParticleSystem : public DisplayObject, public Animated {
public:
    /// All particles are gone and none will follow.
    static constexpr EventType COMPLETE{"complete"};

    ParticleSystem(Ref<Texture> texture, double emissionRate, int capacity, Blend blend = {});
    void postConstruct() override { setCapacity(_wantedCapacity); }

    /// Emits for so many seconds.
    void start(double seconds = std::numeric_limits<double>::infinity());
    /// Those that fly go on to their end, unless `clear` takes them away at once.
    void stop(bool clear = false);
    void clear() { _alive = 0; }
    int particles() const { return _alive; }

    double emitterX() const { return _emitterX; }
    double emitterY() const { return _emitterY; }
    virtual void setEmitterX(double x) { _emitterX = x; }
    virtual void setEmitterY(double y) { _emitterY = y; }

    int capacity() const { return static_cast<int>(_particles.size()); }
    static constexpr int largestCapacity = 8192;
    void setCapacity(int capacity);
    double emissionRate() const { return _emissionRate; }
    void setEmissionRate(double particlesPerSecond) { _emissionRate = particlesPerSecond; }
    const Ref<Texture>& texture() const { return _texture; }
    void setTexture(Ref<Texture> texture) { _texture = std::move(texture); }
    Blend blend() const { return _blend; }
    void setBlend(Blend blend) { _blend = blend; }

    void advanceTime(double seconds) override;
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

protected:
    virtual std::unique_ptr<Particle> createParticle() { return std::make_unique<Particle>(); }
    virtual void initParticle(Particle& particle) = 0;
    virtual void advanceParticle(Particle& particle, double seconds) = 0;
    std::optional<Rectangle> ownBounds() const override { return std::nullopt; }

private:
    Ref<Texture> _texture;
    std::vector<std::unique_ptr<Particle>> _particles; ///< the first _alive of them fly
    int _alive = 0;
    int _wantedCapacity;
    double _emissionRate;
    double _emissionTime = 0;
    double _frameTime = 0;
    double _emitterX = 0;
    double _emitterY = 0;
    Blend _blend;
};

/// A blend factor by its OpenGL code, as particle files have it. Throws std::invalid_argument for any other number.
Blend particleBlend(int source, int destination);

} // namespace zumo
