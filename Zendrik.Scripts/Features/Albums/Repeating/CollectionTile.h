#pragma once

#include "Zendrik.Scripts/Features/Albums/Cards.h"

namespace Zendrik::Game {

class TooltipInstancer;
struct CollectionViewDescription;

// Returns a text that tells where the collection's cards are found, in the player's language. `term` is the key of the
// text. For example, "from boss {0} on" becomes "from boss 4 on".
std::string WithStages(std::string_view term, const CollectionViewDescription& look);

// A card of a collection that can be completed again and again. Below the card, a label such as "0/1" tells how many
// copies the player has and needs. A tap shows the card's name and rarity. The template is "CollectionTile".
class CollectionItemPanel : public Engine::Component {
 public:
  void SetCard(const Shared::CollectionItemDescription& card);
  // Shows how many copies of the card the player has and needs. `needed` is a text because the number may be unknown:
  // "?".
  void SetCount(int collected, std::string_view needed) const;
  // Tells the tile whether the player has all cards of the collection. The tile has another colour if the collection is
  // complete.
  void SetCollectionComplete(bool isComplete) const;
  // Shows the card as a silhouette, as if the player didn't have it.
  void ShowAsMissing() const { _face->SetCollectedCount(0); }
  // Shows how the player gets the card: the silhouette bounces, and turns into the card.
  Framework::Awaiter<> PlayCollectedAnimation();

  static void DeclareFields(Framework::Fields<CollectionItemPanel> fields);

 private:
  Framework::Awaiter<> InitializeTooltips(const Shared::CollectionItemDescription* card);

  Ref<CollectionItemCardInformationUIView> _face;
  Ref<Engine::Text> _label;
  Ref<DataBinding::StateElementBase> _progressState;
  Ref<TooltipInstancer> _infoTooltip;
  std::vector<Color> _rarityColors;
  Framework::Tasks _loads;
};

}  // namespace Zendrik::Game
