// The folder with everything made. It knows what each file was made from, so that what is fresh is left alone
// and what nobody makes any more is taken away.
#pragma once

#include "Tools.h"

#include <map>
#include <mutex>
#include <set>

using Files = std::map<std::string, std::string>; // path in the folder -> bytes

struct MadeFile {
    std::string digest;
    size_t size = 0;
};

class Outputs {
public:
    explicit Outputs(fs::path folder);

    // True when the product was made from the same before and lies there; it then stays.
    bool fresh(const std::string& product, const std::string& key);
    void put(const std::string& product, const std::string& key, const Files& files);
    // Of all products that were fresh or put.
    std::map<std::string, MadeFile> files() const;
    // Takes the rest away and notes the state for the next time.
    void finish();
    const fs::path& folder() const { return _folder; }

private:
    struct Product {
        std::string key;
        std::map<std::string, MadeFile> files;
    };
    fs::path record() const { return _folder / ".made.json"; }

    fs::path _folder;
    std::map<std::string, Product> _products;
    std::set<std::string> _current;
    bool _changed = false;
    mutable std::mutex _mutex;
};
