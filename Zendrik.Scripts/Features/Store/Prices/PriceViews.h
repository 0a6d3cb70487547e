#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Localize;
}
namespace Zendrik::Shared {
struct Price;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// Shows a price that the player pays with what they have in the game, such as supplies, and whether they have enough. A
// price may have several parts, and each part gets an entry of its own. The template is "PriceContainer".
namespace Zendrik::Game {

// The base class for views that look different when the player can pay. `State` is set to EnoughValue if the player can
// pay, and to NotEnoughValue if they can't.
struct PayableUIView : UIView {
  Ref<DataBinding::StateElementBase> State;  // may be left out
  int EnoughValue = 1, NotEnoughValue = 0;

  void SetEnough(bool isEnough) const;

  static void DeclareFields(Framework::Fields<PayableUIView> fields);
};

// The entry for an amount of a counter, such as 50 supplies.
struct CounterPriceUIView : PayableUIView {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;
  // ButtonTextLocalize shows one of these two texts.
  std::string UpgradeButtonTextLocalizeKey, CraftButtonTextLocalizeKey;
  Ref<Engine::Localize> ButtonTextLocalize;  // may be left out

  static void DeclareFields(Framework::Fields<CounterPriceUIView> fields);
};

// The entry that is shown if something costs nothing.
struct FreePriceUIView : UIView {};

struct PriceContainerUIView : PayableUIView {
  // The template's entries, which are hidden until a price needs them. If the template has no CounterPrice, for
  // example, amounts of counters aren't shown.
  Ref<FreePriceUIView> FreePrice;
  Ref<CounterPriceUIView> CounterPrice;

  static void DeclareFields(Framework::Fields<PriceContainerUIView> fields);
};

class PriceContainerUIPresenter : public UIViewPresenter<PriceContainerUIView> {
 public:
  explicit PriceContainerUIPresenter(Shared::IUser& user);
  ~PriceContainerUIPresenter() override;

  // Shows the price, and keeps it up to date until Clear is called. `price` must exist until then, so it must belong to
  // the configuration. If `needInstantiate` is true, a copy of the template's entry is shown for each part of the
  // price. If it is false, the template's own entry is shown. `isUpgraded` chooses between the texts for an upgrade and
  // for crafting something new.
  void Set(const Shared::Price& price, bool needInstantiate, bool isUpgraded);
  void Clear();

 private:
  class Entry;

  void OnDispose() override;
  void AddEntry(const Shared::Price& part, bool needInstantiate, bool isUpgraded);
  void FollowWholePrice(const Shared::Price& price);

  Shared::IUser& _user;
  std::vector<std::unique_ptr<Entry>> _entries;
  std::unique_ptr<Shared::SharedDataObserver> _observer;
};

}  // namespace Zendrik::Game
