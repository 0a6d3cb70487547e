/*
 * Fills one card tile and builds the stage text of a collection. SetCard chooses the card and
 * loads its tooltip in the background, while SetCount and SetCollectionComplete take effect at
 * once and can be repeated. The tile has no field for the count, so callers pass it in again after
 * a change.
 */
#include "Zendrik.Scripts/Features/Albums/Repeating/CollectionTile.h"

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {

namespace {

const Engine::Register<CollectionItemPanel> classes;

}  // namespace

std::string WithStages(std::string_view term, const CollectionViewDescription& look) {
  // The translated term is itself the format string: with X = 4, "from boss {0} on" becomes "from
  // boss 4 on". A translation may leave out either number.
  return fmt::format(fmt::runtime(Translate(term)), look.MinMaxStage.X, look.MinMaxStage.Y);
}

void CollectionItemPanel::SetCard(const Shared::CollectionItemDescription& card) {
  _face->SetCard(card);
  // A tile can be given another card while the tooltip of the previous one is still loading.
  // Without this, the late result could replace the new card's text.
  _loads.Stop();
  _loads.Start(InitializeTooltips(&card));
}

Framework::Awaiter<> CollectionItemPanel::InitializeTooltips(const Shared::CollectionItemDescription* card) {
  const auto look =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemViewDescription>(card->Id());
  // The tile may have been destroyed during the wait, so its fields must not be touched before
  // this check.
  if (IsDestroyed()) co_return;
  SmallTextTooltipData& data = *_infoTooltip->GetActiveData<SmallTextTooltipData>();
  data.SmallTextLocale = look->Name;
  data.ColoredSmallTextLocale = RarityLocalization::TermOf(card->Rarity);
  // The rarity's numeric value is the index, and at() throws if the list has no colour for it.
  data.TextColor = _rarityColors.at(static_cast<std::size_t>(card->Rarity));
  data.IgnoreActiveStatusRequirement = true;  // a tap opens the tooltip at any time
}

void CollectionItemPanel::SetCount(int collected, std::string_view needed) const {
  // The label tells how many copies the player has. So the face must not show a badge for duplicates as well.
  _face->SetCollectedCount(std::min(collected, 1));
  _label->SetText(fmt::format("{0}/{1}", collected, needed));
}

void CollectionItemPanel::SetCollectionComplete(bool isComplete) const {
  _progressState->SetState(isComplete);
}

// The label stays as SetCount left it; only the face changes, and not before the clip has ended.
Framework::Awaiter<> CollectionItemPanel::PlayCollectedAnimation() {
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(Owner().Find<Engine::Animation>(),
                                                               "ItemCollection_Reward_ScaleItem");
  _face->SetCollectedCount(1);  // shows the card instead of the silhouette
}

void CollectionItemPanel::DeclareFields(Framework::Fields<CollectionItemPanel> fields) {
  fields("Face", &CollectionItemPanel::_face);
  fields("Label", &CollectionItemPanel::_label);
  fields("ProgressState", &CollectionItemPanel::_progressState);
  fields("InfoTooltip", &CollectionItemPanel::_infoTooltip);
  fields("RarityColors", &CollectionItemPanel::_rarityColors);
}

}  // namespace Zendrik::Game
