#include "Zendrik.Scripts/Features/Albums/Repeating/CollectionList.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumAmounts.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Pools/Pool.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Repeating/CollectionTile.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// One counter of a collection's reward, such as 50 energy.
struct CollectionRewardPanel : Engine::Component {
  Ref<Engine::Text> Label;
  Ref<Engine::Image> Icon;

  static constexpr Members<&CollectionRewardPanel::Label, &CollectionRewardPanel::Icon> DeclareFields{};
};

// A row of the list: a collection with its cards and its reward.
class CollectionItemsPanel : public Engine::Component, public IScrollItem {
 public:
  Ref<Engine::Text> TitleLabel;
  std::vector<Ref<CollectionItemPanel>> Panels;
  std::vector<Ref<CollectionRewardPanel>> RewardPanels;

  // With `rented`, Release gives the row back to the pool.
  void Take(PooledObject rented, const CollectionViewDescription& look, Shared::IUser& user) {
    _rented = std::move(rented);
    _look = &look;
    _user = &user;
  }

  Engine::Rectangle& ItemRoot() override { return Engine::Rectangle::Of(Owner()); }

  // Called when the row comes into view. Shows the collection that Take has stored.
  void Init(int) override {
    Owner().SetName(Collection().Id());
    TitleLabel->SetText(WithStages(_look->Title, *_look));  // such as "Wardrobe from boss 4 on"
    ShowCards();

    // From now on, UpdateCollectionItems is called whenever the player's cards change.
    _cards.emplace(_user->CollectionItems(), [this] { UpdateCollectionItems(); });
    UpdateCollectionItems();

    _loads.Stop();
    _loads.Start(FillReward());
    Owner().SetActive(true);
  }

  // Called when the row is scrolled out of view.
  void Release(int) override {
    _cards.reset();
    _loads.Stop();
    std::exchange(_rented, {}).Return();
  }

  using Self = CollectionItemsPanel;
  static constexpr Members<&Self::TitleLabel, &Self::Panels, &Self::RewardPanels> DeclareFields{};

 private:
  const Shared::CollectionDescription& Collection() const { return _user->GetCollection(_look->Id()).Description; }
  const Shared::ActionDescription& Claim() const { return _user->Metadata().Actions.Get(Collection().ClaimAction); }

  void ShowCards() const {
    const std::vector<std::string>& cards = Collection().Items;
    for (std::size_t i = 0; i < Panels.size(); ++i) {
      const bool hasCard = i < cards.size();
      Panels[i]->Owner().SetActive(hasCard);
      if (hasCard) Panels[i]->SetCard(_user->GetCollectionItem(cards[i]).Description);
    }
  }

  void UpdateCollectionItems() const {
    // To claim the reward, the player needs a certain number of copies of each card.
    std::string needed = "?";  // shown if the configuration names no such number
    bool isComplete = false;
    if (const auto* const requirement = Shared::TryGet<Shared::AmountRequirement>(*Claim().Requirement)) {
      needed = std::to_string(NeededCopies(*requirement));
      isComplete = requirement->IsMet(*_user);
    }

    const std::vector<std::string>& cards = Collection().Items;
    for (std::size_t i = 0; i < std::min(cards.size(), Panels.size()); ++i) {
      Panels[i]->SetCount(_user->GetCollectionItem(cards[i]).Collected.Value(), needed);
      Panels[i]->SetCollectionComplete(isComplete);
    }
  }

  // `requirement` compares the number of needed copies with the number that the player has (MinCollectionItemAmount).
  // The configuration may name the two in either order.
  std::int64_t NeededCopies(const Shared::AmountRequirement& requirement) const {
    const bool areOwnCopiesFirst = dynamic_cast<const Shared::MinCollectionItemAmount*>(requirement.First.get());
    return (areOwnCopiesFirst ? requirement.Second : requirement.First)->GetLong(*_user);
  }

