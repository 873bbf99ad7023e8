// How loud something is to an ear, in LUFS: 0 is as loud as can be, and -10 sounds half as loud.
#pragma once

#include "Synth.h"

// A loop is as loud as it is on the whole, a sound as in its loudest moment.
double loudness(const Audio& audio, bool loop);
