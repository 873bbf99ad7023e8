// A robot on the map, with what its tests ask again and again.
#pragma once

#include "app/Robot.h"

#include "core/config/Device.h"
#include "resource/ResourceManager.h"

struct Traveller : private TemporaryFolder, Robot {
    explicit Traveller(RobotSetup setup) : Robot(path, std::move(setup)) {}
    Traveller(const TemporaryFolder& phone, RobotSetup setup) : Robot(phone.path, std::move(setup)) {}

    template <class Shown> void arrive(const char* what) {
        until(what, [this] { return screens().shows<Shown>() && isResting(); });
    }

    void pressBack() { stage->dispatch(Stage::KEY_DOWN, Key{.back = true}); }

    // From its entry to its victory dialog. What happens on the board is not the map's business.
    void win() {
        until("a level is offered", [this] { return sees<EnterLevel>() || sees<EnterBossLevel>(); });
        press(sees<EnterLevel>() ? "BtnNext" : "BtnStartBoss_Empty");
        until("the level begins", [this] { return level() && isResting(); });
        system().getController<GameController>()->gameWin(1'000'000, 3);
        await<Victory>("the victory is told");
    }

    // No packs are built for browsers, so those of the phone are loaded before the game takes itself for one.
    void becomeBrowser(const std::vector<std::string>& packNames,
                       const std::vector<std::string>& theirPacks) {
        for (const std::string& name : packNames) {
            const Pack pack =
                _held.emplace_back(system().resourceManager()->getAssetManagerByPackName(name, theirPacks));
            pack->load();
            until("the pack is there", [&] { return pack->isLoaded() && pack->isAllChildrenLoaded(); });
        }
        Device::initialize(false);
    }

    static std::string pointName(int level) {
        return (level > 10000 ? "Point_S_" : "Point_") + std::to_string(level);
    }

    // Also what is hidden or can't be touched; none where there is no such part.
    std::shared_ptr<DisplayObject> part(const std::string& name) { return search(*stage, name); }
    // A part of a level's point, such as "Star_1".
    DisplayObject& partOfPoint(int level, const std::string& name) {
        return *search(dynamic_cast<Container&>(*part(pointName(level))), name);
    }
    static bool isSeen(const DisplayObject& object) {
        return object.visible() && (!object.parent() || isSeen(*object.parent()));
    }
    bool isPointSeen(int level) { return isSeen(partOfPoint(level, "tfPointLevel")); }
    int starsOf(int level) {
        return isSeen(partOfPoint(level, "Star_1")) + isSeen(partOfPoint(level, "Star_2")) +
               isSeen(partOfPoint(level, "Star_3"));
    }

    Point placeOf(const std::string& name) { return StageForTests::middle(*part(name)); }
    bool isInWindow(const std::string& name) {
        return part(name) && Rect{0, 0, stage->stageWidth(), stage->stageHeight()}.contains(placeOf(name));
    }
    // The avatar stands over this level.
    bool standsAt(int level) {
        return part("AvatarMapTip") && std::abs(placeOf("AvatarMapTip").x - placeOf(pointName(level)).x) < 10;
    }

    // Puts a finger down and moves it sideways, by `step` pixels in each frame.
    Point push(Point finger, float step, int frames) {
        stage->touch(0, TouchPhase::BEGAN, finger);
        for (; frames > 0; --frames) {
            finger.x += step;
            stage->touch(0, TouchPhase::MOVED, finger);
            stage->step(1.0 / 60);
        }
        return finger;
    }
    void lift(Point finger) { stage->touch(0, TouchPhase::ENDED, finger); }

private:
    static std::shared_ptr<DisplayObject> search(const Container& container, const std::string& name) {
        for (const auto& child : container.children()) {
            const auto* inner = dynamic_cast<const Container*>(child.get());
            if (const auto found = child->name() == name ? child : inner ? search(*inner, name) : nullptr)
                return found;
        }
        return nullptr;
    }

    std::vector<Pack> _held;
};
