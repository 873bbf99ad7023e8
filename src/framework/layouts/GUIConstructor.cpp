/*
 * Turns the layout that a pack holds for a view into a tree of display objects, at once or spread
 * over several frames. Both ways run prepare, then try the puppets, fall back to the root picture
 * and the parts of the first level, and end in finish. Each part is made together with the parts
 * inside it and then placed against the layout around it. The same placing serves building,
 * resizing and the question where a part was drawn, so a change to it reaches all three.
 */
#include "framework/layouts/GUIConstructor.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "core/utils/DisplayTreeUtil.h"
#include "framework/layouts/GUIPool.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/Layout.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"

#include <nlohmann/json.hpp>
#include <ranges>

struct GUIConstructor::Build {
    GUIView& view;
    float quality; // pixels of the art for one of the design
    // Where it is set, makeWords leaves out the glows and shadows of text.
    bool isGradual;
};

// The handle that the caller gets keeps this alive. The frame callbacks hold it weakly, so letting
// the handle go stops the building.
struct GUIConstructor::Gradual {
    std::function<void(std::shared_ptr<GUIView>)> callback;
    std::shared_ptr<GUIView> view;
    // Index of the next part of the first level; once it equals their number, finishing is all
    // that is left.
    size_t built = 0;

    // A view that is still here was not handed over, so its puppets have to leave the shared clock
    // now.
    ~Gradual() {
        if (view)
            view->dispose();
    }
};

namespace {

GUIPool<Text> textFields;
GUIPool<Quad> placeholders;

// Needs a resize manager to exist. Scaling and fluid placing come here, plain placing does not.
const ResizeManager& screen() {
    return *SystemManager::getInstance()->resizeManager();
}

// To the nearest pixel, a half one up.
float pixel(float value) {
    // So 2.5 becomes 3 and -2.5 becomes -2, where std::round would give -3.
    return std::floor(value + 0.5f);
}

const Json* findPart(const Json& layout, std::string_view name) {
    // Whatever is no object, or has no array under "c", counts as having no parts, so odd JSON
    // leads to null and not to an exception. Of two parts with one name the first wins.
    auto parts = layout.is_object() ? layout.find("c") : layout.end();
    if (parts == layout.end() || !parts->is_array())
        return nullptr;
    for (const Json& part : *parts)
        if (part.is_object() && part.contains("name") && part["name"] == name)
            return &part;
    return nullptr;
}

// "PopupsPack_2.PopupMail.BtnOk" is the part BtnOk of the part PopupMail of the layout PopupsPack_2.
const Json* findLayout(const AssetManagerExt& pack, std::string_view path) {
    const Json* layout = pack.getObject(path.substr(0, path.find('.')));
    for (size_t dot = path.find('.'); layout && dot != std::string_view::npos;) {
        size_t start = dot + 1;
        dot = path.find('.', start);
        // At the last name `dot` is npos, and npos - start is more than what is left, so substr
        // takes the rest. In the example the dots lie at 12 and 22, and the last round reads from
        // 23 to the end.
        layout = findPart(*layout, path.substr(start, dot - start));
    }
    return layout;
}

void warnOfMissingTexture(const GUIView& view, const Layout& layout) {
    Log::warn(GUIConstructor::LOG, TypeKey::of<GUIConstructor>(),
              "(checkBaseTexture) AssetManager contains no Texture with name textureName:", layout.name,
              "viewClassName:", view.viewClassName());
}

// A round glow and a sharp shadow are drawn with the letters; the others need a filter.
void addGlow(Text& text, const Layout::Glow& glow, float quality) {
    // An alpha of 0.5 with a strength of 3 at quality 1 would be 1.5 and is capped at 1; without a
    // strength the alpha stays as it is.
    const float alpha = glow.strength ? std::min(1.0f, glow.alpha * *glow.strength * quality) : glow.alpha;
    // Blurring several times reaches as far as blurring once, wider by the root of their number.
    const float reach = quality * std::sqrt(static_cast<float>(glow.quality));
    // A blur of 3 done four times at quality 1 becomes one blur of 3 * 1 * 2 = 6.
    const float blurX = glow.blurX * reach, blurY = glow.blurY * reach;
    // Both ways of drawing with the letters need the default overlap; any other setting goes to
    // the filter below.
    const bool liesBeneath = glow.overlap == Filter::Overlap{};
    if (liesBeneath && glow.offset && blurX == 0 && blurY == 0)
        return text.setShadow(glow.color, alpha, *glow.offset);
    // setGlow takes a single width, so a glow that spreads differently across and down can't be
    // drawn this way.
    if (liesBeneath && !glow.offset && blurX == blurY)
        return text.setGlow(glow.color, alpha, blurX);
    const Point offset = glow.offset.value_or(Point{});
    // The filter wants a distance and an angle: an offset of (3, 4) gives 5 and about 0.93
    // radians. It takes one blur here, and setBlur then sets both directions.
    const auto filter = Filter::dropShadow(std::hypot(offset.x, offset.y), std::atan2(offset.y, offset.x),
                                           glow.color, alpha, blurX);
    filter->setBlur(blurX, blurY);
    filter->setOverlap(glow.overlap);
    text.setFilter(filter);
}

// The puppets of a view: its own, or those of the whole pack.
const Json* findPuppets(const AssetManagerExt& pack, std::string_view viewName) {
    const Json* own = pack.getObject(std::string(viewName) + "_skeleton");
    return own ? own : pack.getObject("skeleton");
}

// Looks the puppets up by the view's name, so it has to run before buildRoot, which may rename the
// view. Null, for missing or unreadable data, makes buildPuppets fall back to the layout.
std::shared_ptr<SkeletonData> readPuppets(const GUIView& view) {
    const Json* json = findPuppets(*view.assetManager(), view.name());
    if (!json) {
        Log::warn(GUIConstructor::LOG, TypeKey::of<GUIConstructor>(),
                  "(construct)! GUIView should be created by skeleton, but there is no skeleton.json in "
                  "AssetManager skeletonData:",
                  nullptr, view.name());
        return nullptr;
    }
    const auto data = SkeletonData::fromJson(*json, view.name() + "_skeleton.json");
    if (data && view.options().isConvertSkeletonData)
        *data = GUIUtil::convertSkeletonData(std::move(*data));
    return data;
}

}

