#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// The window of the hunt. In this event, some tiles of the board give the player an item, and the player gets prizes
// for the items. The window shows which tiles these are, and how many items are needed for the next prize.
namespace Zendrik::Game {

class AnalyticsModel;
class CounterImage;
struct MilestoneSegment;
struct PveEventModel;
struct PveEventTileView;
struct PveEventView;
class RewardContainerUIPresenter;
struct RewardContainerUIView;
class TimerView;
class TooltipInstancer;

// An entry in the window of the hunt. It shows a kind of tile that gives the player items.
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

  // `itemCounterId` is the id of the counter of the event's items, by which their icon is found.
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
  Ref<TooltipInstancer> ItemTooltip, RewardTooltip;  // these show the last prize of the event, and the next one
  Ref<CounterImage> EventCounterItem;
  Ref<RewardContainerUIView> Reward;

  static void DeclareFields(Framework::Fields<PveEventPopUpWindowUIView> fields);
};

// The window closes by itself when the hunt ends, or when the player leaves the board.
class PveEventPopUpWindowUIPresenter : public BlurSingletonUIPresenter<PveEventPopUpWindowUIView>,
                                       public IStateTickable<PathState>,
                                       public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  PveEventPopUpWindowUIPresenter(BlurController& blur, Shared::IUser& user, AnalyticsModel& analytics,
                                 Engine::Scope& scope);

  // If the event is new to the player, a tooltip also shows the event's last prize.
  Awaiter<> ShowEvent(PveEventModel& event);

  void StateTick() override;
  void OnDeactivate() override { HideView(false); }

 private:
  void OnSetView() override;
  void Subscribe() override;
  void IntroduceIfNew();
  void ShowTiles(const PveEventView& look);
  void UpdateProgress();
  void ShowPrizes(const MilestoneSegment& segment);

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  Engine::Scope& _scope;
  RewardContainerUIPresenter& _rewardPresenter;
  std::optional<UIViewFactory<PveEventTileUIPresenter>> _tiles;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  PveEventModel* _event = nullptr;
  std::string _hint;             // the key of the text below the prizes in the tooltips
  std::int64_t _shownItems = 0;  // how many items the player had when the window was last updated
};

}  // namespace Zendrik::Game
