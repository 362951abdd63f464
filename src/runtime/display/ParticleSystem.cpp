/*
 * Keeps a pool of ready particles and moves, emits and draws those at its front. advanceTime()
 * first ages the living, then lets new ones start in the slots behind them, and at last tells
 * whether all is over. What a particle does is up to the subclass: initParticle() must reset a
 * slot that may have been used before, currentTime included, and advanceParticle() must let
 * currentTime grow, as nothing here does.
 */
#include "runtime/display/ParticleSystem.h"

#include <stdexcept>

namespace zumo {

// The pool is not made here, since a virtual createParticle() would not reach the subclass during
// construction; postConstruct() does it.
ParticleSystem::ParticleSystem(Ref<Texture> texture, double emissionRate, int capacity, Blend blend)
    : _texture(std::move(texture)), _wantedCapacity(capacity), _emissionRate(emissionRate), _blend(blend) {}

void ParticleSystem::setCapacity(int capacity) {
    _particles.resize(std::size_t(std::clamp(capacity, 0, largestCapacity)));
    for (auto& particle : _particles)
        if (!particle) particle = createParticle();
    _alive = std::min(_alive, this->capacity());
}

void ParticleSystem::start(double seconds) {
    _emissionTime = seconds;
    _frameTime = 0;
}

void ParticleSystem::stop(bool clear) {
    _emissionTime = 0;
    if (clear) this->clear();
}

void ParticleSystem::advanceTime(double seconds) {
    Turn turn;
    Ref<ParticleSystem> keep(this);
    // Taken before the step, so that a system at rest does not dispatch COMPLETE again on every
    // call.
    bool busy = _alive > 0 || _emissionTime > 0;
    for (int i = 0; i < _alive;) {
        Particle& particle = *_particles[std::size_t(i)];
        if (particle.currentTime < particle.totalTime) advanceParticle(particle, seconds);
        if (particle.currentTime < particle.totalTime)
            ++i;
        else
            std::swap(_particles[std::size_t(i)], _particles[std::size_t(--_alive)]);
    }

    if (_emissionTime > 0 && _emissionRate > 0) {
        double interval = 1 / _emissionRate;
        // At 10 particles a second, a first step of 0.25 s gives three, already 0.25, 0.15 and
        // 0.05 s old. The -0.05 left over delays the next. When the pool is full a birth is
        // dropped, not put off.
        _frameTime += std::min(seconds, _emissionTime);
        // Those born within the frame have already flown for the rest of it.
        while (_frameTime > 0) {
            if (_alive < capacity()) {
                Particle& particle = *_particles[std::size_t(_alive)];
                initParticle(particle);
                if (particle.totalTime > 0) {
                    advanceParticle(particle, _frameTime);
                    if (particle.currentTime < particle.totalTime) ++_alive;
                }
            }
            _frameTime -= interval;
        }
        _emissionTime = std::max(0.0, _emissionTime - seconds);
    }
    if (busy && _alive == 0 && !(_emissionTime > 0) && hasListener(COMPLETE)) dispatch(COMPLETE);
}

void ParticleSystem::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    if (_alive == 0) return;
    double width = _texture->width(), height = _texture->height();
    for (int i = 0; i < _alive; ++i) {
        const Particle& particle = *_particles[std::size_t(i)];
        double sine = particle.rotation == 0 ? 0 : std::sin(particle.rotation) * particle.scale;
        // Scale is multiplied in here, and an unturned particle needs neither sine nor cosine.
        double cosine = particle.rotation == 0 ? particle.scale : std::cos(particle.rotation) * particle.scale;
        Matrix place{cosine, sine, -sine, cosine, particle.x, particle.y};
        batch.add(*_texture, toScreen * place, {-width / 2, -height / 2, width, height},
                  packColor(particle.color, alpha * particle.alpha), true, _blend);
    }
}

Blend particleBlend(int source, int destination) {
    auto factor = [](int code) {
        if (code != 0 && code != 1 && (code < 768 || code > 775))
            throw std::invalid_argument(fmt::format("unsupported blending function: {}", code));
        return static_cast<std::uint32_t>(code);
    };
    // Our colours are multiplied by their alpha already.
    return {factor(source) == 770 ? 1 : factor(source), factor(destination)};
}

} // namespace zumo
