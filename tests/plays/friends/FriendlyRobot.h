// A robot that has logged in and stands on the map, and what the tests of friends and letters do with it.
#pragma once

#include "app/Robot.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/text/Text.h"
#include "social/MailModel.h"

struct FriendlyRobot : Robot {
    explicit FriendlyRobot(const std::filesystem::path& folder,
                           RobotSetup setup = {.isLoggedIn = true, .level = 7})
        : Robot(folder, std::move(setup)) {
        openMap();
    }

    void pressAndWait(const std::string& name) {
        press(name);
        stage.wait(1);
    }
    void setLives(int lives) {
        changeOnServer([lives](Json& record) { record["save"]["profile"]["life"] = lives; });
        system().getController<PlayerController>()->getUserProfile();
        stage.wait(0.2);
    }
    MailModel& mail() { return *system().getModel<MailModel>(); }

    // "type=3 user_to=gretel": these values of the latest call.
    std::string last(const std::string& call, std::initializer_list<const char*> keys) {
        const std::vector<Json> all = calls(call);
        std::string text;
        for (const char* key : keys)
            if (!all.empty() && all.back().contains(key))
                text +=
                    (text.empty() ? "" : " ") + std::string(key) + "=" + ObjectUtil::text(all.back(), key);
        return text;
    }
    // The parts of this name that can be seen in the open dialog, from left to right and from the top down.
    std::vector<std::shared_ptr<DisplayObject>> all(const std::string& name) {
        std::vector<std::shared_ptr<DisplayObject>> found;
        collect(dialogs().currentDialog()->viewObject(), name, found);
        std::ranges::stable_sort(found, {}, [](const auto& part) {
            const Point place = part->toGlobal({});
            return place.x + place.y;
        });
        return found;
    }
    std::vector<std::string> texts(const std::string& name) {
        std::vector<std::string> found;
        for (const auto& part : all(name))
            found.push_back(dynamic_cast<Text&>(*part).text());
        return found;
    }
    void tap(const std::string& name, size_t index) {
        stage.tap(*all(name).at(index));
        stage.wait(1);
    }

private:
    static void collect(const std::shared_ptr<DisplayObject>& part, const std::string& name,
                        std::vector<std::shared_ptr<DisplayObject>>& found) {
        if (!part->visible())
            return;
        if (part->name() == name)
            found.push_back(part);
        if (const auto* container = dynamic_cast<Container*>(part.get()))
            for (const auto& child : container->children())
                collect(child, name, found);
    }
};

using Words = std::vector<std::string>;
