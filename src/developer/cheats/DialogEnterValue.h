// Asks the developer for a value. What was confirmed last is there again the next time.
#pragma once

#include "platform/display/Container.h"

#include <functional>
#include <string>

class TextInput;

class DialogEnterValue : public Container {
public:
    static constexpr float WIDTH = 300, HEIGHT = 150;
    using Done = std::function<void(const std::string& text)>;

    // `storeKey`: under which the text is kept.
    DialogEnterValue(const std::string& title, std::string storeKey, Done ok, std::function<void()> cancel);

    TextInput& textInput() { return *_input; }

private:
    std::shared_ptr<TextInput> _input;
};
