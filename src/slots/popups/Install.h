#pragma once

namespace zumo {

class Context;

/// The queue of popups and what they have in common.
void installPopups(Context& context);

} // namespace zumo
