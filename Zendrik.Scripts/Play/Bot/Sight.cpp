#include "Zendrik.Scripts/Play/Bot/Sight.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Engine/Play/Player.h"

namespace Zendrik::Game {

using Engine::Object;
using Engine::Player;

Sight::Sight() {
  for (const auto& scene : Engine::World::Current().Scenes()) {
    // It has thousands of pieces, and none to press.
    if (scene->Name() == "PathScene") continue;
    for (const auto& root : scene->Roots()) {
      Player::ForEachShown(*root, [this](const Object& object) { _shown.push_back(&object); });
    }
  }
}

const Object* Sight::Find(std::string_view name) const {
  const std::vector<const Object*> all = FindAll(name);
  return all.empty() ? nullptr : all.front();
}

std::vector<const Object*> Sight::FindAll(std::string_view name) const {
  const std::string_view path = name.substr(0, name.find('='));
  const std::string_view own = path.substr(path.rfind('/') + 1);
  std::vector<const Object*> all;
  for (const Object* object : _shown) {
    if (object->Name() == own && Player::Answers(*object, name)) all.push_back(object);
  }
  return all;
}

std::vector<const Object*> Sight::Pressable(std::string_view name) const {
  std::vector<const Object*> all = FindAll(name);
  std::erase_if(all, [](const Object* object) { return !Player::CanBePressed(*object); });
  return all;
}

std::string Sight::WordsOn(std::string_view name) const {
  const Object* const label = Find(name);
  const Engine::Text* const text = label ? label->Find<Engine::Text>() : nullptr;
  std::string words = text ? text->Value() : "";
  for (std::size_t mark; (mark = words.find('<')) != words.npos;) {
    words.erase(mark, std::min(words.find('>', mark), words.size() - 1) - mark + 1);
  }
  return words;
}

std::vector<const Object*> Sight::Buttons() const {
  std::vector<const Object*> buttons;
  std::ranges::copy_if(_shown, std::back_inserter(buttons), [](const Object* object) {
    return object->Find<Engine::Selectable>() && Player::CanBePressed(*object);
  });
  return buttons;
}

}  // namespace Zendrik::Game
