#pragma once

#include "runtime/vector/Clip.h"

namespace zumo {

/// Buttons wear their text in fields "label_tf", one for each of their looks.
void setLabel(const vec::Sprite& button, const std::string& text);

// What the art does not have, is passed over.
/// Into a text field, or on a button.
void writeOn(const vec::Sprite& art, std::string_view name, const std::string& text);
/// A button that is out of play is gray and deaf.
void enableBtn(const vec::Sprite& art, std::string_view name, bool enabled);

/// Makes a button of a clip whose looks are numbered: frame 1 at rest, 2 pressed, 3 out of play. Whoever uses the
/// button keeps it; the clip stays where the art has it.
class MovieclipButton final : public Object {
public:
    MovieclipButton(Ref<vec::Clip> clip, std::function<void()> clicked);

    void setMessage(const std::string& message) { setLabel(*_clip, message); }

    /// Out of play: gray and deaf, until resetMode().
    void selectedMode();
    void resetMode();

private:
    Ref<vec::Clip> _clip;
    std::function<void()> _clicked;
    std::vector<vec::Filter> _ownFilters; ///< which the art gave it
};

} // namespace zumo
