#pragma once

#include "slots/room/Manner.h"

namespace zumo {

// How the machines of this folder are played in classic rooms.

void installClassicMystery(Manners& manners);
void installClassicWilds(Manners& manners);

} // namespace zumo
