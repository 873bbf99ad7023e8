// What opens the screens between levels.
#pragma once

struct Lobby {};         // the map of all levels
struct Home {};          // where the heroes live
struct EventLocation {}; // the map of a timed event
