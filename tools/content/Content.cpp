/*
 * Turns the content folder into installed files, server files, archives and lists of them, in one
 * run of ContentBuild. Each step hands its bytes to _outputs under a key digested from what they
 * are made of, and skips the work when that key is still fresh. Steps also leave notes for later
 * ones: _levels for the map, _plain for the archives, _lists for resource.json. The archives and
 * the version files are drawn from what _outputs holds by then, so the steps can't be reordered
 * freely.
 */
#include "Content.h"

#include "Glyphs.h"
#include "Packs.h"
#include "Synth.h"

#include <algorithm>
#include <iostream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <set>
#include <zip.h>

using nlohmann::ordered_json;

// Raise a recipe's number when the same source would now give another result, so that it is made again.
static const char* const SOUND_RECIPE = "sound 3";
static const char* const PICTURE_RECIPE = "picture 1";
static const char* const LETTERS_RECIPE = "letters 2";

static std::string base64(const std::string& bytes) {
    // Three bytes become four characters, and one more is needed for the zero that EVP_EncodeBlock
    // writes at the end. Four bytes get room for 9 characters and come back as 8; the resize drops
    // the zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
    int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    text.resize(static_cast<size_t>(length));
    return text;
}

class ContentBuild {
public:
    ContentBuild(fs::path content, const fs::path& out, const fs::path& cache, Platform platform)
        : _platform(std::move(platform)),
          _content(std::move(content)),
          _cache(cache),
          _outputs(out) {}

    // The order matters. readLands, called by makeConfigs, looks into the layouts of the packs and
    // into _levels, so makePacks and makeLevels go first. makeArchives gathers what is installed
    // and needs _plain from makeConfigs. makeLists comes after all that puts files under _served,
    // or the version files would miss some.
    void run() {
        Paper paper(_content / "paper.svg");
        Faces faces(_content / "fonts.json");
        makePacks(_content / "packs", _installed, _platform, paper, faces, _cache, _outputs);
        makeSounds();
        makeTexts();
        makeLevels();
        makeEvents();
        makeConfigs();
        makeShopItems();
        makeLooseFiles(paper, "embedded", "install/");
        makeLooseFiles(paper, "online", "server/");
        makeLooseFiles(paper, "backstage", "server/");
        makeFonts(faces);
        makeArchives();
        makeLists();
        _outputs.finish();
        _cache.tidy();
    }

private:
    // For a file that costs nothing to make: it is written only when its bytes have changed.
    void put(const std::string& path, const std::string& bytes) {
        // The bytes are their own key here, unlike in the steps that digest their source to be
        // spared the making.
        std::string key = sha1(bytes);
        if (!_outputs.fresh(path, key))
            _outputs.put(path, key, {{path, bytes}});
    }

    // What the game keeps as Base64 text is installed so; a server offers it plain.
    void putEncoded(const std::string& path, const ordered_json& data) {
        put(_served + path, data.dump());
        put(_installed + path, base64(data.dump()));
    }

    void makeSounds() {
        std::vector<fs::path> scores = filesIn(_content / "sounds", ".score");
        // The jobs share _outputs and _cache, so both must bear calls from several threads at
        // once.
        inParallel(scores.size(), [&](size_t i) {
            std::string text = readFile(scores[i]), path = "sound/" + scores[i].stem().string() + ".mp3";
            // The recipe is part of the key, so raising its number makes each sound again even
            // though its score is the same.
            std::string key = sha1(SOUND_RECIPE + text);
            if (_outputs.fresh(path, key))
                return;
            std::string bytes =
                _cache.get(SOUND_RECIPE, text, [&] { return toMp3(play(readScore(text, scores[i]))); });
            _outputs.put(path, key, {{_installed + path, bytes}, {_served + path, bytes}});
        });
        // The lists are filled after the parallel part, because push_back from several jobs would
        // clash and leave the order to chance. The score "gameplay" goes into a list of its own.
        for (const fs::path& score : scores)
            _lists[score.stem() == "gameplay" ? "gameSound" : "sound"].push_back(
                "sound/" + score.stem().string() + ".mp3");
    }

