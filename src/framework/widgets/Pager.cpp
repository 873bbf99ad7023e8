/*
 * Swaps the views of numbered pages, and drives that by buttons and swipes. Each request ends in
 * changePage(), which finds or makes the page and then calls complete(), at once or when the page
 * turn reports that it is done. Requests made during a turn wait and are replayed after it.
 * complete() sends CHANGE, from which Pager updates its dots at once and its buttons a little
 * later.
 */
#include "framework/widgets/Pager.h"

#include "core/utils/DisplayTreeUtil.h"

void PagerContainer::setPagesCount(int count) {
    _pagesCount = count;
    if (_page > count)
        changePage(count, true);
}

void PagerContainer::setPageFactory(PageFactory factory) {
    _factory = std::move(factory);
    clearPagesCache();
}

void PagerContainer::changePage(int page, bool forced) {
    // The upper end is at least 1, since clamp() needs its limits in order. Of 3 pages, 5 becomes
    // 3 and 0 becomes 1; without pages the result is 1.
    page = std::clamp(page, 1, std::max(_pagesCount, 1));
    if (!forced) {
        // During a turn, a request for the page it leads to is already being met.
        if (page == (_turning ? _targetPage : _page))
            return;
        if (_turning) {
            _askedMeanwhile.push_back(page);
            return;
        }
    }
    _targetPage = page;
    _targetView = pageView(page);
    // The target is added first and the current view after it, so that the target lies below, as
    // PageTurn expects.
    if (auto view = displayContainer()) {
        if (_targetView)
            view->add(_targetView);
        if (_view)
            view->add(_view);
    }
    if (forced || !_turn) {
        complete();
        return;
    }
    _turning = true;
    // The callback is tied to _turnAlive, which complete() and endView() reset. A turn overtaken
    // by a forced change, or one that lost its view, thus can't complete later.
    _turn(_view, _targetView, _page, _targetPage, _turnAlive.guard([this] { complete(); }));
}

void PagerContainer::complete() {
    _turnAlive.reset();
    _turning = false;
    // Both are the same view when a page that is shown already is forced, and it must then stay.
    if (_view && _view != _targetView)
        _view->removeFromParent();
    _page = _targetPage;
    _view = _targetView;
    if (auto view = displayContainer(); view && _view)
        view->add(_view);
    dispatch(CHANGE);
    // The list is emptied before the replay, because changePage() may fill it again: with 3 and 4
    // waiting and a page turn set, 3 starts to turn and 4 waits once more.
    for (int page : std::exchange(_askedMeanwhile, {}))
        changePage(page);
}

PagerContainer::PageView PagerContainer::pageView(int page) {
    if (auto known = _pages.find(page); known != _pages.end())
        return known->second;
    // Nothing is stored here, so the page is made once there are a view and a factory.
    if (!viewObject() || !_factory)
        return nullptr;
    return _pages[page] = _factory(page, _bounds);
}

void PagerContainer::refreshPages() {
    clearPagesCache();
    changePage(_page, true);
}

void PagerContainer::beginView() {
    // Needed before changePage(), which hands these bounds to the factory.
    _bounds = viewObject()->bounds();
    changePage(_page, true);
}

void PagerContainer::endView() {
    _turnAlive.reset();
    _turning = false;
    _askedMeanwhile.clear();
    if (_view)
        _view->removeFromParent();
    // _page is kept, so the next view opens at the same page, with views made anew for its own
    // bounds.
    _view = _targetView = nullptr;
    clearPagesCache();
}

void Pager::beginView() {
    // Comes before the listener for CHANGE, so showing the first page starts no timer.
    // setButtonView() and setDots() bring their parts up to date themselves.
    _container->setViewObject(getViewChildByPath(containerName));
    if (auto pages = _container->displayContainer()) {
        DisplayTreeUtil::makeAllContainersTouchable(*pages);
        keep(pages->on(DisplayObject::TOUCH, [this](const Touch& touch) { onSwipe(touch); }));
    }
    keep(_container->on(PagerContainer::CHANGE, [this] {
        clock().call(CLICK_TIMEOUT, forView([this] { updateButtons(); }));
        updateDots();
    }));

    const std::string* names[] = {&nextButtonName, &prevButtonName, &firstButtonName, &lastButtonName};
    for (int index = 0; index < TURNS; ++index)
        if (hasPart(*names[index]))
            setButtonView(static_cast<Turn>(index), getViewChildByPath(*names[index]));
}

