#pragma once

#include "runtime/vector/Clip.h"

namespace zumo {

/// Makes a button of a clip whose looks are numbered: frame 1 at rest, 2 pressed, 3 out of play. Whoever uses the
/// button keeps it; the clip stays where the art has it.
class MovieclipButton final : public Object {
public:
    MovieclipButton(Ref<vec::Clip> clip, std::function<void()> clicked);

    /// On the clip's fields "label_tf", if it has any.
    void setMessage(const std::string& message);

    /// Out of play: gray and deaf, until resetMode().
    void selectedMode();
    void resetMode();

private:
    Ref<vec::Clip> _clip;
    std::function<void()> _clicked;
    std::vector<vec::Filter> _ownFilters; ///< which the art gave it
};

} // namespace zumo
