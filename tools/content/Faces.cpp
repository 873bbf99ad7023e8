/*
 * Reads the list of faces from a JSON file and picks the one that a text element asks for. The
 * list keeps the file's order, as the first match wins, and the digest is taken of the file's
 * exact text. A face that isn't found ends in a Complaint.
 */
#include "Faces.h"

#include "Style.h"

#include <nlohmann/json.hpp>

Faces::Faces(const fs::path& file) {
    std::string text = readFile(file);
    _digest = sha1(text);
    // Broken JSON gives a discarded value instead of an exception, and that is no array either.
    auto list = nlohmann::json::parse(text, nullptr, false);
    if (!list.is_array())
        throw Complaint(file, "is no JSON list");
    for (const auto& one : list) {
        if (!one.is_object() || !one.contains("name") || !one.contains("file"))
            throw Complaint(file, "each face needs a name and a file");
        _faces.push_back({one["name"], one["file"], one.value("rim", ""), one.value("rimWidth", 0.),
                          one.value("pictureSize", 0.), one.value("figuresOnly", false)});
    }
}

const Face& Faces::find(const fs::path& drawing, pugi::xml_node text) const {
    std::string family = inherited(text, "font-family"), weight = inherited(text, "font-weight");
    std::erase_if(family, [](char c) { return c == '\'' || c == '"'; });
    family = family.substr(0, family.find(','));
    if (weight == "bold" || number(weight, 400) >= 600)
        family += " Bold";
    std::string rim = inherited(text, "stroke");
    if (rim == "none")
        rim.clear();
    // The family may be just the beginning of a name: "Andika" also finds "Andika Basic", but not
    // "Andika Bold". Strokes are compared as text, so #fff doesn't match #ffffff.
    for (const Face& face : _faces)
        if (face.name.starts_with(family) && face.rim == rim &&
            (face.name.size() == family.size() || !face.name.substr(family.size()).starts_with(" Bold")))
            return face;
    throw Complaint(drawing, nameOf(text) + ": fonts.json has no face \"" + family + "\"" +
                                 (rim.empty() ? " without a stroke" : " with the stroke " + rim));
}
