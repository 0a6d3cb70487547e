#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/GraphicRaycaster.h"

// The tutorial's lock: while it is on, only the elements whose ids are excluded from it, and what lies below them, are
// there for the finger. See UIElementReferences.h for the ids.
namespace Zendrik::Game {

class UiBlockController {
 public:
  static UiBlockController& Instance();

  // Meanwhile it lets everything through, and what the story shows under it is not seen.
  bool IsSuspended = false;

  bool IsActive() const { return _isActive; }
  // Nothing is counted: any unlock undoes every block, and forgets the exclusions.
  void BlockUi();
  void UnlockUi();

  void AddExclusionObject(const std::string& id);
  void RemoveExclusionObject(const std::string& id);
  // The excluded ids, each after a blank.
  std::string GetID() const;

  bool Allows(const Engine::Object& object) const;

 private:
  std::vector<std::string> _exclusions;
  bool _isActive = false;
};

// The raycaster of every screen.
class UiBlockRaycaster : public Engine::GraphicRaycaster {
 protected:
  bool Accepts(const Engine::Object& object) const override { return UiBlockController::Instance().Allows(object); }
};

// Excludes its object from the lock each time that it becomes active.
class ClicksInterceptor : public Engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<ClicksInterceptor> fields);

 private:
  std::string _predefinedReferenceId;             // one is made up where there is none
  Engine::Ref<Engine::Rectangle> _rectTransform;  // its own where none is named
  std::string _referenceId;
};

}  // namespace Zendrik::Game
