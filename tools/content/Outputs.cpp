/*
 * Keeps a record of products, each with the key it was made from and the digests and sizes of its
 * files, so that a later run can skip what hasn't changed. The constructor reads the record, fresh
 * asks it, and put replaces an entry. Both mark the product as current. finish comes last: it
 * drops all products that aren't current, with their files, and writes the record for the next
 * run.
 */
#include "Outputs.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

Outputs::Outputs(fs::path folder) : _folder(std::move(folder)) {
    if (!fs::exists(record()))
        return;
    // A record cut short only means that all is made again.
    json products = json::parse(readFile(record()), nullptr, false);
    try {
        for (const auto& [name, product] : products.items()) {
            Product& entry = _products[name];
            entry.key = product.at("key");
            for (const auto& [path, file] : product.at("files").items())
                entry.files[path] = {file.at(0), file.at(1)};
        }
    } catch (const json::exception&) {
        _products.clear();
    }
}

bool Outputs::fresh(const std::string& product, const std::string& key) {
    std::lock_guard lock(_mutex);
    auto found = _products.find(product);
    if (found == _products.end() || found->second.key != key)
        return false;
    // A build that failed before it was noted down may have written something else.
    for (const auto& [path, file] : found->second.files)
        if (!fs::exists(_folder / path) || sha1(readFile(_folder / path)) != file.digest)
            return false;
    _current.insert(product);
    return true;
}

void Outputs::put(const std::string& product, const std::string& key, const Files& files) {
    Product made{key, {}};
    for (const auto& [path, bytes] : files) {
        // The files are written before the lock is taken, so products can be written side by side,
        // and the record learns of them only afterwards.
        writeFile(_folder / path, bytes);
        made.files[path] = {sha1(bytes), bytes.size()};
    }
    std::lock_guard lock(_mutex);
    _current.insert(product);
    _changed = true;
    // After the swap made holds the product's former files, and the loop below looks there for
    // those that are gone.
    std::swap(_products[product], made);
    // What it no longer has is taken away at the end, with what nobody makes.
    for (auto& [path, file] : made.files)
        if (!files.contains(path))
            _products["removed"].files[path] = file;
}

std::map<std::string, MadeFile> Outputs::files() const {
    std::map<std::string, MadeFile> all;
    for (const std::string& product : _current)
        all.insert(_products.at(product).files.begin(), _products.at(product).files.end());
    return all;
}

void Outputs::finish() {
    auto kept = files();
    size_t before = _products.size();
    std::error_code none;
    for (auto it = _products.begin(); it != _products.end();) {
        if (_current.contains(it->first)) {
            ++it;
            continue;
        }
        // A path may have passed from an old product to a current one, so what is in kept stays.
        for (const auto& [path, file] : it->second.files)
            if (!kept.contains(path))
                fs::remove(_folder / path, none);
        it = _products.erase(it);
    }
    // With no put and nothing erased, the record on disk still holds.
    if (!_changed && _products.size() == before)
        return;
    json products;
    for (const auto& [name, product] : _products) {
        json& files = products[name]["files"] = json::object();
        products[name]["key"] = product.key;
        for (const auto& [path, file] : product.files)
            files[path] = {file.digest, file.size};
    }
    writeFile(record(), products.dump());
}
