#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Looks at offers and buys some of them. A payment can succeed, come later, fail or be cancelled, and the bot tries all
// of these.
class StoreHabit : public Habit {
  using Habit::Habit;

  // If the store or an offer is open, lets the bot buy something or close it.
  bool Answer(const Sight& sight) override {
    if (sight.Find("LocalShopDialog")) return AnswerShop(sight);

    // Each kind of offer has a screen of its own.
    if (sight.Find("SituationalPromotion")) return BuyOrClose(sight, "SituationalPromotion", "Buy", "OfferOfRefill");
    if (sight.Find("StarterPromotionScreen"))
      return BuyOrClose(sight, "StarterPromotionScreen", "BuyButton", "OfferOfPack");
    if (sight.Find("UniversalPromotionScreen"))
      return BuyOrClose(sight, "UniversalPromotionScreen", "BuyButton", "OfferOfPack");
    if (sight.Find("SmallEndlessPromotion")) return BuyOrClose(sight, "SmallEndlessPromotion", "Click", "OfferOfChain");
    if (sight.Find("BigEndlessPromotion")) return BuyOrClose(sight, "BigEndlessPromotion", "Click", "OfferOfChain");

    // In the store, take the free gift first. It may be outside the screen, and the bot has to scroll there. A bot that
    // has played enough (IsLeaving) leaves the gift.
    if (!sight.Find("StoreScreen")) return false;
    if (!IsLeaving() && sight.Find("store_gift/PayButton") && IsNewOrOneIn("StoreGift", 2)) {
      return Press(sight, "store_gift/PayButton") || Drag(sight, "StoreScreen/Scroll", {-400, 0});
    }
    if (OneIn(4)) return Drag(sight, "StoreScreen/Scroll", {OneIn(2) ? 400.f : -400.f, 0});
    return BuyOrClose(sight, "StoreScreen", OneIn(3) ? "PayButton" : "BuyButton", "Store");
  }

  // Answers the dialog of the test shop, which asks how the payment should end.
  bool AnswerShop(const Sight& sight) {
    // If the payment has failed, the dialog says why, and only has this button.
    if (Press(sight, "LocalShopDialog/Ok")) return true;

    // Begin with the answers that the bot hasn't tried yet.
    static constexpr std::string_view buttons[] = {"Pay", "Cancel", "Fail", "PayLater"};
    const auto untried =
        std::ranges::find_if(buttons, [&](std::string_view each) { return HowOften(Meeting(each)) == 0; });
    const std::string_view button = untried != std::end(buttons) ? *untried : buttons[Below(std::size(buttons))];
    if (!Press(sight, "LocalShopDialog/" + std::string(button))) return false;
    CountEvent(Meeting(button));
    return true;
  }

  // Presses the button that buys the offer on this screen, or closes the screen. Counts the offer under the name
  // `countedAs`.
  bool BuyOrClose(const Sight& sight, const std::string& screen, const std::string& button,
                  std::string_view countedAs) {
    const bool wantsToBuy = !IsLeaving() && !OnlyRolls() && OneIn(2);
    const bool hasBought = wantsToBuy && Press(sight, screen + "/" + button);
    if (!hasBought && !Press(sight, screen + "/Close")) return false;
    CountEvent(countedAs);
    return true;
  }

  bool Enter(const Sight& sight) override {
    if (IsNewOrOneIn("Store", 25)) return Press(sight, OneIn(2) ? "ShopButton" : "SupplyPill");
    return (IsNewOrOneIn("OfferOfPack", 40) || IsNewOrOneIn("OfferOfChain", 40)) &&
           Press(sight, "OffersPanel/OfferButton");
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("LocalShopDialog") ? Moment{"RestartInShop", 10} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id.starts_with("grant_")) CountEvent(id == "grant_store_gift" ? "StoreGift" : "Purchase");
  }

  // Returns the name under which an answer is counted: "ShopPay" for "Pay".
  static std::string Meeting(std::string_view button) { return "Shop" + std::string(button); }
};

const Learned<StoreHabit> storeHabit({.Feature = "store",
                                      .Expects = {"Store", "StoreGift", "OfferOfPack", "OfferOfChain", "Purchase",
                                                  "ShopPay", "ShopCancel", "ShopFail", "ShopPayLater",
                                                  "RestartInShop"}});

}  // namespace
}  // namespace Zendrik::Game