    // While somebody writes a new text, English stands in for the languages that still lack it.
    void makeTexts() {
        const fs::path first = _content / "texts" / "en.json";
        // Without en.json nothing is filled in, and each language is written with just the texts
        // it has.
        const ordered_json english = fs::exists(first) ? readJson(first) : ordered_json::object();
        for (const fs::path& file : filesIn(_content / "texts", ".json")) {
            ordered_json texts = readJson(file);
            for (const auto& [key, text] : texts.items())
                if (!text.is_string())
                    throw Complaint(file, "\"" + key + "\" is no text");
            // Only missing keys are added. A text that is there stays, even an empty one.
            for (const auto& [key, text] : english.items())
                if (!texts.contains(key))
                    texts[key] = text;
            std::string name = file.filename().string();
            put(_installed + name, texts.dump());
            put(_served + name, texts.dump());
            _lists["Translate"].push_back(name);
        }
    }

    // Each file holds one level or a list of them; they follow each other by their files' names.
    void makeLevels() {
        ordered_json levels = ordered_json::array();
        std::map<int, fs::path> known;
        for (const fs::path& file : filesIn(_content / "levels", ".json")) {
            ordered_json found = readJson(file);
            // A single level is wrapped into a list so that one loop serves both forms. Either way
            // the loop runs over a temporary copy, which lives until the loop ends, so levels may
            // be moved out of it.
            for (ordered_json& level : found.is_array() ? found : ordered_json::array({found})) {
                if (!level.is_object() || !level.contains("id") || !level["id"].is_number_integer())
                    throw Complaint(file, "a level needs an \"id\"");
                // emplace changes nothing when the id is taken and returns the earlier entry,
                // whose file the complaint then names. Two levels with one id in the same file are
                // caught as well.
                if (auto [other, fresh] = known.emplace(level["id"], file); !fresh)
                    throw Complaint(file, "the level " + level["id"].dump() + " is also in " +
                                              fs::proximate(other->second).string());
                levels.push_back(std::move(level));
            }
        }
        // Without levels there is no levels.json and _levels stays empty, so a land that claims
        // any level is refused in readLands.
        if (levels.empty())
            return;
        putEncoded("levels.json", levels);
        _lists["Levels"].push_back("levels.json");
        for (const auto& [id, file] : known)
            _levels.insert(id);
    }

    // The map ends with its last land. Each level of a land needs its file, and its place in the land's two
    // drawings.
    ordered_json readLands(const fs::path& file) const {
        // Checks the lands against levels and drawings, then adds the map's end to them. With
        // lands from 1 to 20 and from 21 to 35, both numbers in "data" become 35, whatever the
        // file itself had there.
        ordered_json lands = readJson(file);
        const ordered_json records = lands.value("locations", ordered_json::array());
        int last = 0;
        for (const ordered_json& land : records) {
            const std::string name = land.value("texture", "");
            last = std::max(last, land.value("to", 0));
            // A land without "from" starts at level 1, and one without "to" has no levels to
            // check.
            for (int level = land.value("from", 1); level <= land.value("to", 0); ++level) {
                const std::string place = "Point_" + std::to_string(level);
                if (!_levels.contains(level))
                    throw Complaint(file, name + " has a level " + std::to_string(level) +
                                              " that no file in levels/ holds");
                // The second drawing is named after the first: for a land with the texture
                // "Forest", level 12 needs Point_12 in both Forest and VerticalForest.
                for (const std::string& drawing : {name, "Vertical" + name})
                    if (!hasPart(drawing, place))
                        throw Complaint(_content / "packs" / drawing / (drawing + ".svg"), "lacks " + place);
            }
        }
        // A level past the last land still counts as shown if some land's drawing has a Point_S_
        // part for it: with the map ending at 35, level 36 needs Point_S_36.
        const auto isOnMap = [&](int level) {
            return level <= last || std::ranges::any_of(records, [&](const ordered_json& land) {
                       return hasPart(land.value("texture", ""), "Point_S_" + std::to_string(level));
                   });
        };
        // This is a message and no complaint, so levels can be built before they have a land.
        for (int level : _levels)
            if (!isOnMap(level))
                std::cout << file.filename().string() << ": no land has the level " << level
                          << ", so the map doesn't show it yet\n";
        lands["data"] = {{"max_level", last}, {"max_safe_level", last}};
        return lands;
    }

