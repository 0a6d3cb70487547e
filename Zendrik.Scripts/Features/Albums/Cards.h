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

// What all screens of the albums know and show of cards.
namespace Zendrik::Game {

class CommandManagerModel;

inline constexpr std::string_view ExchangerId = "collections_exchanger_0";
inline constexpr std::string_view ExchangePointsId = "collections_exchange_points";

namespace CollectionHelper {
// The ids of the cards that the player has.
std::vector<std::string> GetCollectionItemsCollected(const Shared::CollectionDescription& collection,
                                                     Shared::IUser& user);
int GetCollectionItemsCollectedCount(const Shared::CollectionDescription& collection, Shared::IUser& user);
// Those that the player has and has not looked at; none once the collection's reward is claimed.
int GetNewCardsCount(const Shared::CollectionDescription& collection, Shared::IUser& user);
// Takes the marks off the new cards that the player has, and tells the server.
void MarkAsViewedIfRequired(const Shared::CollectionDescription& collection, Shared::IUser& user,
                            CommandManagerModel& commands);
}  // namespace CollectionHelper

namespace RarityLocalization {
std::string TermOf(Shared::CollectionItemRarity rarity);
std::string GetLocalization(Shared::CollectionItemRarity rarity);
}  // namespace RarityLocalization

// The face of a card, the template "CardFace".
class CollectionItemCardInformationUIView : public ViewComponent {
 public:
  // It is hidden until its name and icon are loaded.
  void SetCard(const Shared::CollectionItemDescription& card);
  // Its look as one that the player lacks, and the badge of its spare copies.
  void SetCollectedCount(int count) const;
  // Translated.
  const std::string& CardName() const { return _name; }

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

// On a bar.
struct CardCounterView : Engine::Component {
  Ref<Engine::Image> ProgressBar;
  Ref<Engine::Text> CounterText;

  // Empty for a maximum of 0.
  void SetProgress(int count, int maxCount) const;

  static void DeclareFields(Framework::Fields<CardCounterView> fields);
};

struct ButtonPanelUIView : Engine::Component {
  Ref<Engine::Button> CloseButton, PreviousButton, NextButton;

  static void DeclareFields(Framework::Fields<ButtonPanelUIView> fields);
};

}  // namespace Zendrik::Game
