/*
 * Counts who holds touches back, and makes the display root touchable only while the list is
 * empty.
 */
#include "framework/TouchLock.h"

#include "core/SystemManager.h"
#include "platform/Container.h"

#include <vector>

namespace TouchLock {

namespace {

std::vector<const std::string*> held;

void update() {
    SystemManager* systemManager = SystemManager::getInstance();
    // A hold may end when there is no system manager; then only the list changes.
    if (systemManager && systemManager->displayRoot())
        systemManager->displayRoot()->setTouchable(held.empty());
}

void release(const std::string* who) {
    std::erase(held, who);
    delete who;
    update();
}

}

Hold hold(std::string who) {
    // The address identifies a hold, so two with the same name end separately.
    Hold hold(new std::string(std::move(who)), release);
    held.push_back(hold.get());
    update();
    return hold;
}

std::string holders() {
    std::string names;
    for (const std::string* who : held)
        names += (names.empty() ? "" : ", ") + *who;
    return names;
}

}
