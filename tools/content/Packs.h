// All packs at once: their drawings become atlases, large pictures and layouts.
#pragma once

#include "Cache.h"
#include "Drawing.h"
#include "Faces.h"
#include "Outputs.h"
#include "Platform.h"

// The folders of a pack that hold textures, each with the name of its atlas: `textures` makes the atlas of
// the pack's name, NAME.atlas one of its own.
std::vector<std::pair<fs::path, std::string>> atlasFolders(const fs::path& pack);

// Writes every folder in `folder` as a pack into `target`, which begins the paths of their files.
void makePacks(const fs::path& folder, const std::string& target, const Platform& platform,
               const Paper& paper, const Faces& faces, const Cache& cache, Outputs& outputs);