    bool hasPart(const std::string& drawing, const std::string& name) const {
        // The layout must be among this build's outputs; for a drawing that was not packed the
        // answer is no, and nothing is read. The quotes belong to the search: without them Point_1
        // would be found in Point_12.
        const std::string layout = _installed + drawing + "/" + drawing + ".json";
        return _outputs.files().contains(layout) &&
               readFile(_outputs.folder() / layout).find('"' + name + '"') != std::string::npos;
    }

    // A timed event's levels; the game asks for them when the server names their address.
    void makeEvents() {
        // These files lie outside _served, so versionFile leaves them out.
        for (const fs::path& file : filesIn(_content / "events", ".json"))
            put("server/events/" + file.filename().string(), ordered_json{{"levels", readJson(file)}}.dump());
    }

    void makeConfigs() {
        for (const fs::path& file : filesIn(_content / "configs", ".json")) {
            std::string name = file.filename().string();
            if (name == "locations.json") {
                putEncoded(name, readLands(file));
                _lists["Locations"].push_back(name);
            } else {
                // Other configs are installed as Base64 and get no loose file on the server. Their
                // plain text is noted under the path within the pack, which is the name archive
                // looks up.
                std::string text = readJson(file).dump(), path = "default_configs/" + name;
                put(_installed + path, base64(text));
                _plain[path] = text;
            }
        }
    }

    // The shop's boosters and services once more, as a pack of their own.
    void makeShopItems() {
        const fs::path file = _content / "configs" / "mobile_shop.json";
        if (!fs::exists(file))
            return;
        ordered_json lists = {{"booster", ordered_json::array()}, {"service", ordered_json::array()}};
        // The two keys of lists decide what is kept; an item of another type, or of none, is
        // passed over.
        for (const ordered_json& item : readJson(file).value("shop_items", ordered_json::array()))
            if (const auto list = lists.find(item.value("type", "")); list != lists.end())
                list->push_back(item);
        const std::string name = "items.json";
        put(_installed + name, lists.dump());
        put(_served + name, lists.dump());
        _lists["mobile_shop"].push_back(name);
    }

    // Each drawing of a folder as one picture, and its JSON files as they are.
    void makeLooseFiles(const Paper& paper, const std::string& folder, const std::string& place) {
        std::vector<fs::path> drawings = filesIn(_content / folder, ".svg");
        inParallel(drawings.size(), [&](size_t i) {
            Drawing drawing(drawings[i], paper);
            // The text is taken after links and borrowed definitions have been put in, so a change
            // in a linked drawing or in the paper changes the key as well.
            std::string key = sha1(PICTURE_RECIPE + drawing.text()), name = drawings[i].stem().string();
            // The output goes by folder and name rather than by its path, because the file's
            // ending is known only once the picture has been drawn.
            if (_outputs.fresh(folder + " " + name, key))
                return;
            auto [ending, bytes] = drawing.picture().toFile();
            _outputs.put(folder + " " + name, key, {{place + folder + "/" + name + ending, bytes}});
        });
        for (const fs::path& file : filesIn(_content / folder, ".json"))
            put(place + folder + "/" + file.filename().string(), readJson(file).dump());
    }

