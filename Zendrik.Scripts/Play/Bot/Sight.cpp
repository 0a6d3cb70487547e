#include "Zendrik.Scripts/Play/Bot/Sight.h"

#include "Engine/Objects/World.h"
#include "Engine/Play/Player.h"

namespace Zendrik::Game {

Sight::Sight() {
  for (const auto& scene : Engine::World::Current().Scenes()) {
    // It has thousands of pieces, and none to press.
    if (scene->Name() == "PathScene") continue;
    for (const auto& root : scene->Roots()) {
      Engine::Player::ForEachShown(*root, [this](const Engine::Object& object) { _shown.push_back(&object); });
    }
  }
}

const Engine::Object* Sight::Find(std::string_view name, std::string_view inside) const {
  for (const Engine::Object* object : _shown) {
    if (object->Name() != name) continue;
    if (inside.empty()) return object;
    for (const Engine::Object* above = object->Parent(); above; above = above->Parent()) {
      if (above->Name() == inside) return object;
    }
  }
  return nullptr;
}

}  // namespace Zendrik::Game
