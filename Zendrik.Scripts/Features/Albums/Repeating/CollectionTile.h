#pragma once

#include "Zendrik.Scripts/Features/Albums/Cards.h"

namespace Zendrik::Game {

class TooltipInstancer;
struct CollectionViewDescription;

// The translation of a term, with the first and the last stage of a collection for its "{0}" and "{1}".
std::string WithStages(std::string_view term, const CollectionViewDescription& look);

// A card of a repeating collection with its count, the template "CollectionTile". A tap tells its name and rarity.
class CollectionItemPanel : public Engine::Component {
 public:
  void SetCard(const Shared::CollectionItemDescription& card);
  void SetCount(int collected, std::string_view needed) const;
  // Whether all cards of the set are there.
  void SetCollectionComplete(bool isComplete) const;
  // As one that the player lacks, whatever its count says.
  void ShowAsMissing() const { _face->SetCollectedCount(0); }
  // It bounces, and then lights up.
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
