/*
 * Hands a key to the listeners, newest first, until one returns true.
 */
#include "slots/debug/InputRouter.h"

namespace zumo {

bool InputRouter::addNewInputContext(IInputListener& listener) {
    if (std::ranges::find(_contexts, &listener) != _contexts.end()) return false;
    _contexts.push_back(&listener);
    return true;
}

void InputRouter::onKey(KeyEvent& event) {
    // Walks a copy, so a listener may register another one meanwhile.
    for (auto* context : std::vector(_contexts.rbegin(), _contexts.rend()))
        if (context->handle_Input_KeyBoard(event)) return;
}

} // namespace zumo
