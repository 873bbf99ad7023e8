// Builds views from layouts and puppets, and places them anew when the screen's size changes. Others call
// GUIView.
#pragma once

#include "core/BaseManager.h"
#include "framework/layouts/GUIView.h"

class Animated;
class Atlas;
class Text;

class GUIConstructor : public BaseManager {
public:
    static constexpr const char* LOG = "framework.display.guiconstructor";
    static constexpr int CHILDREN_IN_FRAME = 7;

    void initialize(SystemManager& systemManager) override; // from now on puppets move
    void dispose() override;

    std::shared_ptr<GUIView> construct(const Pack& pack, std::string_view viewClassName,
                                       const ViewOptions& options);
    GUIView::Building asyncConstruct(const Pack& pack, std::string_view viewClassName,
                                     const ViewOptions& options,
                                     std::function<void(std::shared_ptr<GUIView>)> callback);
    void onAppResize(GUIView& view);
    Point drawnPlace(const GUIView& view, std::string_view path) const;

    // For every view that is built from now on.
    std::shared_ptr<Atlas> commonTextureAtlas; // pictures that packs lack
    std::function<void(Text&)> onCreateTextField;
    bool isAllTouchableByDefault = true, isTopAlignTextByDefault = false;
    // For developers: words can be touched, too, and each view gets an empty layer on top.
    bool isDebugRectEnabled() const { return _isDebugRectEnabled; }
    void setDebugRectEnabled(bool isEnabled);

private:
    struct Build;   // what holds for one view while it is built
    struct Gradual; // a view that is built over several frames

    std::shared_ptr<GUIView> prepare(const Pack& pack, std::string_view viewClassName,
                                     const ViewOptions& options) const;
    void buildNextParts(const std::shared_ptr<Gradual>& gradual);
    void continueInNextFrame(const std::shared_ptr<Gradual>& gradual);
    void buildRoot(GUIView& view) const;
    void finish(GUIView& view) const;
    void buildPart(const Build& build, const Layout& layout) const;
    std::shared_ptr<DisplayObject> make(const Build& build, const Layout& layout) const;
    std::shared_ptr<DisplayObject> makeWords(const Build& build, const Layout& layout) const;
    std::shared_ptr<Container> makeContainer(const Build& build, const Layout& layout) const;
    std::shared_ptr<DisplayObject> makeImage(const GUIView& view, const Layout& layout) const;
    bool buildPuppets(GUIView& view) const;
    void hangParts(GUIView& view, Armature& armature) const;
    void place(DisplayObject& object, const Layout& layout, const Layout& around, float quality,
               bool isFluid) const;
    void placeParts(const Container& container, const Layout& layout, float quality, bool isFluid) const;
    void scale(GUIView& view) const;

    std::shared_ptr<Animated> _puppets;
    bool _isDebugRectEnabled = false;
    Alive _alive;
};
