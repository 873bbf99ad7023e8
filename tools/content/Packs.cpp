#include "Packs.h"

#include "Atlas.h"
#include "View.h"

#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <zlib.h>

// Raise them when the same source would now give another picture or pack.
static const char* const SPRITE_RECIPE = "sprite 3";
static const char* const PACK_RECIPE = "pack 1";

struct Source {
    fs::path file;
    std::unique_ptr<Drawing> drawing;
    std::unique_ptr<View> view; // none for a texture
    std::string text;
};

struct Pack {
    std::string name;
    std::vector<Source*> sources;
    std::string key;
    std::vector<std::pair<Source*, std::vector<Sprite>>> sprites;
    Files files;
};

static std::string toBytes(const Sprite& sprite) {
    const int head[] = {sprite.width, sprite.height,        sprite.left,
                        sprite.top,   sprite.picture.width, sprite.picture.height};
    std::string bytes(reinterpret_cast<const char*>(head), sizeof head);
    uLong length = sprite.picture.pixels.size() * 4;
    uLongf packed = compressBound(length);
    bytes.resize(sizeof head + packed);
    compress2(reinterpret_cast<Bytef*>(bytes.data() + sizeof head), &packed,
              reinterpret_cast<const Bytef*>(sprite.picture.pixels.data()), length, 1);
    bytes.resize(sizeof head + packed);
    return bytes;
}

static Sprite fromBytes(const std::string& name, const std::string& bytes) {
    int head[6] = {};
    if (bytes.size() > sizeof head)
        std::memcpy(head, bytes.data(), sizeof head);
    Sprite sprite{name, head[0], head[1], head[2], head[3], Picture(head[4], head[5])};
    uLongf length = sprite.picture.pixels.size() * 4;
    if (uncompress(reinterpret_cast<Bytef*>(sprite.picture.pixels.data()), &length,
                   reinterpret_cast<const Bytef*>(bytes.data() + sizeof head),
                   bytes.size() - sizeof head) != Z_OK)
        throw std::runtime_error(name + ": its picture in the cache is broken; remove the cache");
    return sprite;
}

static std::vector<fs::path> filesIn(const fs::path& folder, const std::string& ending) {
    std::vector<fs::path> files;
    if (fs::is_directory(folder))
        for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
            std::string name = entry.path().filename().string();
            if (name.ends_with(ending) && !name.starts_with('.'))
                files.push_back(entry.path());
        }
    std::sort(files.begin(), files.end());
    return files;
}

// Draws all pictures of a source, or takes those that are kept.
static std::vector<Sprite> drawSprites(const Source& source, const Store& store) {
    const fs::path& file = source.file;
    std::vector<Sprite> sprites;
    if (!source.view) {
        std::string name = file.stem().string();
        sprites.push_back(fromBytes(name, store.get(SPRITE_RECIPE, source.text, [&] {
            return toBytes(trimmed(name, source.drawing->picture()));
        })));
        return sprites;
    }
    for (const Cut& cut : source.view->cuts())
        sprites.push_back(fromBytes(cut.name, store.get(SPRITE_RECIPE, cut.svg, [&] {
            return toBytes(renderCut(cut.name, cut.svg, file));
        })));
    return sprites;
}

static bool same(const Sprite& a, const Sprite& b) {
    return a.width == b.width && a.height == b.height && a.picture.width == b.picture.width &&
           a.picture.pixels == b.picture.pixels;
}

// Every picture once. Two that differ under one name are refused: the game could only show one of them.
static std::map<std::string, const Sprite*> texturesOf(const Pack& pack) {
    std::map<std::string, const Sprite*> textures;
    std::map<std::string, fs::path> from;
    for (const auto& [source, sprites] : pack.sprites)
        for (const Sprite& sprite : sprites) {
            auto [known, fresh] = textures.emplace(sprite.name, &sprite);
            if (!fresh && !same(*known->second, sprite))
                throw Complaint(source->file, "\"" + sprite.name + "\" is another picture than in " +
                                                  fs::proximate(from[sprite.name]).string());
            from.emplace(sprite.name, source->file);
        }
    for (const auto& [source, sprites] : pack.sprites)
        if (source->view)
            for (const std::string& name : source->view->bare())
                if (textures.contains(name))
                    throw Complaint(source->file, "\"" + name +
                                                      "\" has no picture here, but would show that of " +
                                                      fs::proximate(from[name]).string());
    return textures;
}

static Picture withBorder(const Sprite& sprite) {
    Picture whole(sprite.width, sprite.height);
    bool cut = sprite.width == sprite.picture.width && sprite.height == sprite.picture.height;
    whole.copy(sprite.picture, cut ? 0 : sprite.left, cut ? 0 : sprite.top);
    return whole;
}

