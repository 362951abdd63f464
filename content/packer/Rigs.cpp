#include "content/packer/Art.h"
#include "runtime/core/Json.h"

#include <cmath>

namespace zumo::packer {

namespace {
constexpr double rigScale = 0.589; ///< the client's SPRITER_SCALE: positions are multiplied by it, pictures are not

/// One moment of a part. Positions in design units, y down, angles in degrees.
struct Pose {
    int time;
    double x = 0, y = 0, angle = 0, scale = 1, scaleY = 0, alpha = 1;
};
struct Part {
    int file;
    std::vector<Pose> poses;
};

/// The JSON form of a skeletal file with one animation whose parts move without bones.
Value rig(const std::vector<std::string>& files, const std::string& name, int length, const std::vector<Part>& parts) {
    auto folder = Value::list();
    for (auto& file : files) folder.push(Value::record({{"name", file + ".png"}, {"width", 164}, {"height", 164}}));
    auto timelines = Value::list();
    std::set<int> times{0};
    for (auto& part : parts)
        for (auto& pose : part.poses) times.insert(pose.time);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        auto keys = Value::list();
        for (auto& pose : parts[i].poses) {
            const double tall = pose.scaleY == 0 ? pose.scale : pose.scaleY;
            keys.push(Value::record({{"id", keys.size()},
                                     {"time", pose.time},
                                     {"spin", 0},
                                     {"object", Value::record({{"folder", 0},
                                                               {"file", parts[i].file},
                                                               {"pivot_x", 0.5},
                                                               {"pivot_y", 0.5},
                                                               {"x", pose.x / rigScale},
                                                               {"y", -pose.y / rigScale},
                                                               {"angle", -pose.angle},
                                                               {"scale_x", pose.scale},
                                                               {"scale_y", tall},
                                                               {"a", pose.alpha}})}}));
        }
        timelines.push(Value::record({{"id", i}, {"name", fmt::format("part{}", i)}, {"key", keys}}));
    }
    auto moments = Value::list();
    for (int time : times) {
        auto refs = Value::list();
        for (std::size_t i = 0; i < parts.size(); ++i) {
            int key = 0;
            while (key + 1 < static_cast<int>(parts[i].poses.size()) &&
                   parts[i].poses[static_cast<std::size_t>(key) + 1].time <= time)
                ++key;
            refs.push(Value::record({{"id", i}, {"timeline", i}, {"key", key}}));
        }
        moments.push(Value::record({{"id", moments.size()}, {"time", time}, {"object_ref", refs}}));
    }
    const auto animation = Value::record({{"name", name},
                                          {"length", length},
                                          {"looping", "false"},
                                          {"mainline", Value::record({{"key", moments}})},
                                          {"timeline", timelines}});
    return Value::record({{"folder", Value::list({Value::record({{"name", ""}, {"file", folder}})})},
                          {"entity", Value::list({Value::record({{"animation", Value::list({animation})}})})}});
}
} // namespace

void makeRigs(Product& product) {
    const auto leave = [&](const std::string& name, const Value& value) {
        product.asset("rig_" + name, "rigs/" + name + ".json", "scml", Priority::onDemand, bytesOf(toJson(value)));
    };
    // The first file stands for the symbol's own picture, which the client puts in its place.
    const double c = 82;
    leave("pulse", rig({"symbol"}, "pulse", 1200,
                       {{0,
                         {{0, c, c},
                          {200, c, c, 0, 1.14},
                          {400, c, c, 0, 0.96},
                          {600, c, c, 0, 1.1},
                          {900, c, c, 0, 1},
                          {1200, c, c}}}}));
    leave("win", rig({"coin_0001"}, "win", 600, {{0, {{0, 0, 0, 0, 0.2}, {600, 0, -60, 0, 1, 0, 0}}}}));
    leave("sparkle", rig({"circle"}, "sparkle", 600, {{0, {{0, 0, 0, 0, 0.2}, {600, 0, 0, 0, 1, 0, 0}}}}));
    product.notes.edit("params").set("win_anim_scml_id", "rig_win");
    product.notes.edit("params").set("win_sparkle", "rig_sparkle");
}

} // namespace zumo::packer
