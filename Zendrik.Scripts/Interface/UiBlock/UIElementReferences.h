#pragma once

#include <string>
#include <string_view>

#include "Engine/Interface/Rectangle.h"

// Finds buttons and other elements of the interface by an id. Lessons point at them, and can let the player press only
// them. An element gets its id in a JSON file:
//
//   "UIElementReferenceMono": "dice_button"
namespace Zendrik::Game {

class UIElementReferencesProvider {
 public:
  static Engine::Rectangle* TryGetUiReferenceById(std::string_view id);
  // If there is no such element yet, waits for it, but two seconds at most, and then returns null.
  static Framework::Awaiter<Engine::Ref<Engine::Rectangle>> GetUiReferenceById(std::string id);

  // If another element already has the id, both return false, and AddUIReference also logs a warning.
  static bool AddUIReference(const std::string& id, Engine::Rectangle& element);
  static bool TryAddUIReference(const std::string& id, Engine::Rectangle& element);
  static void RemoveUIReference(const std::string& id);
  static void Clear();
};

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
