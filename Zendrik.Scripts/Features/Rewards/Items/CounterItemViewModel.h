#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

struct CounterItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Value;
  ReferenceProperty<Engine::Animation> Animation;
  ReferenceProperty<Game::TooltipInstancer> TooltipInstancer;
  VoidCommandAsset AnimationHideToNext;  // raised by the hide clip when the next item may begin to go

  static void DeclareFields(Framework::Fields<CounterItemModel> fields);
};

// One reward in a list of a bound screen. The templates are "CounterItem", whose tooltip tells of a pack, and
// "CounterItemRow", which is one line.
class CounterItemViewModel : public MultipleViewModel<CounterItemModel> {
 public:
  CounterItemViewModel(const ViewParent& parent, Shared::IUser& user) : MultipleViewModel(parent), _user(user) {}

  // For InitializeRewardBigTooltip.
  const Shared::Reward* Reward = nullptr;

  // Loads its icon.
  void SetCounterId(std::string counterId);
  // Of a counter; any other is logged.
  void Setup(const Shared::Reward& reward);
  // With a large icon it is a pack, and has that tooltip.
  void Setup(Ref<Engine::Sprite> icon, std::string amount, Ref<Engine::Sprite> largeIcon = nullptr);
  void Show(Completion completion = {}) override;
  // Both need the view.
  void InitializeRewardBigTooltip();
  void InitializeCardPackTooltip();
  // In place of a view of its own, one that lies inside another.
  using MultipleViewModel::Bind;

 protected:
  virtual std::string FormatReward(std::int64_t amount) const;

 private:
  Awaiter<> LoadIcon(std::string counterId);

  Shared::IUser& _user;
  std::string _counterId;
  Ref<Engine::Sprite> _largeIcon;
};

struct TournamentCounterItemViewModel : CounterItemViewModel {
  using CounterItemViewModel::CounterItemViewModel;
};

}  // namespace Zendrik::Game
