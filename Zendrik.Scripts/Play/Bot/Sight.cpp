/*
 * Takes a snapshot of the objects shown when a Sight is constructed, and answers questions about
 * it. The constructor fills _shown with plain pointers, and the lookups by name, the list of
 * buttons and the checks for faults all filter that list. An object that appears later is missing
 * from it, and the pointers don't keep the objects alive, so make a new Sight after the game has
 * moved on. CoveredButton and VainHand also ask the event system what a press would hit at the
 * time of the call.
 */
#include "Zendrik.Scripts/Play/Bot/Sight.h"

#include <fmt/format.h>

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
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
  // Cut at "=" first, so that a "/" behind it can't be taken for part of the path. "A/B=c" gives
  // the path "A/B" and the own name "B"; a name with neither sign stays whole.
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
  // Removes tags: "<b>Hi</b>" becomes "Hi</b>", then "Hi". A "<" that is never closed takes the
  // rest of the text with it, so the loop always ends.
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

std::vector<const Object*> Sight::HudScreens() const {
  const Object* const layer = Find("GameLayer");
  std::vector<const Object*> screens;
  // Without the test for null, a missing layer would match objects that have no parent.
  std::ranges::copy_if(_shown, std::back_inserter(screens),
                       [layer](const Object* object) { return layer && object->Parent() == layer; });
  return screens;
}

std::string Sight::CoveredButton() const {
  const std::vector<const Object*> screens = HudScreens();
  const auto screenOf = [&](const Object& part) {
    const auto screen = std::ranges::find_if(screens, [&](const Object* one) { return part.IsInside(*one); });
    return screen == screens.end() ? nullptr : *screen;
  };
  for (const Object* object : _shown) {
    if (!object->Rectangle() || !object->Rectangle()->Components.Selectable) continue;
    const Object* const screen = screenOf(*object);
    // Each step passes on null, so a button outside the HUD's screens, or without a place, is
    // skipped.
    const std::optional<Engine::Vector2> place = screen ? Player::PlaceOf(*object) : std::nullopt;
    const Object* const hit = place ? Engine::EventSystem::HitAt(*place) : nullptr;
    const Object* const cover = hit ? screenOf(*hit) : nullptr;
    if (cover && cover != screen && cover->Name() != "MenuPanel")
      return fmt::format("\"{}\" lies over \"{}/{}\"", cover->Name(), screen->Name(), object->Name());
  }
  return "";
}

std::string Sight::VainHand() const {
  const Object* const hand = Find("StoryHand/CursorRect");
  const std::optional<Engine::Vector2> place = hand ? Player::PlaceOf(*hand) : std::nullopt;
  if (!place) return "";
  std::vector<Engine::PointerHit> hits;
  Engine::EventSystem::RaycastAll(*place, hits);
  if (hits.empty()) return "the guide's hand points at nothing";
  // What was hit is drawn in front of the hand's canvas, so it says nothing about the hand's
  // target.
  if (hits.front().SortingOrder > Engine::Canvas::Nearest(*hand)->SortingOrder) return "";
  const Object& target = *hits.front().Object;
  const auto* const button = target.FindInParents<Engine::Selectable>();
  // The hit may be just a part of a button, so look through its parents. If there is a Selectable,
  // it alone decides; a click handler counts only without one.
  if (button ? !button->CanBeUsed() : !target.FindInParents<Engine::IPointerClickHandler>())
    return fmt::format("the guide's hand points at \"{}\"", target.Name());
  return "";
}

}  // namespace Zendrik::Game