void GUIConstructor::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    // The shared clock isn't owned here, so the pointer gets a deleter that does nothing. Puppets
    // that join that clock then move with the system's clock.
    _puppets = {&Armature::sharedClock(), [](Animated*) {}};
    systemManager.clock().add(_puppets);
    if (const ResizeManager* screen = systemManager.resizeManager())
        Log::log(LOG, this, "(initialize) stage:", systemManager.stage(),
                 "stageWidth, stageHeight (stageSize):", screen->stageWidth(), screen->stageHeight(),
                 "appScaleX, appScaleY(stageSize/appSize):", screen->appScaleX(), screen->appScaleY(),
                 "qualityCoeff(HD/SD/SD2):", Device::qualityCoeff());
}

void GUIConstructor::dispose() {
    if (!isInitialized())
        return;
    // `_puppets` is set in initialize, and the manager is asked for its clock before the base
    // class is disposed.
    systemManager()->clock().remove(_puppets.get());
    // Callbacks that wait for the next frame hold a bare `this` and were wrapped by this guard.
    _alive.reset();
    BaseManager::dispose();
}

std::shared_ptr<GUIView> GUIConstructor::construct(const Pack& pack, std::string_view viewClassName,
                                                   const ViewOptions& options) {
    auto view = prepare(pack, viewClassName, options);
    if (!view)
        return nullptr;
    // Puppets that succeed take the place of the root picture and the parts; finish runs either
    // way.
    if (!buildPuppets(*view)) {
        buildRoot(*view);
        for (const Layout& part : view->_layout->parts)
            buildPart({*view, view->_layout->quality(), false}, part);
    }
    finish(*view);
    return view;
}

