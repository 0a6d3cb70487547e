#include "Zendrik.Scripts/Features/Store/Prices/PriceViews.h"

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<CounterPriceUIView, FreePriceUIView, PriceContainerUIView> classes;
const Services<PriceContainerUIPresenter> services;

}  // namespace

void PayableUIView::SetEnough(bool isEnough) const {
  if (State) State->SetState(isEnough ? EnoughValue : NotEnoughValue);
}

void PayableUIView::DeclareFields(Framework::Fields<PayableUIView> fields) {
  using Self = PayableUIView;
  MembersAfter<UIView, &Self::State, &Self::EnoughValue, &Self::NotEnoughValue>()(fields);
}

void CounterPriceUIView::DeclareFields(Framework::Fields<CounterPriceUIView> fields) {
  using Self = CounterPriceUIView;
  MembersAfter<PayableUIView, &Self::Icon, &Self::Amount, &Self::UpgradeButtonTextLocalizeKey,
               &Self::CraftButtonTextLocalizeKey, &Self::ButtonTextLocalize>()(fields);
}

void PriceContainerUIView::DeclareFields(Framework::Fields<PriceContainerUIView> fields) {
  MembersAfter<PayableUIView, &PriceContainerUIView::FreePrice, &PriceContainerUIView::CounterPrice>()(fields);
}

// One part of the price on the screen. The part can be seen as long as this object exists.
class PriceContainerUIPresenter::Entry {
 public:
  Entry(UIView& authored, Engine::Object* parentOfCopy)
      : _object(parentOfCopy ? parentOfCopy->AddChild(authored.Owner().Clone()) : authored.Owner()),
        _isCopy(parentOfCopy) {
    _object->SetActive(true);
  }

  ~Entry() {
    if (!_object) return;
    _object->SetActive(false);
    if (_isCopy) Engine::Destroy(*_object);
  }

  void ShowCounter(const Shared::CounterPrice& price, Shared::IUser& user, bool isUpgraded) {
    const Ref<CounterPriceUIView> view = _object->Find<CounterPriceUIView>();
    _tasks.Start(SetImage(view, price.Counter));
    if (view->ButtonTextLocalize) ShowButtonText(*view, isUpgraded);  // "upgrade" if isUpgraded, otherwise "craft"

    const auto show = [view, &price, &user] {
      if (!view) return;  // it has been destroyed
      const std::int64_t amount = price.Amount->GetLong(user);
      // A repair, for example, costs 0 once it is done. The last text then stays until something else is shown.
      if (amount != 0) view->Amount->SetText(NumberFormatter::AsPrice(amount));
      view->SetEnough(price.Check(user).IsRight());
    };
    view->Amount->SetText(NumberFormatter::AsPrice(price.Amount->GetLong(user)));  // even 0, over another price's text
    show();
    _observer.emplace(price, user, show);
  }

 private:
  static void ShowButtonText(const CounterPriceUIView& view, bool isUpgraded) {
    view.ButtonTextLocalize->SetTerm(isUpgraded ? view.UpgradeButtonTextLocalizeKey : view.CraftButtonTextLocalizeKey);
  }

  static Awaiter<> SetImage(Ref<CounterPriceUIView> view, std::string counter) {
    const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(std::move(counter));
    if (view) view->Icon->SetSprite(icon);
  }

  Ref<Engine::Object> _object;
  bool _isCopy;
  std::optional<Shared::SharedDataObserver> _observer;
  Framework::Tasks _tasks;
};

PriceContainerUIPresenter::PriceContainerUIPresenter(Shared::IUser& user) : _user(user) {}

PriceContainerUIPresenter::~PriceContainerUIPresenter() = default;

// If `needInstantiate`, each part of the price gets a copy of the view. Otherwise, the view itself shows the only part.
// `isUpgraded` selects the text on the button.
void PriceContainerUIPresenter::Set(const Shared::Price& price, bool needInstantiate, bool isUpgraded) {
  Clear();
  Shared::ForEach<Shared::Price>(price,
                                 [&](const Shared::Price& part) { AddEntry(part, needInstantiate, isUpgraded); });

  // Only screens that look different when the player can pay the whole price have a `State`.
  if (View()->State) FollowWholePrice(price);
}

// Shows one part of the price, such as 50 supplies, by the view for its kind: CounterPrice or FreePrice. If
// `needInstantiate`, copies that view first, because another part may need it too. `isUpgraded` selects the button's
// text.
void PriceContainerUIPresenter::AddEntry(const Shared::Price& part, bool needInstantiate, bool isUpgraded) {
  const Ref<PriceContainerUIView> view = View();
  Engine::Object* const parentOfCopy = needInstantiate ? &view->Owner() : nullptr;  // null: don't copy

  // A screen that lacks CounterPrice or FreePrice doesn't show such parts.
  const auto* const amount = dynamic_cast<const Shared::CounterPrice*>(&part);
  const bool isFree = dynamic_cast<const Shared::FreePrice*>(&part) != nullptr;
  if (amount && view->CounterPrice) {
    _entries.push_back(std::make_unique<Entry>(*view->CounterPrice, parentOfCopy));
    _entries.back()->ShowCounter(*amount, _user, isUpgraded);
  } else if (isFree && view->FreePrice) {
    _entries.push_back(std::make_unique<Entry>(*view->FreePrice, parentOfCopy));
  }
}

// The view looks different while the player can pay all parts of the price.
void PriceContainerUIPresenter::FollowWholePrice(const Shared::Price& price) {
  const auto show = [this, view = View(), &price] {
    if (view) view->SetEnough(price.Check(_user).IsRight());
  };
  show();
  _observer = std::make_unique<Shared::SharedDataObserver>(price, _user, show);
}

void PriceContainerUIPresenter::Clear() {
  _observer = nullptr;
  _entries.clear();
}

void PriceContainerUIPresenter::OnDispose() {
  Clear();
  UIViewPresenter::OnDispose();
}

}  // namespace Zendrik::Game
