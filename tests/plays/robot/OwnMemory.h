// The bytes that the game itself holds, counted by the operators new and delete of this test program. What
// the graphics driver takes and gives back as it likes is no part of them.
#pragma once

#include <cstdint>

int64_t ownMemory();
