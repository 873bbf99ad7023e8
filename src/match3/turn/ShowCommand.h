// Waits while the view shows something. Without a view it is over at once.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

#include <functional>

class ShowCommand : public BaseGameCommand {
public:
    using Show = void (IGameFieldView::*)(std::function<void()> complete);

    explicit ShowCommand(Show show) : _show(show) {}

protected:
    void executeExt() override {
        if (view())
            (view()->*_show)(_alive.guard([this] { commandComplete(); }));
        else
            commandComplete();
    }

private:
    Show _show;
};
