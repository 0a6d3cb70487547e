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

// The panel of one collection, which opens its page.
class CollectionUIViewPresenter : public MultipleUIPresenter<CollectionUIView> {
 public:
  CollectionUIViewPresenter(Shared::IUser& user, CollectionPopupWindowUIPresenter& window)
      : _user(user), _window(window) {}

  // Once it is shown.
  Awaiter<> Init(const Shared::CollectionDescription& collection, const Shared::CollectionAlbumDescription& album);
  void Refresh() const;

  int FirstStage = 0;  // by which the panels are ordered; known when Init is over

 private:
  Shared::IUser& _user;
  CollectionPopupWindowUIPresenter& _window;
  const Shared::CollectionDescription* _collection = nullptr;
  AssetManagement::AssetLoader<Engine::Sprite> _iconLoader;
};

// The album that is active when it is shown. It closes, with all that lies over it, when the season or the scene
// changes.
class CollectionAlbumUIPresenter : public BlockerSingletonUIPresenter<CollectionAlbumUIView> {
 public:
  CollectionAlbumUIPresenter(IUIFeedbackContext& feedback, ClientData& clientData, Shared::IUser& user,
                             CommandManagerModel& commands, Engine::Scope& scope, GameStateMachineModel& states,
                             DestructionCardScreenUIPresenter& exchange, AlbumTipsPopUpUIPresenter& tips,
                             CollectionPopupWindowUIPresenter& window, CollectionItemCardViewingUIPresenter& viewing);
  ~CollectionAlbumUIPresenter() override;

  // Without an active album it logs an error, and only completes.
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override;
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
