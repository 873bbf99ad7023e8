// A container for each entity, bound to its model. The views draw nothing of their own.
#pragma once

#include "attic/entities/Models.h"
#include "platform/display/Container.h"

namespace entities {

class EnumerableView : public Container {
public:
    static constexpr Event<> DISPOSED{"disposed"}; // sent while it still has its model

    int index() const { return _model ? _model->index() : 0; }
    bool poolable() const { return _model && _model->poolable(); }
    std::string toString() const { return _model ? _model->toString() : "null"; }

    // It is left empty and not marked as disposed, so that a pool can hand it out again.
    void dispose() override {
        if (std::exchange(_isBound, false))
            dispatch(DISPOSED);
        _typeListener.stop();
        _model.reset();
        removeAll(true);
        removeListeners();
        removeFromParent();
    }

protected:
    void initialize(std::shared_ptr<EnumerableModel> model) {
        _model = std::move(model);
        _isBound = true;
        _typeListener = _model->on(EnumerableModel::TYPE_CHANGED, [this] { typeChanged(); });
    }
    virtual void typeChanged() {}

private:
    std::shared_ptr<EnumerableModel> _model;
    Listener _typeListener;
    bool _isBound = false;
};

template <class Model> class ViewOf : public EnumerableView {
public:
    explicit ViewOf(std::shared_ptr<Model> model) { initialize(std::move(model)); }
};

template <class Model>
class FieldElementView : public EnumerableView, public Pooled<FieldElementView<Model>> {
public:
    using Pooled<FieldElementView>::remove;

private:
    friend Pooled<FieldElementView>;
    FieldElementView() = default;
    void initialize(std::shared_ptr<Model> model) { EnumerableView::initialize(std::move(model)); }
};

using CellView = ViewOf<CellModel>;
using PlatformView = ViewOf<PlatformModel>;
using GemView = FieldElementView<GemModel>;
using TimeBombView = FieldElementView<TimeBombModel>;
using IngredientView = FieldElementView<IngredientModel>;
using ShredView = FieldElementView<ShredModel>;

}
