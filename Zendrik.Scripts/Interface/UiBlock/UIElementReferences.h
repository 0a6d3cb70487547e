#pragma once

#include <string>
#include <string_view>

#include "Engine/Interface/Rectangle.h"

// Elements of the interface by id, for the tutorial to point at and to leave open. Content gives an element its id:
//
//   "UIElementReferenceMono": "dice_button"
namespace Zendrik::Game {

class UIElementReferencesProvider {
 public:
  // Null without one.
  static Engine::Rectangle* TryGetUiReferenceById(std::string_view id);
  // Waits two seconds at most for it to appear.
  static Framework::Awaiter<Engine::Ref<Engine::Rectangle>> GetUiReferenceById(std::string id);

  // The first element of an id keeps it, and a second gets false; the one also warns of it.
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
  Engine::Ref<Engine::Rectangle> _rectTransform;  // its own where none is named
  bool _isAdded = false;
};

}  // namespace Zendrik::Game
