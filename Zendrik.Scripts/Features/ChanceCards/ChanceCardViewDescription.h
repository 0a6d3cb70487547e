#pragma once

#include <memory>
#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// Content/ChanceCards/Cards.set.json names the texts and pictures of the chance cards.
namespace Zendrik::Game {

struct ChanceCardViewData {
  std::string TitleKey, DescriptionKey;
  SpriteReference Icon;

  using Self = ChanceCardViewData;
  static constexpr Members<&Self::TitleKey, &Self::DescriptionKey, &Self::Icon> DeclareFields{};
};

// An auto card only shows what the player has won or lost. A moral choice card asks a question. On a cumulative choice
// card, the player picks cards again and again.
struct BaseChanceCardData {
  virtual ~BaseChanceCardData() = default;

  static void DeclareVariants(Framework::Variants<std::unique_ptr<BaseChanceCardData>> variants);
};

struct AutoChanceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card;

  static constexpr Members<&AutoChanceCardViewData::Card> DeclareFields{};
};

// `Card` is the question itself. The others show what may happen if the player says yes.
struct MoralChoiceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card, PositiveCard, FailedCardCombat, FailedCardMinusCounters;

  using Self = MoralChoiceCardViewData;
  static constexpr Members<&Self::Card, &Self::PositiveCard, &Self::FailedCardCombat, &Self::FailedCardMinusCounters>
      DeclareFields{};
};

// Each pick shows a random one of these texts. Neither list may be empty.
struct CumulativeChoiceCardViewData : BaseChanceCardData {
  std::vector<ChanceCardViewData> NegativeCards, PositiveCards;

  using Self = CumulativeChoiceCardViewData;
  static constexpr Members<&Self::NegativeCards, &Self::PositiveCards> DeclareFields{};
};

struct ChanceCardViewDescription : ViewDescription {
  std::unique_ptr<BaseChanceCardData> Data = std::make_unique<AutoChanceCardViewData>();

  template <class T>
  const T& As() const {
    const auto* const data = dynamic_cast<const T*>(Data.get());
    if (!data) throw Framework::InvalidCastError();
    return *data;
  }

  static constexpr Members<&ChanceCardViewDescription::Data> DeclareFields{};
};

// The picture for a good or a bad result.
struct CardChanceResultViewData {
  Ref<Engine::Sprite> Icon, MidLayer, Background;
  Ref<Engine::Sprite> MidLayerMask = {}, TopLayerMask = {};
};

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
