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

// A price in the game's own goods, as a row of entries that show whether the player can pay. The template
// "PriceContainer" has one entry of each kind.
namespace Zendrik::Game {

struct PayableUIView : UIView {
  Ref<DataBinding::StateElementBase> State;  // may be left out
  int EnoughValue = 1, NotEnoughValue = 0;

  void SetEnough(bool isEnough) const;

  static void DeclareFields(Framework::Fields<PayableUIView> fields);
};

struct CounterPriceUIView : PayableUIView {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;
  std::string UpgradeButtonTextLocalizeKey, CraftButtonTextLocalizeKey;
  Ref<Engine::Localize> ButtonTextLocalize;  // may be left out

  static void DeclareFields(Framework::Fields<CounterPriceUIView> fields);
};

struct FreePriceUIView : UIView {};

struct PriceContainerUIView : PayableUIView {
  // Switched off as they are authored. Either may be left out.
  Ref<FreePriceUIView> FreePrice;
  Ref<CounterPriceUIView> CounterPrice;

  static void DeclareFields(Framework::Fields<PriceContainerUIView> fields);
};

class PriceContainerUIPresenter : public UIViewPresenter<PriceContainerUIView> {
 public:
  explicit PriceContainerUIPresenter(Shared::IUser& user);
  ~PriceContainerUIPresenter() override;

  // The price belongs to the configuration. Its entries are copies of the authored ones, or else those themselves.
  void Set(const Shared::Price& price, bool needInstantiate, bool isUpgraded);
  void Clear();

 private:
  class Entry;

  void OnDispose() override;

  Shared::IUser& _user;
  std::vector<std::unique_ptr<Entry>> _entries;
  std::unique_ptr<Shared::SharedDataObserver> _observer;
};

}  // namespace Zendrik::Game
