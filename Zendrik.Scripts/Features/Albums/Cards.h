#pragma once

#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace DataBinding {
class StateElementBase;
}
namespace Engine {
class Button;
class Image;
class Text;
}  // namespace Engine

// What the screens about collecting cards have in common.
namespace Zendrik::Game {

class CommandManagerModel;

// The exchanger has the rules by which players trade duplicates of cards for lunch boxes.
inline constexpr std::string_view ExchangerId = "collections_exchanger_0";
// The points that are left from earlier trades. A trade spends them first, and only then duplicates of cards.
inline constexpr std::string_view ExchangePointsId = "collections_exchange_points";

namespace CollectionHelper {
// Returns the ids of the cards that the player has.
std::vector<std::string> GetCollectionItemsCollected(const Shared::CollectionDescription& collection,
                                                     Shared::IUser& user);
// Duplicates aren't counted.
int GetCollectionItemsCollectedCount(const Shared::CollectionDescription& collection, Shared::IUser& user);
// Once the player has claimed the collection's reward, none of its cards counts as new.
int GetNewCardsCount(const Shared::CollectionDescription& collection, Shared::IUser& user);
// Marks all cards of the collection that the player has, and tells the server.
void MarkAsViewedIfRequired(const Shared::CollectionDescription& collection, Shared::IUser& user,
                            CommandManagerModel& commands);
}  // namespace CollectionHelper

namespace RarityLocalization {
// Returns the key of a text, such as "card_rarity_epic".
std::string TermOf(Shared::CollectionItemRarity rarity);
std::string GetLocalization(Shared::CollectionItemRarity rarity);
}  // namespace RarityLocalization

// The picture of a card, with its name and rarity. The template is "CardFace".
class CollectionItemCardInformationUIView : public ViewComponent {
 public:
  // The face is hidden until the card's name and icon have been loaded.
  void SetCard(const Shared::CollectionItemDescription& card);
  // Without a copy, only a silhouette is shown. With 3 copies, a badge says "+2".
  void SetCollectedCount(int count) const;
  const std::string& CardName() const { return _name; }  // empty until the name has been loaded

  static void DeclareFields(Framework::Fields<CollectionItemCardInformationUIView> fields);

 private:
  Framework::Awaiter<> Load(const Shared::CollectionItemDescription* card);

  Ref<DataBinding::StateElementBase> _rarity, _collectedState;
  Ref<Engine::Text> _title, _rarityLabel, _doubleCounter;
  Ref<Engine::Image> _icon, _sky, _ground;
  Ref<Engine::Object> _doubleCounterPanel;
  const Shared::CollectionItemDescription* _card = nullptr;
  std::string _name;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

// A bar that shows how many cards of a collection or an album the player has, such as "3/6".
struct CardCounterView : Engine::Component {
  Ref<Engine::Image> ProgressBar;
  Ref<Engine::Text> CounterText;

  void SetProgress(int count, int maxCount) const;

  static void DeclareFields(Framework::Fields<CardCounterView> fields);
};

// The buttons of a window that shows one page or card of several.
struct ButtonPanelUIView : Engine::Component {
  Ref<Engine::Button> CloseButton, PreviousButton, NextButton;

  static void DeclareFields(Framework::Fields<ButtonPanelUIView> fields);
};

}  // namespace Zendrik::Game
