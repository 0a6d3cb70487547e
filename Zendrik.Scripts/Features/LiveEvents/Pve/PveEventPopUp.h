#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// Which tiles bring the event's item, and how far it is to the next prize.
namespace Zendrik::Game {

class AnalyticsModel;
class CounterImage;
struct PveEventModel;
struct PveEventTileView;
class RewardContainerUIPresenter;
struct RewardContainerUIView;
class TimerView;
class TooltipInstancer;

struct PveEventTileUIView : UIView {
  Ref<Engine::Text> Label, EventItemCountLabel, RateLabel;
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> Rarity;
  Ref<CounterImage> EventItem;

  static void DeclareFields(Framework::Fields<PveEventTileUIView> fields);
};

class PveEventTileUIPresenter : public UIViewPresenter<PveEventTileUIView>, public IAvailableForPopupView {
 public:
  explicit PveEventTileUIPresenter(Shared::IUser& user) : _user(user) {}

  Awaiter<> Init(const PveEventTileView& tile, std::optional<std::string> itemCounterId);

 private:
  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
};

struct PveEventPopUpWindowUIView : UIView {
  Ref<Engine::Text> Name, ProgressLabel;
  Ref<Engine::Image> BannerImage, Progress;
  Ref<Engine::Object> TileViewsRoot;
  Ref<PveEventTileUIView> TileViewTemplate;
  Ref<TimerView> Timer;
  Ref<DataBinding::StateElementBase> PaletteStateGroup;
  std::vector<Ref<Engine::Button>> CloseButtons;
  Ref<TooltipInstancer> ItemTooltip, RewardTooltip;  // of the last milestone, and of the next
  Ref<CounterImage> EventCounterItem;
  Ref<RewardContainerUIView> Reward;

  static void DeclareFields(Framework::Fields<PveEventPopUpWindowUIView> fields);
};

// It closes when the event ends or the board is left.
class PveEventPopUpWindowUIPresenter : public BlurSingletonUIPresenter<PveEventPopUpWindowUIView>,
                                       public IStateTickable<PathState>,
                                       public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  PveEventPopUpWindowUIPresenter(BlurController& blur, Shared::IUser& user, AnalyticsModel& analytics,
                                 Engine::Scope& scope);

  // The first time in a round, the last prize shows itself.
  Awaiter<> ShowEvent(PveEventModel& event);

  void StateTick() override;
  void OnDeactivate() override { HideView(false); }

 private:
  void OnSetView() override;
  void Subscribe() override;
  void UpdateProgress();

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  Engine::Scope& _scope;
  RewardContainerUIPresenter& _rewardPresenter;
  std::optional<UIViewFactory<PveEventTileUIPresenter>> _tiles;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  PveEventModel* _event = nullptr;
  std::string _hint;
  std::int64_t _shownPoints = 0;
};

}  // namespace Zendrik::Game
