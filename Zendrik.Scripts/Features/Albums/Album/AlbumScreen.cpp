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

// The view of a panel that stands for one collection.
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
  Ref<Engine::Localize> AlbumName;  // its term is the album's id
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

}  // namespace

Awaiter<> CollectionUIViewPresenter::Init(const Shared::CollectionDescription& collection,
                                          const Shared::CollectionAlbumDescription& album) {
  _collection = &collection;
  View()->Owner().SetName(collection.Id());
  Refresh();
  OnClick(View()->Button, [this, &collection, &album] {
    _window.Init(collection, album);
    _window.ShowView(false);
  });

  const auto look = co_await ViewDescriptionManager::RequireViewDescription<CollectionViewDescription>(collection.Id());
  Engine::Sprite* const icon = co_await _iconLoader.LoadAssetAsync(look->Icon);
  if (!View() || _collection != &collection) co_return;
  View()->Icon->SetSprite(icon);
  View()->Title->SetTerm(look->Title);
  FirstStage = look->MinMaxStage.X;
}

void CollectionUIViewPresenter::Refresh() const {
  const CollectionUIView& view = *View();
  view.CardCounter->SetProgress(CollectionHelper::GetCollectionItemsCollectedCount(*_collection, _user),
                                static_cast<int>(_collection->Items.size()));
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

void AlbumScreen::OnSetView() {
  UIView& panel = *View()->PanelTemplate;
  _panels.emplace(_scope, panel, *panel.Owner().Parent());
  _rewardContainer = _scope.Make<RewardContainerUIPresenter>();
  _rewardContainer->SetView(View()->Reward);
}

void AlbumScreen::ShowView(bool useAnimation, Completion completion) {
  if (_clientData.CollectionData.TryGetActiveAlbum())
    return BlockerSingletonUIPresenter::ShowView(useAnimation, std::move(completion));
  Engine::Logger::LogError("User doesn't have active album.");
  if (completion) completion();
}

void AlbumScreen::HideView(bool useAnimation, Completion completion) {
  const Shared::CollectionAlbumDescription* const album = std::exchange(_album, nullptr);
  for (SingletonUIPresenterBase* over :
       std::initializer_list<SingletonUIPresenterBase*>{&_viewing, &_window, &_tips, &_exchange})
    over->HideView(false);
  BlockerSingletonUIPresenter::HideView(useAnimation, std::move(completion));
  if (!album) return;
  for (const std::string& id : album->Collections) {
    CollectionHelper::MarkAsViewedIfRequired(_user.GetCollection(id).Description, _user, _commandManagerModel);
  }
}

void AlbumScreen::Subscribe() {
  _album = _clientData.CollectionData.TryGetActiveAlbum();
  if (!_album) return HideView(false);

  const CollectionAlbumUIView& view = *View();
  OnClick(view.Close, [this] { HideView(false); });
  OnClick(view.InfoButton, [this] { _tips.ShowView(); });
  OnClick(view.DuplicateButton, [this] { _exchange.ShowView(false); });
  Listen(_clientData.CollectionData.OnActiveAlbumChanged, [this](const auto*) { HideView(false); });
  Listen(_states.OnGameStateChange, [this](IState*, IState&) { HideView(false); });

  view.AlbumName->SetTerm(_album->Id());
  _rewardContainer->Set(*_user.Metadata().Actions.Get(_album->CompleteAction).Reward);
  Shared::ForEach<Shared::EventActiveRequirement>(
      *_album->Requirement, [&](const Shared::EventActiveRequirement& season) {
        view.Timer->Set(TimeSpan(_user.GetEvent(season.Event).GetRemainingTime()));
      });
  StartTask(CreateCollections());

  const auto observe = [this](Framework::Replication::IData& data) {
    _observers.push_back(std::make_unique<Shared::SharedDataObserver>(data, [this] { RefreshNotifies(); }));
  };
  observe(_user.CollectionItems());
  observe(_user.Collections());
  RefreshNotifies();
}

void AlbumScreen::Unsubscribe() {
  _observers.clear();
  _panels->ReleaseAll();
}

Awaiter<> AlbumScreen::CreateCollections() {
  std::vector<CollectionUIViewPresenter*> panels;
  std::vector<Awaiter<>> loads;
  for (const std::string& id : _album->Collections) {
    CollectionUIViewPresenter& panel = *panels.emplace_back(&_panels->GetOrCreate());
    panel.View()->Owner().SetSiblingIndex(SIZE_MAX);
    loads.push_back(panel.Init(_user.GetCollection(id).Description, *_album));
  }
  for (const Awaiter<>& load : loads) co_await load;
  std::ranges::stable_sort(panels, {}, &CollectionUIViewPresenter::FirstStage);
  for (const CollectionUIViewPresenter* panel : panels) panel->View()->Owner().SetSiblingIndex(SIZE_MAX);
}

void AlbumScreen::RefreshNotifies() {
  if (!_album || !View()) return;
  for (const CollectionUIViewPresenter* panel : _panels->UnreleasedPresenters()) panel->Refresh();
  int collected = 0, total = 0;
  for (const std::string& id : _album->Collections) {
    const Shared::CollectionDescription& collection = _user.GetCollection(id).Description;
    collected += CollectionHelper::GetCollectionItemsCollectedCount(collection, _user);
    total += static_cast<int>(collection.Items.size());
  }
  View()->AllCardsCounter->SetProgress(collected, total);
  View()->CompletedState->SetState(collected == total);
}

}  // namespace Zendrik::Game
