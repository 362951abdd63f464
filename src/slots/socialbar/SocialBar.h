#pragma once

namespace zumo {

class Context;

/// Who else plays here. To be installed before manners that begin as copies of the newer engine's.
void installSocialBar(Context& context);

} // namespace zumo
