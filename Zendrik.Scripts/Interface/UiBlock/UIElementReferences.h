#pragma once

#include <string>
#include <string_view>

#include "Engine/Interface/Rectangle.h"

// Finds buttons and other elements of the interface by an id. The tutorial points at them, and lets the player press
// only them. An element gets its id in a JSON file:
//
//   "UIElementReferenceMono": "dice_button"
namespace Zendrik::Game {

// Finds a button, or another element of the interface, by its id. The tutorial uses this to point at the element.
class UIElementReferencesProvider {
 public:
  // Returns the element with this id, or null if there is none.
  static Engine::Rectangle* TryGetUiReferenceById(std::string_view id);
  // Returns the element. If there is none yet, waits for it, but two seconds at most, and then returns null.
  static Framework::Awaiter<Engine::Ref<Engine::Rectangle>> GetUiReferenceById(std::string id);

  // AddUIReference and TryAddUIReference add an element. If another one already has the id, both return false and
  // change nothing, and AddUIReference also logs a warning.
  static bool AddUIReference(const std::string& id, Engine::Rectangle& element);
  static bool TryAddUIReference(const std::string& id, Engine::Rectangle& element);
  static void RemoveUIReference(const std::string& id);
  static void Clear();
};

// Gives an element of the interface an id, by which the tutorial finds it.
class UIElementReferenceMono : public Engine::Component {
 public:
  std::string ReferenceId;

  void OnCreated() override;
  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<UIElementReferenceMono> fields);

 private:
  Engine::Ref<Engine::Rectangle> _rectTransform;  // the element; by default, the component's own object
  bool _isAdded = false;
};

}  // namespace Zendrik::Game
