/*
 * Reads a chest's drop and sends one icon for each kind of content across the screens' layer, one
 * after another. The launch lambda builds an icon, starts its flight and moves the shared delay
 * on, so the order of the launches is the order of departure. The final delay also tells when to
 * call back.
 */
#include "map/FlyingResources.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/motion/MotionPaths.h"
#include "heroes/HeroTypes.h"
#include "platform/display/Image.h"

#include <nlohmann/json.hpp>

static std::string pictureOf(std::string_view kind, const std::string& id) {
    if (kind == "boosters")
        return id == "2" ? "ImageResourceMirror" : id == "3" ? "ImageResourceLamp" : "ImageResourceBow";
    // An id that matches none of these heroes gets the first picture.
    return id == std::to_string(HeroTypes::PIG_ID)    ? "ImageResource_3"
           : id == std::to_string(HeroTypes::GIRL_ID) ? "ImageResource_4"
           : id == std::to_string(HeroTypes::CAT_ID)  ? "ImageResource_2"
                                                      : "ImageResource_1";
}

void flyResources(const AssetManagerExt& pictures, const Json& drop, Point from, Point home, Point coins,
                  std::function<void()> onComplete) {
    constexpr double FLYING_TIME = 1, TIME_INTERVAL = 0.4;
    const SystemManager& systemManager = *SystemManager::getInstance();
    Container& layer = *systemManager.screensLayer();
    double delay = 0;
    const auto launch = [&](const std::string& picture, Point to) {
        const auto icon = pictures.getImage(picture);
        // A picture that can't be found is skipped before the delay grows, so it leaves no gap in
        // the row.
        if (!icon)
            return;
        icon->setTouchable(false);
        icon->setScale(systemManager.resizeManager()->appScale());
        icon->setPivot(icon->ownBounds().center());
        icon->setPosition(layer.toLocal(from));
        // The icon is on the layer already while it waits for its turn, so it stays hidden until
        // its flight starts.
        icon->setVisible(false);
        layer.add(icon);
        fly(systemManager.clock(), icon, BezierCurvePath{layer.toLocal(from), layer.toLocal(to)}, FLYING_TIME)
            .delay(delay)
            .onStart([icon = icon.get()] { icon->setVisible(true); })
            .onComplete([icon = icon.get()] { icon->removeFromParent(true); });
        delay += TIME_INTERVAL;
    };
    const JsonReader reader(drop, "chest_drop");
    if (reader.integer("coins", 0) > 0)
        launch("IconCoin", coins);
    for (const char* kind : {"resources", "boosters"})
        if (reader.has(kind) && reader.value(kind).json().is_object())
            for (const auto& [id, count] : reader.value(kind).members())
                if (count.integer() > 0)
                    launch(pictureOf(kind, id), home);
    // Three icons start at 0, 0.4 and 0.8 and leave delay at 1.2; the last one lands at 1.2 - 0.4
    // + 1 = 1.8 seconds.
    systemManager.clock().call(delay > 0 ? delay - TIME_INTERVAL + FLYING_TIME : 0, std::move(onComplete));
}
