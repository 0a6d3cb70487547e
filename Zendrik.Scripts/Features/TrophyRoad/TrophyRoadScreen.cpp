#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadScreen.h"

#include <algorithm>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadItems.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Dialogs/TipsPopUp.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {

void TrophyRoadScreenUIView::DeclareFields(Framework::Fields<TrophyRoadScreenUIView> fields) {
  using Self = TrophyRoadScreenUIView;
  MembersAfter<UIView, &Self::SnapLoadOffset, &Self::TrophyCounter, &Self::InfoButton, &Self::CloseButton,
               &Self::ScrollRect>()(fields);
}

// A window that explains the power goals.
struct TrophyTipsPopUpUIPresenter : TipsPopUpUIPresenter {
  using TipsPopUpUIPresenter::TipsPopUpUIPresenter;
};

TrophyRoadScreenUIPresenter::TrophyRoadScreenUIPresenter(BlurController& blur, Shared::IUser& user,
                                                         MultipleUIPresenterFactory& factory,
                                                         TrophyTipsPopUpUIPresenter& tips, AnalyticsModel& analytics)
    : BlurSingletonUIPresenter(blur), _user(user), _factory(factory), _tips(tips), _analytics(analytics) {
  IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
}

TrophyRoadScreenUIPresenter::~TrophyRoadScreenUIPresenter() = default;

void TrophyRoadScreenUIPresenter::Subscribe() {
  Shared::StatData& power = _user.GetStat("power");
  // Despite its name, TrophyCounter shows the player's power.
  const auto showPower = [this](Shared::StatData& stat) {
    View()->TrophyCounter->SetText(NumberFormatter::AsLargeReward(stat.GetAmount()));
  };
  showPower(power);
  Listen(power.OnDirty, showPower);
  OnClick(View()->CloseButton, [this] { HideView(/*useAnimation=*/false); });
  OnClick(View()->InfoButton, [this] { _tips.ShowView(); });
  StartTask(Initialize());
  _analytics.SendScreenSwitch("Progress");
}

void TrophyRoadScreenUIPresenter::Unsubscribe() {
  for (const auto& item : std::exchange(_createdPresenters, {})) item->Dispose();
}

Awaiter<std::unique_ptr<ITrophyRoadItemPresenter>> TrophyRoadScreenUIPresenter::CreatePresenter(
    TrophyQuestViewType type) {
  Engine::Object& content = View()->ScrollRect->Content()->Owner();
  if (type == TrophyQuestViewType::Counter) {
    co_return co_await _factory.Instantiate<TrophyRoadCounterItemUIPresenter>(content);
  }
  if (type == TrophyQuestViewType::Banner) {
    co_return co_await _factory.Instantiate<TrophyRoadBannerItemUIPresenter>(content);
  }
  co_return co_await _factory.Instantiate<TrophyRoadEquipmentCollectionUIPresenter>(content);
}

namespace {

bool IsGoalListed(const TrophyRoadQuestViewWrapper& goal, std::int64_t neededPower, std::int64_t power) {
  if (goal.View->DoNotShowInTrophyRoadScreen) return false;
  const bool isCounter = goal.View->Type() == TrophyQuestViewType::Counter;
  const bool isReached = neededPower > 0 && neededPower <= power;
  return !(isCounter && isReached);
}

}  // namespace

