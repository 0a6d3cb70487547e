/*
 * Plays the clips of a chance card's deck and interface, and answers the events in those clips. A
 * screen starts both clips together, and each one runs on its own part's Animation. Events in the
 * clips call functions by the names declared here, which raise signals or start effects.
 * IsNegative chooses both the particles and the vibration, so it must be set before the clip
 * reaches those events.
 */
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"

#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"

namespace Zendrik::Game {
namespace {

const Register<ChanceCardTimerUIView, ChanceCardsUIComponentContainer, ChanceDeckComponentContainer> classes;

}  // namespace

Awaiter<float> PlayOwnClip(const Engine::Component& component, std::string clip) {
  return DataBinding::AnimationExtension::PlayFromStartAsync(component.Owner().Find<Engine::Animation>(),
                                                             std::move(clip));
}

Awaiter<float> ChanceCardTimerUIView::Show() const {
  return PlayOwnClip(*this, "Show");
}

Awaiter<float> ChanceCardsUIComponentContainer::Play(std::string clip) const {
  return PlayOwnClip(*this, std::move(clip));
}

void ChanceCardsUIComponentContainer::ShowReward(Ref<Engine::Sprite> icon, std::int64_t amount) const {
  RewardPanel->SetActive(amount != 0);
  if (amount == 0) return;
  RewardImage->SetSprite(icon);
  // A negative number brings its own minus sign, so only a gain needs a sign in the format.
  RewardCounter->Format = amount > 0 ? "<color=Gold>+{0:N0}</color>" : "<color=Red>{0:N0}</color>";

  // Whole division: 1500 starts at 100 and 10 starts at 0, while -1500 starts at -100 and runs
  // down.
  RewardCounter->From = amount / 15;  // the number counts up from here
  RewardCounter->To = amount;
  RewardCounter->StopAndReset();
  RewardCounter->Play();
}

void ChanceCardsUIComponentContainer::DeclareMethods(Engine::Methods<Self> methods) {
  methods("ChangeData", &Self::ChangeData);
  methods("FinishHideAnimationCallback", &Self::FinishHideAnimationCallback);
  methods("EndShowAnimationCallback", &Self::EndShowAnimationCallback);
}

Awaiter<float> ChanceDeckComponentContainer::Play(std::string clip) const {
  return PlayOwnClip(*this, std::move(clip));
}

ChanceCard3DViewComponent& ChanceDeckComponentContainer::Card(int index) const {
  // Checked while the index is still signed, because the cast below would turn -1 into a huge
  // number. An empty deck throws for any index.
  if (index < 0 || index >= std::ssize(Cards)) throw Framework::IndexError();
  return *Cards[static_cast<std::size_t>(index)];
}

void ChanceDeckComponentContainer::PlayVfx(int index) {
  VfxRoot->SetPosition(Card(index).Owner().Position());
  const Ref<Engine::ParticleSystem>& effect = IsNegative ? VfxNegative : VfxPositive;
  effect->Play();
}

void ChanceDeckComponentContainer::VibrationFeedback() {
  VibrationFeedbackComponent::Execute(IsNegative ? HapticPreset::SoftImpact : HapticPreset::LightImpact);
}

void ChanceDeckComponentContainer::DeclareMethods(Engine::Methods<Self> methods) {
  methods("PlayVfx", &Self::PlayVfx);
  methods("PlayCardRevealSound", &Self::PlayCardRevealSound);
  methods("VibrationFeedback", &Self::VibrationFeedback);
}

Awaiter<> ChanceCardViewComponent::Play(const ChanceCardAnimationClipGroup& clips) const {
  // Both clips have been started before the wait begins, so the longer one decides when this is
  // done.
  return Framework::AllOf<float>({Deck->Play(clips.Cards3D), UI->Play(clips.CardsUI)});
}

}  // namespace Zendrik::Game
