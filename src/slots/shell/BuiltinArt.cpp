#include "slots/shell/BuiltinArt.h"

namespace zumo {

Ref<vec::Art> BuiltinArt::art(std::string_view name) {
    auto file = fmt::format("builtin/{}.svg", name);
    return vec::Art::read(folders->application.read(file).value_or(""), file);
}

} // namespace zumo
