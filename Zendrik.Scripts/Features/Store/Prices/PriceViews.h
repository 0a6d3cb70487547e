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

// The base class for views that look different when the player can pay.
struct PayableUIView : UIView {
  Ref<DataBinding::StateElementBase> State;  // may be left out
  int EnoughValue = 1, NotEnoughValue = 0;

  void SetEnough(bool isEnough) const;

  static void DeclareFields(Framework::Fields<PayableUIView> fields);
};

// Shows an amount of a counter as a part of a price, such as 50 supplies.
struct CounterPriceUIView : PayableUIView {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;
  // ButtonTextLocalize shows one of these two texts.
  std::string UpgradeButtonTextLocalizeKey, CraftButtonTextLocalizeKey;
  Ref<Engine::Localize> ButtonTextLocalize;  // may be left out

  static void DeclareFields(Framework::Fields<CounterPriceUIView> fields);
};

struct FreePriceUIView : UIView {};

struct PriceContainerUIView : PayableUIView {
  // Both are hidden until a price needs them. A screen may leave out one of them, and doesn't show such prices then.
  Ref<FreePriceUIView> FreePrice;
  Ref<CounterPriceUIView> CounterPrice;

  static void DeclareFields(Framework::Fields<PriceContainerUIView> fields);
};

class PriceContainerUIPresenter : public UIViewPresenter<PriceContainerUIView> {
 public:
  explicit PriceContainerUIPresenter(Shared::IUser& user);
  ~PriceContainerUIPresenter() override;

  // The price is updated until Clear is called, and must not be destroyed before that. If it may have several parts,
  // such as supplies and energy, pass true for `needInstantiate`: each part then gets a view of its own. `isUpgraded`
  // says that the player pays for an upgrade, and not for something new.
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
