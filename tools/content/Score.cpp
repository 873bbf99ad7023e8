/*
 * Reads a score line by line into notes with times in seconds and pitches in hertz. readLine takes
 * a line as a setting, as the definition of a voice or as notes for one. Each voice has its own
 * clock, its length, which addSign moves on; endPart sets all clocks to the same time, and join
 * does so once more and gathers the notes. Settings hold from their line on, so the order of lines
 * matters.
 */
#include "Score.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <sstream>

static const std::map<std::string, Instrument> INSTRUMENTS = {
    {"bell", Instrument::BELL},
    {"celesta", Instrument::CELESTA},
    {"harp", Instrument::HARP},
    {"pizzicato", Instrument::PIZZICATO},
    {"xylophone", Instrument::XYLOPHONE},
    {"flute", Instrument::FLUTE},
    {"clarinet", Instrument::CLARINET},
    {"wood", Instrument::WOOD},
    {"drum", Instrument::DRUM},
    {"shaker", Instrument::SHAKER},
    {"air", Instrument::AIR},
};
static constexpr double MIDDLE = 523.25; // C5, the pitch of an "x"
static constexpr double LONGEST = 600;   // seconds

struct Voice {
    Instrument instrument = Instrument::BELL;
    // side runs from -1 at the left to 1 at the right.
    double loudness = 1, side = 0;
    std::vector<Note> notes;
    // Where the voice's next sign begins, in seconds from the start of the score.
    double length = 0;
};

class ScoreReader {
public:
    explicit ScoreReader(const fs::path& file) : _file(file) {}

    Score read(const std::string& text) {
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);) {
            ++_line;
            // A remark behind other words needs two spaces before its #. Without one, find gives
            // npos and the whole line stays.
            std::istringstream words(line.substr(0, line.find("  #")));
            if (std::string first; words >> first && first[0] != '#')
                readLine(first, words);
        }
        return join();
    }

