// The end of the log over the whole game, for whoever types its three digits on a keyboard.
#pragma once

#include "core/Log.h"
#include "platform/basics/Event.h"

#include <deque>

class Stage;
class Container;

class DebugConsole : public Log::Console {
public:
    DebugConsole(Stage& stage, std::string keys);
    ~DebugConsole() override { setVisible(false); }

    void write(int priority, const std::string& line) override;
    void setVisible(bool visible) override;
    std::string text() const override;

private:
    void typed(const std::string& letters);

    Stage& _stage;
    std::string _keys, _typed;
    std::deque<std::string> _lines;
    std::shared_ptr<Container> _view; // only while it is shown
    Listener _keyListener, _frameListener;
};
