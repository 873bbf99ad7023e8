// Shows one full screen at a time, and changes to the next one behind a curtain:
//
//     screenManager->show(Lobby{});
#pragma once

#include "core/BaseManager.h"
#include "framework/dialogs/DialogContainer.h"
#include "framework/dialogs/Screen.h"

class ScreenManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.screen.manager";
    static constexpr Event<> SHOW_FAILED{"showFailed"}; // the screen that was asked for could not be built

    // In app/: bind<LobbyScreen>().
    template <class Class> void bind() {
        static_assert(std::is_base_of_v<Screen, Class>);
        _container.bind<Class>();
    }

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // Nothing changes where this screen is shown already.
    void show(ShowRequest request);
    void showPreviousScreen(); // with the default values of its arguments
    void hide(Screen& screen, bool force = false) { _container.hide(screen, force); }

    template <class Arguments> void hide(bool force = false) {
        if (shows<Arguments>())
            hide(*_current, force);
    }

    Screen* currentScreen() const { return _current; }
    // One of these: shows<Lobby, EventLocation>().
    template <class... Arguments> bool shows() const {
        return _current && ((_current->request().type() == TypeKey::of<Arguments>()) || ...);
    }
    // The same, and no other screen is on its way.
    template <class... Arguments> bool staysOn() const {
        return shows<Arguments...>() && (_state == State::RESTING || _state == State::ARRIVING);
    }
    bool isComing(TypeKey type) const { return _next.type() == type; }
    TypeKey previousScreenType() const { return _previousType; }

    // The dialog that covers every change of screens, such as TypeKey::of<Curtain>(). It hides itself when
    // the next screen is shown.
    TypeKey preScreenHolder;

private:
    enum class State : uint8_t {
        RESTING,
        WAITING_FOR_CURTAIN,
        LEAVING,  // the current screen hides
        ARRIVING, // the next one loads and moves in
    };

    void lowerCurtain();
    void change();
    void showNext();
    void failed();
    void restWithoutChange();
    void showStarted(Dialog* screen);
    void hidden(Dialog* screen);

    DialogContainer _container;
    State _state = State::RESTING;
    TypeKey _requestedType, _previousType;
    ShowRequest _next; // waits for the curtain, or for the current screen to hide
    Screen* _current = nullptr;
    std::vector<Dialog*> _left; // hidden, and still in sight
    std::vector<Listener> _listeners;
    std::vector<Listener> _curtainListeners;
};