  Awaiter<> FillReward() {
    const std::vector<Shared::CounterValue> counters = Shared::GetCounterInfoFrom(*Claim().Reward, *_user);
    for (std::size_t i = 0; i < RewardPanels.size(); ++i) RewardPanels[i]->Owner().SetActive(i < counters.size());

    const std::size_t shownCount = std::min(counters.size(), RewardPanels.size());
    for (std::size_t i = 0; i < shownCount; ++i) {
      RewardPanels[i]->Label->SetText("+" + NumberFormatter::AsReward(counters[i].Value));
      const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counters[i].CounterId);
      if (IsDestroyed()) co_return;
      RewardPanels[i]->Icon->SetSprite(icon);
    }
  }

  PooledObject _rented;
  const CollectionViewDescription* _look = nullptr;
  Shared::IUser* _user = nullptr;
  std::optional<Shared::SharedDataObserver> _cards;
  Framework::Tasks _loads;
};

struct CollectionWindowUIView : UIView {
  Ref<Engine::Button> Close;
  Ref<CollectionItemsPanel> ItemCollectionTemplate;
  Ref<Engine::ScrollView> Scroll;
  int PoolSize = 5;  // how many rows are made in advance

  using Self = CollectionWindowUIView;
  static constexpr MembersAfter<UIView, &Self::Close, &Self::ItemCollectionTemplate, &Self::Scroll, &Self::PoolSize>
      DeclareFields{};
};

namespace {

const Register<CollectionRewardPanel, CollectionItemsPanel, CollectionWindowUIView> classes;
const Services<CollectionWindowUIPresenter> services;

// The cards of Repeatable collections come from chests on the board. Those that are found earlier come first.
Awaiter<std::vector<Ref<CollectionViewDescription>>> LoadCollectionsOfBoard(Shared::IUser& user) {
  std::vector<std::string> ids;
  for (const Shared::CollectionDescription& collection : user.Metadata().Collections) ids.push_back(collection.Id());
  const auto all = co_await ViewDescriptionManager::GetViewDescriptions<CollectionViewDescription>(ids);
  std::vector<Ref<CollectionViewDescription>> ofBoard;
  for (const auto& [id, look] : all) {
    if (look && look->Type == CollectionType::Repeatable) ofBoard.push_back(look);
  }
  std::ranges::stable_sort(ofBoard, [](const auto& a, const auto& b) { return HasEarlierStage(*a, *b); });
  co_return ofBoard;
}

}  // namespace

CollectionWindowUIPresenter::CollectionWindowUIPresenter(BlurController& blur, Shared::IUser& user,
                                                         GameStateMachineModel& states)
    : BlurSingletonUIPresenter(blur), _user(user), _states(states) {
  IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
}

CollectionWindowUIPresenter::~CollectionWindowUIPresenter() = default;

void CollectionWindowUIPresenter::Subscribe() {
  OnClick(View()->Close, [this] { HideView(/*useAnimation=*/false); });

  Listen(_states.OnGameStateChange, [this](IState*, IState&) { HideView(/*useAnimation=*/false); });
  StartTask(InitializeUI());
}

void CollectionWindowUIPresenter::Unsubscribe() {
  _recyclerVerticalScroll.reset();
  _panelsPool.reset();
}

// There are only rows for the collections that can be seen. When one is scrolled away, its row is used again.
Awaiter<> CollectionWindowUIPresenter::InitializeUI() {
  const std::vector<Ref<CollectionViewDescription>> collections = co_await LoadCollectionsOfBoard(_user);

  const CollectionWindowUIView& view = *View();
  CollectionItemsPanel& rowTemplate = *view.ItemCollectionTemplate;
  _panelsPool = std::make_unique<Pool>(rowTemplate.Owner(), view.Owner().AddChild("[Pool] rows"),
                                       static_cast<std::size_t>(view.PoolSize));

  // The list calls this whenever a collection is scrolled into view.
  const auto takeRow = [this, collections](int position) -> IScrollItem& {
    const auto rented = _panelsPool->Rent<CollectionItemsPanel>(/*activate=*/false);
    CollectionItemsPanel& row = *rented.Component;
    row.Take(rented, *collections[static_cast<std::size_t>(position)], _user);
    return row;
  };
  const std::vector heights(collections.size(), rowTemplate.ItemRoot().Size().Y);
  constexpr int hiddenRows = 1;  // how many rows are ready above and below those that can be seen
  _recyclerVerticalScroll = std::make_unique<RecyclerVerticalScroll>(hiddenRows, *view.Scroll, heights, takeRow);
}

}  // namespace Zendrik::Game
