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
  Ref<Engine::Animation> RootAnimation;  // shows the panel; played backwards, it hides the panel
  Ref<Engine::Localize> ShelterName;
  Ref<Engine::Text> Percent;
  Ref<BuilderProgressWeaponUIComponent> Weapon;

  static void DeclareFields(Framework::Fields<BuilderProgressUIComponent> fields);
};

// The panel with the base's name and progress. Some short messages (widgets) need the same place on the screen. When
// such a message comes, the panel hides first, and it appears again after the last one.
class BuilderProgressView : Bindings {
 public:
  // `nameTerm` is the key of the base's name in the texts. The panel stays hidden until Activate is called.
  BuilderProgressView(BuilderProgressUIComponent& component, IUIFeedbackContext& feedback, const std::string& nameTerm);

  void SetPercent(int percent) const;
  void Activate();

 private:
  void Show();
  Awaiter<> Hide();
  // Between these two calls, none of the game's short messages appears, because the panel still needs their place.
  void HoldMessages() { _messages.Raise(); }
  void ReleaseMessages() { _messages.Lower(); }

  Ref<BuilderProgressUIComponent> _component;
  WidgetsBlock _messages;
  bool _isActivated = false;  // whether the panel is shown
  Framework::Tasks _motion;
};

}  // namespace Zendrik::Game
