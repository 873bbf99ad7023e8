// The kind of device that content is made for, by the name of its folder.
#pragma once

#include <string>

struct Platform {
    std::string code = "AND_HD";

    // Phones and small tablets get all pictures at half their size.
    bool isSmall() const { return code.ends_with("_SD"); }
};
