// The player's lives, with the time until the next one or until endless lives end.
#pragma once

#include "core/net/Attempts.h"
#include "framework/components/Component.h"

class ZButton;

class LifePanel : public Component {
public:
    static std::string convertToHHMMSS(int seconds); // "05:00", and with hours "10:05:00"

private:
    void assignView() override;
    void unassignView() override { _buttonAdd = nullptr; }
    void update();

    ZButton* _buttonAdd = nullptr;
};

// Asks for the player's profile when a life is back and when endless lives have ended; more and more seldom
// while the server's answer has the life still to come.
class LifePanelController {
public:
    explicit LifePanelController(SystemManager& systemManager);

private:
    Attempts _attempts{2};
    Listener _lifeListener, _infinityListener;
};
