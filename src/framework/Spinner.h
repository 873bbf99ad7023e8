// Something that turns while the player waits. It covers everything else.
#pragma once

#include "framework/Popup.h"

class Spinner : public Popup {
public:
    static constexpr Event<Spinner*> SHOW_START{"showStart"}, SHOW_COMPLETE{"showComplete"},
        HIDE_COMPLETE{"hideComplete"};

    void hide(); // as the spinner manager does

protected:
    Spinner() { useAsyncDialogMode = false; }

private:
    friend class SpinnerManager;
    void tell(Moment moment) override;
};
