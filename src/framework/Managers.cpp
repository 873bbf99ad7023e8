#include "framework/Managers.h"

#include "core/FactoryManager.h"
#include "core/InternetConnectionManager.h"
#include "core/SystemManager.h"
#include "framework/AudioManager.h"
#include "framework/ComponentManager.h"
#include "framework/DialogManager.h"
#include "framework/GUIConstructor.h"
#include "framework/HintManager.h"
#include "framework/LanguageManager.h"
#include "framework/ResizeManager.h"
#include "framework/ScreenManager.h"
#include "framework/SpinnerManager.h"
#include "resource/LevelsManager.h"
#include "resource/ResourceManager.h"

void addManagers(SystemManager& systemManager) {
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
    systemManager.addManager(std::make_shared<HintManager>());
    systemManager.addManager(std::make_shared<InternetConnectionManager>());
}
