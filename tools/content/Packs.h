// All packs at once: their drawings become atlases, large pictures and layouts.
#pragma once

#include "Drawing.h"
#include "Faces.h"
#include "Outputs.h"
#include "Platform.h"
#include "Store.h"

// Writes every folder of `source` as a pack into `target`, which begins the paths of their files.
void makePacks(const fs::path& source, const std::string& target, const Platform& platform,
               const Paper& paper, const Faces& faces, const Store& store, Outputs& outputs);
