#pragma once

#include "content/packer/Outline.h"
#include "content/packer/sound/Synth.h"

namespace zumo::packer {

/// Plays what a `music` or `sound` part of a content file says.
///
///     tempo 96                              beats a minute; a bar has four, and sixteen steps
///     loop                                  the end runs on into the start
///     room 0.3 0.6                          how much echo, and how large a room
///     loudness 0.8
///     chords Am F C G                       one a bar; they tell the length and what patterns play
///     pad INSTRUMENT VOLUME                 holds each chord
///     pattern INSTRUMENT VOLUME 1..3..5.    steps of a bar: tones of the chord, counted upwards; "-" holds, "." rests
///     beat INSTRUMENT VOLUME x...x.x.       the same for drums
///     play INSTRUMENT VOLUME C5 . E5+G5 -   notes step by step, from the start
///
/// Below a line, `bars 5 8` keeps it to these bars, `pan -0.3` moves it, `octave -1` shifts it, `at 0.4` starts it
/// later (in seconds), `step 0.5` makes its steps shorter or longer.
sound::Wave playTune(const Outline& tune);
bool isLoop(const Outline& tune);

} // namespace zumo::packer