    void makeFonts(const Faces& faces) {
        ordered_json list = ordered_json::array();
        for (const Face& face : faces.all()) {
            fs::path file = fs::path("/usr/share/fonts/truetype") / face.file;
            std::string font = readFile(file), name = "install/embedded/" + face.name;
            // A face with a picture size becomes a sheet of drawn letters with a .fnt description,
            // and stays out of fonts.json. The others are installed as font files and listed
            // there.
            if (face.pictureSize > 0) {
                // The key holds the digest of the faces and the font's own bytes, so an updated
                // system font has its letters drawn again.
                std::string key = sha1(LETTERS_RECIPE + faces.digest() + font);
                if (!_outputs.fresh("letters " + face.name, key)) {
                    GlyphSheet sheet = drawGlyphs(face, file);
                    _outputs.put("letters " + face.name, key,
                                 {{name + ".png", sheet.png}, {name + ".fnt", sheet.xml}});
                }
                continue;
            }
            put("install/embedded/" + file.filename().string(), font);
            // A rim of -1 stands for a face without a rim colour.
            list.push_back({{"name", face.name},
                            {"file", file.filename().string()},
                            {"rim", face.rimColor().value_or(-1)},
                            {"rimWidth", face.rimWidth}});
        }
        put("install/embedded/fonts.json", list.dump());
    }

    // Each pack's folder as one archive.
    void makeArchives() {
        // Files are grouped by their first folder: "gems/gems.json" goes into the pack gems, while
        // "levels.json" at the top and all of sound/ go into none. The groups are copies, so the
        // jobs below can add archives to _outputs without disturbing this loop.
        std::map<std::string, std::map<std::string, MadeFile>> packs;
        for (const auto& [path, file] : _outputs.files())
            if (path.starts_with(_installed)) {
                std::string name = path.substr(_installed.size());
                if (size_t slash = name.find('/');
                    slash != std::string::npos && name.substr(0, slash) != "sound")
                    packs[name.substr(0, slash)][name] = file;
            }
        std::vector<std::string> names;
        for (const auto& [name, files] : packs)
            names.push_back(name);
        inParallel(names.size(), [&](size_t i) {
            std::string state, path = _served + names[i] + ".zip";
            // Names and digests in sorted order stand for the archive's content: it is packed
            // again when a file is added, removed, renamed or changed.
            for (const auto& [name, file] : packs.at(names[i]))
                state += name + ' ' + file.digest + '\n';
            if (!_outputs.fresh(path, sha1(state)))
                _outputs.put(path, sha1(state), {{path, archive(packs.at(names[i]))}});
        });
    }

    // The library's first call notes for all later ones what an archive must allow. A second call meanwhile
    // would read half of that note, and refuse.
    static zip_t* openFresh(zip_source_t* target, zip_error_t* error) {
        static std::mutex mutex;
        const std::lock_guard lock(mutex);
        return zip_open_from_source(target, ZIP_TRUNCATE, error);
    }

