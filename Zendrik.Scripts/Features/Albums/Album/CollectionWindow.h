#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

class CommandManagerModel;
class RewardContainerUIPresenter;
struct CollectionItemCardUIView;
struct CollectionItemCardViewingUIView;
struct CollectionPopupWindowUIView;

// Shows one card in full size.
class CollectionItemCardViewingUIPresenter : public SingletonUIPresenter<CollectionItemCardViewingUIView> {
 public:
  explicit CollectionItemCardViewingUIPresenter(Shared::IUser& user) : _user(user) {}

  // Chooses the card that is shown first. Call this before ShowView.
  void Init(const Shared::CollectionItemData& item, const Shared::CollectionDescription& collection);

 private:
  void Subscribe() override;
  void Turn(int step);

  Shared::IUser& _user;
  const Shared::CollectionDescription* _collection = nullptr;
  std::size_t _selectedCollectionItemIndex = 0;
};

// A card on a page of the album. A click shows it in full size.
class CollectionItemCardUIPresenter : public UIViewPresenter<CollectionItemCardUIView>, public IAvailableForPopupView {
 public:
  explicit CollectionItemCardUIPresenter(CollectionItemCardViewingUIPresenter& viewing) : _viewing(viewing) {}

  // Call this after the presenter itself has been shown.
  void Init(const Shared::CollectionItemData& item, const Shared::CollectionData& collection);

 private:
  CollectionItemCardViewingUIPresenter& _viewing;
};

// A window with one page of the album: a collection with its cards and its reward.
class CollectionPopupWindowUIPresenter : public BlurSingletonUIPresenter<CollectionPopupWindowUIView> {
 public:
  CollectionPopupWindowUIPresenter(BlurController& blur, Shared::IUser& user, CommandManagerModel& commands,
                                   Engine::Scope& scope);
  ~CollectionPopupWindowUIPresenter() override;

  // Chooses the page that is shown first. Call this before ShowView.
  void Init(const Shared::CollectionDescription& collection, const Shared::CollectionAlbumDescription& album);

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Turn(int step);
  Awaiter<> ShowLook(std::string collectionId);
  void ShowCards(const Shared::CollectionData& collection);

  Shared::IUser& _user;
  CommandManagerModel& _commandManagerModel;
  Engine::Scope& _scope;
  const Shared::CollectionAlbumDescription* _album = nullptr;
  std::size_t _currentCollectionIndex = 0;
  std::optional<UIViewFactory<CollectionItemCardUIPresenter>> _cards;
  std::unique_ptr<RewardContainerUIPresenter> _rewardPresenter;
  AssetManagement::AssetLoader<Engine::Sprite> _iconLoader;
};

}  // namespace Zendrik::Game
