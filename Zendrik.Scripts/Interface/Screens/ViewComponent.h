#pragma once

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Engine {
class CanvasGroup;
}

namespace Zendrik::Game {

// The base of classes with a reference to each part of a view that code uses.
class ViewComponent : public Engine::Component {
 public:
  Engine::Signal<> Destroyed;

  void OnDestroyed() override { Destroyed.Raise(); }
};

// The component of a screen that can lie over the blurred game.
class UIWindowComponent : public ViewComponent {
 public:
  // Shown when the blurred game can't be the background, for example because this screen lies over another one.
  Ref<Engine::CanvasGroup> Background;

  void SetBackgroundActive(bool isActive) const;

  static void DeclareFields(Framework::Fields<UIWindowComponent> fields);
};

}  // namespace Zendrik::Game
