#include "Zendrik.Scripts/Features/Albums/Album/CollectionWindow.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Views/RewardContainer.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

struct CollectionItemCardUIView : UIView {
  Ref<CollectionItemCardInformationUIView> Face;
  Ref<Engine::Object> NewNotify;
  Ref<Engine::Button> Button;

  using Self = CollectionItemCardUIView;
  static constexpr MembersAfter<UIView, &Self::Face, &Self::NewNotify, &Self::Button> DeclareFields{};
};

struct CollectionItemCardViewingUIView : UIView {
  Ref<CollectionItemCardInformationUIView> Face;
  Ref<ButtonPanelUIView> ButtonPanel;
  Ref<Engine::Button> ClickClose;

  using Self = CollectionItemCardViewingUIView;
  static constexpr MembersAfter<UIView, &Self::Face, &Self::ButtonPanel, &Self::ClickClose> DeclareFields{};
};

struct CollectionPopupWindowUIView : UIView {
  Ref<Engine::Localize> Title;
  Ref<Engine::Image> Emblem;
  Ref<DataBinding::StateElementBase> ClaimedState;
  Ref<CollectionItemCardUIView> ItemCardTemplate;  // the cards are copies of it, and have the same parent
  Ref<RewardContainerUIView> Reward;
  Ref<ButtonPanelUIView> ButtonPanel;
  Ref<Engine::Button> ClickClose;
  Ref<Engine::Text> PageCounter;
  // The window can't be closed in these first seconds, or the second tap of a double tap would close it again.
  float ShowAnimationLength = 0.25f;

  using Self = CollectionPopupWindowUIView;
  static constexpr MembersAfter<UIView, &Self::Title, &Self::Emblem, &Self::ClaimedState, &Self::ItemCardTemplate,
                                &Self::Reward, &Self::ButtonPanel, &Self::ClickClose, &Self::PageCounter,
                                &Self::ShowAnimationLength>
      DeclareFields{};
};

namespace {

const Register<CollectionItemCardUIView, CollectionItemCardViewingUIView, CollectionPopupWindowUIView> classes;
const Services<CollectionItemCardViewingUIPresenter, CollectionItemCardUIPresenter, CollectionPopupWindowUIPresenter>
    services;

// The first for an id that is not listed.
std::size_t PlaceAmong(const std::vector<std::string>& ids, std::string_view id) {
  return static_cast<std::size_t>(std::ranges::find(ids, id) - ids.begin()) % ids.size();
}

// Turns the place by -1, 0 or 1, round the ends.
const std::string& TurnAmong(const std::vector<std::string>& ids, std::size_t& place, int step) {
  place = (place + ids.size() + static_cast<std::size_t>(step)) % ids.size();
  return ids[place];
}

}  // namespace

void CollectionItemCardViewingUIPresenter::Init(const Shared::CollectionItemData& item,
                                                const Shared::CollectionDescription& collection) {
  _collection = &collection;
  _selectedCollectionItemIndex = PlaceAmong(collection.Items, item.Description.Id());
}

void CollectionItemCardViewingUIPresenter::Subscribe() {
  const ButtonPanelUIView& buttons = *View()->ButtonPanel;
  for (const auto& close : {buttons.CloseButton, View()->ClickClose}) OnClick(close, [this] { CloseUI(); });
  OnClick(buttons.PreviousButton, [this] { Turn(-1); });
  OnClick(buttons.NextButton, [this] { Turn(1); });
  Turn(0);
}

void CollectionItemCardViewingUIPresenter::Turn(int step) {
  if (!_collection) return;
  const Shared::CollectionItemData& item =
      _user.GetCollectionItem(TurnAmong(_collection->Items, _selectedCollectionItemIndex, step));
  View()->Face->SetCard(item.Description);
  View()->Face->SetCollectedCount(item.Collected.Value());
}

void CollectionItemCardUIPresenter::Init(const Shared::CollectionItemData& item,
                                         const Shared::CollectionData& collection) {
  const CollectionItemCardUIView& view = *View();
  view.Owner().SetSiblingIndex(SIZE_MAX);
  view.NewNotify->SetActive(!collection.RewardClaimed.Value() && item.Collected.Value() > 0 && item.IsNew.Value());
  view.Face->SetCard(item.Description);
  view.Face->SetCollectedCount(item.Collected.Value());
  OnClick(view.Button, [this, &item, &collection] {
    _viewing.Init(item, collection.Description);
    _viewing.ShowView();
    View()->NewNotify->SetActive(false);
  });
}

CollectionPopupWindowUIPresenter::CollectionPopupWindowUIPresenter(BlurController& blur, Shared::IUser& user,
                                                                   CommandManagerModel& commands, Engine::Scope& scope)
    : BlurSingletonUIPresenter(blur), _user(user), _commandManagerModel(commands), _scope(scope) {}

CollectionPopupWindowUIPresenter::~CollectionPopupWindowUIPresenter() = default;

void CollectionPopupWindowUIPresenter::Init(const Shared::CollectionDescription& collection,
                                            const Shared::CollectionAlbumDescription& album) {
  _album = &album;
  _currentCollectionIndex = PlaceAmong(album.Collections, collection.Id());
}

void CollectionPopupWindowUIPresenter::OnSetView() {
  UIView& card = *View()->ItemCardTemplate;
  _cards.emplace(_scope, card, *card.Owner().Parent());
  _rewardPresenter = _scope.Make<RewardContainerUIPresenter>();
  _rewardPresenter->SetView(View()->Reward);
}

void CollectionPopupWindowUIPresenter::Subscribe() {
  const ButtonPanelUIView& buttons = *View()->ButtonPanel;
  const double closesFrom = Engine::Time::UnscaledNow() + View()->ShowAnimationLength;
  for (const auto& close : {buttons.CloseButton, View()->ClickClose}) {
    OnClick(close, [this, closesFrom] {
      if (Engine::Time::UnscaledNow() >= closesFrom) HideView(false);
    });
  }
  OnClick(buttons.PreviousButton, [this] { Turn(-1); });
  OnClick(buttons.NextButton, [this] { Turn(1); });
  Turn(0);
}

void CollectionPopupWindowUIPresenter::Turn(int step) {
  if (!_album) return;
  const Shared::CollectionData& collection =
      _user.GetCollection(TurnAmong(_album->Collections, _currentCollectionIndex, step));
  const Shared::CollectionDescription& description = collection.Description;
  View()->ClaimedState->SetState(collection.RewardClaimed.Value());
  View()->PageCounter->SetText(fmt::format("{0}/{1}", _currentCollectionIndex + 1, _album->Collections.size()));
  _rewardPresenter->Set(*_user.Metadata().Actions.Get(description.ClaimAction).Reward);
  StartTask(ShowLook(description.Id()));

  _cards->ReleaseAll();
  for (const std::string& id : description.Items) _cards->GetOrCreate().Init(_user.GetCollectionItem(id), collection);
  CollectionHelper::MarkAsViewedIfRequired(description, _user, _commandManagerModel);
}

Awaiter<> CollectionPopupWindowUIPresenter::ShowLook(std::string collectionId) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<CollectionViewDescription>(collectionId);
  Engine::Sprite* const icon = co_await _iconLoader.LoadAssetAsync(look->Icon);
  if (collectionId != _album->Collections[_currentCollectionIndex]) co_return;
  View()->Title->SetTerm(look->Title);
  View()->Emblem->SetSprite(icon);
}

}  // namespace Zendrik::Game
