// Pictures take megabytes each. A system that hands out and cleans so much memory in pages of 4 KB needs
// longer for that than for everything else while a pack is loaded.
#pragma once

// From now on large pieces come in pages of 2 MB, and what is given back is used again. Only where the system
// can.
void useLargePages();

// The first write to a page is slow. Where no graphics processor holds the pictures, so that they all lie in
// this memory, a thread of its own makes room for those of the start. Only the first call does anything.
void touchLargePagesAhead();
