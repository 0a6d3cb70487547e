#include "Zendrik.Scripts/Play/Bot/BotSight.h"

#include <fmt/format.h>

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Engine/Play/Player.h"

namespace Zendrik::Game {

using Engine::Object;
using Engine::Player;

namespace {

const Object* ScreenOf(const Object& object, const std::vector<const Object*>& screens) {
  for (const Object* screen : screens) {
    if (object.IsInside(*screen)) return screen;
  }
  return nullptr;
}

const Object* TouchedScreen(Engine::Vector2 place, const std::vector<const Object*>& screens) {
  const Object* const touched = Engine::EventSystem::HitAt(place);
  return touched ? ScreenOf(*touched, screens) : nullptr;
}

}  // namespace

BotSight::BotSight() {
  for (const auto& scene : Engine::World::Current().Scenes()) {
    // The landscape of the board consists of thousands of objects, and none of them can be pressed.
    if (scene->Name() == "PathScene") continue;
    for (const auto& root : scene->Roots()) {
      Player::ForEachShown(*root, [this](const Object& object) { _shown.push_back(&object); });
    }
  }
}

const Object* BotSight::Find(std::string_view name) const {
  const std::vector<const Object*> all = FindAll(name);
  return all.empty() ? nullptr : all.front();
}

// `name` is, for example, "GiftPopup/Claim", a Claim inside a GiftPopup, or "Title=ROLL", a Title with the text ROLL.
std::vector<const Object*> BotSight::FindAll(std::string_view name) const {
  // Compare the object's own name first, which is fast: "Claim" or "Title" in the examples.
  const std::string_view path = name.substr(0, name.find('='));
  const std::string_view ownName = path.substr(path.rfind('/') + 1);
  std::vector<const Object*> all;
  for (const Object* object : _shown) {
    if (object->Name() == ownName && Player::HasName(*object, name)) all.push_back(object);
  }
  return all;
}

std::vector<const Object*> BotSight::Pressable(std::string_view name) const {
  std::vector<const Object*> all = FindAll(name);
  std::erase_if(all, [](const Object* object) { return !Player::CanBePressed(*object); });
  return all;
}

std::string BotSight::WordsOn(std::string_view name) const {
  const Object* const label = Find(name);
  const Engine::Text* const text = label ? label->Find<Engine::Text>() : nullptr;
  std::string words = text ? text->Value() : "";

  std::size_t tagBegin = words.find('<');
  while (tagBegin != words.npos) {
    const std::size_t tagEnd = std::min(words.find('>', tagBegin), words.size() - 1);
    words.erase(tagBegin, tagEnd - tagBegin + 1);
    tagBegin = words.find('<');
  }
  return words;
}

std::vector<const Object*> BotSight::Buttons() const {
  std::vector<const Object*> buttons;
  std::ranges::copy_if(_shown, std::back_inserter(buttons), [](const Object* object) {
    return object->Find<Engine::Selectable>() && Player::CanBePressed(*object);
  });
  return buttons;
}

std::vector<const Object*> BotSight::HudScreens() const {
  const Object* const layer = Find("GameLayer");  // the layer of the HUD
  std::vector<const Object*> screens;
  std::ranges::copy_if(_shown, std::back_inserter(screens),
                       [layer](const Object* object) { return layer && object->Parent() == layer; });
  return screens;
}

std::string BotSight::CoveredButton() const {
  const std::vector<const Object*> screens = HudScreens();
  for (const Object* object : _shown) {
    const bool isButton = object->Rectangle() && object->Rectangle()->Components.Selectable;
    if (!isButton) continue;
    const Object* const screen = ScreenOf(*object, screens);
    const std::optional<Engine::Vector2> place = screen ? Player::PlaceOf(*object) : std::nullopt;
    if (!place) continue;  // it belongs to another screen, or lies outside the picture
    const auto* const list = object->FindInParents<Engine::ScrollView>();
    const bool isScrolledAway = list && !list->Viewport().ScreenArea().Contains(*place);
    if (isScrolledAway) continue;

    // The button is covered if a finger would touch another screen there. Only the menu may cover other screens.
    const Object* const touched = TouchedScreen(*place, screens);
    const bool isCovered = touched && touched != screen;
    if (isCovered && touched->Name() != "MenuPanel")
      return fmt::format("\"{}\" lies over \"{}/{}\"", touched->Name(), screen->Name(), object->Name());
  }
  return "";
}

std::string BotSight::MisplacedHand() const {
  const Object* const hand = Find("StoryHand/CursorRect");
  const std::optional<Engine::Vector2> place = hand ? Player::PlaceOf(*hand) : std::nullopt;
  if (!place) return "";  // the hand isn't shown now

  std::vector<Engine::PointerHit> hits;
  Engine::EventSystem::RaycastAll(*place, hits);
  if (hits.empty()) return "the guide's hand points at nothing";

  // A window in front of the hand is no fault: the player closes it first.
  const bool isHandCovered = hits.front().SortingOrder > Engine::Canvas::Nearest(*hand)->SortingOrder;
  if (isHandCovered) return "";

  // The hand mustn't point at a button that is switched off, or at another object that doesn't react to clicks.
  const Object& target = *hits.front().Object;
  const auto* const button = target.FindInParents<Engine::Selectable>();
  const bool canBePressed =
      button ? button->CanBeUsed() : target.FindInParents<Engine::IPointerClickHandler>() != nullptr;
  if (!canBePressed) return fmt::format("the guide's hand points at \"{}\"", target.Name());
  return "";
}

}  // namespace Zendrik::Game