private:
    [[noreturn]] void complain(const std::string& what) const {
        throw Complaint(_file, "line " + std::to_string(_line) + ": " + what);
    }

    // 3, 0.5 or 1/4
    double number(std::istream& words, double least, double most) const {
        std::string word;
        words >> word;
        char* end = nullptr;
        // In 1/4 the first strtod stops at the slash and the second reads on behind it, which
        // gives 0.25. The range below is tested in the negative so that NaN, as from 0/0, is
        // refused too.
        double value = std::strtod(word.c_str(), &end);
        if (*end == '/')
            value /= std::strtod(end + 1, &end);
        if (word.empty() || *end || !(value >= least && value <= most)) {
            std::ostringstream range;
            range << "expected a number from " << least << " to " << most << ", not \"" << word << '"';
            complain(range.str());
        }
        return value;
    }

    void readLine(const std::string& first, std::istream& words) {
        // The fixed words are tried first, so none of them can name a voice. Tempo 120 makes a
        // beat 60 / 120 = 0.5 seconds.
        if (first == "tempo")
            _beat = 60 / number(words, 20, 400);
        else if (first == "step")
            _step = number(words, 0.01, 16);
        else if (first == "loudness")
            _score.loudness = number(words, -60, -10);
        else if (first == "loop")
            _score.loop = true;
        else if (first == "part")
            endPart();
        else if (words >> std::ws; words.peek() == '=')
            defineVoice(first, words);
        else
            readNotes(first, words);
    }

    // melody = bell 0.8 left 0.3
    void defineVoice(const std::string& name, std::istream& words) {
        std::string instrument, side;
        words.ignore();
        words >> instrument;
        // A voice that is defined again keeps its notes and its place. Notes already read carry
        // their own copy of the old settings.
        Voice& voice = _voices[name];
        if (!INSTRUMENTS.contains(instrument))
            complain("no instrument is called \"" + instrument + "\"");
        voice.instrument = INSTRUMENTS.at(instrument);
        // Loudness may be left out: what doesn't begin with a digit is read as the side.
        if (words >> std::ws; std::isdigit(words.peek()))
            voice.loudness = number(words, 0, 2);
        if (!(words >> side))
            return;
        if (side != "left" && side != "right")
            complain("expected left or right, not \"" + side + "\"");
        voice.side = number(words, 0, 1) * (side == "left" ? -1 : 1);
    }

    void readNotes(const std::string& name, std::istream& words) {
        auto found = _voices.find(name);
        // An instrument's name works as a voice without a definition, at loudness 1 and in the
        // middle.
        if (found == _voices.end() && INSTRUMENTS.contains(name))
            found = _voices.emplace(name, Voice{INSTRUMENTS.at(name)}).first;
        if (found == _voices.end())
            complain("no voice and no instrument is called \"" + name + "\"");
        Voice& voice = found->second;
        for (std::string word; words >> word;) {
            if (word == "|")
                continue;
            double step = _step * _beat;
            if (word[0] == '(') { // several in the time of one
                // Words are gathered up to one that ends in a bracket, and they share the step
                // evenly: with 0.25 seconds, (C5 E5 G5 E5) gives each note 0.0625.
                std::vector<std::string> inner{word.substr(1)};
                while (!inner.back().ends_with(')') && words >> word)
                    inner.push_back(word);
                if (!inner.back().ends_with(')'))
                    complain("a \"(\" is never closed");
                inner.back().pop_back();
                for (const std::string& one : inner)
                    addSign(voice, one, step / static_cast<double>(inner.size()));
            } else {
                addSign(voice, word, step);
            }
        }
        if (voice.length > LONGEST)
            complain("this is longer than ten minutes");
    }

    void addSign(Voice& voice, std::string sign, double step) const {
        double start = voice.length;
        voice.length += step;
        if (sign == ".")
            return;
        if (sign == "-") {
            // Lengthens every note that ends where this sign begins, so a chord is held as a
            // whole. After a rest there is none, and the sign is one more rest. Times are sums of
            // fractions, hence the tolerance.
            for (Note& note : voice.notes)
                if (std::abs(note.start + note.length - start) < 1e-6)
                    note.length += step;
            return;
        }
        // The marks count wherever they stand and hold for the whole chord: C5,E5!! makes both
        // notes 1.4 * 1.4 = 1.96 times as loud. They are taken out before the split, or pitch
        // would refuse them.
        double loudness = voice.loudness * std::pow(1.4, std::count(sign.begin(), sign.end(), '!')) *
                          std::pow(0.6, std::count(sign.begin(), sign.end(), '?'));
        std::erase_if(sign, [](char c) { return c == '!' || c == '?'; });
        std::istringstream together(sign);
        for (std::string one; std::getline(together, one, ',');) {
            size_t glide = one.find('~');
            double from = pitch(one.substr(0, glide));
            double to = glide == std::string::npos ? from : pitch(one.substr(glide + 1));
            voice.notes.push_back({voice.instrument, start, step, from, to, loudness, voice.side});
        }
    }

    // C5, F#4, Bb3; x where the pitch doesn't matter.
    double pitch(const std::string& name) const {
        if (name == "x")
            return MIDDLE;
        static const std::map<char, int> STEPS = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5},
                                                  {'G', 7}, {'A', 9}, {'B', 11}};
        auto step = name.empty() ? STEPS.end() : STEPS.find(name[0]);
        std::string rest = name.empty() ? "" : name.substr(1);
        int shift = rest.starts_with('#') ? 1 : rest.starts_with('b') ? -1 : 0;
        rest = rest.substr(std::abs(shift));
        if (step == STEPS.end() || rest.size() != 1 || !std::isdigit(rest[0]))
            complain("\"" + name + "\" is no note");
        // Counts half tones from C0. A4 is 9 + 12 * 4 = 57 and gives 440; C5 is 60 and gives 440 *
        // 2^(3/12) = 523.25.
        int note = step->second + shift + 12 * (rest[0] - '0');
        return 440 * std::pow(2, (note - 57) / 12.);
    }

    // All voices meet again: those that were silent have rested, and in a loop a short one has gone round.
    void endPart() {
        double end = _part;
        for (const auto& [name, voice] : _voices)
            end = std::max(end, voice.length);
        for (auto& [name, voice] : _voices) {
            double length = voice.length - _part;
            // In a loop, a voice of 2 seconds in a part of 8 goes round 4 times, its copies 2, 4
            // and 6 seconds later. The loop line must come before a part ends to have this effect
            // on it.
            int rounds = _score.loop && length > 0 ? std::lround((end - _part) / length) : 1;
            if (rounds > 1 && std::abs(rounds * length - (end - _part)) > 1e-6)
                complain("\"" + name + "\" doesn't fit into the loop a whole number of times");
            // A separate list, since the copies are pushed onto voice.notes during the loop. Notes
            // from earlier parts are left out, and the tolerance allows for a start rounded to
            // just below _part.
            std::vector<Note> notes;
            std::ranges::copy_if(voice.notes, std::back_inserter(notes),
                                 [&](const Note& note) { return note.start > _part - 1e-6; });
            for (int round = 1; round < rounds; ++round)
                for (Note note : notes) {
                    note.start += round * length;
                    voice.notes.push_back(note);
                }
            voice.length = end;
        }
        _part = end;
    }

    Score join() {
        // The last part has no line to end it, so it ends here, and _part is then the end of the
        // score.
        endPart();
        _score.length = _part;
        if (_score.length <= 0)
            throw Complaint(_file, "has no notes");
        // The notes come voice by voice in the order of names, not of time.
        for (const auto& [name, voice] : _voices)
            _score.notes.insert(_score.notes.end(), voice.notes.begin(), voice.notes.end());
        // The score is moved out, so a reader is good for one text.
        return std::move(_score);
    }

    const fs::path& _file;
    int _line = 0;
    // Seconds in a beat and beats in a step: without other settings a sign lasts 0.25 seconds.
    double _beat = 0.5, _step = 0.5;
    double _part = 0; // where the part began
    std::map<std::string, Voice> _voices;
    Score _score;
};

Score readScore(const std::string& text, const fs::path& file) {
    return ScoreReader(file).read(text);
}
