// The console's panel with one link for each dialog that can be tried out.
#pragma once

#include "platform/display/Container.h"

#include <map>

class Stage;

class DialogsList : public Container {
public:
    static constexpr const char* NAME = "dialogsList";

    DialogsList() { setName(NAME); }

    // It is listed under the letters, digits and underscores of its label, in the place of an entry that
    // had the same. Without a function that entry goes.
    void addDialogToList(std::string label, std::function<void()> function, std::string tooltip = {});

    void open(Stage& stage, Point position, float fontSize);
    void close();

private:
    struct Entry {
        std::function<void()> function;
        std::string tooltip;
    };

    void build();

    std::map<std::string, Entry> _entries;
    float _fontSize = 0;
    Listener _drag;
};
