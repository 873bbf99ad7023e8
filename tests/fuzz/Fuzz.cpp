#include "fuzz/Fuzz.h"

#include "platform/basics/Json.h"
#include "platform/basics/Random.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

// These names are the fuzzer's.
extern "C" {
int LLVMFuzzerInitialize(int* wordCount, char*** words);
int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size);
size_t LLVMFuzzerMutate(uint8_t* bytes, size_t size, size_t largest);
size_t LLVMFuzzerCustomMutator(uint8_t* bytes, size_t size, size_t largest, unsigned seed);
}

// The last word names the folder in which it keeps what it has learnt, or one file that is tried again. A new
// folder gets the game's own files.
int LLVMFuzzerInitialize(int* wordCount, char*** words) {
    const std::filesystem::path folder = (*words)[*wordCount - 1];
    int count = 0;
    if (std::filesystem::is_directory(folder) && std::filesystem::is_empty(folder))
        for (const Bytes& file : filesToDamage())
            std::ofstream(folder / std::to_string(++count)) << ByteView(file).text();
    return 0;
}

int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    decode(std::span(bytes, size));
    return 0;
}

static void gather(Json& value, std::vector<Json*>& values) {
    values.push_back(&value);
    if (value.is_structured())
        for (Json& member : value)
            gather(member, values);
}

// A value goes, becomes an odd one, or that of another place.
static void damage(Json& document, Random& random) {
    static const Json ODD = Json::parse(
        R"([null, true, 0, -1, 1, 7, 33, 255, 65536, 2147483647, 0.5, 1e300, "", "?", "1", [], {}])");
    std::vector<Json*> values;
    gather(document, values);
    Json& value = *values[random.below(int(values.size()))];
    const int deed = random.below(4);
    if (deed == 0 && value.is_structured() && !value.empty())
        value.erase(std::next(value.begin(), random.below(int(value.size()))));
    else if (deed == 1 && value.is_number_integer())
        value = value.get<int64_t>() % 1000 + random.between(-2, 2);
    else if (deed == 2)
        value = Json(*values[random.below(int(values.size()))]);
    else
        value = ODD[random.below(int(ODD.size()))];
}

// A JSON with a damaged byte is mostly none any more, and refused at once. So its values are damaged instead.
size_t LLVMFuzzerCustomMutator(uint8_t* bytes, size_t size, size_t largest, unsigned seed) {
    Random random(seed);
    Json document = Json::parse(bytes, bytes + size, nullptr, false);
    if (!document.is_structured() || random.below(20) == 0)
        return LLVMFuzzerMutate(bytes, size, largest);
    for (int times = random.between(1, 4); times > 0; --times)
        damage(document, random);
    const std::string text = document.dump(-1, ' ', false, Json::error_handler_t::replace);
    if (text.size() > largest)
        return LLVMFuzzerMutate(bytes, size, largest);
    std::memcpy(bytes, text.data(), text.size());
    return text.size();
}