void Pager::setButtonView(Turn which, std::shared_ptr<DisplayObject> view) {
    if (!viewObject())
        return;
    // One button serves each turn while the view lasts; a later drawing only replaces its view, so
    // the click handler is not added twice.
    if (!_buttons[which]) {
        const auto button = componentManager()->createComponent<ZButton>();
        _buttons[which] = &button->click([this, which] { turn(which); });
        attach(button);
    }
    _buttons[which]->setViewObject(std::move(view));
    updateButtons();
}

void Pager::endView() {
    _container->setViewObject(nullptr);
    _buttons = {};
    _dots = nullptr;
    _dotButtons.clear();
    _finger.letGo();
    _swipeStart.reset();
}

void Pager::turn(Turn turn) {
    int page = _container->page();
    // A second tap on the way waits until the page has turned.
    if (turn == NEXT || turn == PREVIOUS)
        _buttons[turn]->setEnabled(false);
    // In the order of the enum Turn, which is the index. A target outside the pages is clamped by
    // changePage().
    int targets[] = {page + 1, page - 1, 1, _container->pagesCount()};
    _container->setPage(targets[turn]);
}

void Pager::updateButtons() {
    bool hasPrevious = _container->page() != 1, hasNext = _container->page() < _container->pagesCount();
    for (int index = 0; index < TURNS; ++index)
        if (_buttons[index])
            _buttons[index]->setEnabled(index == NEXT || index == LAST ? hasNext : hasPrevious);
}

void Pager::setDots(std::shared_ptr<Container> dots, std::string activeName, std::string inactiveName) {
    for (const auto& old : std::exchange(_dotButtons, {}))
        old->dispose();
    _dots = std::move(dots);
    _activeDotName = std::move(activeName);
    _inactiveDotName = std::move(inactiveName);
    for (int index = 0; _dots && index < _dots->count(); ++index) {
        auto dot = componentManager()->createComponent<ZButton>();
        dot->setView(_dots->at(index)).click([this, index] { dispatch(DOT_CLICKED, index + 1); });
        attach(dot);
        _dotButtons.push_back(dot);
    }
    updateDots();
}

void Pager::updateDots() {
    if (!_dots || _dots->count() == 0)
        return;
    int pages = _container->pagesCount();
    _dots->setVisible(pages > 1);
    int lit = dotsCounterFunction ? dotsCounterFunction(_container->page(), pages) : _container->page();
    // A number past the last dot leaves the dots as they are, such as page 7 with 5 dots and no
    // dotsCounterFunction.
    if (pages <= 1 || lit > _dots->count())
        return;
    for (int index = 0; index < _dots->count(); ++index)
        if (auto dot = std::dynamic_pointer_cast<Container>(_dots->at(index))) {
            if (auto active = dot->find(_activeDotName))
                active->setVisible(index == lit - 1);
            if (auto inactive = dot->find(_inactiveDotName))
                inactive->setVisible(index != lit - 1);
        }
}

// A page turns each time the finger has gone half the width, or height, of the pages.
void Pager::onSwipe(const Touch& touch) {
    if (!_finger.follows(touch) || touch.phase == TouchPhase::STATIONARY)
        return;
    // After a turned page the same finger begins a new swipe with its next move, but not by going up.
    if (touch.phase == TouchPhase::BEGAN || !_swipeStart) {
        _swipeStart = touch.phase == TouchPhase::ENDED ? std::nullopt : std::optional(touch.global);
        return;
    }

    auto& view = *_container->viewObject();
    // Mapped to global coordinates, because the touch is measured in them.
    Rect bounds = view.matrixTo(nullptr).map(view.bounds());
    // A cancelled touch counts as no way at all, so it turns no page.
    Point way = touch.cancelled ? Point{} : touch.global - *_swipeStart;
    // With pages 400 wide, a finger that goes from 500 to 290 has moved by -210, past -200, and
    // asks for the next page.
    int step = 0;
    if ((allowHSwipe && way.x > bounds.width / 2) || (allowVSwipe && way.y > bounds.height / 2))
        step = -1;
    else if ((allowHSwipe && way.x < -bounds.width / 2) || (allowVSwipe && way.y < -bounds.height / 2))
        step = 1;
    // Without a start, the next move of the same finger sets a new one, so one long swipe can turn
    // several pages.
    if (step != 0 || touch.phase == TouchPhase::ENDED)
        _swipeStart.reset();
    if (step != 0)
        _container->setPage(_container->page() + step);
}
