/*
 * Keeps one model for each booster id and takes a single booster at a time through aiming, payment
 * and effect. The stock comes in as a server event and is written into the models. startBoosterUse
 * gets a command from the play and passes its events on as events of this dispatcher;
 * confirmUsingBooster pays from the stock or through the offer, and the answer reaches paid, which
 * lets the command act or cancels it. These steps share `_use`, which has to be filled before the
 * events go out and is emptied by clearUse.
 */
#include "game/boosters/BoostersController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/SpinnerManager.h"
#include "game/LevelStatistics.h"
#include "game/boosters/NewBoosters.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/PlayerController.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

#include <climits>

namespace {

constexpr Event<Json> STOCK{"user_booster_change"};
constexpr const char* STOCK_SECTION = saveSections::USER_BOOSTERS;

}

BoostersController::BoostersController(SystemManager& systemManager, TQSwapGamePlayController& play)
    : _systemManager(systemManager),
      _play(play),
      _offer(systemManager) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent(STOCK_SECTION, STOCK);
    _stockListener = server.on(STOCK, [this](const Json& records) { stockChanged(records); });
}

BoostersController::~BoostersController() = default;

// The stock

BoosterModel& BoostersController::getBoosterByID(const std::string& id) {
    // The model is made on the first request, so an id that the stock never named works too.
    // Entries of a std::map don't move, which keeps pointers such as `_use->booster` good while
    // others are added.
    return _boosters.try_emplace(id, id).first->second;
}

// Whatever the list doesn't name is used up. A booster that it names twice has both amounts.
void BoostersController::stockChanged(const Json& records) {
    // An answer that is no list leaves the amounts alone, whereas an empty list sets them all to
    // 0.
    if (!records.is_array())
        return;
    struct Stock {
        int64_t amount = 0;
        std::string name;
    };
    std::map<std::string, Stock> stock;
    for (const Json& record : records)
        if (record.contains("booster_id")) {
            // getBoosterByID creates the model of an id that is new, so that the loop below
            // reaches it. Records of 2 and 3 for one id make 5, with the name of the later one.
            Stock& told = stock[getBoosterByID(ObjectUtil::text(record, "booster_id")).id()];
            told = {told.amount + ObjectUtil::integer(record, "amount"), ObjectUtil::text(record, "name")};
        }
    // For a booster that the list left out, stock[id] gives 0 and an empty name. The sum stays in
    // 64 bits until it is cut to 0..INT_MAX, so the cast can't overflow.
    for (auto& [id, booster] : _boosters)
        booster.updateData(static_cast<int>(std::clamp<int64_t>(stock[id].amount, 0, INT_MAX)),
                           stock[id].name);
}

void BoostersController::withdrawBooster(const std::string& id, std::function<void(bool)> callback) {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    _systemManager.getController<ServerConnection>()->apiRequest(
        "main/removebooster", {{"booster_id", id}, {"amount", 1}, {"level", player.level()}},
        [callback = std::move(callback)](const ServerAnswer& answer) {
            // An answer that is ok but brings no stock section counts as a failure.
            callback(answer.ok() && answer.data.contains(STOCK_SECTION));
        });
}

const StuffShopModel::Items& BoostersController::shopItems() const {
    return _systemManager.getController<ShopController>()->stuffShopModel().boosterStuffItemVOArray();
}

StuffItem BoostersController::itemOf(std::string_view id) const {
    const auto& items = shopItems();
    // The shop's ids are numbers and ours are text, so they are compared as text. Null means that
    // the shop has no such item.
    const auto found =
        std::ranges::find_if(items, [&](const StuffItem& item) { return std::to_string(item->id) == id; });
    return found == items.end() ? nullptr : *found;
}

bool BoostersController::isBoosterAvailable(std::string_view id) const {
    const StuffItem item = itemOf(id);
    return item && NewBoosters::isOpen(_systemManager, *item);
}

std::vector<std::string> BoostersController::getAvailableBoosterTypes() const {
    std::vector<std::string> types;
    for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS)
        if (isBoosterAvailable(booster.id))
            types.emplace_back(booster.id);
    return types;
}

// A use

bool BoostersController::isLocked() const {
    return _play.lockBoosters();
}

