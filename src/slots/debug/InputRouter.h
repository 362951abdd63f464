#pragma once

#include "runtime/display/Program.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// Who wants to hear keys. True: nobody below hears this one.
class IInputListener {
public:
    virtual ~IInputListener() = default;
    virtual bool handle_Input_KeyBoard(const KeyEvent& event) = 0;
};

/// Offers each key that is let go to its listeners, the last that came first.
class InputRouter final : public SlotsActor {
public:
    void postConstruct() override { listen(Program::KEY_UP, &InputRouter::onKey); }

    /// False when it is there already.
    bool addNewInputContext(IInputListener& listener);

private:
    void onKey(KeyEvent& event);
    std::vector<IInputListener*> _contexts;
};

} // namespace zumo
