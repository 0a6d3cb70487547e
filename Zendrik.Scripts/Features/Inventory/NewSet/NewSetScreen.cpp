/*
 * Fills the screen with the name and rewards of a complete set, and runs their presentation. Init
 * prepares both in the view model before the screen opens. When IsShown becomes true, the view
 * starts Present, which creates the reward objects, waits for AutoRunAnimation, shows the rewards
 * in turn, and only then lets a tap close the screen. A change of IsShown first clears what the
 * last presentation left.
 */
#include "Zendrik.Scripts/Features/Inventory/NewSet/NewSetScreen.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

namespace Zendrik::Game {
namespace {
const Register<NewSetScreenUIComponent> classes;
const Services<NewSetScreenViewModel> services;
}  // namespace

NewSetScreenViewModel::NewSetScreenViewModel(RewardViewModelFactory& rewardFactory) : _rewardFactory(rewardFactory) {
  // NewSetScreenController waits until the screen is no longer shown, so this tap also lets the
  // celebration go on to its end.
  Listen(TapToContinue.CloseTrigger, [this] { Close(); });
}

Awaiter<> NewSetScreenViewModel::Init(const Shared::EquipmentCollectionDescription& collection,
                                      const Shared::IAwardResult& award) {
  Rewards.clear();
  // This must stay before the first co_await, because the award may be gone once Init has returned
  // to its caller.
  _rewardFactory.Create(award, Rewards);
  const auto look =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EquipmentCollectionViewDescription>(collection.Id());
  // The name has to be read before Release, as the look may not be used afterwards.
  Name.SetValue(Engine::Localization::Translate(look->Name));
  ViewDescriptionManager::Release(look);
}

Awaiter<> NewSetScreenViewModel::Activate() {
  TapToContinue.Open();
  for (const auto& reward : Rewards) reward->Open();
  return ViewModel::Activate();
}

Awaiter<> NewSetScreenViewModel::Deactivate() {
  TapToContinue.Close();
  return ViewModel::Deactivate();
}

void NewSetScreenUIComponent::DeclareFields(Framework::Fields<NewSetScreenUIComponent> fields) {
  using Self = NewSetScreenUIComponent;
  Members<&Self::Name, &Self::TapToContinue, &Self::RewardComponentFactory, &Self::RewardsRoot,
          &Self::RewardsParticles>()(fields);
}

void NewSetScreenView::BindViewModel() {
  Follow(ViewModel().Name, Instance().Name);
  AddView<TapToContinueView>(ViewModel().TapToContinue, *Instance().TapToContinue);
  Follow(ViewModel().IsShown(), [this](bool isShown) {
    ClearRewards();
    Instance().TapToContinue->Owner().SetActive(false);  // Present shows it again when all rewards have appeared
    Root()->SetActive(isShown);
    if (isShown) _presentation.Start(Present());
  });
}

Awaiter<> NewSetScreenView::Present() {
  // The objects of the rewards can't be seen until Show is called.
  for (const auto& reward : ViewModel().Rewards) {
    auto* const component =
        co_await _components.Create(*reward, Instance().RewardsRoot, *Instance().RewardComponentFactory);
    // All rewards here are counters, such as energy. A reward whose object couldn't be loaded is left out.
    auto* const animated = dynamic_cast<AnimatedCounterRewardUIComponent*>(component);
    auto* const counter = dynamic_cast<ICounterRewardViewModel*>(reward.get());
    if (animated && counter) _rewards.push_back(MakeView<AnimatedCounterRewardUIView>(*counter, *animated));
  }

  // A lesson sets AutoRunAnimation to false if it wants to say something first, and later to true.
  while (!ViewModel().AutoRunAnimation.Value()) co_await Engine::NextFrame();
  // Each Show is awaited, so the second reward starts only when the first has finished. Without
  // any rewards, the screen can be closed at once.
  for (const auto& reward : _rewards) co_await reward->Show();
  Instance().RewardsParticles->Play();
  Instance().TapToContinue->Owner().SetActive(true);
  ViewModel().TapToContinue.Start();
}

void NewSetScreenView::ClearRewards() {
  // Stop comes first: Present may be suspended in its loop over _rewards, and emptying the vector
  // would invalidate that loop. A second call finds the vector empty and destroys nothing twice.
  _presentation.Stop();
  for (const auto& reward : std::exchange(_rewards, {})) reward->Destroy();
}

}  // namespace Zendrik::Game