GUIView::Building GUIConstructor::asyncConstruct(const Pack& pack, std::string_view viewClassName,
                                                 const ViewOptions& options,
                                                 std::function<void(std::shared_ptr<GUIView>)> callback) {
    // The caller must keep the returned handle until the callback has run, for without it the
    // waiting steps find nothing and the callback is not called. If prepare fails, the callback
    // gets null.
    auto gradual = std::make_shared<Gradual>();
    gradual->callback = std::move(callback);
    // The name is copied into a string because the characters behind `viewClassName` need not
    // outlive this call.
    DisplayUtil::doInNextFrame(
        _alive.guard([this, weak = std::weak_ptr(gradual), pack, name = std::string(viewClassName), options] {
            // The locked pointer keeps the state alive through this step, even if the callback
            // drops the handle.
            auto gradual = weak.lock();
            if (!gradual)
                return;
            gradual->view = prepare(pack, name, options);
            if (!gradual->view)
                return gradual->callback(nullptr);
            const size_t parts = gradual->view->_layout->parts.size();
            // Puppets are built in one go, so all parts count as done and only finishing is left.
            if (buildPuppets(*gradual->view))
                gradual->built = parts;
            else
                buildRoot(*gradual->view);
            // With nothing left to build the view is delivered in this frame; otherwise the first
            // parts follow a frame later.
            if (gradual->built == parts)
                buildNextParts(gradual);
            else
                continueInNextFrame(gradual);
        }));
    return gradual;
}

void GUIConstructor::buildNextParts(const std::shared_ptr<Gradual>& gradual) {
    GUIView& view = *gradual->view;
    const Layout& layout = *view._layout;
    if (gradual->built == layout.parts.size()) {
        // Unlike the result of construct, this view arrives hidden, and whoever receives it has to
        // show it.
        view.setVisible(false);
        finish(view);
        // `view` is emptied before the callback runs, so that ~Gradual does not dispose a view
        // that was delivered.
        return gradual->callback(std::exchange(gradual->view, nullptr));
    }
    // With 15 parts the calls stop at 7, 14 and 15, and a fourth call, one frame later, finishes
    // the view.
    size_t end = std::min(gradual->built + CHILDREN_IN_FRAME, layout.parts.size());
    for (; gradual->built < end; gradual->built++)
        buildPart({view, layout.quality(), true}, layout.parts[gradual->built]);
    continueInNextFrame(gradual);
}

void GUIConstructor::continueInNextFrame(const std::shared_ptr<Gradual>& gradual) {
    DisplayUtil::doInNextFrame(_alive.guard([this, weak = std::weak_ptr(gradual)] {
        if (auto gradual = weak.lock())
            buildNextParts(gradual);
    }));
}

// Gives a named view with its layout but without children, or null if there is no pack, or neither
// a layout nor wanted puppets. A constructor that isn't initialized is logged, and the work goes
// on.
std::shared_ptr<GUIView> GUIConstructor::prepare(const Pack& pack, std::string_view viewClassName,
                                                 const ViewOptions& options) const {
    if (!pack) {
        Log::error(LOG, this, "(construct) null arguments! target,assetManager:", viewClassName, nullptr);
        return nullptr;
    }
    if (!isInitialized())
        Log::error(LOG, this, "(construct) is not initialized!");
    // The last name of the path, "PopupMail" for "PopupsPack_2.PopupMail". Without a dot rfind
    // gives npos, and npos + 1 wraps to 0, so the whole name is taken.
    const std::string_view name = viewClassName.substr(viewClassName.rfind('.') + 1);
    const Json* layout = findLayout(*pack, viewClassName);
    if (!layout && !(options.isCreateBySkeleton && findPuppets(*pack, name))) {
        Log::error(LOG, this,
                   options.isConvertSkeletonData
                       ? "(construct) error! AssetManager contains no configData:"
                       : "(construct) error! AssetManager contains neither configData nor skeletonData:",
                   nullptr, "viewClassName:", viewClassName, "assetManager:", pack->name());
        return nullptr;
    }
    auto view = std::make_shared<GUIView>();
    view->setName(std::string(name));
    view->_pack = pack;
    // The first name of the path; buildPuppets finds the atlas by it and accepts a puppet of that
    // name as the main one.
    view->_layoutName = viewClassName.substr(0, viewClassName.find('.'));
    view->_options = options;
    if (layout)
        view->_layout = Layout::fromJson(*layout, viewClassName);
    // A view made of puppets alone keeps the empty layout from its constructor, so null here means
    // that the JSON could not be read. Every view that gets past this line has a layout, and later
    // code reads it without a check.
    return view->_layout ? view : nullptr;
}

