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
  IsJustCapture = true;
}

TrophyRoadScreenUIPresenter::~TrophyRoadScreenUIPresenter() = default;

void TrophyRoadScreenUIPresenter::Subscribe() {
  Shared::StatData& power = _user.GetStat("power");
  const auto showPower = [this](Shared::StatData& stat) {
    View()->TrophyCounter->SetText(NumberFormatter::AsLargeReward(stat.GetAmount()));
  };
  showPower(power);
  Listen(power.OnDirty, showPower);
  OnClick(View()->CloseButton, [this] { HideView(false); });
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
  if (type == TrophyQuestViewType::Counter)
    co_return co_await _factory.Instantiate<TrophyRoadCounterItemUIPresenter>(content);
  if (type == TrophyQuestViewType::Banner)
    co_return co_await _factory.Instantiate<TrophyRoadBannerItemUIPresenter>(content);
  co_return co_await _factory.Instantiate<TrophyRoadEquipmentCollectionUIPresenter>(content);
}

Awaiter<> TrophyRoadScreenUIPresenter::Initialize() {
  if (!_road)
    _road = co_await ViewDescriptionManager::RequireViewDescription<TrophyRoadViewDescription>(TrophyRoadViewId);
  std::vector<std::pair<std::int64_t, const TrophyRoadQuestViewWrapper*>> stages;
  for (const TrophyRoadQuestViewWrapper& entry : _road->Quests) {
    stages.emplace_back(TrophyTarget(_user, _user.Metadata().Quests.Get(entry.QuestId)).value_or(0), &entry);
  }
  std::ranges::stable_sort(stages, {}, [](const auto& stage) { return stage.first; });

  // The items take some frames. They are shown in one, or the list would be seen to jump to where the player is.
  Engine::Object& content = View()->ScrollRect->Content()->Owner();
  content.SetActive(false);
  const std::int64_t power = _user.GetStat("power").GetAmount();
  Ref<Engine::Rectangle> snapTarget;
  for (std::size_t i = 0; i < stages.size(); ++i) {
    const auto [target, entry] = stages[i];
    const TrophyQuestViewType type = entry->View->Type();
    const bool isBehind = type == TrophyQuestViewType::Counter && target > 0 && target <= power;
    if (entry->View->DoNotShowInTrophyRoadScreen || isBehind) continue;
    std::unique_ptr<ITrophyRoadItemPresenter> item = co_await CreatePresenter(type);
    if (!item) continue;
    item->ShowView(false);
    item->Initialize(i > 0 ? stages[i - 1].first : 0,
                     _createdPresenters.empty() ? nullptr : _createdPresenters.back()->View()->NextFillAmount, *entry);
    if (!snapTarget || _user.GetQuest(entry->QuestId).Is(Shared::QuestStateDescription::Enum().Complete)) {
      snapTarget = item->View()->Owner().Rectangle();
    }
    _createdPresenters.push_back(std::move(item));
  }
  content.SetActive(true);
  Engine::Layout::RebuildNow(*View()->ScrollRect->Content());
  if (snapTarget) Snap(*snapTarget);
  Listen(View()->ScrollRect->Changed, [this](Vector2) { UpdateVisible(); });
  UpdateVisible();
}

// Into the middle, as far as the ends of the list allow.
void TrophyRoadScreenUIPresenter::Snap(const Engine::Rectangle& item) {
  Engine::ScrollView& list = *View()->ScrollRect;
  const Engine::Rectangle& content = *list.Content();
  const float height = list.Viewport().Area().Size().Y, room = content.Area().Size().Y - height;
  const float fromTop = content.Area().Max.Y - content.ScreenToLocal(item.ScreenArea().Center()).Y;
  list.SetNormalizedPosition({0, room > 0 ? 1 - std::clamp((fromTop - height / 2) / room, 0.0f, 1.0f) : 1});
}

void TrophyRoadScreenUIPresenter::UpdateVisible() {
  const Engine::Rectangle& viewport = View()->ScrollRect->Viewport();
  for (const auto& item : _createdPresenters) {
    const Engine::Rect area = item->View()->Owner().Rectangle()->ScreenArea();
    if (viewport.ScreenToLocal(area.Min).Y <= viewport.Area().Max.Y + View()->SnapLoadOffset &&
        viewport.ScreenToLocal(area.Max).Y >= viewport.Area().Min.Y - View()->SnapLoadOffset) {
      item->LoadIcon();
    }
  }
}

// Opens the screen from the menu, and when the player taps their power in the top panel.
class TrophyRoadMenuTarget : public MenuTarget, public IScopeStarter<SessionInstaller> {
 public:
  TrophyRoadMenuTarget(TrophyRoadScreenUIPresenter& screen, TopPanelUIPresenter& topPanel, Shared::IUser& user)
      : MenuTarget("Progress", screen.ViewIsShowed()), _screen(screen), _topPanel(topPanel), _user(user) {}

  void Open() override { _screen.ShowView(false); }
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
