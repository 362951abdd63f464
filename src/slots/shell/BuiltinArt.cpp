#include "slots/shell/BuiltinArt.h"

namespace zumo {

vec::Art& BuiltinArt::art(std::string_view name) {
    auto known = _read.find(name);
    if (known == _read.end()) {
        auto file = fmt::format("builtin/{}.svg", name);
        known = _read.emplace(name, vec::Art::read(folders->application.read(file).value_or(""), file)).first;
    }
    return *known->second;
}

} // namespace zumo
