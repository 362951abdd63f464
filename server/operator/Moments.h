#pragma once

#include "server/operator/Popups.h"

namespace zumo::server {

/// Some popups have a gift for who has won big, or has next to nothing left. The game says when that is, and whoever
/// asks would get it: so this server looks for itself.

/// Notes what has happened to him by an answer that tells him his win and his coins. It keeps until the popup comes,
/// which may wait for others, for the end of a round, or for a game that starts anew.
void noteMoments(const Call& call, const Value& answer);
/// Whether he has had the moment of this popup since it came last, which is used up with that. Most wait for none.
bool takeMoment(const Call& call, const Value& popup, PopupHistory& history);

} // namespace zumo::server
