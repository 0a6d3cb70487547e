/*
 * Shows a story bubble that says one line, with a portrait, an emotion and a name. Its text goes
 * through the translation, and it is set to wait for a tap.
 */
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<StoryLineBubbleViewModel> storyBubble({.Show = [](StoryLineBubbleViewModel& bubble, Stage&) {
  bubble.Say({.Portrait = Engine::Sprite::Named("👩‍🚒"),
              .Emotion = Engine::Sprite::Named("✨"),
              .Name = "Maggie",
              .Text = Translate("Dialogs/sets"),
              .Key = "sample",
              .Position = {},
              .WaitsForTap = true});
}});

}  // namespace
}  // namespace Zendrik::Game
