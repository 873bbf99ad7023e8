/*
 * Turns each folder of drawings into a pack of atlas pages, large pictures and JSON files.
 * makePacks reads the drawings of all packs, gives each pack a key and drops those that outputs
 * still holds fresh; the rest are drawn, checked for clashing names, laid out, encoded and put. A
 * Pack carries its data through these steps: its sources gain drawings and then sprites, and its
 * files fill up towards the end. The order matters, since halving for small devices must fall
 * between steps that need full size and steps that need half.
 */
#include "Packs.h"

#include "Atlas.h"
#include "View.h"

#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <zlib.h>

using nlohmann::ordered_json;

// Raise a recipe's number when the same source would now give another result, so that it is made again.
static const char* const SPRITE_RECIPE = "sprite 3";
static const char* const PACK_RECIPE = "pack 2";

// One drawing: a texture, or a view with its cuts.
struct Source {
    fs::path file;
    std::string atlas; // where its picture goes; empty for a view
    // Drawing and text are there for every source before keys are made; view and sprites come from
    // draw, only in packs that are made again.
    std::unique_ptr<Drawing> drawing;
    std::string text;
    std::unique_ptr<View> view;
    std::vector<Sprite> sprites;
};

struct Pack {
    std::string name;
    std::vector<std::unique_ptr<Source>> sources;
    std::map<std::string, ordered_json> data; // files of their own, such as puppets
    std::string key;
    // By their names inside the pack; makePacks puts the target and the pack's name before them.
    Files files;
};

