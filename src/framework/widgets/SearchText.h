// A text of a drawing that the player can write into, to search for something.
#pragma once

#include "framework/components/Component.h"
#include "platform/text/TextInput.h"

class SearchText : public Component {
public:
    static constexpr const char* LOG = "searchtext";

    const std::string& searchingText() const { return _searchingText; }
    void align(); // lays the input over the drawn text again, after that has moved
    void clean();
    // A dialog calls this when it begins to hide.
    void removeTextField();
    // Empties the field and says true when it holds Russian letters that the chosen language has no use for.
    bool skipRu(std::string_view text);

protected:
    void beginView() override;
    void endView() override;
    virtual void handleSearch(const std::string&) {} // after each change

private:
    void write();
    void stopWriting();

    std::shared_ptr<Text> _text;
    std::shared_ptr<TextInput> _input;
    std::string _placeholder, _searchingText;
};
