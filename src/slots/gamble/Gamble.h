#pragma once

namespace zumo {

class Context;

/// The card gamble: a player who has won may stake it on the colour or the suit of a card.
void installGamble(Context& context);

} // namespace zumo
