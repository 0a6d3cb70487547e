#include "Engine/Play/Player.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <charconv>
#include <ranges>
#include <thread>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Input/EventSystem.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"

namespace Engine {
namespace {

// What comes in with a clip, or lies under something that goes out with one, is there within this time.
constexpr double SecondsToUncover = 5;
// Slower than a double tap, which means something else.
constexpr double SecondsBetweenPresses = 0.6;
constexpr int MostPresses = 500;

template <class... Values>
[[noreturn]] void FailStep(fmt::format_string<Values...> text, Values&&... values) {
  throw Framework::Error(fmt::format(text, std::forward<Values>(values)...));
}

std::string_view WithoutBlanks(std::string_view text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

// Takes the number off the end.
int TakeNumber(std::string_view& words) {
  const std::string_view last = words.substr(words.rfind(' ') + 1);
  int number = 0;
  const auto [end, error] = std::from_chars(last.data(), last.data() + last.size(), number);
  if (error != std::errc() || end != last.data() + last.size()) FailStep("\"{}\" is no number", last);
  words = WithoutBlanks(words.substr(0, words.size() - last.size()));
  return number;
}

// With its parent shown.
bool IsShownItself(const Object& object) {
  if (!object.IsActiveInScene() || object.IsDestroyed()) return false;
  const CanvasGroup* const group = object.Find<CanvasGroup>();
  const Canvas* const canvas = object.Find<Canvas>();
  return (!group || !group->IsEnabled() || group->Alpha > 0) && (!canvas || canvas->IsEnabled());
}

std::string_view WordsOn(const Object& object) {
  const Text* const text = object.Find<Text>();
  return text && text->IsEnabled() ? std::string_view(text->Value()) : "";
}

void ForShown(Object& object, int depth, const std::function<void(Object&, int)>& call) {
  if (!IsShownItself(object)) return;
  call(object, depth);
  for (const auto& child : object.Children()) ForShown(*child, depth + 1, call);
}

void ForAllShown(const std::function<void(Object&, int)>& call) {
  for (const auto& scene : World::Current().Scenes()) {
    for (const auto& root : scene->Roots()) ForShown(*root, 0, call);
  }
}

std::string PathTo(const Object& object) {
  return (object.Parent() ? PathTo(*object.Parent()) + "/" : "") + object.Name();
}

// Nothing while it is outside the screen.
std::optional<Vector2> MiddleOnScreen(const Object& object) {
  Vector2 place{-1, -1};
  if (object.Rectangle()) {
    place = object.Rectangle()->ScreenArea().Center();
  } else if (const Camera* camera = Camera::Main()) {
    const MeshRenderer* const solid = object.FindInChildren<MeshRenderer>();
    const Vector3 seen = camera->WorldToScreenPoint(solid ? solid->Bounds().Center : object.Position());
    if (seen.Z > 0) place = {seen.X, seen.Y};
  }
  return Rect{{}, Screen::Extent()}.Contains(place) ? std::optional(place) : std::nullopt;
}

// Empty when a press at the place is one on the object.
std::string WhatIsInTheWay(const Object& object, std::optional<Vector2> place) {
  if (!place) return "is outside the screen";
  const Object* const hit = EventSystem::HitAt(*place);
  if (!hit) return object.Rectangle() ? "takes no presses" : "";
  // A label that takes no presses lets them through to the button that it lies on.
  const bool liesOnHit = object.IsInside(*hit) && (!hit->Rectangle() || hit->Rectangle()->Beside.Selectable);
  return hit->IsInside(object) || liesOnHit ? "" : fmt::format("is covered by \"{}\"", PathTo(*hit));
}

std::optional<Vector2> FirstReachable(const std::vector<std::string>& names) {
  std::optional<Vector2> best;
  auto rank = names.end();
  ForAllShown([&](const Object& object, int) {
    const auto name = std::find_if(names.begin(), rank, [&](std::string_view one) {
      return Player::Answers(object, one.substr(one.starts_with('@')));
    });
    if (name == rank || (!name->starts_with('@') && !Player::CanBePressed(object))) return;
    if (const std::optional<Vector2> place = MiddleOnScreen(object)) {
      best = place;
      rank = name;
    }
  });
  return best;
}

}  // namespace

bool Player::Answers(const Object& object, std::string_view name) {
  if (const std::size_t equals = name.find('='); equals != name.npos) {
    return Answers(object, name.substr(0, equals)) && WordsOn(object) == name.substr(equals + 1);
  }
  const std::size_t slash = name.rfind('/');
  if (object.Name() != name.substr(slash + 1)) return false;
  if (slash == name.npos) return true;
  for (const Object* above = object.Parent(); above; above = above->Parent()) {
    if (Answers(*above, name.substr(0, slash))) return true;
  }
  return false;
}

Player::Player()
    : Print([](const std::string& text) { fmt::print("{}", text); }),
      _log(Log::Written().Listen(Framework::On<&Player::Note>(this))) {}

void Player::Note(const LogEntry& entry) {
  if (entry.Kind == LogKind::Error || entry.Kind == LogKind::Exception) Errors.push_back(entry.Text);
}

void Player::Run(std::string_view script) {
  for (int number = 1; !script.empty(); ++number) {
    const std::size_t end = std::min(script.find('\n'), script.size());
    const std::string_view line = WithoutBlanks(script.substr(0, std::min(end, script.find('#'))));
    script.remove_prefix(std::min(end + 1, script.size()));
    if (line.empty()) continue;
    const std::string_view verb = line.substr(0, line.find(' '));
    try {
      Step(verb, WithoutBlanks(line.substr(verb.size())));
      Frames(0);
    } catch (const std::exception& error) {
      FailStep("line {}, \"{}\": {}", number, line, error.what());
    }
  }
}

void Player::Step(std::string_view verb, std::string_view argument) {
  if (verb == "wait") {
    Wait(argument);
  } else if (verb == "gone") {
    WaitUntilGone(argument);
  } else if (verb == "click") {
    Click(argument);
  } else if (verb == "hold") {
    const int frames = TakeNumber(argument);
    Click(argument, frames);
  } else if (verb == "point") {
    const std::optional<Vector2> place = PlaceOf(Wait(argument));
    if (!place) FailStep("it is outside the screen");
    ClickAt(*place);
  } else if (verb == "pressing") {
    _pressed.clear();
    for (const auto name : std::views::split(argument, ' ')) {
      if (!name.empty()) _pressed.emplace_back(name.begin(), name.end());
    }
  } else if (verb == "until") {
    PressUntil(argument);
  } else if (verb == "drag") {
    const int y = TakeNumber(argument), x = TakeNumber(argument);
    Drag(argument, {static_cast<float>(x), static_cast<float>(y)});
  } else if (verb == "type") {
    Type(argument);
  } else if (verb == "enter") {
    Enter();
  } else if (verb == "back") {
    Back();
  } else if (verb == "frames") {
    Frames(TakeNumber(argument));
  } else if (verb == "picture") {
    if (!TakePicture) FailStep("nothing draws in this run");
    TakePicture(argument);
  } else if (verb == "tree") {
    Print(Tree());
  } else if (!OtherStep || !OtherStep(verb, argument)) {
    FailStep("there is no such step");
  }
}

void Player::Frames(int count) {
  for (int done = 0;; ++done) {
    if (!ExpectsErrors && !Errors.empty()) FailStep("an error was logged: {}", std::exchange(Errors, {}).front());
    if (done >= count) return;
    FrameLoop::Current().Step(DrawFrameTime ? DrawFrameTime() : FrameTime);
    std::this_thread::sleep_for(Pause);
  }
}

void Player::FramesFor(double seconds) {
  Frames(1);
  for (const double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end;) Frames(1);
}

void Player::WaitUntil(const std::function<bool()>& condition, std::string_view what) {
  for (const double end = Time::UnscaledNow() + Patience; !condition(); Frames(1)) {
    if (Time::UnscaledNow() >= end)
      FailStep("waited {} seconds in vain for {}{}", Patience, what, WhatHolds ? "; " + WhatHolds() : "");
  }
}

Object& Player::Wait(std::string_view name) {
  WaitUntil([&] { return Shown(name) != nullptr; }, fmt::format("\"{}\"", name));
  return *Shown(name);
}

void Player::WaitUntilGone(std::string_view name) {
  WaitUntil([&] { return !Shown(name); }, fmt::format("\"{}\" to go", name));
}

Vector2 Player::WaitUntilReachable(std::string_view name) {
  Wait(name);
  for (const double end = Time::UnscaledNow() + std::min(Patience, SecondsToUncover);; Frames(1)) {
    // Screens that lie over each other have buttons of the same name.
    std::optional<Vector2> reachable;
    std::string obstacle = "has gone";
    ForAllShown([&](const Object& object, int) {
      if (reachable || !Answers(object, name)) return;
      const std::optional<Vector2> place = MiddleOnScreen(object);
      obstacle = WhatIsInTheWay(object, place);
      if (obstacle.empty()) reachable = place;
    });
    if (reachable) return *reachable;
    if (Time::UnscaledNow() >= end) FailStep("\"{}\" {}", name, obstacle);
  }
}

void Player::Click(std::string_view name, int framesHeld) {
  for (bool hasSlidAway = true; hasSlidAway;) {
    const Vector2 place = WaitUntilReachable(name);
    const Object* const hit = EventSystem::HitAt(place);
    const Ref<Selectable> button(hit ? hit->FindInParents<Selectable>() : nullptr);
    Input::MovePointer(place);
    Input::SetPressed(true);
    Frames(framesHeld);
    // It was pressed while it came in, and lifting the finger beside it is no click. What is held has done its work.
    hasSlidAway = framesHeld == 1 && button && button->IsActiveInScene() &&
                  !button->Owner().Rectangle()->ScreenArea().Contains(place);
    Input::SetPressed(false);
    Frames(1);
  }
}

void Player::PressUntil(std::string_view name) {
  for (int presses = 0; presses < MostPresses; ++presses) {
    const double earliest = Time::UnscaledNow() + SecondsBetweenPresses;
    std::optional<Vector2> place;
    WaitUntil([&] { return Shown(name) || (Time::UnscaledNow() >= earliest && (place = FirstReachable(_pressed))); },
              fmt::format("\"{}\", or something to press", name));
    if (!place) return;
    ClickAt(*place);
  }
  FailStep("{} presses did not bring \"{}\"", MostPresses, name);
}

void Player::ClickAt(Vector2 screenPosition, int framesHeld) {
  Input::MovePointer(screenPosition);
  for (const bool isPressed : {true, false}) {
    Input::SetPressed(isPressed);
    Frames(isPressed ? framesHeld : 1);
  }
}

void Player::HoldAt(Vector2 screenPosition, double seconds) {
  Input::MovePointer(screenPosition);
  Input::SetPressed(true);
  FramesFor(seconds);
  Input::SetPressed(false);
  Frames(1);
}

void Player::Drag(std::string_view name, Vector2 units) {
  DragFrom(WaitUntilReachable(name), units);
}

void Player::DragFrom(Vector2 from, Vector2 units) {
  constexpr int steps = 8;
  const Vector2 way = units * (Screen::Extent().Y / Screen::DefaultSize.Y);
  Input::MovePointer(from);
  Input::SetPressed(true);
  for (int step = 1; step <= steps; ++step) {
    Frames(1);
    Input::MovePointer(from + way * (static_cast<float>(step) / steps));
  }
  Frames(1);
  Input::SetPressed(false);
  Frames(1);
}

void Player::Type(std::string_view text) {
  Input::Type(text);
  Frames(1);
}

void Player::Enter() {
  Input::PressKey(Key::Enter);
  Frames(1);
}

int Player::FramesOf(double seconds) const {
  return 1 + static_cast<int>(std::chrono::duration<double>(seconds) / FrameTime);
}

void Player::Back() {
  Input::PressKey(Key::Escape);
  Frames(1);
}

Object* Player::Shown(std::string_view name) {
  Object* first = nullptr;
  ForAllShown([&](Object& object, int) {
    if (!first && Answers(object, name)) first = &object;
  });
  return first;
}

void Player::ForEachShown(Object& object, const std::function<void(Object&)>& call) {
  ForShown(object, 0, [&](Object& shown, int) { call(shown); });
}

std::optional<Vector2> Player::PlaceToPress(const Object& object) {
  const std::optional<Vector2> place = MiddleOnScreen(object);
  return WhatIsInTheWay(object, place).empty() ? place : std::nullopt;
}

std::optional<Vector2> Player::PlaceOf(const Object& object) {
  return MiddleOnScreen(object);
}

bool Player::CanBePressed(const Object& object) {
  const Selectable* const button = object.FindInParents<Selectable>();
  return (!button || button->CanBeUsed()) && PlaceToPress(object);
}

std::string Player::TextOf(std::string_view name) {
  std::vector<std::string_view> texts;
  ForShown(Wait(name), 0, [&](const Object& object, int) {
    if (!WordsOn(object).empty()) texts.push_back(WordsOn(object));
  });
  return fmt::format("{}", fmt::join(texts, " "));
}

std::string Player::Tree() {
  // The pieces of the world are thousands; of those, the upper levels tell what there is.
  constexpr int deepestOfWorld = 2;
  std::string tree;
  ForAllShown([&](const Object& object, int depth) {
    if (depth > deepestOfWorld && !object.Rectangle()) return;
    tree += fmt::format("{:{}}{}", "", 2 * depth, object.Name());
    if (!WordsOn(object).empty()) tree += fmt::format(" \"{}\"", WordsOn(object));
    tree += '\n';
  });
  return tree;
}

}  // namespace Engine
