#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// What the player looked at last between machines. It comes back, also after a restart.
struct LastLobby {
    Value kind;
    Value entry;         ///< what he had opened in it, if anything
    std::string machine; ///< that he has been to

    static LastLobby& get() {
        static LastLobby last;
        return last;
    }
};

} // namespace zumo
