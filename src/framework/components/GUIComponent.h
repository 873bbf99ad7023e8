// A component that builds its own view from a pack.
#pragma once

#include "framework/components/Component.h"
#include "framework/layouts/GUIView.h"

class GUIComponent : public Component {
public:
    static constexpr const char* LOG = "framework.component.guicomponent";

    // Takes its pictures from `pack` and puts its view into `container`; at once where the pack is loaded.
    virtual void initialize(Pack pack, std::shared_ptr<Container> container);
    void dispose() override;

protected:
    // "PopupsPack_2.PopupMail": the layout, and the part of it that is the view. Unless told, it is the
    // name of the class.
    virtual std::string viewClassName() const;
    void setViewClassName(std::string name) { _viewClassName = std::move(name); }
    ViewOptions viewOptions; // set by a class in its constructor

    // True when a view was built; one that it has already is kept.
    virtual bool checkCreateView();
    // The same over several frames, with an invisible view. Calls back once, unless it is disposed before.
    virtual void asyncCheckCreateView(std::function<void(bool)> callback);
    // Lets go of the view and ends it.
    virtual void disposeView();

    const Pack& assetManager() const { return _assetManager; }
    void setAssetManager(Pack pack) { _assetManager = std::move(pack); }
    const std::shared_ptr<Container>& viewContainer() const { return _viewContainer; }
    void setViewContainer(std::shared_ptr<Container> container) { _viewContainer = std::move(container); }
    std::shared_ptr<GUIView> guiView() const; // none where the view was not built here
    std::shared_ptr<Armature> guiArmature() const;

private:
    bool canCreateView() const;
    bool take(const std::shared_ptr<GUIView>& view);

    std::string _viewClassName;
    Pack _assetManager;
    std::shared_ptr<Container> _viewContainer;
    GUIView::Building _building;
};
