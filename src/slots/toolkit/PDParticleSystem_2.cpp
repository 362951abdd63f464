/*
 * Reads a particle design from XML, runs particles by it, and can carry the emitter round a
 * rectangle. parse() fills a ParticleConfig, from which the system derives its emission rate.
 * initParticle() draws the start values and the change per second for each particle, and
 * advanceParticle() applies those changes step by step. The emitter setters remember the position
 * before the move, and onTrail() spreads particles between that and the present one.
 */
#include "slots/toolkit/PDParticleSystem_2.h"

#include "runtime/core/Json.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"

#include <pugixml.hpp>

#include <numbers>

namespace zumo {

namespace {

// start, velocity and the two accelerations serve the mode with gravity, radius and orbit the
// radial one. initParticle() fills both sets whatever the mode is.
struct DesignerParticle final : Particle {
    ParticleConfig::Rgba rgba{}, rgbaPerSecond{};
    Point start, velocity;
    double radialAcceleration = 0, tangentialAcceleration = 0;
    double radius = 0, radiusPerSecond = 0;
    double orbit = 0, orbitPerSecond = 0;
    double rotationPerSecond = 0, scalePerSecond = 0;
};

constexpr double radians = std::numbers::pi / 180;
// The lifespan is a divisor in the emission rate, so it must not be 0.
constexpr double shortestLife = 0.01;

/// Designers do not agree on the case of a few letters.
class Reader {
public:
    explicit Reader(const pugi::xml_node& root) : _root(root) {}
    double operator()(const char* element, const char* attribute = "value", double factor = 1) const {
        // The first child whose name fits is taken. An element or attribute that is missing gives
        // 0, so an incomplete design still loads.
        for (auto& child : _root.children())
            if (sameLetters(child.name(), element)) return child.attribute(attribute).as_double() * factor;
        return 0;
    }
    ParticleConfig::Range range(const char* value, const char* variance, double factor = 1) const {
        return {(*this)(value, "value", factor), (*this)(variance, "value", factor)};
    }
    ParticleConfig::Rgba color(const char* element) const {
        return {(*this)(element, "red"), (*this)(element, "green"), (*this)(element, "blue"),
                (*this)(element, "alpha")};
    }

private:
    static bool sameLetters(std::string_view a, std::string_view b) {
        // Only the letters A to Z are folded, which is enough for "FinishParticleSize" to match
        // "finishParticleSize".
        auto low = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
        return std::ranges::equal(a, b, {}, low, low);
    }
    pugi::xml_node _root;
};

} // namespace

// Throws DataError, with the given name in the message, for XML that cannot be parsed and for
// blend factors that are refused.
ParticleConfig ParticleConfig::parse(std::string_view xml, std::string_view name) {
    pugi::xml_document document;
    auto result = document.load_buffer(xml.data(), xml.size());
    if (!result) throw DataError(fmt::format("{}:{}: {}", name, result.offset, result.description()));
    Reader read(document.document_element());

    ParticleConfig config;
    // Only 1 means radial; any other number, or none, gives the mode with gravity.
    config.radial = static_cast<int>(read("emitterType")) == 1;
    config.maxNumParticles = static_cast<int>(std::clamp(read("maxParticles"), 0.0, 8192.0));
    config.lifespan = read.range("particleLifespan", "particleLifespanVariance");
    // Only the middle value is raised. The variance can still bring a single particle's life to 0
    // or below, which initParticle() deals with.
    config.lifespan.value = std::max(config.lifespan.value, shortestLife);
    config.startSize = read.range("startParticleSize", "startParticleSizeVariance");
    config.endSize = read.range("finishParticleSize", "finishParticleSizeVariance");
    // Designs give angles in degrees, while the particles reckon in radians: 90 becomes about
    // 1.57.
    config.startRotation = read.range("rotationStart", "rotationStartVariance", radians);
    config.endRotation = read.range("rotationEnd", "rotationEndVariance", radians);
    config.emitterXVariance = read("sourcePositionVariance", "x");
    config.emitterYVariance = read("sourcePositionVariance", "y");
    config.emitAngle = read.range("angle", "angleVariance", radians);
    config.speed = read.range("speed", "speedVariance");
    config.radialAcceleration = read.range("radialAcceleration", "radialAccelVariance");
    config.tangentialAcceleration = read.range("tangentialAcceleration", "tangentialAccelVariance");
    config.gravityX = read("gravity", "x");
    config.gravityY = read("gravity", "y");
    config.maxRadius = read.range("maxRadius", "maxRadiusVariance");
    config.minRadius = read("minRadius");
    config.rotatePerSecond = read.range("rotatePerSecond", "rotatePerSecondVariance", radians);
    config.startColor = read.color("startColor");
    config.startColorVariance = read.color("startColorVariance");
    config.endColor = read.color("finishColor");
    config.endColorVariance = read.color("finishColorVariance");
    try {
        config.blend =
            particleBlend(static_cast<int>(read("blendFuncSource")), static_cast<int>(read("blendFuncDestination")));
    } catch (const std::invalid_argument& error) {
        // Turned into the error that broken XML gives too, so that callers have one kind to catch.
        throw DataError(fmt::format("{}: {}", name, error.what()));
    }
    return config;
}

// The rate replaces particles as fast as they die: 300 particles that live 2 seconds need 150 a
// second. The lifespan must be above 0 here, which parse() sees to.
PDParticleSystem_2::PDParticleSystem_2(const ParticleConfig& config, Ref<Texture> texture)
    : ParticleSystem(std::move(texture), config.maxNumParticles / config.lifespan.value, config.maxNumParticles,
                     config.blend),
      config(config) {}

// Has to be called after config was changed, since capacity, rate and blend are otherwise those
// set before.
void PDParticleSystem_2::applyConfig() {
    config.lifespan.value = std::max(config.lifespan.value, shortestLife);
    setCapacity(config.maxNumParticles);
    // Read back so that the rate goes by the capacity that the system really has.
    config.maxNumParticles = capacity();
    setEmissionRate(config.maxNumParticles / config.lifespan.value);
    setBlend(config.blend);
}

void PDParticleSystem_2::setEmitterX(double x) {
    // Must be read before the base class takes the new position. Each axis is remembered on its
    // own.
    _lastEmitter.x = emitterX();
    ParticleSystem::setEmitterX(x);
}

void PDParticleSystem_2::setEmitterY(double y) {
    _lastEmitter.y = emitterY();
    ParticleSystem::setEmitterY(y);
}

Point PDParticleSystem_2::onTrail() {
    // A draw of -1 gives the last position and 1 the present one. With 100 and 200, a draw of 0.5
    // gives 100 + 100 * 0.75 = 175. The two axes are drawn separately, so after a slanting move
    // the points fill the rectangle between both positions.
    auto between = [&](double last, double now) { return last + (now - last) * (_spread(_random) + 1) / 2; };
    return {between(_lastEmitter.x, emitterX()), between(_lastEmitter.y, emitterY())};
}

std::unique_ptr<Particle> PDParticleSystem_2::createParticle() { return std::make_unique<DesignerParticle>(); }

void PDParticleSystem_2::initParticle(Particle& base) {
    // Holds because createParticle() makes nothing but this type.
    auto& p = static_cast<DesignerParticle&>(base);
    double life = drawn(config.lifespan);
    p.currentTime = 0;
    p.totalTime = std::max(life, 0.0);
    // Everything below divides by life, so a particle without any is left with a total time of 0.
    if (life <= 0) return;

    Point begin = onTrail();
    p.x = begin.x + spread(config.emitterXVariance);
    p.y = begin.y + spread(config.emitterYVariance);
    // The emitter's present place, not the drawn one, is the centre from which the radial and
    // tangential accelerations are reckoned.
    p.start = {emitterX(), emitterY()};
    double angle = drawn(config.emitAngle), speed = drawn(config.speed);
    p.velocity = {speed * std::cos(angle), speed * std::sin(angle)};
    p.radialAcceleration = drawn(config.radialAcceleration);
    p.tangentialAcceleration = drawn(config.tangentialAcceleration);
    p.radius = drawn(config.maxRadius);
    // The pace comes from the middle value, not from the radius just drawn. With 100 down to 20 in
    // 2 seconds it is -40 a second, so a particle that starts at 80 is at 20 after 1.5 seconds.
    p.radiusPerSecond = (config.minRadius - config.maxRadius.value) / life;
    p.orbit = drawn(config.emitAngle);
    p.orbitPerSecond = drawn(config.rotatePerSecond);

    double width = std::max(texture()->width(), 1.0);
    double startSize = std::max(drawn(config.startSize), 0.1), endSize = std::max(drawn(config.endSize), 0.1);
    // Sizes are widths in the design but scales on the screen. With a texture 32 wide, 16 growing
    // to 48 in 2 seconds starts at scale 0.5 and gains 0.5 a second. The lower limits keep the
    // divisor from being 0 and the particle from vanishing.
    p.scale = startSize / width;
    p.scalePerSecond = (endSize - startSize) / life / width;
    p.rotation = drawn(config.startRotation);
    p.rotationPerSecond = (drawn(config.endRotation) - p.rotation) / life;
    for (std::size_t i = 0; i < p.rgba.size(); ++i) {
        p.rgba[i] = config.startColor[i] + spread(config.startColorVariance[i]);
        // Reckoned from the start value that was really drawn, so the channel arrives at its drawn
        // end just as the life is over.
        p.rgbaPerSecond[i] = (config.endColor[i] + spread(config.endColorVariance[i]) - p.rgba[i]) / life;
    }
}

void PDParticleSystem_2::advanceParticle(Particle& base, double seconds) {
    auto& p = static_cast<DesignerParticle&>(base);
    // The last step is cut to the life that is left, so nothing runs past its end value. At 0.9 of
    // 1 second, a step of 0.25 counts as 0.1.
    double dt = std::min(seconds, p.totalTime - p.currentTime);
    p.currentTime += dt;

    if (config.radial) {
        p.orbit += p.orbitPerSecond * dt;
        p.radius += p.radiusPerSecond * dt;
        // The centre is taken anew at each step, so in this mode living particles follow the
        // emitter.
        Point center = onTrail();
        p.x = center.x - std::cos(p.orbit) * p.radius;
        p.y = center.y - std::sin(p.orbit) * p.radius;
        // Ends the life early once the particle has come closer than the smallest radius.
        if (p.radius < config.minRadius) p.currentTime = p.totalTime;
    } else {
        Point away{p.x - p.start.x, p.y - p.start.y};
        // A direction of length 1 away from the start. The limit prevents a division by 0 for a
        // particle still at the centre, which then feels gravity alone.
        Point out = away * (1 / std::max(away.length(), 0.01));
        // The tangential part is the outward direction turned by a quarter: for (1, 0) it acts
        // along (0, 1).
        Point push{config.gravityX + out.x * p.radialAcceleration - out.y * p.tangentialAcceleration,
                   config.gravityY + out.y * p.radialAcceleration + out.x * p.tangentialAcceleration};
        p.velocity = p.velocity + push * dt;
        p.x += p.velocity.x * dt;
        p.y += p.velocity.y * dt;
    }
    p.scale += p.scalePerSecond * dt;
    p.rotation += p.rotationPerSecond * dt;
    std::array<std::uint32_t, 3> shown{};
    // The running values are not limited, only the shown ones. A channel that starts above 1
    // therefore stays full until it has really fallen below 1.
    for (std::size_t i = 0; i < p.rgba.size(); ++i) p.rgba[i] += p.rgbaPerSecond[i] * dt;
    for (std::size_t i = 0; i < shown.size(); ++i)
        shown[i] = static_cast<std::uint32_t>(std::clamp(p.rgba[i], 0.0, 1.0) * 255);
    // Packed as 0xRRGGBB: 1, 0.5 and 0 become 255, 127 and 0, which is 0xFF7F00.
    p.color = shown[0] << 16 | shown[1] << 8 | shown[2];
    p.alpha = std::clamp(p.rgba[3], 0.0, 1.0);
}

// Each side moves one coordinate and leaves the other alone, so the emitter should stand at 0, 0
// when the first lap begins. Later laps start there because the fourth side ends there.
Ref<Motion> emitAlongBorder(Object* owner, PDParticleSystem_2& sparks, double width, double height, Clock& clock) {
    constexpr double pace = 2000; // units a second, on every side
    auto path = make<Timeline>(owner);
    auto side = [&](auto get, auto set, double to, double length) {
        // The time grows with the length, which keeps the speed even: 400 by 200 takes 0.2, 0.1,
        // 0.2 and 0.1 seconds, 0.6 for a lap.
        path->then(tween(owner, &sparks, length / pace, ease::linear).property(get, set, to));
    };
    using P = PDParticleSystem_2;
    side(&P::emitterX, &P::setEmitterX, width, width);
    side(&P::emitterY, &P::setEmitterY, height, height);
    side(&P::emitterX, &P::setEmitterX, 0, width);
    side(&P::emitterY, &P::setEmitterY, 0, height);
    path->setRepeat(Motion::forever);
    path->start(clock);
    return path;
}

} // namespace zumo
