#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventPopUps.h"

#include <fmt/format.h>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

struct MiniEventPopUpModel : ModelAsset {
  StringReactivePropertyAsset Description, Name;
  SpriteReactivePropertyAsset Banner;
  BooleanReactivePropertyAsset IsActive;
  TimeSpanReactivePropertyAsset Timer;
  VoidCommandAsset Click;

  using Self = MiniEventPopUpModel;
  static constexpr Members<&Self::Description, &Self::Name, &Self::Banner, &Self::IsActive, &Self::Timer, &Self::Click>
      DeclareFields{};
};

// A window that explains a boost closes by itself when the player leaves the board.
template <PopUpWindowType Type, class TModel = MiniEventPopUpModel>
class MiniEventPopUp : public BlurSingletonViewModel<TModel>,
                       public IMiniEventPopUp,
                       public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  explicit MiniEventPopUp(BlurController& blur) : BlurSingletonViewModel<TModel>(blur) {
    this->IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
  }

  PopUpWindowType WindowType() const final { return Type; }
  BindingViewModel& Screen() final { return *this; }
  void Setup(MiniEventModel& miniEvent, const MiniEventView& view) override {
    this->Model().Name.SetValue(Translate(view.Name));
    this->Model().Description.SetValue(fmt::format(fmt::runtime(Translate(view.Description)), view.AdditionalValue));
    SetupTimer(miniEvent);
    this->StartTask(Load(this->Model().Banner, view.Banner));
  }
  void SetupTimer(const MiniEventModel& miniEvent) final { this->Model().Timer.SetValue(miniEvent.GetRemainingTime()); }
  void OnDeactivate() final { this->Hide(); }

 protected:
  Awaiter<> Load(SpriteReactivePropertyAsset& slot, SpriteReference sprite) {
    slot.SetValue(co_await _spriteLoader.LoadAssetAsync(sprite));
  }

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  Subscription _click = this->Model().Click.Listen(On<&BindingViewModel::Close>(static_cast<BindingViewModel*>(this)));
};

struct CollectorPopUpWindowViewModel : MiniEventPopUp<PopUpWindowType::TheCollector> {
  explicit CollectorPopUpWindowViewModel(BlurController& blur) : MiniEventPopUp(blur) {}
};

struct CardBoomPopUpWindowViewModel : MiniEventPopUp<PopUpWindowType::CardBoom> {
  explicit CardBoomPopUpWindowViewModel(BlurController& blur) : MiniEventPopUp(blur) {}
};

struct AlbumFeverPopUpWindowViewModel : MiniEventPopUp<PopUpWindowType::AlbumFever> {
  explicit AlbumFeverPopUpWindowViewModel(BlurController& blur) : MiniEventPopUp(blur) {}
};

// The window for a boost that allows higher bets.
struct HighRollerPopUpWindowModel : MiniEventPopUpModel {
  StringReactivePropertyAsset MaxBetValueLabel;

  static constexpr MembersAfter<MiniEventPopUpModel, &HighRollerPopUpWindowModel::MaxBetValueLabel> DeclareFields{};
};

class HighRollerPopUpWindowViewModel : public MiniEventPopUp<PopUpWindowType::HighRoller, HighRollerPopUpWindowModel> {
 public:
  HighRollerPopUpWindowViewModel(BlurController& blur, RollBetService& bets) : MiniEventPopUp(blur), _bets(bets) {}

  void Setup(MiniEventModel& miniEvent, const MiniEventView& view) override {
    MiniEventPopUp::Setup(miniEvent, view);
    Model().MaxBetValueLabel.SetValue(_bets.GetPossibleMaxRate().Text());
  }

 private:
  RollBetService& _bets;
};

struct ResourcesBoostPopUpWindowModel : MiniEventPopUpModel {
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Multiplier;

  using Self = ResourcesBoostPopUpWindowModel;
  static constexpr MembersAfter<MiniEventPopUpModel, &Self::Icon, &Self::Multiplier> DeclareFields{};
};

// The window for a boost that multiplies what the player gets, such as supplies.
struct ResourceBoostPopUpWindowViewModel
    : MiniEventPopUp<PopUpWindowType::ResourceBoost, ResourcesBoostPopUpWindowModel> {
  explicit ResourceBoostPopUpWindowViewModel(BlurController& blur) : MiniEventPopUp(blur) {}

  void Setup(MiniEventModel& miniEvent, const MiniEventView& view) override {
    MiniEventPopUp::Setup(miniEvent, view);
    StartTask(Load(Model().Icon, view.AdditionalIcon));

    // When the boost begins, its OpenReward sets a counter to this factor.
    if (const auto* const boost = Shared::TryGet<Shared::CounterSetReward>(*miniEvent.Event.Description.OpenReward)) {
      Model().Multiplier.SetValue(fmt::format("×{}", Shared::AmountToShow(*boost->Amount, miniEvent.Event.User)));
    }
  }
};

struct ReinforcingBoostPopUpWindowModel : MiniEventPopUpModel {
  RectTransformReactivePropertyAsset RewardsRoot;

  static constexpr MembersAfter<MiniEventPopUpModel, &ReinforcingBoostPopUpWindowModel::RewardsRoot> DeclareFields{};
};

// The window for a boost that rewards the player for building their base.
class ReinforcingBoostPopUpWindowViewModel
    : public MiniEventPopUp<PopUpWindowType::Reinforcing, ReinforcingBoostPopUpWindowModel> {
 public:
  ReinforcingBoostPopUpWindowViewModel(BlurController& blur, Shared::IUser& user) : MiniEventPopUp(blur), _user(user) {}

  // A boost is an event that helps the player for some hours. During a "rush", the player gets an extra reward for
  // building their base, and the window lists this reward.
  void Setup(MiniEventModel& miniEvent, const MiniEventView& view) override {
    MiniEventPopUp::Setup(miniEvent, view);
    _counterItems.clear();  // the icons of the reward that was listed before
    if (const auto* const rush = dynamic_cast<BaseRushEventModel*>(&miniEvent)) {
      // The icons need the window's view as their parent, so create the view first.
      CreateInstanceIfRequired([this, rush] {
        if (HasTemplateInstance()) FillReward(*rush->Event.Quest.Description.Reward);
      });
    }
  }

 private:
  // Adds an icon with an amount for each counter in the reward.
  void FillReward(const Shared::Reward& reward) {
    for (const Shared::Reward* part : Shared::GetDueParts(reward, _user)) {
      if (!dynamic_cast<const Shared::CounterReward*>(part)) continue;
      auto& item = *_counterItems.emplace_back(std::make_unique<CounterItemViewModel>(Model().RewardsRoot, _user));
      item.Setup(*part);
      item.Show();
    }
  }
  void HandleInstanceRelease() override { _counterItems.clear(); }

  Shared::IUser& _user;
  std::vector<std::unique_ptr<CounterItemViewModel>> _counterItems;
};

namespace {
const Services<CollectorPopUpWindowViewModel, CardBoomPopUpWindowViewModel, AlbumFeverPopUpWindowViewModel,
               HighRollerPopUpWindowViewModel, ResourceBoostPopUpWindowViewModel, ReinforcingBoostPopUpWindowViewModel>
    services;
}  // namespace

}  // namespace Zendrik::Game
