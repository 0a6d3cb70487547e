/*
 * Registers both component classes with the engine and switches a window's own background through
 * its opacity alone, so the background object itself stays active throughout.
 */
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

#include "Engine/Interface/Canvas.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ViewComponent, UIWindowComponent> classes;

}  // namespace

void UIWindowComponent::SetBackgroundActive(bool isActive) const {
  if (Background) Background->Alpha = isActive ? 1 : 0;
}

void UIWindowComponent::DeclareFields(Framework::Fields<UIWindowComponent> fields) {
  fields("Background", &UIWindowComponent::Background);
}

}  // namespace Zendrik::Game
