#pragma once

namespace zumo {

class Context;

/// What a spin is made of, from the click to the last winning line.
void installSpin(Context& context);

} // namespace zumo
