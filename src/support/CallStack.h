// The calls that led to an error, as a bug report names them.
#pragma once

#include <exception>
#include <string>
#include <vector>

class CallStack {
public:
    // Where the error was thrown. For one that was only made to be reported, where the caller stands.
    static CallStack of(const std::exception& error);
    // From lines such as "./game(_ZN5Board4swapEv+0x1f) [0x55d0]", the innermost call first.
    explicit CallStack(const std::vector<std::string>& symbols);

    std::string text() const; // every call, each on a line
    // The three innermost of the game's own calls: "Board.swap() <- Turn.play() <- <anonymous>()".
    std::string brief() const;

private:
    std::vector<std::string> _calls; // "Board::swap"; empty for a function whose name isn't known
};

// Writes the symbols of all calls that led to `returnAddress` into an open file. Safe in a signal handler.
void writeCallSymbols(int file, const void* returnAddress);
