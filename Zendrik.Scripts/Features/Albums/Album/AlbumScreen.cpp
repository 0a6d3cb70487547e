#include "Zendrik.Scripts/Features/Albums/Album/AlbumScreen.h"

#include <algorithm>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/LiveEvents/EventRequirements.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Album/CollectionWindow.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/ExchangeScreen.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Views/RewardContainer.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

struct CollectionUIView : UIView {
  Ref<Engine::Localize> Title;
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> CollectedState;  // 1 if the player has claimed the collection's reward
  Ref<CardCounterView> CardCounter;
  Ref<Engine::Object> NewNotification;
  Ref<Engine::Button> Button;

  using Self = CollectionUIView;
  static constexpr MembersAfter<UIView, &Self::Title, &Self::Icon, &Self::CollectedState, &Self::CardCounter,
                                &Self::NewNotification, &Self::Button>
      DeclareFields{};
};

struct CollectionAlbumUIView : UIView {
  Ref<Engine::Localize> AlbumName;
  Ref<RewardContainerUIView> Reward;
  Ref<TimerView> Timer;
  Ref<CardCounterView> AllCardsCounter;
  Ref<DataBinding::StateElementBase> CompletedState;  // 1 if the player has all cards of the album
  Ref<CollectionUIView> PanelTemplate;                // the panels are copies of it, and have the same parent
  Ref<Engine::Button> InfoButton, Close, DuplicateButton;

  using Self = CollectionAlbumUIView;
  static constexpr MembersAfter<UIView, &Self::AlbumName, &Self::Reward, &Self::Timer, &Self::AllCardsCounter,
                                &Self::CompletedState, &Self::PanelTemplate, &Self::InfoButton, &Self::Close,
                                &Self::DuplicateButton>
      DeclareFields{};
};

namespace {

using AlbumScreen = CollectionAlbumUIPresenter;

const Register<CollectionUIView, CollectionAlbumUIView> classes;
const Services<AlbumTipsPopUpUIPresenter, CollectionUIViewPresenter, AlbumScreen> services;

void MoveToEnd(const CollectionUIViewPresenter& panel) {
  constexpr std::size_t lastPlace = SIZE_MAX;
  panel.View()->Owner().SetSiblingIndex(lastPlace);
}

}  // namespace

Awaiter<> CollectionUIViewPresenter::Init(const Shared::CollectionDescription& collection,
                                          const Shared::CollectionAlbumDescription& album) {
  _collection = &collection;
  View()->Owner().SetName(collection.Id());
  Refresh();
  OnClick(View()->Button, [this, &collection, &album] {
    _window.Init(collection, album);
    _window.ShowView(/*useAnimation=*/false);
  });

  const auto look =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionViewDescription>(collection.Id());
  Engine::Sprite* const icon = co_await _iconLoader.LoadAssetAsync(look->Icon);

  // The panel is used again and again, so it may show another collection by now.
  const bool isOutdated = _collection != &collection;
  if (!View() || isOutdated) co_return;
  View()->Icon->SetSprite(icon);
  View()->Title->SetTerm(look->Title);
  FirstStage = look->MinMaxStage.X;  // the album shows its collections in the order of these numbers
}

void CollectionUIViewPresenter::Refresh() const {
  const CollectionUIView& view = *View();
  const int collected = CollectionHelper::GetCollectionItemsCollectedCount(*_collection, _user);
  view.CardCounter->SetProgress(collected, static_cast<int>(_collection->Items.size()));
  view.NewNotification->SetActive(CollectionHelper::GetNewCardsCount(*_collection, _user) > 0);
  view.CollectedState->SetState(_user.GetCollection(_collection->Id()).RewardClaimed.Value());
}

AlbumScreen::CollectionAlbumUIPresenter(IUIFeedbackContext& feedback, ClientData& clientData, Shared::IUser& user,
                                        CommandManagerModel& commands, Engine::Scope& scope,
                                        GameStateMachineModel& states, DestructionCardScreenUIPresenter& exchange,
                                        AlbumTipsPopUpUIPresenter& tips, CollectionPopupWindowUIPresenter& window,
                                        CollectionItemCardViewingUIPresenter& viewing)
    : BlockerSingletonUIPresenter(feedback),
      _clientData(clientData),
      _user(user),
      _commandManagerModel(commands),
      _scope(scope),
      _states(states),
      _exchange(exchange),
      _tips(tips),
      _window(window),
      _viewing(viewing) {}

AlbumScreen::~CollectionAlbumUIPresenter() = default;

// Prepares the panels and the reward, which Subscribe fills each time that the screen is shown.
void AlbumScreen::OnSetView() {
  UIView& panel = *View()->PanelTemplate;
  _panels.emplace(_scope, panel, *panel.Owner().Parent());
  _rewardContainer = _scope.Make<RewardContainerUIPresenter>();
  _rewardContainer->SetView(View()->Reward);
}

