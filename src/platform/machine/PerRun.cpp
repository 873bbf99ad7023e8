#include "platform/machine/PerRun.h"

#include <vector>

static std::vector<std::function<void()>>& dueAtEnd() {
    static std::vector<std::function<void()>> due;
    return due;
}

void Run::atEnd(std::function<void()> tidyUp) {
    dueAtEnd().push_back(std::move(tidyUp));
}

void Run::end() {
    // A state that ends may use another one, which then joins the list again.
    while (!dueAtEnd().empty()) {
        const std::function<void()> tidyUp = std::move(dueAtEnd().back());
        dueAtEnd().pop_back();
        tidyUp();
    }
}
