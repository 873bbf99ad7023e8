// Waits while the view shows something. Without a view it is over at once.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

#include <functional>

class ShowCommand : public BaseGameCommand {
public:
    using Show = void (IGameFieldView::*)(std::function<void()> complete);

    explicit ShowCommand(Show show, double delay = 0) : _show(show), _delay(delay) {}

protected:
    void executeExt() override {
        if (view() && _delay > 0)
            session().clock.call(_delay, _alive.guard([this] { show(); }));
        else
            show();
    }

private:
    void show() {
        if (view())
            (view()->*_show)(_alive.guard([this] { commandComplete(); }));
        else
            commandComplete();
    }

    Show _show;
    double _delay;
};
