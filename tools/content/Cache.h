// What was made once is kept under a digest of all it was made from, so that only what changed is made again.
#pragma once

#include "Tools.h"

class Cache {
public:
    explicit Cache(fs::path folder) : _folder(std::move(folder)) {}

    // `recipe` names the way it is made, and changes with it; `source` is all it is made from.
    std::string get(std::string_view recipe, std::string_view source,
                    const std::function<std::string()>& make) const;
    // Forgets what was not used for a month; looks once a day.
    void tidy() const;

private:
    fs::path _folder;
};