void AlbumScreen::ShowView(bool useAnimation, Completion completion) {
  const bool hasAlbum = _clientData.CollectionData.TryGetActiveAlbum() != nullptr;
  if (hasAlbum) return BlockerSingletonUIPresenter::ShowView(useAnimation, std::move(completion));

  Engine::Logger::LogError("User doesn't have active album.");
  if (completion) completion();  // somebody may wait for it
}

void AlbumScreen::HideView(bool useAnimation, Completion completion) {
  // HideView can also be called when the album isn't open. Then _album is null, and the player has seen no cards.
  const Shared::CollectionAlbumDescription* const shownAlbum = _album;
  _album = nullptr;  // from now on, RefreshNotifies does nothing

  SingletonUIPresenterBase* const windows[] = {&_viewing, &_window, &_tips, &_exchange};
  for (SingletonUIPresenterBase* const window : windows) window->HideView(/*useAnimation=*/false);
  BlockerSingletonUIPresenter::HideView(useAnimation, std::move(completion));

  if (!shownAlbum) return;
  for (const std::string& id : shownAlbum->Collections) {
    CollectionHelper::MarkAsViewedIfRequired(_user.GetCollection(id).Description, _user, _commandManagerModel);
  }
}

void AlbumScreen::Subscribe() {
  // The season may have ended while the screen was being loaded.
  _album = _clientData.CollectionData.TryGetActiveAlbum();
  if (!_album) return HideView(/*useAnimation=*/false);

  const CollectionAlbumUIView& view = *View();
  OnClick(view.Close, [this] { HideView(/*useAnimation=*/false); });
  OnClick(view.InfoButton, [this] { _tips.ShowView(); });
  OnClick(view.DuplicateButton, [this] { _exchange.ShowView(/*useAnimation=*/false); });

  Listen(_clientData.CollectionData.OnActiveAlbumChanged, [this](const auto*) { HideView(/*useAnimation=*/false); });
  Listen(_states.OnGameStateChange, [this](IState*, IState&) { HideView(/*useAnimation=*/false); });

  view.AlbumName->SetTerm(_album->Id());  // the key of the album's name is the same as its id
  _rewardContainer->Set(*_user.Metadata().Actions.Get(_album->CompleteAction).Reward);
  ShowTimeLeft();
  StartTask(CreateCollections());
  FollowCards();
}

// The album is only active during a certain event, its season.
void AlbumScreen::ShowTimeLeft() const {
  Shared::ForEach<Shared::EventActiveRequirement>(
      *_album->Requirement, [this](const Shared::EventActiveRequirement& season) {
        View()->Timer->Set(TimeSpan(_user.GetEvent(season.Event).GetRemainingTime()));
      });
}

void AlbumScreen::FollowCards() {
  const auto refreshOnChangeOf = [this](Framework::Replication::IData& data) {
    _observers.push_back(std::make_unique<Shared::SharedDataObserver>(data, [this] { RefreshNotifies(); }));
  };
  refreshOnChangeOf(_user.CollectionItems());
  refreshOnChangeOf(_user.Collections());
  RefreshNotifies();  // shows how many cards the player has now
}

void AlbumScreen::Unsubscribe() {
  _observers.clear();
  _panels->ReleaseAll();
}

Awaiter<> AlbumScreen::CreateCollections() {
  std::vector<CollectionUIViewPresenter*> panels;
  std::vector<Awaiter<>> loads;
  for (const std::string& id : _album->Collections) {
    CollectionUIViewPresenter& panel = _panels->GetOrCreate();
    MoveToEnd(panel);  // until the panels are sorted below, they have the order in which they are created
    loads.push_back(panel.Init(_user.GetCollection(id).Description, *_album));
    panels.push_back(&panel);
  }
  for (const Awaiter<>& load : loads) co_await load;

  // Each panel has now loaded its place in the album (FirstStage).
  std::ranges::stable_sort(panels, {}, &CollectionUIViewPresenter::FirstStage);
  for (const CollectionUIViewPresenter* panel : panels) MoveToEnd(*panel);
}

// Shows how many cards of the album the player has, for each collection and altogether.
void AlbumScreen::RefreshNotifies() {
  if (!_album || !View()) return;  // the screen is being closed
  for (const CollectionUIViewPresenter* panel : _panels->UnreleasedPresenters()) panel->Refresh();

  int collected = 0;
  int total = 0;
  for (const std::string& id : _album->Collections) {
    const Shared::CollectionDescription& collection = _user.GetCollection(id).Description;
    collected += CollectionHelper::GetCollectionItemsCollectedCount(collection, _user);
    total += static_cast<int>(collection.Items.size());
  }
  View()->AllCardsCounter->SetProgress(collected, total);
  View()->CompletedState->SetState(collected == total);
}

}  // namespace Zendrik::Game
