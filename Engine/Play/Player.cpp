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

// How many seconds a step waits for a button that is covered or off the screen. Its window may still be sliding in.
constexpr double SecondsToUncover = 5;
// Two presses that follow each other faster would be a double tap, which means something else.
constexpr double SecondsBetweenPresses = 0.6;
constexpr int MostPresses = 500;  // after this many, the step "until" gives up

template <class... Values>
[[noreturn]] void FailStep(fmt::format_string<Values...> text, Values&&... values) {
  throw Framework::Error(fmt::format(text, std::forward<Values>(values)...));
}

// Removes the blanks at both ends.
std::string_view WithoutBlanks(std::string_view text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

// From "Slider 100 -20", it takes -20.
int TakeNumber(std::string_view& words) {
  const std::string_view last = words.substr(words.rfind(' ') + 1);
  const char* const end = last.data() + last.size();
  int number = 0;
  const auto [next, error] = std::from_chars(last.data(), end, number);
  const bool isNumber = error == std::errc() && next == end;
  if (!isNumber) FailStep("\"{}\" is not a number", last);
  words = WithoutBlanks(words.substr(0, words.size() - last.size()));
  return number;
}

// The parents of the object may still be hidden.
bool IsShownItself(const Object& object) {
  if (!object.IsActiveInScene() || object.IsDestroyed()) return false;
  const CanvasGroup* const group = object.Find<CanvasGroup>();
  const Canvas* const canvas = object.Find<Canvas>();
  const bool isTransparent = group && group->IsEnabled() && !(group->Alpha > 0);
  const bool isCanvasOff = canvas && !canvas->IsEnabled();
  return !isTransparent && !isCanvasOff;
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

// Such as "Screen/GiftPopup/Claim".
std::string PathTo(const Object& object) {
  return (object.Parent() ? PathTo(*object.Parent()) + "/" : "") + object.Name();
}

// Returns nothing if the middle of the object is outside the screen.
std::optional<Vector2> MiddleOnScreen(const Object& object) {
  Vector2 place{-1, -1};  // outside
  if (object.Rectangle()) {
    place = object.Rectangle()->ScreenArea().Center();
  } else if (const Camera* camera = Camera::Main()) {
    // The object stands in the world. Its own position may be at its feet, so the middle of what it shows is taken.
    const MeshRenderer* const solid = object.FindInChildren<MeshRenderer>();
    const Vector3 seen = camera->WorldToScreenPoint(solid ? solid->Bounds().Center : object.Position());
    const bool isInFrontOfCamera = seen.Z > 0;
    if (isInFrontOfCamera) place = {seen.X, seen.Y};
  }
  return Rect{{}, Screen::Extent()}.Contains(place) ? std::optional(place) : std::nullopt;
}

// Says why the object can't be pressed at this place, such as "is covered by "Menu/Shade"". Returns "" if it can.
std::string WhatIsInTheWay(const Object& object, std::optional<Vector2> place) {
  if (!place) return "is outside the screen";

  const Object* const hit = EventSystem::HitAt(*place);
  if (!hit) {
    // Nothing at this place takes touches. So an object of the interface can't be pressed there. But a thing in the
    // world can be, because the game may find out by itself which thing was tapped.
    const bool isInWorld = !object.Rectangle();
    return isInWorld ? "" : "takes no presses";
  }

  // The player presses the object if the finger hits a part of it, or the button on which it lies, as a label does. In
  // the world, whatever a finger can hit counts as a button.
  const bool isPartHit = hit->IsInside(object);
  const bool isButtonHit = !hit->Rectangle() || hit->Rectangle()->Components.Selectable;
  const bool liesOnButton = object.IsInside(*hit) && isButtonHit;
  return isPartHit || liesOnButton ? "" : fmt::format("is covered by \"{}\"", PathTo(*hit));
}

// Returns where to press the first of these objects that can be pressed now, or nothing if none can. If a name begins
// with "@", its object is pressed even if something else lies on top of it.
std::optional<Vector2> FirstReachable(const std::vector<std::string>& names) {
  std::optional<Vector2> best;
  auto bestName = names.end();
  ForAllShown([&](const Object& object, int) {
    // The most important names come first. `bestName` is the best one that was found so far, so only the names before
    // it can be better.
    const auto name = std::find_if(names.begin(), bestName, [&](std::string_view one) {
      const bool hasAt = one.starts_with('@');
      return Player::HasName(object, one.substr(hasAt ? 1 : 0));
    });
    if (name == bestName) return;

    const bool isPlaceOnly = name->starts_with('@');
    if (!isPlaceOnly && !Player::CanBePressed(object)) return;
    if (const std::optional<Vector2> place = MiddleOnScreen(object)) {
      best = place;
      bestName = name;
    }
  });
  return best;
}

}  // namespace

bool Player::HasName(const Object& object, std::string_view name) {
  // "Title=ROLL": the object must also show this text.
  const std::size_t equals = name.find('=');
  if (equals != name.npos) {
    return HasName(object, name.substr(0, equals)) && WordsOn(object) == name.substr(equals + 1);
  }

  const std::size_t slash = name.rfind('/');
  const std::string_view ownName = name.substr(slash + 1);  // the whole name if there is no slash
  if (object.Name() != ownName) return false;
  if (slash == name.npos) return true;

  // "GiftPopup/Claim": there must be a GiftPopup somewhere above.
  for (const Object* above = object.Parent(); above; above = above->Parent()) {
    if (HasName(*above, name.substr(0, slash))) return true;
  }
  return false;
}

Player::Player()
    : Print([](const std::string& text) { fmt::print("{}", text); }),
      _log(Log::Written().Listen(Framework::On<&Player::Note>(this))) {}

// Errors make the present step of the script fail.
void Player::Note(const LogEntry& entry) {
  if (entry.Kind == LogKind::Error || entry.Kind == LogKind::Exception) Errors.push_back(entry.Text);
}

// Player.h lists the steps of a script.
void Player::Run(std::string_view script) {
  for (int number = 1; !script.empty(); ++number) {
    // Takes the next line off the script, without the comment that may follow a "#".
    const std::size_t end = std::min(script.find('\n'), script.size());
    const std::string_view line = WithoutBlanks(script.substr(0, std::min(end, script.find('#'))));
    script.remove_prefix(std::min(end + 1, script.size()));
    if (line.empty()) continue;

    const std::string_view verb = line.substr(0, line.find(' '));
    const std::string_view argument = WithoutBlanks(line.substr(verb.size()));
    try {
      Step(verb, argument);
      Frames(0);  // throws if an error was logged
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

// Throws an error if the application has logged one, either before these frames or in one of them.
void Player::Frames(int count) {
  for (int done = 0;; ++done) {
    if (!ExpectsErrors && !Errors.empty()) FailStep("an error was logged: {}", std::exchange(Errors, {}).front());
    if (done >= count) return;
    FrameLoop::Current().Step(DrawFrameTime ? DrawFrameTime() : FrameTime);  // DrawFrameTime sets the frame's length
    std::this_thread::sleep_for(Pause);
  }
}

void Player::FramesFor(double seconds) {
  Frames(1);
  const double end = Time::UnscaledNow() + seconds;
  while (Time::UnscaledNow() < end) Frames(1);
}

void Player::WaitUntil(const std::function<bool()>& condition, std::string_view what) {
  const double end = Time::UnscaledNow() + Patience;
  while (!condition()) {
    if (Time::UnscaledNow() >= end) {
      const std::string reason = WhatHolds ? "; " + WhatHolds() : "";  // says what the game itself is waiting for
      FailStep("waited {} seconds in vain for {}{}", Patience, what, reason);
    }
    Frames(1);
  }
}

Object& Player::Wait(std::string_view name) {
  WaitUntil([&] { return Shown(name) != nullptr; }, fmt::format("\"{}\"", name));
  return *Shown(name);
}

void Player::WaitUntilGone(std::string_view name) {
  WaitUntil([&] { return !Shown(name); }, fmt::format("\"{}\" to go", name));
}

// Returns where the object can be pressed.
Vector2 Player::WaitUntilReachable(std::string_view name) {
  Wait(name);
  const double end = Time::UnscaledNow() + std::min(Patience, SecondsToUncover);
  while (true) {
    // Several objects may have this name, such as the close buttons of two windows that lie over each other. The first
    // one that can be pressed is taken.
    std::optional<Vector2> reachable;
    std::string obstacle = "has gone";
    ForAllShown([&](const Object& object, int) {
      if (reachable || !HasName(object, name)) return;
      const std::optional<Vector2> place = MiddleOnScreen(object);
      obstacle = WhatIsInTheWay(object, place);
      if (obstacle.empty()) reachable = place;
    });
    if (reachable) return *reachable;
    if (Time::UnscaledNow() >= end) FailStep("\"{}\" {}", name, obstacle);
    Frames(1);
  }
}

void Player::Click(std::string_view name, int framesHeld) {
  while (true) {
    const Vector2 place = WaitUntilReachable(name);
    const Object* const hit = EventSystem::HitAt(place);
    const Ref<Selectable> button(hit ? hit->FindInParents<Selectable>() : nullptr);
    Input::MovePointer(place);
    Input::SetPressed(true);
    Frames(framesHeld);

    // While a window slides in, its button may move away from under the finger. Lifting the finger then doesn't click
    // the button, so it has to be pressed again. This isn't needed after several frames: a finger stays down so long
    // only for buttons that work while they are held.
    const bool hasSlidAway = framesHeld == 1 && button && button->IsActiveInScene() &&
                             !button->Owner().Rectangle()->ScreenArea().Contains(place);
    Input::SetPressed(false);
    Frames(1);
    if (!hasSlidAway) return;
  }
}

// Presses the objects that the last step "pressing" has named, until the object `name` is shown.
void Player::PressUntil(std::string_view name) {
  for (int presses = 0; presses < MostPresses; ++presses) {
    const double earliest = Time::UnscaledNow() + SecondsBetweenPresses;
    std::optional<Vector2> place;  // where to press next
    const auto isDoneOrCanPress = [&] {
      if (Shown(name)) return true;
      if (Time::UnscaledNow() < earliest) return false;
      place = FirstReachable(_pressed);
      return place.has_value();
    };
    WaitUntil(isDoneOrCanPress, fmt::format("\"{}\", or something to press", name));
    if (!place) return;  // the object is shown
    ClickAt(*place);
  }
  FailStep("{} presses did not bring \"{}\"", MostPresses, name);
}

void Player::ClickAt(Vector2 screenPosition, int framesHeld) {
  Input::MovePointer(screenPosition);
  Input::SetPressed(true);
  Frames(framesHeld);
  Input::SetPressed(false);
  Frames(1);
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
  const float pixelsPerUnit = Screen::Extent().Y / Screen::DefaultSize.Y;  // 1 on a screen of the default height
  const Vector2 way = units * pixelsPerUnit;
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
    if (!first && HasName(object, name)) first = &object;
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
  Object& named = Wait(name);  // until it is shown
  std::vector<std::string_view> texts;
  ForShown(named, /*depth=*/0, [&](const Object& object, int) {
    if (!WordsOn(object).empty()) texts.push_back(WordsOn(object));
  });
  return fmt::format("{}", fmt::join(texts, " "));
}

std::string Player::Tree() {
  // The world has thousands of objects, so only its upper levels are listed. The interface is listed completely.
  constexpr int deepestOfWorld = 2;
  std::string tree;
  ForAllShown([&](const Object& object, int depth) {
    const bool isInWorld = !object.Rectangle();
    if (isInWorld && depth > deepestOfWorld) return;
    tree += fmt::format("{:{}}{}", "", 2 * depth, object.Name());
    if (!WordsOn(object).empty()) tree += fmt::format(" \"{}\"", WordsOn(object));
    tree += '\n';
  });
  return tree;
}

}  // namespace Engine
