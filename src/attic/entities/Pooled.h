// The base of models, views and snapshots that are used again: the last one removed is the next one created.
// A class has initialize(...) for each use and dispose() after it, and names Pooled<Itself> a friend.
#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace entities {

template <class Class> class Pooled {
public:
    template <class... Arguments> static std::shared_ptr<Class> create(Arguments&&... arguments) {
        std::shared_ptr<Class> object;
        if (_pool.empty()) {
            object.reset(new Class);
        } else {
            object = std::move(_pool.back());
            _pool.pop_back();
        }
        object->_isInUse = true;
        object->initialize(std::forward<Arguments>(arguments)...);
        return object;
    }

    // A second call for the same use does nothing.
    static void remove(std::shared_ptr<Class> object) {
        constexpr size_t KEPT = 256;
        if (!std::exchange(object->_isInUse, false))
            return;
        object->dispose();
        if (_pool.size() < KEPT)
            _pool.push_back(std::move(object));
    }

    static void empty() { _pool.clear(); }

private:
    static inline std::vector<std::shared_ptr<Class>> _pool;
    bool _isInUse = false;
};

}