// A layout whose root has a name of its own shows the picture of that name behind its parts.
void GUIConstructor::buildRoot(GUIView& view) const {
    const Layout& root = *view._layout;
    if (root.name.empty() || root.name == view.name())
        return;
    // From here on the view answers to the root's name, even if the picture turns out to be
    // missing.
    view.setName(root.name);
    if (const auto image = makeImage(view, root))
        view.add(image);
    else
        warnOfMissingTexture(view, root);
}

void GUIConstructor::finish(GUIView& view) const {
    // Runs after all parts are in, so the debug layer, if there is one, lies on top of them.
    scale(view);
    if (!_isDebugRectEnabled)
        return;
    const auto layer = std::make_shared<Container>();
    layer->setName("debug");
    layer->setTouchable(false);
    view.add(layer);
}

void GUIConstructor::setDebugRectEnabled(bool isEnabled) {
    if (isEnabled)
        Log::error(LOG, this,
                   "GUIConstructor.isDebugRectEnabled: true YOU A SURE??? DONT USE IN RELEASE! THIS FUNCTION "
                   "CREATE DEBUG SPRITE");
    _isDebugRectEnabled = isEnabled;
}

// A part of the first level.
void GUIConstructor::buildPart(const Build& build, const Layout& layout) const {
    auto object = make(build, layout);
    place(*object, layout, *build.view._layout, build.quality, build.view._options.isFluidScaleMode);
    build.view.add(std::move(object));
}

std::shared_ptr<DisplayObject> GUIConstructor::make(const Build& build, const Layout& layout) const {
    // Words are leaves: parts listed inside them are not built.
    if (layout.words)
        return makeWords(build, layout);
    auto container = makeContainer(build, layout);
    for (const Layout& part : layout.parts) {
        auto object = make(build, part);
        // Only the first level spreads over the screen; deeper parts stay fixed to the part that
        // holds them.
        place(*object, part, layout, build.quality, false);
        container->add(std::move(object));
    }
    return container;
}

std::shared_ptr<DisplayObject> GUIConstructor::makeWords(const Build& build, const Layout& layout) const {
    const float quality = build.quality;
    TextStyle style = layout.words->style;
    style.size = pixel(style.size * quality);
    style.alignY = isTopAlignTextByDefault ? AlignY::TOP : AlignY::CENTER;
    if (style.leading != 0) {
        float scaled = style.leading * quality * quality;
        style.leading = style.leading > 0 ? scaled : style.leading - scaled;
        style.shrink = false;
    }
    auto text =
        textFields.get(pixel(layout.width * quality), pixel(layout.height * quality), "", std::move(style));
    text->setName(layout.name);
    text->setRotation(layout.rotation);
    text->setTouchable(_isDebugRectEnabled);
    if (!build.isGradual)
        for (const Layout::Glow& glow : layout.words->filters)
            addGlow(*text, glow, quality);
    // Runs after name, rotation and filters are set, so it may change them; the position comes
    // later, from place.
    if (onCreateTextField)
        onCreateTextField(*text);
    return text;
}

std::shared_ptr<Container> GUIConstructor::makeContainer(const Build& build, const Layout& layout) const {
    auto container = std::make_shared<Container>();
    container->setName(layout.name);
    if (layout.isEmptyPlace) {
        // The reserved room is a hidden quad of the layout's size in whole pixels. No texture is
        // looked up, so none is reported missing.
        auto room =
            placeholders.get(pixel(layout.width * build.quality), pixel(layout.height * build.quality));
        room->setVisible(false);
        room->setTouchable(false);
        container->add(room);
        container->setRotation(layout.rotation);
        return container;
    }
    if (const auto image = makeImage(build.view, layout)) {
        // The picture goes in before the parts that make adds, and so lies behind them.
        container->add(image);
        container->setTouchable(isAllTouchableByDefault);
    } else if (layout.parts.empty()) {
        // Without a picture but with parts it is a mere group, which is no reason to warn.
        warnOfMissingTexture(build.view, layout);
    }
    return container;
}

