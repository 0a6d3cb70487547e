#include "Engine/Input/Pointer.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {

// A thing that does nothing but is touched all the same: a tap plays its clip. The collider may lie on a child.
struct AnswersTaps : Engine::Component, Engine::IPointerClickHandler {
  void OnPointerClick(Engine::PointerEvent&) override {
    if (auto* const animation = Owner().Find<Engine::Animation>())
      DataBinding::AnimationExtension::PlayFromStart(*animation);
  }
};

const Engine::Register<AnswersTaps> classes;

}  // namespace
}  // namespace Zendrik::Game
