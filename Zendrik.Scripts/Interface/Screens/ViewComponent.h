#pragma once

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Engine {
class CanvasGroup;
}

namespace Zendrik::Game {

// The component on the root of a screen that holds the references to its parts.
class ViewComponent : public Engine::Component {
 public:
  Engine::Signal<> Destroyed;

  void OnDestroyed() override { Destroyed.Raise(); }
};

// That of a screen which can lie over the blurred game.
class UIWindowComponent : public ViewComponent {
 public:
  // Shown where the blurred frame does not serve as the background. May be left out.
  Ref<Engine::CanvasGroup> Background;

  void SetBackgroundActive(bool isActive) const;

  static void DeclareFields(Framework::Fields<UIWindowComponent> fields);
};

}  // namespace Zendrik::Game
