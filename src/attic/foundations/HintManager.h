// One short text over everything, at the pointer or beside a view, until it is hidden.
#pragma once

#include "core/SystemManager.h"
#include "platform/text/Text.h"

class Container;

class HintManager : public BaseManager {
public:
    static constexpr float HINT_OFFSET = 10; // from the pointer, or from the view's edge

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    void showOnMouse(const std::string& text); // turns away from the edges of the screen
    void showInside(const DisplayObject& view, const std::string& text);
    // Beside an edge: at the pointer's place along it, or else at its middle. "Under" is above the upper one.
    void showLeftOf(const DisplayObject& view, const std::string& text, bool follows = true);
    void showRightOf(const DisplayObject& view, const std::string& text, bool follows = true);
    void showUnderOf(const DisplayObject& view, const std::string& text, bool follows = true);
    void showDownOf(const DisplayObject& view, const std::string& text, bool follows = true);
    void hide();

private:
    void show(const std::string& text);
    void place(Point middle);
    Point besideEdge(const Rect& bounds, bool follows) const;

    std::shared_ptr<Container> _hint;
    std::shared_ptr<Text> _text;
    Point _pointer;
    Listener _touches;
};

// For a game that has added one to its managers.
inline HintManager* hintManager(const SystemManager& systemManager) {
    return systemManager.getManager<HintManager>();
}
