#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/GraphicRaycaster.h"

// A lesson can lock the interface and the world, so that the player can press only the button that it explains. While
// the lock is active, only the elements whose ids were excluded from it, and the objects inside these, react to the
// finger. UIElementReferences.h explains the ids.
namespace Zendrik::Game {

class UiBlockController {
 public:
  static UiBlockController& Instance();

  // Set while popups come up by themselves. The lock then has no effect, and the hand and the frame of the lesson are
  // hidden.
  bool IsSuspended = false;

  bool IsActive() const { return _isActive; }
  // UnlockUi also removes all exclusions. A single call is enough, however often BlockUi was called.
  void BlockUi();
  void UnlockUi();

  void AddExclusionObject(const std::string& id);
  void RemoveExclusionObject(const std::string& id);
  // Returns the ids of all exclusions, such as " dice_button store_button".
  std::string GetID() const;

  // Returns true if the object may react to the finger now.
  bool Allows(const Engine::Object& object) const;

 private:
  std::vector<std::string> _exclusions;
  bool _isActive = false;
};

// Each screen has this component, which finds what lies under the finger.
class UiBlockRaycaster : public Engine::GraphicRaycaster {
 protected:
  bool Accepts(const Engine::Object& object) const override { return UiBlockController::Instance().Allows(object); }
};

// Lets the player press this object although a lesson has locked the interface.
class ClicksInterceptor : public Engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ClicksInterceptor> fields);

 private:
  std::string _predefinedReferenceId;             // the object's id; if it is empty, one is made up
  Engine::Ref<Engine::Rectangle> _rectTransform;  // the element; by default, the component's own object
  std::string _referenceId;
};

}  // namespace Zendrik::Game