void BoostersController::startBoosterUse(const std::string& id) {
    if (_use)
        return;
    // A refusal goes through clearUse although nothing is held, because that sends
    // BOOSTER_DESTROYED.
    if (isLocked() || !isBoosterAvailable(id))
        return clearUse();
    const auto command =
        std::dynamic_pointer_cast<AbstractBoosterCommand>(_play.runBoosterOrSkillCommand(id));
    if (!command)
        return clearUse();
    BoosterModel& booster = getBoosterByID(id);
    // isInStock is settled here: a stock that changes during the aiming doesn't change how this
    // use is paid for.
    _use = Use{.booster = &booster, .isInStock = booster.amount() > 0, .command = command};
    _offer.sell([this, id] { return itemOf(id); }, PurchasePlace::LEVEL);
    follow(*command);
    // `_use` must be filled by now, since the confirm panel reads currentBooster() as soon as it
    // hears this.
    dispatch(ASK_BOOSTER_CONFIRM);
    dispatch(BOOSTER_BUTTON_HIDE);
    command->readyToUse();
}

void BoostersController::follow(AbstractBoosterCommand& command) {
    const auto listen = [&](Event<> event, std::function<void()> heard) {
        _use->listeners.push_back(command.on(event, std::move(heard)));
    };
    const auto pass = [&](Event<> event, Event<> own) { listen(event, [this, own] { dispatch(own); }); };
    listen(BoosterEvent::TARGET, [this] { Log::log(LOG, this, "BoostersController.onBoosterTarget"); });
    pass(BoosterEvent::TARGET, BOOSTER_TARGET);
    pass(BoosterEvent::TARGET_IS_LOST, BOOSTER_TARGET_IS_LOST);
    pass(BoosterEvent::CANCEL, BOOSTER_CANCEL);
    pass(BoosterEvent::FINISH, BOOSTER_FINISH);
    // CANCEL and FINISH have two listeners each, one that passes the event on and one that ends
    // the use.
    for (Event<> end : {BoosterEvent::CANCEL, BoosterEvent::DESTROYED, BoosterEvent::FINISH})
        listen(end, [this] { clearUse(); });
}

void BoostersController::clearUse() {
    // The use is gone before the event goes out, so whoever hears it may start the next one.
    std::exchange(_use, std::nullopt);
    dispatch(BOOSTER_DESTROYED);
}

void BoostersController::cancelUsingBooster() {
    // The copy keeps the command alive during cancel(), even if an event sent from there makes
    // clearUse drop the one in `_use`.
    if (_use && !_use->isPaying)
        std::shared_ptr(_use->command)->cancel();
}

void BoostersController::confirmUsingBooster() {
    if (!_use || _use->isPaying || !_use->command->hasTarget())
        return;
    // From here until the answer, a second confirmation and a cancel do nothing.
    _use->isPaying = true;
    _use->command->lockMovingBooster();
    dispatch(BOOSTER_BUTTON_LOCK);
    // The weak pointer only recognises the use: if the hand is empty or holds another command by
    // then, paid is skipped, but the game resumes and the button is unlocked all the same.
    pay(_alive.guard([this, command = std::weak_ptr(_use->command)](bool isPaid) {
        // The player may have left the level meanwhile.
        if (_use && _use->command == command.lock())
            paid(isPaid);
        _play.resumeGame();
        dispatch(BOOSTER_BUTTON_UNLOCK);
    }));
}

void BoostersController::pay(std::function<void(bool)> paid) {
    const std::string& id = _use->booster->id();
    if (_use->isInStock) {
        // Nothing else tells that the game waits for the server. A purchase shows that itself.
        _use->spinner = _systemManager.spinnerManager()->showInternetLoading("a booster");
        return withdrawBooster(id, std::move(paid));
    }
    const auto done = [this, paid](const ServerAnswer& answer) {
        if (!answer.ok())
            Log::error(LOG, this, "Response data error", answer.error);
        paid(answer.ok());
    };
    // `paid` is guarded by the caller already; `done` needs a guard of its own because it logs
    // through `this`.
    _offer.buy(_alive.guard(done), [paid] { paid(false); });
}

void BoostersController::paid(bool isPaid) {
    // This must come first, or cancelUsingBooster would do nothing and the unpaid booster would
    // stay in the hand.
    _use->isPaying = false;
    if (!isPaid)
        return cancelUsingBooster();
    _use->command->confirmMobileBoosterUse(); // it never ends within this call
    if (const StuffItem item = itemOf(_use->booster->id()))
        LevelStatistics::trackBoosterUsed(_systemManager, item->itemInfo);
    dispatch(BOOSTER_CONFIRM);
    clearUse();
}
