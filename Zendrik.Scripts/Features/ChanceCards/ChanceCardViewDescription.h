#pragma once

#include <memory>
#include <string>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// The texts and pictures of the chance cards. They are defined in Content/ChanceCards/Cards.set.json.
namespace Zendrik::Game {

// What a card shows: its title, the text below it, and its picture. The texts are given by their keys.
struct ChanceCardViewData {
  std::string TitleKey, DescriptionKey;
  SpriteReference Icon;

  using Self = ChanceCardViewData;
  static constexpr Members<&Self::TitleKey, &Self::DescriptionKey, &Self::Icon> DeclareFields{};
};

// There are three kinds of chance cards, and each has a class with its texts and pictures below. An auto card only
// shows what the player has won or lost. A moral choice card asks a question. On a cumulative choice card, the player
// picks cards again and again.
struct BaseChanceCardData {
  virtual ~BaseChanceCardData() = default;

  static void DeclareVariants(Framework::Variants<std::unique_ptr<BaseChanceCardData>> variants);
};

struct AutoChanceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card;

  static constexpr Members<&AutoChanceCardViewData::Card> DeclareFields{};
};

// The texts and pictures of a card that asks a question. `Card` is the question itself. The other three members show
// what may happen if the player says yes: something good, a fight, or a loss.
struct MoralChoiceCardViewData : BaseChanceCardData {
  ChanceCardViewData Card, PositiveCard, FailedCardCombat, FailedCardMinusCounters;

  using Self = MoralChoiceCardViewData;
  static constexpr Members<&Self::Card, &Self::PositiveCard, &Self::FailedCardCombat, &Self::FailedCardMinusCounters>
      DeclareFields{};
};

// The texts for cards that the player has picked. Each good pick shows a random one of PositiveCards, and a bad pick
// one of NegativeCards. Neither list may be empty.
struct CumulativeChoiceCardViewData : BaseChanceCardData {
  std::vector<ChanceCardViewData> NegativeCards, PositiveCards;

  using Self = CumulativeChoiceCardViewData;
  static constexpr Members<&Self::NegativeCards, &Self::PositiveCards> DeclareFields{};
};

// The texts and pictures of one chance card.
struct ChanceCardViewDescription : ViewDescription {
  std::unique_ptr<BaseChanceCardData> Data = std::make_unique<AutoChanceCardViewData>();

  // Returns `Data` as the class T, which belongs to one of the three kinds of cards. Throws an InvalidCastError if this
  // is a card of another kind.
  template <class T>
  const T& As() const {
    const auto* const data = dynamic_cast<const T*>(Data.get());
    if (!data) throw Framework::InvalidCastError();
    return *data;
  }

  static constexpr Members<&ChanceCardViewDescription::Data> DeclareFields{};
};

// The picture on a card that shows something good or bad. It consists of three layers. Two of them have a mask, which
// leaves only a part of the layer visible.
struct CardChanceResultViewData {
  Ref<Engine::Sprite> Icon, MidLayer, Background;
  Ref<Engine::Sprite> MidLayerMask = {}, TopLayerMask = {};
};

// The pictures that all cards use: for good and bad results, and for the back of a card.
struct ChanceCardSharedViewDescription : ViewDescription {
  static constexpr const char* ID = "ChanceCardShared";

  SpriteReference PositiveIcon, NegativeIcon, PositiveMidLayer, NegativeMidLayer, PositiveBackground,
      NegativeBackground, CardBack, MidLayerMask, TopLayerMask;

  // Loads the picture for a good or a bad result.
  Framework::Awaiter<CardChanceResultViewData> GetResultPack(AssetManagement::AssetLoader<Engine::Sprite>& loader,
                                                             bool isPositive) const;

  using Self = ChanceCardSharedViewDescription;
  static constexpr Members<&Self::PositiveIcon, &Self::NegativeIcon, &Self::PositiveMidLayer, &Self::NegativeMidLayer,
                           &Self::PositiveBackground, &Self::NegativeBackground, &Self::CardBack, &Self::MidLayerMask,
                           &Self::TopLayerMask>
      DeclareFields{};
};

}  // namespace Zendrik::Game
