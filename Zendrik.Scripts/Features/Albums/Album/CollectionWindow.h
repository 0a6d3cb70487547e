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

// One card in full size, and the others of its collection beside it.
class CollectionItemCardViewingUIPresenter : public SingletonUIPresenter<CollectionItemCardViewingUIView> {
 public:
  explicit CollectionItemCardViewingUIPresenter(Shared::IUser& user) : _user(user) {}

  // Before it is shown.
  void Init(const Shared::CollectionItemData& item, const Shared::CollectionDescription& collection);

 private:
  void Subscribe() override;
  void Turn(int step);

  Shared::IUser& _user;
  const Shared::CollectionDescription* _collection = nullptr;
  std::size_t _selectedCollectionItemIndex = 0;
};

class CollectionItemCardUIPresenter : public UIViewPresenter<CollectionItemCardUIView>, public IAvailableForPopupView {
 public:
  explicit CollectionItemCardUIPresenter(CollectionItemCardViewingUIPresenter& viewing) : _viewing(viewing) {}

  // Once it is shown.
  void Init(const Shared::CollectionItemData& item, const Shared::CollectionData& collection);

 private:
  CollectionItemCardViewingUIPresenter& _viewing;
};

// A page of the album. Its new cards have their mark the first time that it is turned to.
class CollectionPopupWindowUIPresenter : public BlurSingletonUIPresenter<CollectionPopupWindowUIView> {
 public:
  CollectionPopupWindowUIPresenter(BlurController& blur, Shared::IUser& user, CommandManagerModel& commands,
                                   Engine::Scope& scope);
  ~CollectionPopupWindowUIPresenter() override;

  // Before it is shown.
  void Init(const Shared::CollectionDescription& collection, const Shared::CollectionAlbumDescription& album);

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Turn(int step);
  Awaiter<> ShowLook(std::string collectionId);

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