static std::string toBytes(const Sprite& sprite) {
    // Six ints lead, in the order in which fromBytes takes them out, and the packed pixels follow.
    // The name isn't stored: the cache is asked by a drawing's text, and fromBytes gets the name
    // from its caller.
    const int head[] = {sprite.width, sprite.height,        sprite.left,
                        sprite.top,   sprite.picture.width, sprite.picture.height};
    std::string bytes(reinterpret_cast<const char*>(head), sizeof head);
    uLong length = sprite.picture.pixels.size() * 4;
    // compressBound gives the most that the packed pixels can take. compress2 sets packed to what
    // they did take, and the second resize cuts off the rest.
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

std::vector<std::pair<fs::path, std::string>> atlasFolders(const fs::path& pack) {
    std::vector<std::pair<fs::path, std::string>> folders;
    for (const fs::directory_entry& entry : fs::directory_iterator(pack)) {
        fs::path name = entry.path().filename();
        if (name == "textures")
            folders.emplace_back(entry.path(), pack.filename());
        else if (name.extension() == ".atlas")
            folders.emplace_back(entry.path(), name.stem());
    }
    // A folder is listed in no fixed order, and keyOf takes the sources as they come, so without
    // sorting an unchanged pack could get another key.
    std::sort(folders.begin(), folders.end());
    return folders;
}

static Pack findPack(const fs::path& folder) {
    Pack pack{folder.filename()};
    auto add = [&](const fs::path& file, const std::string& atlas) {
        pack.sources.push_back(std::make_unique<Source>());
        pack.sources.back()->file = file;
        pack.sources.back()->atlas = atlas;
    };
    // A drawing from an atlas folder is a plain texture and remembers its atlas. One listed from
    // the pack's folder itself is a view, which the empty atlas marks from here on.
    for (const auto& [part, atlas] : atlasFolders(folder))
        for (const fs::path& file : filesIn(part, ".svg"))
            add(file, atlas);
    for (const fs::path& file : filesIn(folder, ".svg"))
        add(file, "");
    for (const fs::path& file : filesIn(folder, ".json"))
        pack.data[file.stem()] = readJson(file);
    return pack;
}

// The pictures that most views of the game find beside their own, and the drawings that they come from.
using Pictures = std::map<std::string, fs::path>;

static Pictures sharedPictures(const std::vector<Pack>& packs, const Faces& faces) {
    Pictures shared;
    // The packs come sorted by name and later entries replace earlier ones, so a name in both
    // packs leads to CommonElementsBox.
    for (const Pack& pack : packs) {
        if (pack.name != "CommonElements" && pack.name != "CommonElementsBox")
            continue;
        for (const auto& source : pack.sources) {
            if (!source->atlas.empty()) {
                shared[source->file.stem()] = source->file;
                continue;
            }
            // This view serves only for the names of its cuts; draw builds another if the pack is
            // made again.
            const View view(*source->drawing, faces);
            for (const Cut& cut : view.cuts())
                shared[cut.name] = source->file;
        }
    }
    return shared;
}

static std::string keyOf(const Pack& pack, const Faces& faces, const Pictures& shared) {
    // Whatever a pack's files depend on has to go in here, or a change to it would leave the old
    // files in place.
    std::string all = PACK_RECIPE + faces.digest();
    for (const auto& source : pack.sources)
        all += source->atlas + '/' + source->file.filename().string() + ' ' + sha1(source->text) + '\n';
    for (const auto& [name, data] : pack.data)
        all += name + ' ' + data.dump() + '\n';
    // Only the names count, since checkNames asks whether a shared picture exists and needs its
    // file just for the message. One redrawn under its old name leaves the keys of other packs
    // alone.
    for (const auto& [name, file] : shared)
        all += name + '\n';
    return sha1(all);
}

// Draws all pictures of a source, or takes those that are kept.
static void draw(Source& source, const Faces& faces, const Cache& cache) {
    if (!source.atlas.empty()) {
        // New and kept pictures alike pass through fromBytes. They are at full size here, as
        // halving comes later, so all platforms ask for the same entries.
        std::string name = source.file.stem().string();
        source.sprites.push_back(fromBytes(name, cache.get(SPRITE_RECIPE, source.text, [&] {
            return toBytes(trimmed(name, source.drawing->picture()));
        })));
        return;
    }
    source.view = std::make_unique<View>(*source.drawing, faces);
    // Each cut is kept by its own SVG, so a change to one part of a view leaves the entries of the
    // other cuts valid.
    for (const Cut& cut : source.view->cuts())
        source.sprites.push_back(fromBytes(cut.name, cache.get(SPRITE_RECIPE, cut.svg, [&] {
            return toBytes(renderCut(cut.name, cut.svg, source.file));
        })));
}

// The picture's height needs no test of its own: with equal widths, equally many pixels mean equal
// heights.
static bool same(const Sprite& a, const Sprite& b) {
    return a.width == b.width && a.height == b.height && a.picture.width == b.picture.width &&
           a.picture.pixels == b.picture.pixels;
}

// Two pictures that differ under one name are refused, for the game could only show one of them; and so is a
// part without a picture that would be given one by its name.
static void checkNames(const Pack& pack, const Pictures& shared) {
    // Filled from all sources before any bare part is looked up, since its name may belong to a
    // later source. It points at the sprites themselves, so they must stay in place meanwhile.
    std::map<std::string, std::pair<const Sprite*, const Source*>> known;
    for (const auto& source : pack.sources)
        for (const Sprite& sprite : source->sprites) {
            // The first sprite of a name is kept and later ones are compared with it; equal
            // pictures may share a name.
            auto [other, fresh] = known.try_emplace(sprite.name, &sprite, source.get());
            if (fresh || same(*other->second.first, sprite))
                continue;
            const fs::path& first = other->second.second->file;
            throw Complaint(source->file, first == source->file
                                              ? "holds two different pictures \"" + sprite.name + "\""
                                              : "\"" + sprite.name + "\" is another picture than in " +
                                                    fs::proximate(first).string());
        }
    // The pack's own picture goes before a shared one, and an empty path means that there is
    // neither.
    const auto pictureOf = [&](const std::string& name) -> fs::path {
        if (const auto own = known.find(name); own != known.end())
            return own->second.second->file;
        const auto other = shared.find(name);
        return other == shared.end() ? fs::path() : other->second;
    };
    for (const auto& source : pack.sources)
        if (source->view)
            for (const std::string& name : source->view->bare())
                if (fs::path other = pictureOf(name); !other.empty())
                    throw Complaint(source->file, "\"" + name +
                                                      "\" has no picture here, but would show that of " +
                                                      fs::proximate(other).string());
}

// A layout holds all views that are named after it: LAYOUT itself and its elements LAYOUT.ELEMENT.
static void writeLayouts(Pack& pack) {
    // The JSON files from the folder lie in here too, so the loop at the end writes them along
    // with the layouts.
    std::map<std::string, ordered_json>& layouts = pack.data;
    for (const auto& source : pack.sources) {
        if (!source->view)
            continue;
        std::string name = source->view->name(), layout = name.substr(0, name.find('.'));
        ordered_json tree = source->view->layout(source->sprites), &root = layouts[layout];
        // LAYOUT may come after some of its elements. They wait in root and are added behind its
        // own, so with Shop.door read before Shop the door still ends up in Shop.
        if (name == layout) {
            for (auto& element : root["c"])
                tree["c"].push_back(element);
            root = std::move(tree);
            continue;
        }
        // Until LAYOUT itself comes, if it does, the first element lends the layout its size.
        if (root.is_null())
            root = {
                {"name", layout}, {"x", 0}, {"y", 0}, {"width", tree["width"]}, {"height", tree["height"]}};
        root["c"].push_back(std::move(tree));
    }
    for (const auto& [name, layout] : layouts)
        pack.files[name + ".json"] = layout.dump();
}

static Picture withBorder(const Sprite& sprite) {
    Picture whole(sprite.width, sprite.height);
    // A picture that fills its whole size goes to 0, 0 whatever left and top say: copy checks no
    // bounds, and an offset would write past the rows.
    bool hasNoBorder = sprite.width == sprite.picture.width && sprite.height == sprite.picture.height;
    whole.copy(sprite.picture, hasNoBorder ? 0 : sprite.left, hasNoBorder ? 0 : sprite.top);
    return whole;
}

static void halvePictures(Pack& pack) {
    for (const auto& source : pack.sources)
        for (Sprite& sprite : source->sprites) {
            // Odd sizes round up, so 5 becomes 3, and nothing shrinks below one pixel.
            const int width = std::max(1, (sprite.width + 1) / 2),
                      height = std::max(1, (sprite.height + 1) / 2);
            // The border is put back so that the whole size is scaled, and trimmed then finds left
            // and top anew from the smaller pixels. This resets isPuppetPart, which layOutPictures
            // sets afterwards.
            sprite = trimmed(sprite.name, withBorder(sprite).scaled(width, height));
        }
}

// Halves every length: where pins are stuck, and how far parts move. The first number of an entry in a move
// is a time, and stays.
static void halveLengths(ordered_json& data) {
    // Leaves alone what isn't a number. With first at 1, an entry [0.5, 10, 20] becomes [0.5, 5,
    // 10].
    const auto halve = [](ordered_json& list, size_t first) {
        for (size_t index = first; index < list.size(); ++index)
            if (list[index].is_number())
                list[index] = list[index].get<double>() / 2;
    };
    for (auto& [key, value] : data.items()) {
        // Lists under these two keys are halved from their first number on. Other objects and
        // lists are searched in turn, and plain numbers in them stay.
        if ((key == "at" || key == "pin") && value.is_array())
            halve(value, 0);
        else if (key == "move" && value.is_array())
            for (ordered_json& entry : value)
                halve(entry, 1);
        else if (value.is_structured())
            halveLengths(value);
    }
}

// Layouts stay as they are: the game scales them by the quality of its art.
static void halvePuppets(Pack& pack) {
    for (auto& [name, data] : pack.data)
        if (name.ends_with("skeleton"))
            halveLengths(data);
}

// Measured with the border and after halving, so on a small platform a side of 8192 becomes 4096
// and passes.
static constexpr int LARGEST_SIDE = 4096;

// Gives the pack's atlas pages and large pictures by their names, and adds the pages' descriptions to its
// files.
static std::map<std::string, Picture> layOutPictures(Pack& pack) {
    // A puppet takes its parts from the first page of its atlas.
    std::string puppets;
    for (const auto& [name, data] : pack.data)
        if (name.ends_with("skeleton"))
            puppets += data.dump();
    std::map<std::string, std::map<std::string, Sprite>> atlases;
    std::map<std::string, Picture> pictures;
    for (const auto& source : pack.sources)
        for (Sprite& sprite : source->sprites) {
            // The quotes make this a match of the whole name: arm isn't found in "forearm". The
            // flag must be set before the sprite is copied into its atlas.
            sprite.isPuppetPart = puppets.find('"' + sprite.name + '"') != std::string::npos;
            // A view's sprites join the atlas named after the pack. If a name comes twice, emplace
            // keeps the first, and checkNames has made sure that both show the same.
            if (fitsAtlas(sprite))
                atlases[source->atlas.empty() ? pack.name : source->atlas].emplace(sprite.name, sprite);
            else if (std::max(sprite.width, sprite.height) > LARGEST_SIDE)
                throw Complaint(source->file, "\"" + sprite.name + "\" is " + std::to_string(sprite.width) +
                                                  " x " + std::to_string(sprite.height) +
                                                  " pixels large; many phones show none above " +
                                                  std::to_string(LARGEST_SIDE));
            else
                pictures.emplace(sprite.name, withBorder(sprite));
        }
    for (auto& [atlas, sprites] : atlases) {
        std::vector<Sprite> all;
        for (auto& [name, sprite] : sprites)
            all.push_back(std::move(sprite));
        int number = 0;
        for (AtlasPage& page : packAtlas(atlas, std::move(all))) {
            // The first page has the bare name of its atlas and the others count from 2, as in A,
            // A_2, A_3.
            std::string name = atlas + (number++ ? "_" + std::to_string(number) : "");
            pack.files[name + ".xml"] = std::move(page.xml);
            // Pages and large pictures become files under their names, so a page must not take a
            // name that is already given away.
            if (!pictures.emplace(name, std::move(page.picture)).second)
                throw Complaint(pack.sources.front()->file.parent_path(),
                                "\"" + name +
                                    "\" is too large for the atlas and has its name; "
                                    "the smaller pictures belong into another pack");
        }
    }
    return pictures;
}

void makePacks(const fs::path& folder, const std::string& target, const Platform& platform,
               const Paper& paper, const Faces& faces, const Cache& cache, Outputs& outputs) {
    std::vector<Pack> packs;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (entry.is_directory())
            packs.push_back(findPack(entry.path()));
    std::sort(packs.begin(), packs.end(), [](const Pack& a, const Pack& b) { return a.name < b.name; });

    // Runs work on several sources at once, from all packs together, so work may change only the
    // source it is given.
    auto forEachSource = [&](const std::function<void(Source&)>& work) {
        std::vector<Source*> sources;
        for (const Pack& pack : packs)
            for (const auto& source : pack.sources)
                sources.push_back(source.get());
        inParallel(sources.size(), [&](size_t i) { work(*sources[i]); });
    };
    forEachSource([&](Source& source) {
        source.drawing = std::make_unique<Drawing>(source.file, paper);
        source.text = source.drawing->text();
    });

    // Only packs with a change are looked at any further; a new shared picture may change what any of them
    // shows.
    const Pictures shared = sharedPictures(packs, faces);
    std::erase_if(packs, [&](Pack& pack) {
        // The code of any platform but the default one joins the key, since the same drawings can
        // give other files there.
        pack.key = keyOf(pack, faces, shared) + (platform.code == Platform().code ? "" : platform.code);
        // fresh also marks the pack as current, so one that is dropped here keeps its files in
        // finish.
        return outputs.fresh("pack " + pack.name, pack.key);
    });
    forEachSource([&](Source& source) { draw(source, faces, cache); });

    std::vector<std::map<std::string, Picture>> pictures(packs.size());
    inParallel(packs.size(), [&](size_t i) {
        checkNames(packs[i], shared);
        // Has to come before writeLayouts, which turns the puppets' data into the text of their
        // files.
        if (platform.isSmall())
            halvePuppets(packs[i]);
        // Layouts are made from the sprites and stay at full size, so they must be written before
        // the pictures are halved.
        writeLayouts(packs[i]);
        if (platform.isSmall())
            halvePictures(packs[i]);
        pictures[i] = layOutPictures(packs[i]);
    });

    // Holds pointers into packs and pictures, so neither may be resized until all is encoded.
    std::vector<std::pair<Pack*, std::pair<const std::string, Picture>*>> large;
    for (size_t i = 0; i < packs.size(); ++i)
        for (auto& picture : pictures[i])
            large.emplace_back(&packs[i], &picture);
    std::mutex mutex;
    inParallel(large.size(), [&](size_t i) {
        auto& [pack, picture] = large[i];
        // Encoding needs no lock; only the pack's map of files is shared, as several pictures may
        // go into the same one.
        auto [ending, bytes] = picture->second.toFile();
        std::lock_guard lock(mutex);
        pack->files[picture->first + ending] = std::move(bytes);
    });

    for (const Pack& pack : packs) {
        Files files;
        // target stands directly before the pack's name, so for a folder it must bring its own
        // slash.
        for (const auto& [name, bytes] : pack.files)
            files[target + pack.name + "/" + name] = bytes;
        outputs.put("pack " + pack.name, pack.key, files);
    }
}
