#pragma once

namespace zumo {

class Context;

/// The coin store: what it offers, its dialog, and paying through the store of the device.
void installStore(Context& context);

} // namespace zumo
