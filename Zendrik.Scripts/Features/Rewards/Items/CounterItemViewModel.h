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
  VoidCommandAsset AnimationHideToNext;  // raised while the item disappears, when the next one can follow

  static void DeclareFields(Framework::Fields<CounterItemModel> fields);
};

// A reward in a list, such as 50 energy or a pack of cards. The template "CounterItem" has the amount below the icon,
// and "CounterItemRow" beside it.
class CounterItemViewModel : public MultipleViewModel<CounterItemModel> {
 public:
  CounterItemViewModel(const ViewParent& parent, Shared::IUser& user) : MultipleViewModel(parent), _user(user) {}

  // The reward whose parts the tooltip lists. InitializeRewardBigTooltip reads it.
  const Shared::Reward* Reward = nullptr;

  // Loads and shows the icon of this counter.
  void SetCounterId(std::string counterId);
  // The reward must contain a counter. Otherwise, this logs an error.
  void Setup(const Shared::Reward& reward);
  // For a pack of cards, pass its large icon too. The item then gets a tooltip that tells about the pack.
  void Setup(Ref<Engine::Sprite> icon, std::string amount, Ref<Engine::Sprite> largeIcon = nullptr);
  void Show(Completion completion = {}) override;
  // Lets the tooltip list what Reward contains. Call this after the view has been created.
  void InitializeRewardBigTooltip();
  // Lets the tooltip tell what is in the pack of cards. Call this after the view has been created.
  void InitializeCardPackTooltip();
  // Call Bind if another view already contains the view for this item. If you don't, the item creates its own view.
  using MultipleViewModel::Bind;

 protected:
  virtual std::string FormatReward(std::int64_t amount) const;

 private:
  Awaiter<> LoadIcon(std::string counterId);

  Shared::IUser& _user;
  std::string _counterId;
  Ref<Engine::Sprite> _largeIcon;
};

// A reward in the tournament's list of players, which has a template of its own.
struct TournamentCounterItemViewModel : CounterItemViewModel {
  using CounterItemViewModel::CounterItemViewModel;
};

}  // namespace Zendrik::Game
