// A window of the phone over the game, such as the store's. The game is inactive while it is there.
#pragma once

#include "platform/display/Container.h"

class Folder;
class Quad;
class Stage;
class Text;

namespace backstage {

// Places are given in the pixels of the sheet's drawing in content/backstage/.
class Sheet {
public:
    // The back key calls `back`. Whatever is called may destroy the sheet.
    Sheet(Stage& stage, const Folder& content, const std::string& drawing, std::function<void()> back);
    ~Sheet();

    static std::string translate(std::string_view key, const std::string& value = "");
    void addTitle(Rect place, const std::string& words);
    Text& addSentence(Rect place, const std::string& words);
    void addButton(const std::string& name, const std::string& drawing, Point middle,
                   const std::string& words, std::function<void()> pressed);

private:
    std::shared_ptr<DisplayObject> picture(const std::string& drawing) const;
    void fit();

    Stage& _stage;
    const Folder& _content;
    std::shared_ptr<Container> _root, _paper;
    std::shared_ptr<Quad> _shade;
    std::vector<Listener> _listeners;
};

}
