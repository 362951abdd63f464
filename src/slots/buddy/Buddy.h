#pragma once

namespace zumo {

class Context;

/// The screens for friends.
void installBuddy(Context& context);

} // namespace zumo
