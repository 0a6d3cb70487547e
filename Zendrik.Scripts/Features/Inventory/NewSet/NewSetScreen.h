#pragma once

#include "Zendrik.Scripts/Features/Rewards/Views/RewardViews.h"
#include "Zendrik.Scripts/Interface/Dialogs/TapToContinue.h"

namespace Zendrik::Shared {
struct EquipmentCollectionDescription;
}

// The screen that celebrates a complete set of clothes. It shows the name of the set, and then the rewards one after
// the other.
namespace Zendrik::Game {

class InterfaceParticles;

class NewSetScreenViewModel : public ViewModel<> {
 public:
  explicit NewSetScreenViewModel(RewardViewModelFactory& rewardFactory);

  Property<std::string> Name;
  // While this is false, the rewards don't appear. A lesson uses this to say something first.
  Property<bool> AutoRunAnimation{true};
  TapToContinueViewModel TapToContinue;
  RewardViewModels Rewards;

  // Completes when the name of the set has been loaded. The award may be destroyed when the function has returned.
  Awaiter<> Init(const Shared::EquipmentCollectionDescription& collection, const Shared::IAwardResult& award);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  RewardViewModelFactory& _rewardFactory;
};

struct NewSetScreenUIComponent : ViewComponent {
  Ref<Engine::Text> Name;
  Ref<TapToContinueUIComponent> TapToContinue;  // closes the screen; inactive until all rewards have appeared
  Ref<RewardsComponentProvider> RewardComponentFactory;
  Ref<Engine::Object> RewardsRoot;
  Ref<InterfaceParticles> RewardsParticles;

  static void DeclareFields(Framework::Fields<NewSetScreenUIComponent> fields);
};

// The objects of the screen are a part of the inventory's scene. So they exist before this view is created, and stay
// when it is disposed.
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
