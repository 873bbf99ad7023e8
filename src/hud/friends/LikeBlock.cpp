/*
 * Has the web page lay its like button over an area and passes the page's report of a like on to a
 * callback. Showing and hiding go through the same page function, told apart by the first
 * argument.
 */
#include "hud/friends/LikeBlock.h"

#include "platform/display/Container.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

static constexpr const char* SHOW_LIKE = "showFBLike";

bool LikeBlock::show(const DisplayObject& area, bool isOverPicture, std::function<void()> liked) {
    PageBridge& page = Machine::current().page;
    if (!page.isAvailable())
        return false;
    const Rect place = area.bounds(area.root());
    Json arguments = {true,
                      {{"x", place.x}, {"y", place.y}, {"width", place.width}, {"height", place.height}}};
    if (isOverPicture) {
        arguments[1]["scale"] = 1;
        arguments.push_back(true);
    }
    page.call(SHOW_LIKE, arguments);
    _likedOffer = page.offer("handleLiked", [liked = std::move(liked)](const Json&) {
        liked();
        return Json();
    });
    return _isOn = true;
}

void LikeBlock::hide() {
    _likedOffer.stop();
    // The flag is cleared as it is read, so a second hide, or the destructor after one, doesn't
    // call the page again.
    if (std::exchange(_isOn, false))
        Machine::current().page.call(SHOW_LIKE, Json::array({false}));
}
