#pragma once

#include "Zendrik.Scripts/Features/Rewards/Views/RewardViews.h"
#include "Zendrik.Scripts/Interface/Dialogs/TapToContinue.h"

namespace Zendrik::Shared {
struct EquipmentCollectionDescription;
}

// Names the set that was completed, and shows its rewards one after the other.
namespace Zendrik::Game {

class InterfaceParticles;

// A service of the session.
class NewSetScreenViewModel : public ViewModel<> {
 public:
  explicit NewSetScreenViewModel(RewardViewModelFactory& rewardFactory);

  Property<std::string> Name;
  // Story lines hold the rewards back with it.
  Property<bool> AutoRunAnimation{true};
  TapToContinueViewModel TapToContinue;
  RewardViewModels Rewards;

  // The award is read inside the call.
  Awaiter<> Init(const Shared::EquipmentCollectionDescription& collection, const Shared::IAwardResult& award);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  RewardViewModelFactory& _rewardFactory;
};

struct NewSetScreenUIComponent : ViewComponent {
  Ref<Engine::Text> Name;
  Ref<TapToContinueUIComponent> TapToContinue;  // inactive until all rewards are there
  Ref<RewardsComponentProvider> RewardComponentFactory;
  Ref<Engine::Object> RewardsRoot;
  Ref<InterfaceParticles> RewardsParticles;

  static void DeclareFields(Framework::Fields<NewSetScreenUIComponent> fields);
};

// Over the screen that lies in the inventory's scene, which outlasts it.
class NewSetScreenView : public View<NewSetScreenViewModel, NewSetScreenUIComponent> {
 public:
  NewSetScreenView(NewSetScreenViewModel& screen, NewSetScreenUIComponent& component,
                   Game::RewardComponentFactory& components)
      : View(screen, component), _components(components) {}

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { ClearRewards(); }
  Awaiter<> Present();
  void ClearRewards();

  Game::RewardComponentFactory& _components;
  std::vector<std::unique_ptr<AnimatedCounterRewardUIView>> _rewards;
  Framework::Tasks _presentation;
};

}  // namespace Zendrik::Game
