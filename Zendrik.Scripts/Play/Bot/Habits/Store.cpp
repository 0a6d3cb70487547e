#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// A payment can succeed, come later, fail or be cancelled, and the bot tries all of these.
class StoreHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (sight.Find("LocalShopDialog")) return AnswerShop(sight);

    struct OfferScreen {
      const char* Name;
      const char* BuyButton;
      const char* CountedAs;
    };
    constexpr OfferScreen offerScreens[] = {{"SituationalPromotion", "Buy", "OfferOfRefill"},
                                            {"StarterPromotionScreen", "BuyButton", "OfferOfPack"},
                                            {"UniversalPromotionScreen", "BuyButton", "OfferOfPack"},
                                            {"SmallEndlessPromotion", "Click", "OfferOfChain"},
                                            {"BigEndlessPromotion", "Click", "OfferOfChain"}};
    for (const OfferScreen& screen : offerScreens) {
      if (sight.Find(screen.Name)) return BuyOrClose(sight, screen.Name, screen.BuyButton, screen.CountedAs);
    }
    return sight.Find("StoreScreen") && UseStore(sight);
  }

  // At the end of its run, when the bot has played enough, it takes nothing more, and BuyOrClose closes the store.
  bool UseStore(const BotSight& sight) {
    const bool hasGift = sight.Find("store_gift/PayButton");
    const bool takesGift = !HasPlayedEnough() && hasGift && WantsToTry("StoreGift", /*oneIn=*/2);
    if (takesGift) {
      // If the gift can't be pressed, it is outside the screen, so scroll there.
      return Press(sight, "store_gift/PayButton") || Drag(sight, "StoreScreen/Scroll", {-400, 0});
    }
    if (OneIn(4)) return Drag(sight, "StoreScreen/Scroll", {OneIn(2) ? 400.f : -400.f, 0});
    const char* const button = OneIn(3) ? "PayButton" : "BuyButton";  // of a banner, or of an offer in the lists below
    return BuyOrClose(sight, "StoreScreen", button, "Store");
  }

  // No real money is paid: a dialog asks how the payment should end.
  bool AnswerShop(const BotSight& sight) {
    // If the payment has failed, the dialog says why, and only has this button.
    if (Press(sight, "LocalShopDialog/Ok")) return true;

    const std::string button(ChooseAnswer());
    if (!Press(sight, "LocalShopDialog/" + button)) return false;
    CountEvent("Shop" + button);  // for example, "ShopPay"
    return true;
  }

  // The test bot pays no real money: a dialog asks it how the payment should end. First, it tries each answer once.
  std::string_view ChooseAnswer() {
    static constexpr std::string_view answers[] = {"Pay", "Cancel", "Fail", "PayLater"};
    for (const std::string_view answer : answers) {
      if (HowOften("Shop" + std::string(answer)) == 0) return answer;
    }
    return answers[RandomBelow(std::size(answers))];
  }

  bool BuyOrClose(const BotSight& sight, const std::string& screen, const std::string& button,
                  std::string_view countedAs) {
    const bool wantsToBuy = !WantsToLeave() && OneIn(2);
    const bool hasBought = wantsToBuy && Press(sight, screen + "/" + button);
    if (!hasBought && !Press(sight, screen + "/Close")) return false;
    CountEvent(countedAs);  // counts that the bot has met this screen, even if it has bought nothing
    return true;
  }

  bool ActOnBoard(const BotSight& sight) override {
    if (WantsToTry("Store", /*oneIn=*/25)) return Press(sight, OneIn(2) ? "ShopButton" : "SupplyPill");
    const bool wantsOffer = WantsToTry("OfferOfPack", /*oneIn=*/40) || WantsToTry("OfferOfChain", /*oneIn=*/40);
    return wantsOffer && Press(sight, "OffersPanel/OfferButton");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("LocalShopDialog") ? Moment{"RestartInShop", 10} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id.starts_with("grant_")) CountEvent(id == "grant_store_gift" ? "StoreGift" : "Purchase");
  }
};

const Learned<StoreHabit> storeHabit({.Feature = "store",
                                      .Expects = {"Store", "StoreGift", "OfferOfPack", "OfferOfChain", "Purchase",
                                                  "ShopPay", "ShopCancel", "ShopFail", "ShopPayLater",
                                                  "RestartInShop"}});

}  // namespace
}  // namespace Zendrik::Game