std::shared_ptr<DisplayObject> GUIConstructor::makeImage(const GUIView& view, const Layout& layout) const {
    // The pack comes first, so its picture wins over a common one of the same name. Null is left
    // to the callers, who decide whether to warn.
    auto texture = view._pack->getTexture(layout.name);
    if (!texture && commonTextureAtlas)
        texture = commonTextureAtlas->texture(layout.name);
    if (!texture)
        return nullptr;
    auto image = std::make_shared<Image>(texture);
    image->setSmooth(layout.isSmooth);
    return image;
}

// False where the view is not made of puppets, or the pack lacks them; then its layout is shown alone.
bool GUIConstructor::buildPuppets(GUIView& view) const {
    if (!view._options.isCreateBySkeleton)
        return false;
    const auto data = readPuppets(view);
    if (!data)
        return false;
    const auto atlas = view._pack->getTextureAtlas(view._layoutName);
    if (!atlas) {
        Log::error(LOG, this,
                   "(constructFromSkeleton) AssetManager contains no TextureAtlas with name viewClassName:",
                   view._layoutName);
        // This counts as built: the callers skip the layout, and the view is delivered without
        // puppets or parts.
        return true;
    }
    SkeletonFactory factory;
    factory.addData(view._layoutName, data);
    factory.addAtlas(view._layoutName, atlas);
    if (commonTextureAtlas)
        factory.addAtlas("common", commonTextureAtlas);
    // Going backwards puts the puppet listed last at the front of `_armatures`. If two match, that
    // one becomes the view's armature below.
    for (const SkeletonData::Puppet& puppet : data->puppets | std::views::reverse) {
        // For "PopupsPack_2.PopupMail" both "PopupsPack_2" and "PopupMail" count as main.
        bool isMain = puppet.name == view._layoutName || puppet.name == view.name();
        auto armature = isMain || view._options.isBuildAllArmatures ? factory.build(puppet.name) : nullptr;
        if (!armature)
            continue;
        armature->display()->setName(puppet.name);
        if (view._options.isConvertSkeletonData)
            hangParts(view, *armature);
        view._armatures.push_back(std::move(armature));
    }
    // These puppets are only kept in `_armatures`; addArmature has to be called for one to put it
    // into the view and onto the shared clock. An empty list also counts as built.
    if (view._options.isBuildAllArmatures)
        return true;
    if (view._armatures.empty()) {
        Log::error(LOG, this,
                   "(constructFromSkeleton) Cannot create armature! Maybe there is not armature data in "
                   "skeleton data or wrong name or something else. armatureName:",
                   view.name());
        // The callers now build the layout as if no puppets had been asked for.
        return false;
    }
    view._armature = view._armatures.front();
    view._armatures.clear();
    view.addArmature(view._armature);
    return true;
}

// Parts of the layout that hold something take the place of the puppet's parts of their names.
void GUIConstructor::hangParts(GUIView& view, Armature& armature) const {
    // A part with neither parts nor words is a plain picture, and the puppet keeps its own for it.
    // What is hung on a bone isn't passed to place.
    for (const Layout& part : view._layout->parts)
        if (Bone* bone = part.parts.empty() && !part.words ? nullptr : armature.bone(part.name))
            bone->setDisplay(make({view, part.quality(), false}, part));
}