// A layout holds all views that are named after it: LAYOUT itself and its elements LAYOUT.ELEMENT.
static void writeLayouts(Pack& pack) {
    std::map<std::string, nlohmann::ordered_json> layouts;
    for (const auto& [source, sprites] : pack.sprites) {
        if (!source->view)
            continue;
        std::string name = source->view->name(), layout = name.substr(0, name.find('.'));
        nlohmann::ordered_json tree = source->view->layout(sprites), &root = layouts[layout];
        if (name == layout) {
            for (auto& element : root["c"])
                tree["c"].push_back(element);
            root = std::move(tree);
            continue;
        }
        if (root.is_null())
            root = {
                {"name", layout}, {"x", 0}, {"y", 0}, {"width", tree["width"]}, {"height", tree["height"]}};
        root["c"].push_back(std::move(tree));
    }
    for (const auto& [name, layout] : layouts)
        pack.files[name + ".json"] = layout.dump();
}

void makePacks(const fs::path& folder, const std::string& target, const Paper& paper, const Faces& faces,
               const Store& store, Outputs& outputs) {
    std::vector<Source> sources;
    std::vector<Pack> packs;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (!entry.is_directory())
            continue;
        packs.push_back({entry.path().filename().string()});
        for (const char* part : {"textures", "."})
            for (const fs::path& file : filesIn(entry.path() / part, ".svg"))
                sources.push_back({file.lexically_normal()});
    }
    std::sort(packs.begin(), packs.end(), [](const Pack& a, const Pack& b) { return a.name < b.name; });

    inParallel(sources.size(), [&](size_t i) {
        sources[i].drawing = std::make_unique<Drawing>(sources[i].file, paper);
        sources[i].text = sources[i].drawing->text();
    });

    // Only packs with a change are looked at any further.
    for (Source& source : sources) {
        bool texture = source.file.parent_path().filename() == "textures";
        fs::path home = texture ? source.file.parent_path().parent_path() : source.file.parent_path();
        auto pack =
            std::find_if(packs.begin(), packs.end(), [&](Pack& p) { return p.name == home.filename(); });
        pack->sources.push_back(&source);
        pack->key +=
            (texture ? "t " : "v ") + source.file.filename().string() + ' ' + sha1(source.text) + '\n';
    }
    std::erase_if(packs, [&](Pack& pack) {
        pack.key = sha1(PACK_RECIPE + faces.digest() + pack.key);
        return pack.sources.empty() || outputs.fresh("pack " + pack.name, pack.key);
    });

    std::vector<std::pair<Source*, std::vector<Sprite>*>> jobs;
    for (Pack& pack : packs) {
        pack.sprites.resize(pack.sources.size());
        for (size_t i = 0; i < pack.sources.size(); ++i) {
            pack.sprites[i].first = pack.sources[i];
            jobs.emplace_back(pack.sources[i], &pack.sprites[i].second);
        }
    }
    inParallel(jobs.size(), [&](size_t i) {
        auto& [source, sprites] = jobs[i];
        if (source->file.parent_path().filename() != "textures")
            source->view = std::make_unique<View>(*source->drawing, paper, faces);
        *sprites = drawSprites(*source, store);
    });

    struct Large {
        Pack* pack;
        std::string name;
        Picture picture;
    };
    std::vector<Large> pictures;
    std::mutex mutex;
    inParallel(packs.size(), [&](size_t i) {
        Pack& pack = packs[i];
        std::vector<Sprite> small;
        for (const auto& [name, sprite] : texturesOf(pack)) {
            if (fitsAtlas(*sprite)) {
                small.push_back(*sprite);
                continue;
            }
            std::lock_guard lock(mutex);
            pictures.push_back({&pack, name, withBorder(*sprite)});
        }
        writeLayouts(pack);
        int number = 0;
        for (AtlasPage& page : packAtlas(pack.name, std::move(small))) {
            std::string name = pack.name + (number++ ? "_" + std::to_string(number) : "");
            pack.files[name + ".xml"] = std::move(page.xml);
            std::lock_guard lock(mutex);
            pictures.push_back({&pack, name, std::move(page.picture)});
        }
    });
    inParallel(pictures.size(), [&](size_t i) {
        const Large& large = pictures[i];
        auto [ending, bytes] = large.picture.toFile();
        std::lock_guard lock(mutex);
        large.pack->files[large.name + ending] = std::move(bytes);
    });
    for (const Pack& pack : packs) {
        Files files;
        for (const auto& [name, bytes] : pack.files)
            files[target + pack.name + "/" + name] = bytes;
        outputs.put("pack " + pack.name, pack.key, files);
    }
}
