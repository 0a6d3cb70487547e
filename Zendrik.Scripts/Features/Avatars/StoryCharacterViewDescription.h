/*
 * Holds the data that describes a story character, including a list of icons by emotion, which
 * TryGetEmotion searches.
 */
#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// The characters of the story, who speak with the player and send supplies.
namespace Zendrik::Game {

struct StoryLineCharacterEmotionById {
  std::string Emotion;
  SpriteReference Icon;

  static constexpr Members<&StoryLineCharacterEmotionById::Emotion, &StoryLineCharacterEmotionById::Icon> DeclareFields;
};

struct StoryCharacterViewDescription : ViewDescription {
  SpriteReference CharacterIcon;
  std::string LocalizeNameKey;
  bool IsNpc = true;
  std::vector<StoryLineCharacterEmotionById> Emotions;

  // Returns null if no entry has both this emotion and an icon. The pointer leads into Emotions,
  // so it is valid only while that list stays unchanged.
  const SpriteReference* TryGetEmotion(std::string_view emotionId) const;

  using Self = StoryCharacterViewDescription;
  static constexpr Members<&Self::CharacterIcon, &Self::LocalizeNameKey, &Self::IsNpc, &Self::Emotions> DeclareFields;
};

}  // namespace Zendrik::Game
