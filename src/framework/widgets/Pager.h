// Shows one page of many, and turns them by buttons, dots and swipes.
//
//     auto& pager = attach<Pager>("Pages"); // with parts "container", "next", "prev", "first" and "last"
//     pager.container().setPageFactory([this](int page, Rect) { return makePage(page); });
//     pager.container().setPagesCount(3);
#pragma once

#include "framework/widgets/ZButton.h"

#include <array>

// Holds the page that is shown. Pages are counted from 1, made when first shown and kept.
class PagerContainer : public Component {
public:
    static constexpr Event<> CHANGE{"change"}; // after every turned page

    using PageView = std::shared_ptr<DisplayObject>;
    // Makes a page for a container of this size.
    using PageFactory = std::function<PageView(int page, const Rect& bounds)>;
    // Moves from one view to the other, which lies below, and then calls `done`.
    using PageTurn = std::function<void(const PageView& from, const PageView& to, int page, int targetPage,
                                        std::function<void()> done)>;

    int page() const { return _page; }
    void setPage(int page) { changePage(page); }
    int pagesCount() const { return _pagesCount; }
    void setPagesCount(int count);
    void setPageFactory(PageFactory factory);
    void setPageTurn(PageTurn turn) { _turn = std::move(turn); }
    const PageView& currentPageView() const { return _view; }
    int targetPage() const { return _targetPage; } // the one it turns to, or has turned to
    const PageView& targetPageView() const { return _targetView; }

    // Forced, it is done at once, also when the page is shown already.
    void changePage(int page, bool forced = false);
    void refreshPages(); // makes them anew
    void clearPagesCache() { _pages.clear(); }

protected:
    void beginView() override;
    void endView() override;

private:
    PageView pageView(int page);
    void complete();

    int _pagesCount = 0, _page = 0, _targetPage = 0;
    bool _turning = false;
    std::vector<int> _askedMeanwhile;
    PageFactory _factory;
    PageTurn _turn;
    PageView _view, _targetView;
    std::map<int, PageView> _pages;
    Rect _bounds;
    Alive _turnAlive;
};

class Pager : public Component {
public:
    // With the dot's number, counted from 1. The owner turns the page.
    static constexpr Event<int> DOT_CLICKED{"Pager.DotClicked"};
    static constexpr double CLICK_TIMEOUT = 0.5; // before the buttons work again

    std::string nextButtonName = "next", prevButtonName = "prev", firstButtonName = "first",
                lastButtonName = "last", containerName = "container";
    bool allowHSwipe = false, allowVSwipe = false;

    PagerContainer& container() { return *_container; }

    // Other drawings for the buttons, while the pager has its view.
    void setNextButtonView(std::shared_ptr<DisplayObject> view) { setButtonView(NEXT, std::move(view)); }
    void setPrevButtonView(std::shared_ptr<DisplayObject> view) { setButtonView(PREVIOUS, std::move(view)); }
    void setFirstButtonView(std::shared_ptr<DisplayObject> view) { setButtonView(FIRST, std::move(view)); }
    void setLastButtonView(std::shared_ptr<DisplayObject> view) { setButtonView(LAST, std::move(view)); }

    // Each of its children is a dot, with one part for the page that is shown and one for the others.
    void setDots(std::shared_ptr<Container> dots, std::string activeName, std::string inactiveName);
    // Which dot to light, where there are fewer dots than pages.
    std::function<int(int page, int pagesCount)> dotsCounterFunction;

protected:
    void beginView() override;
    void endView() override;

private:
    enum Turn { NEXT, PREVIOUS, FIRST, LAST, TURNS };

    void setButtonView(Turn turn, std::shared_ptr<DisplayObject> view);
    void turn(Turn turn);
    void updateButtons();
    void updateDots();
    void onSwipe(const Touch& touch);

    std::shared_ptr<PagerContainer> _container = makeComponent<PagerContainer>();
    std::array<ZButton*, TURNS> _buttons{};
    std::shared_ptr<Container> _dots;
    std::vector<std::shared_ptr<Component>> _dotButtons;
    std::string _activeDotName, _inactiveDotName;
    OneFinger _finger;
    std::optional<Point> _swipeStart;
};
