#pragma once

#include "Zendrik.Scripts/Features/Albums/Cards.h"

namespace Zendrik::Game {

class TooltipInstancer;
struct CollectionViewDescription;

// Returns the text that tells where the collection's cards are found, such as "from boss 4 on".
std::string WithStages(std::string_view term, const CollectionViewDescription& look);

// A card of a collection that can be completed again and again. Below the card, a label such as "0/1" tells how many
// copies the player has and needs. A tap shows the card's name and rarity. The template is "CollectionTile".
class CollectionItemPanel : public Engine::Component {
 public:
  void SetCard(const Shared::CollectionItemDescription& card);
  // `needed` is a text because the number may be unknown: "?".
  void SetCount(int collected, std::string_view needed) const;
  // The label has another colour if the collection is complete.
  void SetCollectionComplete(bool isComplete) const;
  void ShowAsMissing() const { _face->SetCollectedCount(0); }  // as a silhouette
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
