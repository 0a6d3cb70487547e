#pragma once

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"

namespace Engine {
class Animation;
class Localize;
}  // namespace Engine

namespace Zendrik::Game {

class BuilderProgressWeaponUIComponent;

struct BuilderProgressUIComponent : ViewComponent {
  Ref<Engine::Animation> RootAnimation;  // its default clip begins unseen, and is played backwards to hide
  Ref<Engine::Localize> ShelterName;
  Ref<Engine::Text> Percent;
  Ref<BuilderProgressWeaponUIComponent> Weapon;

  static void DeclareFields(Framework::Fields<BuilderProgressUIComponent> fields);
};

// The name of the base and how far it is. It makes way for the HUD's widgets, which wait until it has gone.
class BuilderProgressView : Bindings {
 public:
  // Hidden until it is activated.
  BuilderProgressView(BuilderProgressUIComponent& component, IUIFeedbackContext& feedback, const std::string& nameTerm);

  void SetPercent(int percent) const;
  void Activate();

 private:
  void Show();
  Awaiter<> Hide();

  Ref<BuilderProgressUIComponent> _component;
  WidgetsBlock _widgets;
  bool _isActivated = false;
  Framework::Tasks _motion;
};

}  // namespace Zendrik::Game
