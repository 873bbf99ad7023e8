// Each other file of this folder is a decoder of what comes from outside. ./test --fuzz damages real files of
// the game for as long as it is told, learns which damage leads into code that it has not seen yet, and goes
// on from there.
#pragma once

#include "platform/basics/Bytes.h"

#include <vector>

// Real files of the game.
std::vector<Bytes> filesToDamage();
// May refuse a file, but neither crash nor think for long.
void decode(ByteView file);
