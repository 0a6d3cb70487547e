#include "Zendrik.Scripts/Features/Store/Screen/StoreTopPanel.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<TopPanelItemUIComponent> classes;

}  // namespace

TopPanelItemViewModel::TopPanelItemViewModel(std::string_view counterId, const StoreServices& store)
    : ViewModel(store.User.GetCounter(counterId)) {
  // The store shows the old number until the player has seen on the reward screen what they have bought. That screen is
  // a popup. So when no popups are open any more, a clip is played, which shows the new number.
  Listen(store.Popups.ExecutingTrigger().Changed, [this](PopupTriggerEvent, PopupTriggerEvent next) {
    const bool hasPopups = next != PopupTriggerEvent::None;
    if (!IsShown().Value() || hasPopups) return;
    if (CounterValue.Value() != Model().Amount()) PlayAnimationTrigger.Call();
  });
}

Awaiter<> TopPanelItemViewModel::Activate() {
  UpdateValue();
  co_await ViewModel::Activate();
  PlayClipIfAmountChanged();
}

Awaiter<> TopPanelItemViewModel::Deactivate() {
  PlayClipIfAmountChanged();
  return ViewModel::Deactivate();
}

void TopPanelItemViewModel::UpdateValue() {
  CounterValue.SetValue(Model().Amount());
}

void TopPanelItemViewModel::PlayClipIfAmountChanged() {
  const bool hasChanged = _noted != Model().Amount();
  _noted = Model().Amount();
  if (hasChanged) Collected.Call();  // TopPanelItemView then plays the clip
}

void TopPanelItemUIComponent::DeclareFields(Framework::Fields<TopPanelItemUIComponent> fields) {
  Members<&TopPanelItemUIComponent::Value, &TopPanelItemUIComponent::CollectAnimationName>()(fields);
}

void TopPanelItemUIComponent::DeclareMethods(Engine::Methods<TopPanelItemUIComponent> methods) {
  methods("ChangeValueAnimationEvent", &TopPanelItemUIComponent::ChangeValueAnimationEvent);
}

// This label at the top of the store shows, for example, how many supplies the player has.
void TopPanelItemView::BindViewModel() {
  TopPanelItemViewModel& item = ViewModel();
  Engine::Animation& animation = *Root()->Find<Engine::Animation>();
  Follow(item.CounterValue, Instance().Value,
         [](std::int64_t amount) { return NumberFormatter::AsLargeReward(amount); });

  // The first clip is played after a purchase. In its middle, it raises OnChangeValueEvent, and the new number appears.
  Listen(item.PlayAnimationTrigger, [&] { DataBinding::AnimationExtension::PlayFromStart(animation); });
  Keep(Instance().OnChangeValueEvent.Listen(On<&TopPanelItemViewModel::UpdateValue>(&item)));

  // The second clip is played when the store opens or closes, if the amount has changed since it last did so.
  Listen(item.Collected, [this, &animation] {
    DataBinding::AnimationExtension::PlayFromStart(animation, Instance().CollectAnimationName);
  });

  // The store may have been closed in the middle of a clip. So when it opens, go back to the beginning of this clip.
  Listen(item.CallShow, [&] { DataBinding::AnimationExtension::Reset(animation); });
}

}  // namespace Zendrik::Game
