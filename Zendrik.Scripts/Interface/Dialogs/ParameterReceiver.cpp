#include "Zendrik.Scripts/Interface/Dialogs/ParameterReceiver.h"

#include <fmt/format.h>

#include "Engine/Interface/Canvas.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

namespace Zendrik::Game {

struct RectTransformParameterInjector : GenericParameterInjectorViewBehaviour<Engine::Ref<Engine::Rectangle>> {};
struct Vector2ParameterInjector : GenericParameterInjectorViewBehaviour<Engine::Vector2> {};

namespace {

const Engine::Register<RectTransformParameterInjector, Vector2ParameterInjector, TutorialFrame> classes;

}  // namespace

void ParameterReceiver::AddParameter(std::string name, IInjectorParameter& parameter) {
  if (!_parameters.emplace(name, &parameter).second) {
    throw Framework::ArgumentError("Parameter with name " + name + " already exists");
  }
}

void ParameterReceiver::ResetParameters() {
  _isInitialized = false;
  for (const auto& [name, parameter] : _parameters) parameter->IsInitialized = false;
}

// A component such as the tutorial's frame has parameters, for example its "Margin", which are set by a screen's model.
IInjectorParameter* ParameterReceiver::FindParameter(std::string_view name, const std::type_info& type) const {
  using Framework::TypeName;
  const auto found = _parameters.find(name);
  if (found == _parameters.end()) {
    Engine::Logger::LogError(fmt::format("Parameter with name {}({}) not found", name, TypeName(type)), this);
    return nullptr;
  }
  if (found->second->Type == type) return found->second;
  Engine::Logger::LogError(
      fmt::format("Parameter {} has type {} but expected {}", name, TypeName(found->second->Type), TypeName(type)),
      this);
  return nullptr;
}

TutorialFrame::TutorialFrame() {
  AddParameter("Target", _target);
  AddParameter("Shift", _shift);
  AddParameter("Margin", _margin);
}

// `_target` is the button, or another part of the interface, around which the frame is drawn.
void TutorialFrame::Fit() {
  const bool isTargetShown = IsInitialized() && _target.Value && _target.Value->IsActiveInScene();

  // The frame also darkens everything around it. While it is fading out, it must not be hidden at once, or the game
  // would suddenly become bright.
  const auto* const overlay = Owner().FindInParents<ViewAnimationBase>();
  const bool isFadingOut = overlay && overlay->IsHiding();
  if (!isTargetShown && isFadingOut) return;
  Owner().Find<Engine::CanvasGroup>()->Alpha = isTargetShown ? 1 : 0;
  if (isTargetShown) PutAround(*_target.Value);
}

void TutorialFrame::PutAround(const Engine::Rectangle& target) {
  // Area() has the frame's real size. Size() may differ from it, because the frame's parent can stretch the frame. So
  // add to Size() what is missing.
  Engine::Rectangle& frame = Engine::Rectangle::Of(Owner());
  const Engine::Vector2 wantedSize = target.Area().Size() + _margin.Value;
  const Engine::Vector2 missing = wantedSize - frame.Area().Size();
  frame.SetSize(frame.Size() + missing);

  // Put the middle of the frame on the middle of the target, or aside from it by _shift.
  const Engine::Vector2 middle = frame.ScreenToLocal(target.LocalToScreen(target.Area().Center()));
  frame.SetPosition(frame.Position() + middle - frame.Area().Center() + _shift.Value);
}

}  // namespace Zendrik::Game