    std::string archive(const std::map<std::string, MadeFile>& files) const {
        zip_error_t error;
        zip_error_init(&error);
        zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
        // This holds one more reference to the target. zip_close gives up the archive's own, and
        // the finished bytes are read from the target after that.
        zip_source_keep(target);
        zip_t* zip = openFresh(target, &error);
        if (!zip)
            throw std::runtime_error(std::string("zip: ") + zip_error_strerror(&error));
        std::vector<std::string> contents; // they must live until the archive is closed
        // libzip gets pointers into these strings, and a short string keeps its characters inside
        // itself. Were the vector to grow and move them, those pointers would dangle.
        contents.reserve(files.size());
        for (const auto& [name, file] : files) {
            auto plain = _plain.find(name);
            // Configs go in as plain text, though they are installed as Base64.
            contents.push_back(plain != _plain.end() ? plain->second
                                                     : readFile(_outputs.folder() / (_installed + name)));
            zip_source_t* source = zip_source_buffer(zip, contents.back().data(), contents.back().size(), 0);
            zip_int64_t index = zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8);
            zip_file_set_mtime(zip, zip_uint64_t(index), 1, 0); // the same content is the same archive
            // PNG and JPEG are compressed already, so deflating them would cost time and gain next
            // to nothing.
            bool packed = name.ends_with(".png") || name.ends_with(".jpg");
            zip_set_file_compression(zip, zip_uint64_t(index), packed ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 0);
        }
        // Here the sources are read, compressed and written; until now they were only noted.
        if (zip_close(zip) != 0)
            throw std::runtime_error(std::string("zip: ") + zip_strerror(zip));
        zip_stat_t stat;
        zip_source_open(target);
        zip_source_stat(target, &stat);
        std::string bytes(stat.size, 0);
        zip_source_read(target, bytes.data(), bytes.size());
        zip_source_close(target);
        // Gives back the reference kept above.
        zip_source_free(target);
        return bytes;
    }

    // What the game can do without until the player has come further: content/later.json.
    std::set<std::string> laterFiles() const {
        // Names are relative to _served, as in the version files. A missing file means that
        // nothing can wait, while a name that isn't offered stops the build, so a typing error
        // can't pass unnoticed. The archives must have been made by now, since they can be named
        // here too.
        const fs::path file = _content / "later.json";
        std::set<std::string> names;
        if (!fs::exists(file))
            return names;
        for (const ordered_json& name : readJson(file)) {
            if (!name.is_string() || !_outputs.files().contains(_served + name.get<std::string>()))
                throw Complaint(file, name.dump() + " is nothing that a server offers");
            names.insert(name);
        }
        return names;
    }

    // resource.json says which loose files make up a pack. A version file lists what a server offers: one has
    // all of it, the other only what the game must start with.
    void makeLists() {
        ordered_json resources = ordered_json::object();
        for (const auto& [pack, files] : _lists)
            resources[pack] = files;
        put(_installed + "resource.json", resources.dump());
        put(_served + "resource.json", resources.dump());

        // resource.json has been put by now and so is listed itself. The version files lie outside
        // _served and don't list themselves.
        const std::string all = versionFile({});
        put("install/assets/version.json", all);
        put("server/mobile_version.json", all);
        put("server/mobile_version_base.json", versionFile(laterFiles()));
    }

    std::string versionFile(const std::set<std::string>& without) const {
        ordered_json files = ordered_json::array();
        std::string state;
        for (const auto& [path, file] : _outputs.files()) {
            if (!path.starts_with(_served) || without.contains(path.substr(_served.size())))
                continue;
            files.push_back(
                {{"file", path.substr(_served.size())}, {"ver", file.digest}, {"size", file.size}});
            // The version is the first 8 hex digits of a digest over all listed digests, so
            // changed content gives a new version and unchanged content keeps it.
            state += file.digest;
        }
        ordered_json list{{"version", sha1(state).substr(0, 8)}, {"content", {{_platform.code, files}}}};
        // With nothing left out there is no mark, and both lists come out the same.
        if (!without.empty())
            list["base"] = true; // the game that comes with it fetches the rest
        return list.dump();
    }

    // Members are initialised in the order they are declared, and the two paths below are built
    // from _platform, so it must stay above them.
    const Platform _platform;
    const std::string _installed = "install/assets/" + _platform.code + "/";
    const std::string _served = "server/" + _platform.code + "/";
    fs::path _content;
    Cache _cache;
    Outputs _outputs;
    std::set<int> _levels;                                  // that there are
    std::map<std::string, std::vector<std::string>> _lists; // pack -> its loose files
    std::map<std::string, std::string> _plain; // what an archive holds instead of the installed file
};

void buildContent(const fs::path& content, const fs::path& out, const fs::path& cache,
                  const Platform& platform) {
    // The lock file lies in this folder, so the folder has to be there first.
    fs::create_directories(out);
    FileLock lock(out / ".lock"); // the game and its tests are built from the same folder
    ContentBuild(content, out, cache, platform).run();
}
