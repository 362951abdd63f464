/*
 * Reads a rig, as a ready record or as XML text, into flat lists of files and animations that the
 * player can index without further checks. XML is first turned into records of the same shape, so
 * that one Reader serves both forms; a record first gets the keys filled in that its export left
 * empty. The Reader takes the files before the entities, and within an animation the timelines
 * before the main keys, because each step checks its indices against what was read earlier. A
 * broken reference ends in a DataError that names the rig.
 */
#include "spriter/Rig.h"

#include "runtime/core/Json.h"

#include <pugixml.hpp>

#include <numbers>

namespace zumo::spriter {

// Moves this pose the given share of the way to the target; the spin says which way round. From
// 350 to 10 with spin 1 the target becomes 370, and half the way is 360. From 10 to 350 with spin
// -1 it becomes -10, and half the way is 0. With spin 0 the plain difference counts.
void Transform::transformLerp(const Transform& target, double share, int spin) {
    double to = target.angle;
    if (spin > 0 && angle > to) to += 360;
    if (spin < 0 && angle < to) to -= 360;
    x += (target.x - x) * share;
    y += (target.y - y) * share;
    angle += (to - angle) * share;
    scaleX += (target.scaleX - scaleX) * share;
    scaleY += (target.scaleY - scaleY) * share;
}

void Transform::applyParentTransform(const Transform& parent) {
    double radians = parent.angle * std::numbers::pi / 180;
    double sine = std::sin(radians), cosine = std::cos(radians);
    // The parent's scale comes first, then its turn, then its place. A child at (10, 0) under a
    // parent at (100, 0) with angle 90 and scale 2 lands at (100, 20). The scaled values are kept
    // apart, because x is overwritten before y is worked out.
    double fromX = x * parent.scaleX, fromY = y * parent.scaleY;
    x = fromX * cosine - fromY * sine + parent.x;
    y = fromX * sine + fromY * cosine + parent.y;
    angle += parent.angle;
    scaleX *= parent.scaleX;
    scaleY *= parent.scaleY;
}

namespace {

/// Elements as records: attributes are texts, children lists under their tags. The two forms then read alike.
/// Nothing in a rig lies deeper than a handful of levels.
Value recordOf(const pugi::xml_node& element, int levels = 10) {
    Value record = Value::record();
    for (auto& attribute : element.attributes()) record.set(attribute.name(), attribute.value());
    for (auto& child : element.children()) {
        // Text and comments between the elements are skipped. Elements nested beyond the limit are
        // dropped without an error.
        if (child.type() != pugi::node_element || levels == 0) continue;
        auto& same = record.edit(child.name());
        // The first child of a tag starts the list, and would replace an attribute of the same
        // name.
        if (!same.isList()) same = Value::list();
        same.push(recordOf(child, levels - 1));
    }
    return record;
}

/// One thing may stand alone instead of in a list.
std::vector<Value> each(const Value& value) {
    // Anything that is neither list nor record, such as a missing entry, gives no items, so
    // callers can loop without asking first.
    if (value.isList()) return value.items();
    return value.isRecord() ? std::vector<Value>{value} : std::vector<Value>{};
}
Value one(const Value& value) { return value.isList() ? value[0] : value; }

unsigned milliseconds(const Value& value) {
    // Negative times become 0. The upper limit keeps each time within an int, to which Animation
    // converts it.
    return static_cast<unsigned>(std::clamp<std::int64_t>(whole(value), 0, 1'000'000'000));
}

class Reader {
public:
    // The name is only viewed, so it must live as long as the reader does.
    Reader(ScmlData& rig, std::string_view name) : _rig(rig), _name(name) {}

    void read(const Value& document, bool everyEntity) {
        for (auto& folder : each(document["folder"])) {
            // Files of all folders lie in one list. Folders with 3 and 2 files give the starts 0
            // and 3, and the mark after the loop adds 5.
            _folders.push_back(static_cast<int>(_rig.files.size()));
            auto files = each(folder["file"]);
            for (auto& file : files)
                _rig.files.push_back({text(file["name"]), static_cast<int>(_folders.size()) - 1, &file == &files[0]});
        }
        // The closing mark gives the last folder an end too; fileOf subtracts neighbouring starts
        // to learn how many files a folder has.
        _folders.push_back(static_cast<int>(_rig.files.size()));

        for (auto& entity : each(document["entity"])) {
            for (auto& animation : each(entity["animation"])) _rig.animations.push_back(animationOf(animation));
            if (!everyEntity) break;
        }
    }

private:
    [[noreturn]] void fail(std::string_view what) const { throw DataError(fmt::format("{}: {}", _name, what)); }

    template<class... A>
    int checked(const Value& index, std::size_t size, fmt::format_string<A...> what, A&&... names) const {
        // Compared in 64 bits before it is narrowed, so that a huge number cannot wrap round into
        // the valid range.
        auto at = whole(index);
        if (at < 0 || at >= static_cast<std::int64_t>(size))
            fail(fmt::format("there is no {} {}", fmt::format(what, std::forward<A>(names)...), at));
        return static_cast<int>(at);
    }

    // With the starts 0, 3 and 5, file 1 of folder 1 is number 4 in the common list, while file 2
    // there is refused. The closing mark is no folder, hence the size less one.
    int fileOf(const Value& object) const {
        int folder = checked(object["folder"], _folders.size() - 1, "folder");
        int files = _folders[folder + 1] - _folders[folder];
        return _folders[folder] + checked(object["file"], files, "file in folder {},", folder);
    }

    Timeline timelineOf(const Value& source) const {
        Timeline timeline;
        timeline.name = text(source["name"]);
        for (auto& entry : each(source["key"])) {
            Key key;
            key.time = milliseconds(entry["time"]);
            // A key that names no spin turns towards higher angles.
            key.spin = present(entry["spin"]) ? static_cast<int>(whole(entry["spin"])) : 1;
            auto object = one(entry["object"]);
            if (object.isRecord()) {
                key.file = fileOf(object);
                key.pivotX = number(object["pivot_x"], 0);
                key.pivotY = present(object["pivot_y"]) ? number(object["pivot_y"], 1) : 1;
            } else {
                // A key without an object makes the whole timeline one of bones, and its pose is
                // then read from the bone entry.
                timeline.isBone = true;
                object = one(entry["bone"]);
            }
            auto real = [&](std::string_view name, double otherwise) {
                return present(object[name]) ? number(object[name], otherwise) : otherwise;
            };
            key.pose = {real("x", 0), real("y", 0), real("angle", 0), real("scale_x", 1), real("scale_y", 1)};
            key.alpha = real("a", 1);
            // Only the arrival of a next key can mark the one before it, so the last key is not
            // marked here. Animation::poseOf relies on that when it reaches for the key after a
            // moving one. A change of alpha alone does not count as movement.
            if (!timeline.keys.empty()) timeline.keys.back().moves = timeline.keys.back().pose != key.pose;
            timeline.keys.push_back(key);
        }
        return timeline;
    }

    // Reads the bones when `bones` is null, otherwise the pictures that hang on them. The
    // timelines of the animation must be complete by then, as both indices are checked against
    // them.
    std::vector<MainKey::Reference> referencesOf(const Value& list, const AnimationData& animation,
                                                 const std::vector<MainKey::Reference>* bones) const {
        std::vector<MainKey::Reference> references;
        for (auto& entry : each(list)) {
            MainKey::Reference reference{};
            reference.timeline = checked(entry["timeline"], animation.timelines.size(), "timeline");
            auto& keys = animation.timelines[reference.timeline].keys;
            // A picture without a key was drawn out of the animation. A bone must be there: others count on its place.
            if (auto key = whole(entry["key"]); bones && (key < 0 || key >= std::ssize(keys))) continue;
            reference.key = checked(entry["key"], keys.size(), "key");
            // A bone stands on those before it, a picture on any.
            auto& parents = bones ? *bones : references;
            reference.parent = -1;
            // A missing parent or -1 means none. For a bone the list holds only those read so far,
            // so a reference to itself or to a later bone is refused, and the player can pose them
            // in order.
            if (present(entry["parent"]) && whole(entry["parent"]) != -1)
                reference.parent = checked(entry["parent"], parents.size(), "parent bone");
            references.push_back(reference);
        }
        return references;
    }

    AnimationData animationOf(const Value& source) const {
        AnimationData animation;
        animation.name = text(source["name"]);
        animation.totalTime = milliseconds(source["length"]);
        // Without the attribute an animation loops; with it, only the text "true" makes it loop.
        animation.loop = !source.has("looping") || source["looping"] == Value("true");
        for (auto& timeline : each(source["timeline"])) animation.timelines.push_back(timelineOf(timeline));
        for (auto& entry : each(one(source["mainline"])["key"])) {
            MainKey key;
            key.time = milliseconds(entry["time"]);
            key.bones = referencesOf(entry["bone_ref"], animation, nullptr);
            // The bones of this key must be read first, since the parents of the pictures are
            // checked against them.
            key.objects = referencesOf(entry["object_ref"], animation, &key.bones);
            animation.mainKeys.push_back(std::move(key));
        }
        // When the last main key stands at 500 and the length is 800, a copy of it is put at 800.
        // The run then has a key at its very end, where Animation::end comes to rest.
        if (!animation.mainKeys.empty() && animation.mainKeys.back().time < animation.totalTime) {
            animation.mainKeys.push_back(animation.mainKeys.back());
            animation.mainKeys.back().time = animation.totalTime;
        }
        return animation;
    }

    ScmlData& _rig;
    std::string_view _name;
    std::vector<int> _folders; ///< where the files of each begin
};

// The last key at or before the time, or the first when the time lies before them all: keys at 0,
// 300 and 800 give index 1 for 400. They must be in rising order and not empty, as the size less
// one would wrap round.
std::size_t keyInForce(const std::vector<Value>& keys, std::int64_t time) {
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (whole(keys[i]["time"]) == time) return i;
        if (whole(keys[i]["time"]) > time) return i > 0 ? i - 1 : 0;
    }
    return keys.size() - 1;
}

} // namespace

ScmlData::ScmlData(const Value& document, std::string_view name) {
    if (document.isRecord()) {
        Value whole = document;
        restoreScmlTimelines(whole);
        // A record yields the animations of its first entity only, XML those of all its entities.
        Reader(*this, name).read(whole, false);
        return;
    }
    pugi::xml_document xml;
    auto& source = document.asText();
    auto result = xml.load_buffer(source.data(), source.size());
    // Text that parses but has no root element is refused as well.
    if (!result || !xml.document_element())
        throw DataError(fmt::format("{}:{}: {}", name, result.offset, result.description()));
    Reader(*this, name).read(recordOf(xml.document_element()), true);
}

// Fills in the keys that the export left as empty records and points each main key at the right
// one. Documents without scon_version pass unchanged.
void restoreScmlTimelines(Value& document) {
    if (!document.has("scon_version") || truthy(document["restored"])) return;
    // Works on a clone, so that others who hold the same document do not see it change. The local
    // values below are handles into this clone, and what is set through them lands in it.
    document = document.clone();
    Value animation = one(one(document["entity"])["animation"]);

    std::map<std::int64_t, Value> keysOf;
    for (auto& timeline : each(animation["timeline"])) {
        Value keys = timeline["key"];
        keysOf.emplace(whole(timeline["id"]), keys);
        // An empty key becomes a copy of the one before, a millisecond later: after a key at 100,
        // two empty ones get 101 and 102. It starts at 1, because the first key has none to copy.
        for (std::size_t i = 1; i < keys.size(); ++i) {
            if (!keys[i].isRecord() || !keys[i].empty()) continue;
            Value key = keys[i - 1].clone();
            key.set("id", i);
            key.set("time", whole(key["time"]) + 1);
            keys.edit(i) = key;
        }
    }

    for (auto& mainKey : each(one(animation["mainline"])["key"])) {
        auto time = whole(mainKey["time"]);
        auto references = each(mainKey["object_ref"]);
        for (std::size_t i = 0; i < references.size(); ++i) {
            auto& keys = keysOf[whole(references[i]["timeline"])].items();
            // This must follow the filling above, as the search needs the time of every key. For a
            // main key at 102, the example there gives index 2.
            if (!keys.empty()) references[i].set("key", keyInForce(keys, time));
            references[i].set("id", i);
            references[i].set("z_index", i);
        }
    }
    // The mark makes a second pass return at once, so filled keys are not worked over again.
    document.set("restored", 1);
}

} // namespace zumo::spriter
