#pragma once

#include "runtime/core/Object.h"
#include "runtime/core/Value.h"

#include <string>
#include <vector>

namespace zumo::spriter {

/// Where a bone or a picture stands: y points up, angles are degrees counter-clockwise.
struct Transform {
    double x = 0;
    double y = 0;
    double angle = 0;
    double scaleX = 1;
    double scaleY = 1;

    /// Goes part of the way to the target, turning in the direction of `spin`: above 0 counter-clockwise.
    void transformLerp(const Transform& target, double share, int spin);
    /// From the parent's space into the one that the parent stands in.
    void applyParentTransform(const Transform& parent);
    bool operator==(const Transform&) const = default;
};

/// How a bone or picture stands at one time.
struct Key {
    unsigned time = 0; ///< in milliseconds, as all times of a rig
    int spin = 1;      ///< on the way to the next key
    int file = 0;      ///< which of the rig's files is shown
    double pivotX = 0; ///< in parts of the picture's size, from the left
    double pivotY = 1; ///< and from the bottom
    double alpha = 1;
    Transform pose;
    bool moves = false; ///< the next key's pose is another
};

/// The keys of one bone or of one picture.
struct Timeline {
    std::string name;
    bool isBone = false;
    std::vector<Key> keys;
};

/// What stands where in the skeleton, from one time on: the key in force of each bone and picture, parents first.
struct MainKey {
    struct Reference {
        int timeline;
        int key;
        int parent; ///< which of the bones; -1 for none
    };
    unsigned time = 0;
    std::vector<Reference> bones;
    std::vector<Reference> objects; ///< from back to front
};

struct AnimationData {
    std::string name;
    unsigned totalTime = 0;
    bool loop = true;
    std::vector<MainKey> mainKeys; ///< the last one stands at totalTime
    std::vector<Timeline> timelines;
};

struct File {
    std::string name; ///< with its path and ending, as it was drawn
    int folder;
    bool firstOfFolder;
};

/// A rig, read from a Spriter document. It never changes; all clips of the rig share it.
class ScmlData final : public Object {
public:
    /// Takes either form: a JSON record, also a compacted one, or the text of the XML form. Throws DataError that
    /// begins with `name` when the document refers to something that it does not hold.
    ScmlData(const Value& document, std::string_view name);
    /// A rig without anything, for one that could not be read.
    ScmlData() = default;

    std::vector<File> files;
    std::vector<AnimationData> animations;
};

/// Compacted documents leave out keys that only repeat the one before, and references that can be worked out. This
/// puts them back, in a copy that takes the document's place. A document that is whole stays as it is.
void restoreScmlTimelines(Value& document);

} // namespace zumo::spriter
