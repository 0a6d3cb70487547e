#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Tweens/CounterTweens.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"

// What the screen of every kind of card is made of: a deck in the world, and an interface over it. The screens play
// their clips, and the clips' events call back.
namespace Zendrik::Game {

// The bar after which a card leaves by itself.
struct ChanceCardTimerUIView : Engine::Component {
  Ref<DataBinding::FillAmountAnimation> FillAnimation;

  Awaiter<float> Show() const;

  static constexpr Members<&ChanceCardTimerUIView::FillAnimation> DeclareFields{};
};

// Beside the Animation that plays the interface's clips.
struct ChanceCardsUIComponentContainer : Engine::Component {
  Ref<Engine::Localize> Description;
  Ref<ChanceCardTimerUIView> Timer;
  // The cumulative card has no reward panel.
  Ref<Engine::Object> RewardPanel;
  Ref<Engine::Image> RewardImage;
  Ref<DataBinding::LongCounterAnimation> RewardCounter;

  Engine::Signal<> ChangeDataEvent, FinishHideAnimationCallbackEvent, FinishShowAnimationCallbackEvent;

  Awaiter<float> Play(std::string clip) const;
  // Counts a gain or a loss up in the reward panel; 0 hides the panel.
  void ShowReward(Ref<Engine::Sprite> icon, std::int64_t amount) const;

  void ChangeData() { ChangeDataEvent.Raise(); }
  void FinishHideAnimationCallback() { FinishHideAnimationCallbackEvent.Raise(); }
  void EndShowAnimationCallback() { FinishShowAnimationCallbackEvent.Raise(); }

  using Self = ChanceCardsUIComponentContainer;
  static constexpr Members<&Self::Description, &Self::Timer, &Self::RewardPanel, &Self::RewardImage,
                           &Self::RewardCounter>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

// Beside the Animation that plays the deck's clips.
struct ChanceDeckComponentContainer : Engine::Component {
  std::vector<Ref<ChanceCard3DViewComponent>> Cards;
  Ref<Engine::Object> VfxRoot;
  Ref<Engine::ParticleSystem> VfxPositive, VfxNegative;

  // Whether what is being revealed is bad.
  bool IsNegative = false;
  Engine::Signal<> PlayRevealSoundEvent;

  Awaiter<float> Play(std::string clip) const;
  // Throws for a card that the deck doesn't have.
  ChanceCard3DViewComponent& Card(int index) const;

  void PlayVfx(int index);
  void PlayCardRevealSound() { PlayRevealSoundEvent.Raise(); }
  void VibrationFeedback();

  using Self = ChanceDeckComponentContainer;
  static constexpr Members<&Self::Cards, &Self::VfxRoot, &Self::VfxPositive, &Self::VfxNegative> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

// The names of two clips that play together.
struct ChanceCardAnimationClipGroup {
  std::string Cards3D, CardsUI;

  using Self = ChanceCardAnimationClipGroup;
  static constexpr Members<&Self::Cards3D, &Self::CardsUI> DeclareFields{};
};

struct ChanceCardViewComponent : ViewComponent {
  Ref<ChanceDeckComponentContainer> Deck;
  Ref<ChanceCardsUIComponentContainer> UI;

  // Until both have ended.
  Awaiter<> Play(const ChanceCardAnimationClipGroup& clips) const;

  static constexpr Members<&ChanceCardViewComponent::Deck, &ChanceCardViewComponent::UI> DeclareFields{};
};

// Plays a clip of the Animation on the component's object, from its start to its end.
Awaiter<float> PlayOwnClip(const Engine::Component& component, std::string clip);

}  // namespace Zendrik::Game
