#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zumo::packer {

/// Which of the packer's own sources a job is made with, so that a change in one of them makes only that anew.
///
/// A source that no job names counts for all jobs: a new one is safe before it stands here. It may be named when nobody
/// else calls what is in it.
using Sources = std::vector<std::string>;

Sources mathematics();                        ///< of the machines
Sources playing();                            ///< sounds and music
Sources painting(const Sources& own = {});    ///< screens, with the sources that are theirs alone
Sources machineArt(std::string_view theme);   ///< all that a machine with this theme shows
Sources together(Sources one, Sources other); ///< with other inputs

} // namespace zumo::packer
