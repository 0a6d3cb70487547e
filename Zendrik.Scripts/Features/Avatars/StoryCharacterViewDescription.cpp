/*
 * Registers the description of a story character and finds the icon for an emotion.
 */
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"

#include <algorithm>

namespace Zendrik::Game {
namespace {

const Engine::Register<StoryCharacterViewDescription> classes;

}  // namespace

const SpriteReference* StoryCharacterViewDescription::TryGetEmotion(std::string_view emotionId) const {
  // Entries without an icon key are passed over, so a later entry for the same emotion can still
  // match.
  const auto found = std::ranges::find_if(Emotions, [&](const StoryLineCharacterEmotionById& each) {
    return each.Emotion == emotionId && !each.Icon.Key.empty();
  });
  return found == Emotions.end() ? nullptr : &found->Icon;
}

}  // namespace Zendrik::Game
