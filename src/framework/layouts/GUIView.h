// A view that is built from a layout of an asset pack.
//
//     auto mail = GUIView::create(pack, "PopupsPack_2.PopupMail"); // the part PopupMail of a layout
#pragma once

#include "platform/display/Container.h"
#include "resource/AssetManagerExt.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Armature;
struct Layout;

struct ViewOptions {
    bool isCreateBySkeleton = false;   // from the pack's puppets, where it has some
    bool isFluidScaleMode = false;     // spread over the whole screen instead of scaled
    bool isConvertSkeletonData = true; // parts of the layout hang on the puppet's parts of their names
    bool isScale = true;               // scaled to the screen
    bool isBuildAllArmatures = false;  // every puppet, of which the owner shows one at a time
};

class GUIView : public Container {
public:
    GUIView();
    static constexpr const char* LOG = "framework.display.guiview";
    static constexpr Event<> PLACED{"placed"}; // every part stands where it was drawn again

    // None where the loaded pack has no such layout, with a line in the log.
    static std::shared_ptr<GUIView> create(const Pack& pack, std::string_view viewClassName,
                                           const ViewOptions& options = {});
    // Over several frames. Calls back once with an invisible view, or with none. Whoever lets go of what this
    // returns stops it, and is not called.
    using Building = std::shared_ptr<void>;
    [[nodiscard]] static Building asyncCreate(const Pack& pack, std::string_view viewClassName,
                                              const ViewOptions& options,
                                              std::function<void(std::shared_ptr<GUIView>)> callback);

    const Pack& assetManager() const { return _pack; }
    const std::string& viewClassName() const { return _layoutName; } // without the part of the layout
    const ViewOptions& options() const { return _options; }
    std::shared_ptr<DisplayObject> getChildByPath(std::string_view path) const;
    Point size() const; // of the whole drawing, as the parent sees it
    // Puts every part that the layout names back to its place, for the screen as it is now.
    void onAppResize();
    Point drawnPlace(std::string_view path) const;

    // The puppet that is shown, and those of a view that was built with all of them.
    const std::shared_ptr<Armature>& armature() const { return _armature; }
    const std::vector<std::shared_ptr<Armature>>& armatureArray() const { return _armatures; }
    // Shows a puppet on top and lets it move.
    void addArmature(const std::shared_ptr<Armature>& armature);
    void removeArmature(const std::shared_ptr<Armature>& armature);

    ~GUIView() override;
    void dispose() override;

private:
    friend class GUIConstructor;

    void endPuppets();

    Pack _pack;
    std::string _layoutName;
    ViewOptions _options;
    std::shared_ptr<const Layout> _layout; // empty where only puppets were built
    std::shared_ptr<Armature> _armature;
    std::vector<std::shared_ptr<Armature>> _armatures;
};
