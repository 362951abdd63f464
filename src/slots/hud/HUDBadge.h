#pragma once

#include "runtime/display/TextField.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A number on a red disc, on the corner of a button. Without anything to count there is none.
class HUDBadge final : public VistrelSprite {
public:
    struct Size {
        double disc;                   ///< its radius
        double width, height, letters; ///< of the number
        double shift = 0;              ///< of the number, to the left
    };
    explicit HUDBadge(const Size& size) : _size(size) {}
    void postConstruct() override;
    void show(std::int64_t count);

private:
    const Size _size;
    Ref<TextField> _count;
};

} // namespace zumo
