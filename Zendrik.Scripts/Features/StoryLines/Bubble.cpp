#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"

#include "Engine/Animation/Animation.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Audio/AudioReferences.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

const Services<StoryLineBubbleViewModel> services;

constexpr std::string_view TextAnimationName = "TutorialBubbleDialogWidget_TextOnly";
constexpr std::string_view IdleAnimationName = "TutorialBubbleDialogWidget_idle";

}  // namespace

void StoryLineBubbleModel::DeclareFields(Framework::Fields<StoryLineBubbleModel> fields) {
  using Self = StoryLineBubbleModel;
  Members<&Self::IsActive, &Self::WaitClick, &Self::IsNpc, &Self::BubbleText, &Self::CharacterName,
          &Self::CharacterIcon, &Self::EmotionIcon, &Self::BubblePosition, &Self::Animation,
          &Self::StartBubbleAnimation, &Self::EndBubbleAnimation>()(fields);
}

void StoryLineBubbleViewModel::HandleInstanceCreation() {
  UpdateBubbleView();
  // The clips with which a new text appears call these commands.
  OnCommand(Model().StartBubbleAnimation, [this] { UpdateBubbleView(); });
  OnCommand(Model().EndBubbleAnimation, [this] { _isAnimationFinished = true; });
}

void StoryLineBubbleViewModel::Say(BubbleData data) {
  _bubbleData = std::move(data);
  _isAnimationFinished = false;
  if (_analytics) _analytics->SendShelterStoryLineBubbleShow(_bubbleData.Key);
  PlaySounds();

  // The clip calls UpdateBubbleView at the right moment.
  const bool isOpen = IsShowed() && InstanceIsActive();
  if (isOpen) {
    DataBinding::AnimationExtension::PlayFromStart(*Model().Animation.Value(), TextAnimationName);
    return;
  }
  // If the view doesn't exist yet, HandleInstanceCreation puts the text into it later.
  if (HasTemplateInstance()) UpdateBubbleView();
  Show();
}

// Characters who speak by radio (the transmitter) sound different from the others.
void StoryLineBubbleViewModel::PlaySounds() const {
  if (!_audio) return;
  const StoryLineAudioDescription& sounds = _audio->References.StoryLineAudioDescription;
  const bool isNpc = _bubbleData.IsNpc;
  _audio->Play(AudioGroupType::StoryLine, isNpc ? sounds.ShowNpcBubbleSound : sounds.ShowTransmitterBubbleSound);
  _audio->Play(AudioGroupType::StoryLine,
               isNpc ? sounds.UpdateNpcBubbleTextSound : sounds.UpdateTransmitterBubbleTextSound);
}

// Skips the rest of the animation with which a text appears.
void StoryLineBubbleViewModel::FinishAnimation() {
  const bool isOpen = IsShowed() && InstanceIsActive();
  if (!isOpen || _isAnimationFinished) return;
  _isAnimationFinished = true;

  DataBinding::AnimationExtension::PlayFromStart(*Model().Animation.Value(), IdleAnimationName);
  UpdateBubbleView();  // fills in the text, because the skipped clip may not have done this yet
}

void StoryLineBubbleViewModel::UpdateBubbleView() {
  Model().IsNpc.SetValue(_bubbleData.IsNpc);
  Model().WaitClick.SetValue(_bubbleData.WaitsForTap);
  Model().CharacterIcon.SetValue(_bubbleData.Portrait);
  Model().EmotionIcon.SetValue(_bubbleData.Emotion);
  // A character without a name speaks under the name of the last speaker.
  if (!_bubbleData.Name.empty()) Model().CharacterName.SetValue(_bubbleData.Name);
  Model().BubbleText.SetValue(_bubbleData.Text);
  Model().BubblePosition.Value()->SetPosition(_bubbleData.Position);
}

}  // namespace Zendrik::Game
