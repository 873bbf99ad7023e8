// Raw bytes and text, looked at as the same thing.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

// Bytes or text of somebody else, not copied.
class ByteView : public std::span<const uint8_t> {
public:
    ByteView() = default;
    ByteView(std::span<const uint8_t> bytes) : span(bytes) {}
    ByteView(const Bytes& bytes) : span(bytes) {}
    ByteView(std::string_view text) : span(reinterpret_cast<const uint8_t*>(text.data()), text.size()) {}
    ByteView(const std::string& text) : ByteView(std::string_view(text)) {}
    ByteView(const char* text) : ByteView(std::string_view(text)) {}

    std::string_view text() const { return {reinterpret_cast<const char*>(data()), size()}; }
    Bytes copy() const { return {begin(), end()}; }
};
