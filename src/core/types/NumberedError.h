// An error with a number of its own, by which its bug reports are sorted.
#pragma once

#include <stdexcept>

class NumberedError : public std::runtime_error {
public:
    NumberedError(int id, const std::string& message) : std::runtime_error(message), _id(id) {}

    int id() const { return _id; }

private:
    int _id;
};
