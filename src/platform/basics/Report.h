// What the platform has to say: one line for each thing that went wrong.
#pragma once

#include <functional>
#include <string>

// The game puts its log here; until then the lines go to the terminal. They come on the game's thread.
void setReporter(std::function<void(const std::string& line)> reporter);
void report(const std::string& line);
