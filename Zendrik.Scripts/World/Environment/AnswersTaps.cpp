/*
 * Restarts the object's animation at a click, if there is one, and raises Tapped whether or not
 * there was a clip.
 */
#include "Zendrik.Scripts/World/Environment/AnswersTaps.h"

#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<AnswersTaps> classes;

}  // namespace

void AnswersTaps::OnPointerClick(Engine::PointerEvent&) {
  if (auto* const animation = Owner().Find<Engine::Animation>())
    DataBinding::AnimationExtension::PlayFromStart(*animation);
  Tapped.Raise();
}

}  // namespace Zendrik::Game
