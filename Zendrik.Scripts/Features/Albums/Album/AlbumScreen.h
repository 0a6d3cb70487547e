#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Dialogs/TipsPopUp.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

namespace Zendrik::Shared {
class SharedDataObserver;
}

namespace Zendrik::Game {

class CollectionItemCardViewingUIPresenter;
class CollectionPopupWindowUIPresenter;
class CommandManagerModel;
class DestructionCardScreenUIPresenter;
class GameStateMachineModel;
class RewardContainerUIPresenter;
struct ClientData;
struct CollectionAlbumUIView;
struct CollectionUIView;

struct AlbumTipsPopUpUIPresenter : TipsPopUpUIPresenter {
  using TipsPopUpUIPresenter::TipsPopUpUIPresenter;
};

// A panel that stands for one collection on the album's screen. A click on it opens the collection's page.
class CollectionUIViewPresenter : public MultipleUIPresenter<CollectionUIView> {
 public:
  CollectionUIViewPresenter(Shared::IUser& user, CollectionPopupWindowUIPresenter& window)
      : _user(user), _window(window) {}

  // Call this after the panel has been shown. Completes when the icon has been loaded.
  Awaiter<> Init(const Shared::CollectionDescription& collection, const Shared::CollectionAlbumDescription& album);
  void Refresh() const;

  int FirstStage = 0;  // the album shows the panels in this order; set when Init completes

 private:
  Shared::IUser& _user;
  CollectionPopupWindowUIPresenter& _window;
  const Shared::CollectionDescription* _collection = nullptr;
  AssetManagement::AssetLoader<Engine::Sprite> _iconLoader;
};

// Shows the album that is active when the screen is opened. When another album becomes active, or the player leaves the
// board, the screen closes together with all windows over it.
class CollectionAlbumUIPresenter : public BlockerSingletonUIPresenter<CollectionAlbumUIView> {
 public:
  CollectionAlbumUIPresenter(IUIFeedbackContext& feedback, ClientData& clientData, Shared::IUser& user,
                             CommandManagerModel& commands, Engine::Scope& scope, GameStateMachineModel& states,
                             DestructionCardScreenUIPresenter& exchange, AlbumTipsPopUpUIPresenter& tips,
                             CollectionPopupWindowUIPresenter& window, CollectionItemCardViewingUIPresenter& viewing);
  ~CollectionAlbumUIPresenter() override;

  // If no album is active, this only logs an error and calls `completion`.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override;
  void ShowTimeLeft() const;
  void FollowCards();
  Awaiter<> CreateCollections();
  void RefreshNotifies();

  ClientData& _clientData;
  Shared::IUser& _user;
  CommandManagerModel& _commandManagerModel;
  Engine::Scope& _scope;
  GameStateMachineModel& _states;
  DestructionCardScreenUIPresenter& _exchange;
  AlbumTipsPopUpUIPresenter& _tips;
  CollectionPopupWindowUIPresenter& _window;
  CollectionItemCardViewingUIPresenter& _viewing;

  const Shared::CollectionAlbumDescription* _album = nullptr;
  std::optional<UIViewFactory<CollectionUIViewPresenter>> _panels;
  std::unique_ptr<RewardContainerUIPresenter> _rewardContainer;
  std::vector<std::unique_ptr<Shared::SharedDataObserver>> _observers;
};

}  // namespace Zendrik::Game
