#pragma once

#include "runtime/display/ParticleSystem.h"
#include "runtime/motion/Motion.h"

#include <array>
#include <random>

namespace zumo {

/// An effect as a particle designer saves it: an XML document of numbers. Lengths are in units, times in seconds,
/// angles in radians.
///
/// Its emitter leaves a trail: particles begin anywhere between its last place and its present one.
struct ParticleConfig {
    using Rgba = std::array<double, 4>; ///< each from 0 to 1

    /// A number and how far it may be off, either way.
    struct Range {
        double value = 0;
        double variance = 0;
    };

    /// Throws DataError that begins with `name`.
    static ParticleConfig parse(std::string_view xml, std::string_view name);

    bool radial = false; ///< particles circle the emitter instead of flying away
    int maxNumParticles = 0;
    Range lifespan{1, 0}, startSize, endSize, startRotation, endRotation;
    double emitterXVariance = 0, emitterYVariance = 0;
    Range emitAngle, speed, radialAcceleration, tangentialAcceleration;
    double gravityX = 0, gravityY = 0;
    Range maxRadius, rotatePerSecond;
    double minRadius = 0;
    Rgba startColor{}, startColorVariance{}, endColor{}, endColorVariance{};
    Blend blend;
};

class PDParticleSystem_2 : public ParticleSystem {
public:
    PDParticleSystem_2(const ParticleConfig& config, Ref<Texture> texture);

    void setEmitterX(double x) override;
    void setEmitterY(double y) override;

    /// May be changed while it plays. The rate and the room for particles follow after applyConfig().
    ParticleConfig config;
    void applyConfig();

protected:
    std::unique_ptr<Particle> createParticle() override;
    void initParticle(Particle& particle) override;
    void advanceParticle(Particle& particle, double seconds) override;

private:
    double spread(double variance) { return variance * _spread(_random); }
    double drawn(const ParticleConfig::Range& range) { return range.value + spread(range.variance); }
    /// A place between the emitter's last and its present one.
    Point onTrail();

    Point _lastEmitter;
    std::minstd_rand _random{std::random_device{}()};
    std::uniform_real_distribution<double> _spread{-1, 1};
};

/// Sends the emitter round a rectangle, again and again, until the motion is stopped or its owner is gone.
Ref<Motion> emitAlongBorder(Object* owner, PDParticleSystem_2& sparks, double width, double height, Clock& clock);

} // namespace zumo
