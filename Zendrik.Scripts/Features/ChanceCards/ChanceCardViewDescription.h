#pragma once

#include <memory>
#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// The words and pictures of the chance cards; see Content/ChanceCards/Cards.set.json.
namespace Zendrik::Game {

// One side of a card: its title, the line below it, and its picture.
struct ChanceCardViewData {
  std::string TitleKey, DescriptionKey;
  SpriteReference Icon;

  using Self = ChanceCardViewData;
  static constexpr Members<&Self::TitleKey, &Self::DescriptionKey, &Self::Icon> DeclareFields{};
};

struct BaseChanceCardData {
  virtual ~BaseChanceCardData() = default;

  static void DeclareVariants(Framework::Variants<std::unique_ptr<BaseChanceCardData>> variants);
};

struct AutoChanceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card;

  static constexpr Members<&AutoChanceCardViewData::Card> DeclareFields{};
};

// The question, and what a yes may turn out to be.
struct MoralChoiceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card, PositiveCard, FailedCardCombat, FailedCardMinusCounters;

  using Self = MoralChoiceCardViewData;
  static constexpr Members<&Self::Card, &Self::PositiveCard, &Self::FailedCardCombat, &Self::FailedCardMinusCounters>
      DeclareFields{};
};

// A pick shows any one of its list. Neither may be empty.
struct CumulativeChoiceCardViewData : BaseChanceCardData {
  std::vector<ChanceCardViewData> NegativeCards, PositiveCards;

  using Self = CumulativeChoiceCardViewData;
  static constexpr Members<&Self::NegativeCards, &Self::PositiveCards> DeclareFields{};
};

struct ChanceCardViewDescription : ViewDescription {
  std::unique_ptr<BaseChanceCardData> Data = std::make_unique<AutoChanceCardViewData>();

  // Throws for the data of another kind of card.
  template <class T>
  const T& As() const {
    const auto* const data = dynamic_cast<const T*>(Data.get());
    if (!data) throw Framework::InvalidCastError();
    return *data;
  }

  static constexpr Members<&ChanceCardViewDescription::Data> DeclareFields{};
};

// The three layers of the picture on a card that shows an outcome.
struct CardChanceResultViewData {
  Ref<Engine::Sprite> Icon, MidLayer, Background;
  Ref<Engine::Sprite> MidLayerMask = {}, TopLayerMask = {};
};

// What all cards have in common.
struct ChanceCardSharedViewDescription : ViewDescription {
  static constexpr const char* ID = "ChanceCardShared";

  SpriteReference PositiveIcon, NegativeIcon, PositiveMidLayer, NegativeMidLayer, PositiveBackground,
      NegativeBackground, CardBack, MidLayerMask, TopLayerMask;

  Framework::Awaiter<CardChanceResultViewData> GetResultPack(AssetManagement::AssetLoader<Engine::Sprite>& loader,
                                                             bool isPositive) const;

  using Self = ChanceCardSharedViewDescription;
  static constexpr Members<&Self::PositiveIcon, &Self::NegativeIcon, &Self::PositiveMidLayer, &Self::NegativeMidLayer,
                           &Self::PositiveBackground, &Self::NegativeBackground, &Self::CardBack, &Self::MidLayerMask,
                           &Self::TopLayerMask>
      DeclareFields{};
};

}  // namespace Zendrik::Game
