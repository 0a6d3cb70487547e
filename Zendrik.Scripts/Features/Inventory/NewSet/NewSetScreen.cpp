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
  Listen(TapToContinue.CloseTrigger, [this] { Close(); });
}

// Prepares the screen for celebrating a complete set of clothes (`collection`): creates its rewards, and loads the name
// of the set. Completes when the name has been loaded.
Awaiter<> NewSetScreenViewModel::Init(const Shared::EquipmentCollectionDescription& collection,
                                      const Shared::IAwardResult& award) {
  Rewards.clear();
  _rewardFactory.Create(award, Rewards);
  const auto look =
      co_await ViewDescriptionManager::RequireViewDescription<EquipmentCollectionViewDescription>(collection.Id());
  Name.SetValue(Engine::Localization::Translate(look->Name));
  ViewDescriptionManager::Release(look);
}

// Called when the screen opens. The view then lets the rewards appear.
Awaiter<> NewSetScreenViewModel::Activate() {
  TapToContinue.Open();
  for (const auto& reward : Rewards) reward->Open();
  return ViewModel::Activate();
}

Awaiter<> NewSetScreenViewModel::Deactivate() {
  TapToContinue.Close();
  return ViewModel::Deactivate();
}

// Lists the members that the game's JSON files can set.
void NewSetScreenUIComponent::DeclareFields(Framework::Fields<NewSetScreenUIComponent> fields) {
  using Self = NewSetScreenUIComponent;
  Members<&Self::Name, &Self::TapToContinue, &Self::RewardComponentFactory, &Self::RewardsRoot,
          &Self::RewardsParticles>()(fields);
}

// Called once, when this view has been created. Lets the screen show the name of the set, and starts Present each time
// that the screen opens.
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

// Called each time that the screen opens. Lets the rewards appear one after the other. Then the player can close the
// screen by a tap.
Awaiter<> NewSetScreenView::Present() {
  // First create an object for each reward. These objects can't be seen yet.
  for (const auto& reward : ViewModel().Rewards) {
    auto* const component =
        co_await _components.Create(*reward, Instance().RewardsRoot, *Instance().RewardComponentFactory);
    // All rewards here are counters, such as energy. A reward whose object couldn't be loaded is left out.
    auto* const animated = dynamic_cast<AnimatedCounterRewardUIComponent*>(component);
    auto* const counter = dynamic_cast<ICounterRewardViewModel*>(reward.get());
    if (animated && counter) _rewards.push_back(MakeView<AnimatedCounterRewardUIView>(*counter, *animated));
  }

  // Wait if the tutorial wants to say something first. It then sets AutoRunAnimation to false, and later to true.
  while (!ViewModel().AutoRunAnimation.Value()) co_await Engine::NextFrame();
  for (const auto& reward : _rewards) co_await reward->Show();
  Instance().RewardsParticles->Play();
  Instance().TapToContinue->Owner().SetActive(true);
  ViewModel().TapToContinue.Start();
}

// Called when the screen opens or closes, and when the player leaves the inventory. Removes the rewards that were shown
// last.
void NewSetScreenView::ClearRewards() {
  _presentation.Stop();
  for (const auto& reward : std::exchange(_rewards, {})) reward->Destroy();
}

}  // namespace Zendrik::Game
