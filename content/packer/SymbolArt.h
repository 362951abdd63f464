#pragma once

#include "content/packer/Machine.h"
#include "content/packer/paint/Picture.h"

namespace zumo::packer {

/// Paints a symbol on a clear square. `look` in the theme is one of
///
///     emoji EMOJI [COLOUR]                   a figure, with a light of that colour behind it
///     letters TEXT COLOUR [FONT]             fat, of enamel, in a golden rim
///     gem KIND COLOUR
///     portrait EMOJI COLOUR COLOUR [inside]  a golden card, for those who pay well; a figure that brings its own
///                                            ground stays inside, others step out above
///     medal EMOJI COLOUR TEXT                a round shield with a ribbon: wilds and bonus symbols
///     seven COLOUR COLOUR                    the burning seven
///     bar COLOUR TEXT
///     tunnel SIGN COLOUR                     its mouth, with a light in the dark
///     shield EMOJI COLOUR COLOUR             a road sign with room for a number; the second colour is that of its top
paint::Picture paintSymbol(const Symbol& symbol, double size, double scale);

} // namespace zumo::packer
