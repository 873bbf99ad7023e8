// Everything under content/, made into what is installed with the game and what an update server offers.
#pragma once

#include "Platform.h"
#include "Tools.h"

void buildContent(const fs::path& content, const fs::path& out, const fs::path& cache,
                  const Platform& platform = {});
