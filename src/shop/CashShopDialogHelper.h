// Opens the coin shop, and tells whoever waits for coins when the player has left it.
#pragma once

#include "core/TypeKey.h"
#include "platform/basics/Event.h"

class SystemManager;

class CashShopDialogHelper : public EventDispatcher {
public:
    // Once after each show(): a coin shop has closed, or the news that the connection has failed.
    static constexpr Event<> HIDE_COMPLETE{"hideComplete"};

    explicit CashShopDialogHelper(SystemManager& systemManager) : _systemManager(systemManager) {}

    void show(TypeKey coinShop);
    void hide();

private:
    SystemManager& _systemManager;
    TypeKey _shown;
    Listener _hideListener;
};
