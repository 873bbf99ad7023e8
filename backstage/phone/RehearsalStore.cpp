/*
 * Sells from the product table and keeps a sale open in the user's file until the game closes it.
 * buy() shows a sheet, the player's yes leads to sell(), and sell() writes the order before it is
 * reported. loadOpenPurchases() can therefore bring a sale back after a restart. Receipts and
 * signatures are not stored: purchase() works them out again from the order.
 */
#include "backstage/phone/RehearsalStore.h"

#include "backstage/JsonFile.h"
#include "backstage/Products.h"
#include "core/utils/ObjectUtil.h"
#include "platform/display/Stage.h"

#include <random>

namespace backstage {

RehearsalStore::RehearsalStore(Traffic& traffic, const Seal& seal, Folder& folder, const Folder& content,
                               const std::string& user)
    : Service(traffic),
      _seal(seal),
      _folder(folder),
      _content(content),
      _file("store/" + user + ".json") {}

void RehearsalStore::loadProducts(const std::vector<std::string>& ids,
                                  std::function<void(std::optional<std::vector<StoreProduct>>)> done) {
    constexpr int64_t MICROS_IN_A_CENT = 10'000;
    answerLater("store/products", {{"ids", ids}}, [ids, done](Fault::Kind fault) {
        if (fault == Fault::NONSENSE)
            return done(std::vector<StoreProduct>{{"once upon a time", "", -1, ""}});
        if (fault != Fault::NONE)
            return done(std::nullopt);
        std::vector<StoreProduct> products;
        // An unknown id is left out and doesn't fail the rest. The id goes back as it was asked,
        // with any prefix, and 99 cents become 990,000 micros.
        for (const std::string& id : ids)
            if (const Product* product = findProduct(id))
                products.push_back({id, product->id, product->cents * MICROS_IN_A_CENT, "USD"});
        done(products);
    });
}

void RehearsalStore::buy(const std::string& productId, const std::string& buyer,
                         std::function<void(StoreOutcome, const StorePurchase&)> done) {
    answerLater("store/buy", {{"product", productId}}, [this, productId, buyer, done](Fault::Kind fault) {
        if (fault == Fault::CANCELLED)
            return done(StoreOutcome::CANCELLED, {});
        // A sale that never was: the outcome is BOUGHT, but the signature isn't the seal's and no
        // order is written.
        if (fault == Fault::NONSENSE)
            return done(StoreOutcome::BOUGHT, {productId, "forged", "once upon", "a time"});
        // showSheet() relies on these checks, as it uses the product and the stage without asking
        // again. While one sheet is open, a second purchase fails.
        if (fault != Fault::NONE || !findProduct(productId) || _sheet || !Stage::current())
            return done(StoreOutcome::FAILED, {});
        showSheet(productId, [this, productId, buyer, done](bool isBought) {
            const std::optional<StorePurchase> sold = isBought ? sell(productId, buyer) : std::nullopt;
            // A yes that couldn't be written to the file is a failure, and a no is a cancellation.
            const StoreOutcome unsold = isBought ? StoreOutcome::FAILED : StoreOutcome::CANCELLED;
            done(sold ? StoreOutcome::BOUGHT : unsold, sold.value_or(StorePurchase{}));
        });
    });
}

void RehearsalStore::showSheet(const std::string& productId, std::function<void(bool)> answered) {
    auto answer = [this, answered](bool isBought) {
        return [this, answered, isBought] {
            _sheet.reset();
            answered(isBought);
        };
    };
    const Product& product = *findProduct(productId);
    char price[16];
    // 299 gives "$2.99"; the padding keeps the zero in an amount such as 505, "$5.05".
    std::snprintf(price, sizeof price, "$%d.%02d", product.cents / 100, product.cents % 100);

    _sheet = std::make_unique<Sheet>(*Stage::current(), _content, "store", answer(false));
    _sheet->addTitle({170, 44, 660, 96}, Sheet::translate("rehearsal_store_title"));
    _sheet->addSentence({420, 250, 460, 130},
                        Sheet::translate(product.textKey, std::to_string(product.coins)));
    _sheet->addTitle({500, 385, 300, 80}, price);
    _sheet->addSentence({110, 520, 780, 130}, Sheet::translate("rehearsal_store_text"));
    _sheet->addButton("BtnRehearsalCancel", "no", {300, 730}, Sheet::translate("rehearsal_cancel"),
                      answer(false));
    _sheet->addButton("BtnRehearsalBuy", "yes", {700, 730}, Sheet::translate("rehearsal_buy"), answer(true));
}

StorePurchase RehearsalStore::purchase(const std::string& orderId, const Json& sold) const {
    // An entry is either an object with the product and the buyer, or the bare product id.
    const std::string productId =
        sold.is_object() ? ObjectUtil::text(sold, "product") : ObjectUtil::toText(sold);
    // The same order gives the same receipt and signature each time, because they depend on
    // nothing but the two ids and the secret. The word before the receipt keeps its signature
    // apart from a token's.
    const std::string receipt = toText({{"productId", productId}, {"orderId", orderId}});
    return {productId, orderId, receipt, _seal.sign("receipt;" + receipt), ObjectUtil::text(sold, "buyer")};
}

std::optional<StorePurchase> RehearsalStore::sell(const std::string& productId, const std::string& buyer) {
    std::random_device chance;
    const std::string orderId = "rehearsal-" + std::to_string(chance()) + "-" + std::to_string(chance());
    Json open = readJsonFile(_folder, _file);
    open[orderId] = {{"product", productId}, {"buyer", buyer}};
    // An order that isn't on the disk is not reported as sold, since it couldn't be loaded again.
    if (!_folder.write(_file, toText(open)))
        return std::nullopt;
    return purchase(orderId, open[orderId]);
}

void RehearsalStore::loadOpenPurchases(std::function<void(std::vector<StorePurchase>)> done) {
    const Json open = readJsonFile(_folder, _file);
    std::vector<StorePurchase> purchases;
    for (const auto& [orderId, sold] : open.items())
        purchases.push_back(purchase(orderId, sold));
    done(std::move(purchases));
}

// Leaves the purchase open; only close() takes it out of the file.
void RehearsalStore::acknowledge(const StorePurchase& purchase) {
    _traffic.pass("store/acknowledge", {{"product", purchase.productId}});
}

void RehearsalStore::close(const StorePurchase& purchase) {
    // With any fault the order stays in the file, so the next loadOpenPurchases() gives it again.
    if (_traffic.pass("store/close", {{"product", purchase.productId}}).kind != Fault::NONE)
        return;
    Json open = readJsonFile(_folder, _file);
    // Closing an order twice finds nothing to erase and leaves the file alone.
    if (open.erase(purchase.orderId) > 0)
        _folder.write(_file, toText(open));
}

}