// Fills the list with the player's power goals, and scrolls to the last one that they have reached.
Awaiter<> TrophyRoadScreenUIPresenter::Initialize() {
  if (!_road) {
    _road = co_await ViewDescriptionManager::GetViewDescription<TrophyRoadViewDescription>(TrophyRoadViewId);
  }

  struct Goal {
    std::int64_t NeededPower;
    const TrophyRoadQuestViewWrapper* Look;
  };
  std::vector<Goal> goals;
  for (const TrophyRoadQuestViewWrapper& look : _road->Quests) {
    const Shared::QuestDescription* const quest = _user.Metadata().Quests.TryGet(look.QuestId);
    if (!quest) continue;  // the configuration no longer has this goal
    goals.push_back({.NeededPower = TrophyTarget(_user, *quest).value_or(0), .Look = &look});
  }
  std::ranges::stable_sort(goals, {}, &Goal::NeededPower);

  // Creating the items takes some frames, and the player would see the list jump.
  Engine::Object& content = View()->ScrollRect->Content()->Owner();
  content.SetActive(false);
  const std::int64_t power = _user.GetStat("power").GetAmount();
  Ref<Engine::Rectangle> snapTarget;
  for (std::size_t i = 0; i < goals.size(); ++i) {
    const auto [neededPower, look] = goals[i];
    if (!IsGoalListed(*look, neededPower, power)) continue;
    std::unique_ptr<ITrophyRoadItemPresenter> item = co_await CreatePresenter(look->View->Type());
    if (!item) continue;

    // The progress bar that leads to this goal begins in the item of the previous goal, with the image NextFillAmount.
    const std::int64_t previousPower = i > 0 ? goals[i - 1].NeededPower : 0;
    Ref<Engine::Image> previousFill;
    if (!_createdPresenters.empty()) previousFill = _createdPresenters.back()->View()->NextFillAmount;
    item->ShowView(/*useAnimation=*/false);
    item->Initialize(previousPower, previousFill, *look);

    // The list is scrolled to the last goal that the player has reached, or to the first one if they have reached none.
    const bool isReached = _user.GetQuest(look->QuestId).Is(Shared::QuestStateDescription::Enum().Complete);
    if (isReached || !snapTarget) snapTarget = item->View()->Owner().Rectangle();
    _createdPresenters.push_back(std::move(item));
  }
  content.SetActive(true);

  // The list can't be scrolled to an item that has no place yet.
  Engine::Layout::RebuildNow(*View()->ScrollRect->Content());
  if (snapTarget) Snap(*snapTarget);
  Listen(View()->ScrollRect->Changed, [this](Vector2) { UpdateVisible(); });
  UpdateVisible();
}

// Scrolls the list of power goals so that this item is in the middle of the screen, or as near to it as the ends of the
// list allow.
void TrophyRoadScreenUIPresenter::Snap(const Engine::Rectangle& item) {
  Engine::ScrollView& list = *View()->ScrollRect;
  const Engine::Rectangle& content = *list.Content();
  const float visibleHeight = list.Viewport().Area().Size().Y;
  const float hiddenHeight = content.Area().Size().Y - visibleHeight;
  const float itemFromTop = content.Area().Max.Y - content.ScreenToLocal(item.ScreenArea().Center()).Y;

  // How much of the list is hidden above the screen when the item is in the middle.
  const float hiddenAbove = itemFromTop - visibleHeight / 2;

  // The position of a list is 1 at the top, and 0 at the bottom.
  float position = 1;  // also if the whole list can be seen
  if (hiddenHeight > 0) position = 1 - std::clamp(hiddenAbove / hiddenHeight, 0.0f, 1.0f);
  list.SetNormalizedPosition({0, position});
}

// Called when the list of power goals is shown or scrolled.
void TrophyRoadScreenUIPresenter::UpdateVisible() {
  const Engine::Rectangle& viewport = View()->ScrollRect->Viewport();

  // An icon is loaded a little before the player sees it.
  const float top = viewport.Area().Max.Y + View()->SnapLoadOffset;
  const float bottom = viewport.Area().Min.Y - View()->SnapLoadOffset;
  for (const auto& item : _createdPresenters) {
    const Engine::Rect area = item->View()->Owner().Rectangle()->ScreenArea();
    const float itemBottom = viewport.ScreenToLocal(area.Min).Y;
    const float itemTop = viewport.ScreenToLocal(area.Max).Y;
    if (itemBottom <= top && itemTop >= bottom) item->LoadIcon();
  }
}

class TrophyRoadMenuTarget : public MenuTarget, public IScopeStarter<SessionInstaller> {
 public:
  TrophyRoadMenuTarget(TrophyRoadScreenUIPresenter& screen, TopPanelUIPresenter& topPanel, Shared::IUser& user)
      : MenuTarget("Progress", screen.ViewIsShowed()), _screen(screen), _topPanel(topPanel), _user(user) {}

  void Open() override { _screen.ShowView(/*useAnimation=*/false); }
  bool ReportsItself() const override { return true; }
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    Listen(_topPanel.OnTrophyRoadClick, [this] {
      if (_user.Metadata().TrophyRoads.Get(TrophyRoadViewId).Requirement->IsMet(_user)) Open();
    });
    co_return;
  }

 private:
  TrophyRoadScreenUIPresenter& _screen;
  TopPanelUIPresenter& _topPanel;
  Shared::IUser& _user;
};

namespace {
const Register<TrophyRoadScreenUIView> classes;
const Services<TrophyTipsPopUpUIPresenter, TrophyRoadScreenUIPresenter, TrophyRoadMenuTarget> services;
}  // namespace

}  // namespace Zendrik::Game
