// Zip archives made in the test.
#pragma once

#include "platform/basics/Bytes.h"

#include <string>
#include <vector>

struct ZipEntry {
    std::string name, content;
    uint32_t mode = 0100644;
};

Bytes zipOf(const std::vector<ZipEntry>& entries);
