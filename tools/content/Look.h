// Pictures for those who draw: one drawing, or all of a pack on one sheet.
#pragma once

#include "Drawing.h"

struct LookOptions {
    int size = 0; // of the longer side; 0 is as drawn
    bool grey = false;
};

Picture preview(const fs::path& drawing, const Paper& paper, const LookOptions& options);
Picture sheet(std::vector<fs::path> drawings, const Paper& paper, const LookOptions& options);
