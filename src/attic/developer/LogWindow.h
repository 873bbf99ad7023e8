// Shows a `ScreenLog` over the game, without the lines of the channels that are switched off, and saves it.
#pragma once

#include "platform/display/Container.h"

#include <set>

class LabelButton;
class LogView;
class Quad;
class ScreenLog;
class Stage;

class LogWindow {
public:
    LogWindow(Stage& stage, ScreenLog& log); // hidden at first
    ~LogWindow() { hide(); }

    void show(); // on top
    void hide() { _window->removeFromParent(); }
    void toggle() { _window->parent() ? hide() : show(); }
    void setSize(float width = 300, float height = 200);
    void setAutoScroll(bool isOn);

    // A line belongs to every channel whose name stands in it between blanks.
    void addChannelToggler(const std::string& channel);
    void setChannelVisibility(const std::string& channel, bool isVisible);
    bool isChannelDisabled(const std::string& channel) const { return _disabledChannels.contains(channel); }

private:
    void refresh();
    void save() const;

    Stage& _stage;
    ScreenLog& _log;
    std::set<std::string> _disabledChannels;
    std::shared_ptr<Container> _window, _channelPanel;
    std::shared_ptr<Quad> _ground, _channelGround;
    std::shared_ptr<LogView> _view;
    std::shared_ptr<LabelButton> _close;
    std::vector<std::shared_ptr<LabelButton>> _togglers; // each is named after its channel
    Listener _newLines, _drag;
};
