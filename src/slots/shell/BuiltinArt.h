#pragma once

#include "runtime/vector/Art.h"
#include "slots/core/GameFolders.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// Timeline art that comes with the program, for what must be seen before anything can be loaded, or at once.
class BuiltinArt final : public SlotsActor {
public:
    static constexpr std::string_view PRELOADER = "preloader";
    static constexpr std::string_view GENERIC_POPUP = "generic_popup";
    static constexpr std::string_view TOT_SOCIAL_INTRO = "tot_social_intro"; ///< who has begun a race
    static constexpr std::string_view TOT_SOCIAL_TIMER = "tot_social_timer"; ///< the seconds before it

    /// Fills the screen of every layout: there is one drawing for all of them. It is read anew each time, since the
    /// pictures in it are large, and seldom needed again.
    Ref<vec::Clip> create(std::string_view name);

private:
    Inject<GameFolders> folders;
};

} // namespace zumo
