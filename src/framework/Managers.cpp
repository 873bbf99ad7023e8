#include "framework/Managers.h"

#include "core/FactoryManager.h"
#include "core/InternetConnectionManager.h"
#include "core/SystemManager.h"
#include "framework/AudioManager.h"
#include "framework/ComponentManager.h"
#include "framework/LanguageManager.h"
#include "framework/ResizeManager.h"

void addManagers(SystemManager& systemManager) {
    systemManager.addManager(std::make_shared<ResizeManager>());
    systemManager.addManager(std::make_shared<ComponentManager>());
    systemManager.addManager(std::make_shared<AudioManager>());
    systemManager.addManager(std::make_shared<LanguageManager>());
    systemManager.addManager(std::make_shared<FactoryManager>());
    systemManager.addManager(std::make_shared<InternetConnectionManager>());
}
