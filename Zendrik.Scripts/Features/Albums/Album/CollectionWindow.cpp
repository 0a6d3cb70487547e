#include "Zendrik.Scripts/Features/Albums/Album/CollectionWindow.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Localize.h"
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
  float ShowAnimationLength = 0.25f;  // in seconds; before they are over, no tap closes the window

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

std::size_t IndexOfId(const std::vector<std::string>& ids, std::string_view id) {
  const auto found = std::ranges::find(ids, id);
  return found == ids.end() ? 0 : static_cast<std::size_t>(found - ids.begin());
}

// `step` may be negative.
std::size_t TurnedIndex(std::size_t index, int step, std::size_t count) {
  const std::size_t turned = index + count + static_cast<std::size_t>(step);  // `count` keeps the sum above 0
  return turned % count;
}

}  // namespace

void CollectionItemCardViewingUIPresenter::Init(const Shared::CollectionItemData& item,
                                                const Shared::CollectionDescription& collection) {
  _collection = &collection;
  _selectedCollectionItemIndex = IndexOfId(collection.Items, item.Description.Id());
}

void CollectionItemCardViewingUIPresenter::Subscribe() {
  const ButtonPanelUIView& buttons = *View()->ButtonPanel;
  for (const auto& close : {buttons.CloseButton, View()->ClickClose}) OnClick(close, [this] { CloseUI(); });
  OnClick(buttons.PreviousButton, [this] { Turn(-1); });
  OnClick(buttons.NextButton, [this] { Turn(1); });
  Turn(0);  // shows the card that Init has chosen
}

// `step` is 1 for the next card, -1 for the previous one, and 0 for the card that is already chosen.
void CollectionItemCardViewingUIPresenter::Turn(int step) {
  if (!_collection) return;  // Init hasn't been called
  const std::vector<std::string>& cards = _collection->Items;
  _selectedCollectionItemIndex = TurnedIndex(_selectedCollectionItemIndex, step, cards.size());

  const Shared::CollectionItemData& card = _user.GetCollectionItem(cards[_selectedCollectionItemIndex]);
  View()->Face->SetCard(card.Description);
  View()->Face->SetCollectedCount(card.Collected.Value());
}

void CollectionItemCardUIPresenter::Init(const Shared::CollectionItemData& item,
                                         const Shared::CollectionData& collection) {
  const CollectionItemCardUIView& view = *View();
  constexpr std::size_t lastPlace = SIZE_MAX;
  view.Owner().SetSiblingIndex(lastPlace);  // the view may have been used before, and have another place in the row

  const bool isClaimed = collection.RewardClaimed.Value();
  const bool isNew = item.Collected.Value() > 0 && item.IsNew.Value();
  view.NewNotify->SetActive(isNew && !isClaimed);
  view.Face->SetCard(item.Description);
  view.Face->SetCollectedCount(item.Collected.Value());

  OnClick(view.Button, [this, &item, &collection] {
    _viewing.Init(item, collection.Description);
    _viewing.ShowView();
    View()->NewNotify->SetActive(false);  // the player has seen the card now
  });
}

CollectionPopupWindowUIPresenter::CollectionPopupWindowUIPresenter(BlurController& blur, Shared::IUser& user,
                                                                   CommandManagerModel& commands, Engine::Scope& scope)
    : BlurSingletonUIPresenter(blur), _user(user), _commandManagerModel(commands), _scope(scope) {}

CollectionPopupWindowUIPresenter::~CollectionPopupWindowUIPresenter() = default;

void CollectionPopupWindowUIPresenter::Init(const Shared::CollectionDescription& collection,
                                            const Shared::CollectionAlbumDescription& album) {
  _album = &album;
  _currentCollectionIndex = IndexOfId(album.Collections, collection.Id());
}

// Prepares the cards and the reward, which change with each page.
void CollectionPopupWindowUIPresenter::OnSetView() {
  UIView& card = *View()->ItemCardTemplate;
  _cards.emplace(_scope, card, *card.Owner().Parent());
  _rewardPresenter = _scope.Make<RewardContainerUIPresenter>();
  _rewardPresenter->SetView(View()->Reward);
}

void CollectionPopupWindowUIPresenter::Subscribe() {
  // In the first moments, no tap closes the window. Otherwise, the second tap of a double tap would close it again.
  const ButtonPanelUIView& buttons = *View()->ButtonPanel;
  const double canCloseFrom = Engine::Time::UnscaledNow() + View()->ShowAnimationLength;
  for (const auto& close : {buttons.CloseButton, View()->ClickClose}) {
    OnClick(close, [this, canCloseFrom] {
      if (Engine::Time::UnscaledNow() >= canCloseFrom) HideView(/*useAnimation=*/false);
    });
  }

  OnClick(buttons.PreviousButton, [this] { Turn(-1); });
  OnClick(buttons.NextButton, [this] { Turn(1); });
  Turn(0);  // shows the page that Init has chosen
}

// `step` is 1 for the next page, -1 for the previous one, and 0 for the page that is already chosen.
void CollectionPopupWindowUIPresenter::Turn(int step) {
  if (!_album) return;  // Init hasn't been called
  const std::vector<std::string>& pages = _album->Collections;
  _currentCollectionIndex = TurnedIndex(_currentCollectionIndex, step, pages.size());

  const Shared::CollectionData& collection = _user.GetCollection(pages[_currentCollectionIndex]);
  const Shared::CollectionDescription& description = collection.Description;
  View()->ClaimedState->SetState(collection.RewardClaimed.Value());
  View()->PageCounter->SetText(fmt::format("{0}/{1}", _currentCollectionIndex + 1, pages.size()));
  _rewardPresenter->Set(*_user.Metadata().Actions.Get(description.ClaimAction).Reward);
  StartTask(ShowLook(description.Id()));  // the title and the picture
  ShowCards(collection);
}

// Cards that the player hasn't seen yet are marked as new, but only the first time that their page is opened.
void CollectionPopupWindowUIPresenter::ShowCards(const Shared::CollectionData& collection) {
  const Shared::CollectionDescription& description = collection.Description;
  _cards->ReleaseAll();
  for (const std::string& id : description.Items) _cards->GetOrCreate().Init(_user.GetCollectionItem(id), collection);
  CollectionHelper::MarkAsViewedIfRequired(description, _user, _commandManagerModel);
}

Awaiter<> CollectionPopupWindowUIPresenter::ShowLook(std::string collectionId) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionViewDescription>(collectionId);
  Engine::Sprite* const icon = co_await _iconLoader.LoadAssetAsync(look->Icon);

  // The player may have turned to another page meanwhile.
  const bool isOutdated = collectionId != _album->Collections[_currentCollectionIndex];
  if (isOutdated) co_return;
  View()->Title->SetTerm(look->Title);
  View()->Emblem->SetSprite(icon);
}

}  // namespace Zendrik::Game
