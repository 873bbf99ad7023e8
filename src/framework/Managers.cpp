/*
 * Fills the registry with one shared instance of each framework manager. Nothing is initialised
 * here, so a constructor cannot count on the others being ready.
 */
#include "framework/Managers.h"

#include "core/FactoryManager.h"
#include "core/SystemManager.h"
#include "core/net/InternetConnectionManager.h"
#include "framework/audio/AudioManager.h"
#include "framework/components/ComponentManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/texts/LanguageManager.h"
#include "resource/LevelsManager.h"
#include "resource/ResourceManager.h"

void addManagers(SystemManager& systemManager) {
    // The order matters in both directions. A manager that uses another one in its initialize has
    // to stand below it. As they also end from the top down, a manager that needs another one in
    // its dispose has to stand above it.
    systemManager.addManager(std::make_shared<ResourceManager>());
    systemManager.addManager(std::make_shared<ResizeManager>());
    systemManager.addManager(std::make_shared<GUIConstructor>());
    systemManager.addManager(std::make_shared<ComponentManager>());
    systemManager.addManager(std::make_shared<AudioManager>());
    systemManager.addManager(std::make_shared<LanguageManager>());
    systemManager.addManager(std::make_shared<LevelsManager>());
    systemManager.addManager(std::make_shared<ScreenManager>());
    systemManager.addManager(std::make_shared<DialogManager>());
    systemManager.addManager(std::make_shared<FactoryManager>());
    systemManager.addManager(std::make_shared<SpinnerManager>());
    systemManager.addManager(std::make_shared<InternetConnectionManager>());
}
