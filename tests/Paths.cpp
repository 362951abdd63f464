/*
 * Takes both folders from macros that the build has to define.
 */
#include "tests/Paths.h"

namespace zumo::tests {

const std::filesystem::path root = SLOTSZUMO_ROOT, pack = SLOTSZUMO_PACK;

} // namespace zumo::tests