// `isFluid`: the part keeps its place relative to the whole screen, which may be wider than the drawing.
void GUIConstructor::place(DisplayObject& object, const Layout& layout, const Layout& around, float quality,
                           bool isFluid) const {
    // `at` is a fraction of the size around: 0.25 of a width of 400 at quality 0.5 is 50 pixels.
    // Every value is worked out from the layout and set outright, so placing again doesn't add up.
    const float width = around.width * quality, height = around.height * quality;
    Point place{pixel(layout.at.x * width), pixel(layout.at.y * height)};
    Point stretch{1, 1}, shift;
    // Words have got their rotation in makeWords, so a matrix is ignored for them.
    const Matrix* matrix = layout.matrix && !layout.words ? &*layout.matrix : nullptr;
    // The sizes are divisors below; without them the part is placed as if it were not fluid.
    if (isFluid && width > 0 && height > 0) {
        stretch = {static_cast<float>(screen().stageWidth()) / width,
                   static_cast<float>(screen().stageHeight()) / height};
        // Wide parts keep their middle, small ones the point that they are at.
        float fromLeft = layout.width >= around.width / 2 ? 0.5f : layout.at.x;
        float fromTop = layout.height >= around.height / 2 ? 0.5f : layout.at.y;
        // On a stage 1.5 times as wide as a drawing of 1000, a part 100 wide at 0.9 shifts by 0.5
        // * 100 * 0.9 = 45 and lands at 900 * 1.5 + 45 = 1395. A part 600 wide at 0.2 shifts by
        // 150 and lands at 450, so its middle goes from 500 to 750, the middle of the stage.
        shift = {pixel((stretch.x - 1) * layout.width * quality * fromLeft),
                 pixel((stretch.y - 1) * layout.height * quality * fromTop)};
        // A part drawn at half its size needs half the shift, and a mirrored one, whose factor is
        // negative, gets none.
        if (matrix)
            shift = {std::trunc(shift.x * std::max(0.0f, matrix->a)),
                     std::trunc(shift.y * std::max(0.0f, matrix->d))};
        place = {pixel(place.x * stretch.x + shift.x), pixel(place.y * stretch.y + shift.y)};
    }
    object.setPivot({0, 0});
    object.setPosition(place);
    // A matrix that neither turns, skews nor scales is skipped, and the place set above holds. Any
    // other has its own offset stretched and shifted like that place.
    if (matrix && (matrix->a != 1 || matrix->b != 0 || matrix->c != 0 || matrix->d != 1))
        object.setMatrix({matrix->a, matrix->b, matrix->c, matrix->d,
                          pixel(matrix->tx * quality * stretch.x + shift.x),
                          pixel(matrix->ty * quality * stretch.y + shift.y)});
    // The container must have its parts by now, which is why make fills it before it is placed.
    if (auto container = layout.isFlatten ? dynamic_cast<Container*>(&object) : nullptr)
        container->flatten();
}

// Looks parts up by name and passes over those that are gone, with all that is inside them.
void GUIConstructor::placeParts(const Container& container, const Layout& layout, float quality,
                                bool isFluid) const {
    for (const Layout& part : layout.parts) {
        auto object = container.find(part.name);
        if (!object)
            continue;
        // Inner parts are placed first, so that place flattens a container only after its parts
        // have moved.
        if (auto inner = dynamic_cast<Container*>(object.get()))
            placeParts(*inner, part, quality, false);
        place(*object, part, layout, quality, isFluid);
    }
}

// Puts every part it finds back where the layout has it, so a position that other code has set
// since is lost.
void GUIConstructor::onAppResize(GUIView& view) {
    scale(view);
    Log::info(LOG, this, "(onAppResize) <placeChildren>");
    placeParts(view, *view._layout, view._layout->quality(), view._options.isFluidScaleMode);
}

// Follows the layout and not the living objects, so the answer holds even if the part was moved or
// removed. It is relative to the container that holds the part. An unknown name gives {0, 0},
// which a real part may have too.
Point GUIConstructor::drawnPlace(const GUIView& view, std::string_view path) const {
    const Layout* around = view._layout.get();
    for (bool isFluid = view._options.isFluidScaleMode;; isFluid = false) {
        const size_t dot = path.find('.');
        const auto part = std::ranges::find(around->parts, path.substr(0, dot), &Layout::name);
        if (part == around->parts.end())
            return {};
        if (dot == std::string_view::npos) {
            // A throwaway quad goes through the same placing as the real part, so the two can't
            // drift apart.
            Quad placed(1, 1);
            place(placed, *part, *around, view._layout->quality(), isFluid);
            return placed.position();
        }
        path.remove_prefix(dot + 1);
        around = &*part;
    }
}

void GUIConstructor::scale(GUIView& view) const {
    // Fluid views are already spread over the stage by place, and scaling them as well would count
    // the screen twice.
    if (view._options.isScale && !view._options.isFluidScaleMode)
        view.setScale(screen().appScale());
}
