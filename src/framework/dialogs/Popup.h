// What comes, stays for a while and goes: dialogs, screens and spinners. It takes its packs and waits until
// they are loaded, builds its view, moves it in and out, and gives everything back.
#pragma once

#include "framework/components/GUIComponentExt.h"
#include "framework/dialogs/Slide.h"

class Popup : public GUIComponentExt {
public:
    static constexpr const char* LOG = "framework.dialog.dialog";

    // A higher level covers a lower one.
    virtual int displayLevel() const { return 0; }

    bool isShowing() const { return _state != State::HIDDEN && !isShown() && !isHiding(); } // not yet shown
    bool isShown() const { return _state == State::SHOWN; }
    bool isHiding() const { return _state == State::GOING; }
    bool isLoading() const;
    bool isLoaded() const;
    bool isShowReady() const { return isLoaded() && viewObject(); }
    // It has come in completely once in this showing, with this view or, before the phone was turned, with an
    // earlier one. What happens only when it comes has been done then.
    bool hasComeIn() const { return _hasComeIn; }

    void dispose() override;

protected:
    // What can be told of a showing.
    enum class Moment : uint8_t {
        LOAD_START,
        LOAD_COMPLETE,
        SHOW_START,
        SHOW_COMPLETE,
        HIDE_START,
        HIDE_COMPLETE
    };

    // Its packs: the one with its view, those loaded together with it, and those that can come later. Asked
    // for once at each showing.
    virtual std::string assetPackName() const; // the first word of the view's name
    virtual std::vector<std::string> additionalPackNames() { return {}; }
    virtual std::vector<std::string> postLoadPackNames() { return {}; }

    // A showing lasts from being asked for until it has gone, through all the views that a turned phone
    // builds. What the player has chosen or waits for belongs to it, and is reset here and not in
    // assignView().
    virtual void beginShowing() {}
    virtual void endShowing() {}
    // Like forView() and keep(), for as long as the showing. There may be no view when the call comes.
    template <class Function> auto forShowing(Function function) const {
        return _showingAlive.guard(std::move(function));
    }
    void keepForShowing(Listener listener) { _showingListeners.push_back(std::move(listener)); }
    void keepForShowing(Hold hold) { _showingHolds.push_back(std::move(hold)); }
    // From the end of the old view until the new one stands there.
    bool isRebuildingView() const { return _state == State::REBUILDING; }
    void keepWhileRebuilding(Hold hold) { _rebuildingHold = std::move(hold); }

    // In the order of a showing, after assignView().
    virtual void onLoadComplete() {}
    virtual void callShowStart() { startShow(); } // may be called later, when something else is ready
    virtual void showStart() {}                   // it can be seen and begins to move in
    virtual void onShowComplete() {}
    virtual void onPostLoadComplete() {} // where something was left for later
    // The last step of coming in: the screen may turn again.
    virtual void onAutoOrientationChangeOnShowComplete() { _rotationHold.reset(); }
    virtual void hideStart() {}

    void placeParts() override; // the whole view in the middle of the screen
    void beginView() override;
    void recreateView() override;

    bool isCenter = true;
    bool useAsyncDialogMode = true; // builds the view over several frames
    bool isShowDelayed = true;      // begins to move in one frame after the view was built
    // Whether it disappears when it has gone, and then gives back its view, and then its packs.
    bool isHideOnHideComplete = true, isDisposeViewOnHide = true, isDisposeAssetsOnHide = true;
    // It comes and goes by the move of this name of its puppet, else by a tween, else at once.
    std::string showAnimationName = "ACTION", hideAnimationName = "HIDE";
    bool isShowTweenEnabled = true, isHideTweenEnabled = true;
    Slide::Function animateShowByTweenFun = [this](const auto& view, auto done) {
        slides().in()(view, done);
    };
    Slide::Function animateHideByTweenFun = [this](const auto& view, auto done) {
        slides().out()(view, done);
    };

    void doShow();
    void doHide(bool force = false);
    void finishHiding(); // at once, where it still moves out
    void doHidden();     // out of sight, whether it moved out or not
    void abandon();      // ends a showing that could not begin, and tells nobody

private:
    enum class State : uint8_t {
        HIDDEN,
        BUILDING, // its view, from packs that are there
        LOADING,  // its packs, and then its view from them
        COMING,   // it moves in
        SHOWN,
        REBUILDING, // another view takes the place of its view, and does not move in
        GOING,      // it moves out
    };

    virtual void tell(Moment moment) = 0;
    virtual const SlideSettings& slides() const = 0; // those of its manager
    void setState(State state);
    void finishShowing();
    void stopMoving();
    void load();
    void build();
    void built();
    void startShow();
    void comeIn(bool isMoving);
    void rebuildInPlace();
    void completeSeenShow();
    void completeShow();
    void completeHide(bool force);
    void animate(const std::string& move, const Slide::Function& tween, std::function<void()> onComplete);

    State _state = State::HIDDEN;
    bool _hasComeIn = false;
    std::string _loadedFor; // the view's name that its packs were taken for
    Alive _steps;           // of the present showing or hiding
    Listener _animationListener, _frameListener;
    std::optional<int> _framesSeen; // since it began to move in; none where it comes at once
    bool _hasArrived = false;       // it stands in its place
    Hold _rotationHold;             // while it moves in or out
    Alive _showingAlive;
    std::vector<Listener> _showingListeners;
    std::vector<Hold> _showingHolds;
    Hold _rebuildingHold;
};
