// What opens the screens around the levels.
#pragma once

struct Start {};         // the first screen
struct Lobby {};         // the map of all levels
struct Home {};          // where the heroes live
struct EventLocation {}; // the map of a timed event
