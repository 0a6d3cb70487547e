#include "Engine/Input/EventSystem.h"

#include <algorithm>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/Time.h"
#include "Engine/Input/Keyboard.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Objects/Layers.h"

namespace Engine {
namespace {

const Register<InputModule> classes;

// How far a finger may move in a tap: a share of the screen's shorter side. Where only a tap can be meant, a hasty
// thumb may slip.
constexpr float TapRadius = 0.02f, SlipRadius = 0.05f;
// A finger that has stayed for so long doesn't begin a swipe.
constexpr double RestSeconds = 0.1;

struct FingerState {
  PointerEvent Event;
  std::vector<Ref<Object>> Entered;  // the hit object first, then its ancestors
  Ref<Object> Pressed;               // who gets the press
  Ref<Object> Released, Clicked;     // who gets its end
  double PressTime = 0;
  bool IsDown = false, IsPressDue = false;
};

FingerState fingers[2];
std::vector<Raycaster*> raycasters;
std::vector<InputModule*> inputModules;
std::vector<PointerHit> scratchHits;

bool IsSilenced() {
  return !std::ranges::all_of(inputModules, &InputModule::IsActiveInScene);
}

template <class Handler>
Handler* AsHandler(Component& component) {
  return component.IsActiveInScene() && !component.IsDestroyed() ? dynamic_cast<Handler*>(&component) : nullptr;
}

template <class Handler>
Object* NearestWith(Object* object) {
  for (; object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      if (AsHandler<Handler>(*component)) return object;
    }
  }
  return nullptr;
}

template <class Handler>
void Send(Ref<Object> object, void (Handler::*callback)(PointerEvent&), PointerEvent& event) {
  for (std::size_t i = 0; object && i < object->Components().size(); ++i) {
    Component& component = *object->Components()[i];
    if (Handler* handler = AsHandler<Handler>(component)) Guard([&] { (handler->*callback)(event); }, &component);
  }
}

// Makes the hit the one under the finger.
void Hover(FingerState& finger, const PointerHit& hit) {
  PointerEvent& event = finger.Event;
  event.Hit = hit;
  for (const Ref<Object>& entered : finger.Entered) {
    if (entered && !(hit.Object && hit.Object->IsInside(*entered))) {
      Send(entered, &IPointerExitHandler::OnPointerExit, event);
    }
  }
  for (Object* object = hit.Object.Get(); object; object = object->Parent()) {
    if (std::ranges::find(finger.Entered, object, &Ref<Object>::Get) == finger.Entered.end()) {
      Send(object, &IPointerEnterHandler::OnPointerEnter, event);
    }
  }
  finger.Entered.clear();
  for (Object* object = hit.Object.Get(); object; object = object->Parent()) finger.Entered.emplace_back(object);
}

Object* Aim(FingerState& finger) {
  EventSystem::RaycastAll(finger.Event.Position, scratchHits);
  Hover(finger, scratchHits.empty() ? PointerHit{} : PointerHit(scratchHits.front()));
  return finger.Event.Hit.Object.Get();
}

bool IsBeyondTap(const FingerState& finger) {
  const bool canOnlyTap = finger.Clicked && !finger.Pressed && !finger.Event.Dragged;
  const float radius = (canOnlyTap ? SlipRadius : TapRadius) * std::min(Screen::Extent().X, Screen::Extent().Y);
  return Distance(finger.Event.Position, finger.Event.PressPosition) >= radius;
}

void TellPress(FingerState& finger, Object* hit) {
  if (!std::exchange(finger.IsPressDue, false) || finger.Event.IsDragging) return;
  if (NearestWith<IPressHandler>(hit) == finger.Pressed.Get()) {
    Send(finger.Pressed, &IPressHandler::OnPress, finger.Event);
  }
}

}  // namespace

void Raycaster::OnEnabled() {
  raycasters.push_back(this);
}

void Raycaster::OnDisabled() {
  std::erase(raycasters, this);
}

void InputModule::OnCreated() {
  inputModules.push_back(this);
}

void InputModule::OnDestroyed() {
  std::erase(inputModules, this);
}

void EventSystem::RaycastAll(Vector2 screenPosition, std::vector<PointerHit>& hits) {
  hits.clear();
  for (Raycaster* raycaster : raycasters) {
    if (!raycaster->IsDestroyed()) Guard([&] { raycaster->Raycast(screenPosition, hits); }, raycaster);
  }
  std::erase_if(hits, [](const PointerHit& hit) { return !hit.Object; });
  std::ranges::sort(hits, [](const PointerHit& a, const PointerHit& b) {
    if (a.IsInScene != b.IsInScene) return b.IsInScene;
    if (a.Distance != b.Distance) return a.Distance < b.Distance;
    if (a.SortingOrder != b.SortingOrder) return a.SortingOrder > b.SortingOrder;
    return ComesBefore(*b.Object, *a.Object);
  });
}

Object* EventSystem::HitAt(Vector2 screenPosition) {
  RaycastAll(screenPosition, scratchHits);
  return scratchHits.empty() ? nullptr : scratchHits.front().Object.Get();
}

bool EventSystem::IsOverInterface(Vector2 screenPosition) {
  RaycastAll(screenPosition, scratchHits);
  const int ignored = LayerNumber("Ignore Raycast");
  return std::ranges::any_of(scratchHits, [=](const PointerHit& hit) { return hit.Object->Layer() != ignored; });
}

void EventSystem::Move(int number, Vector2 position) {
  FingerState& finger = fingers[number];
  PointerEvent& event = finger.Event;
  event.Delta = position - std::exchange(event.Position, position);
  if (IsSilenced() || event.Delta == Vector2{}) return;
  if (number == 0 || finger.IsDown) Aim(finger);
  if (!finger.IsDown) return;
  if (!event.IsDragging && event.UseDragThreshold && !IsBeyondTap(finger)) return;
  bool begins = !std::exchange(event.IsDragging, true);
  if (!event.Dragged) {
    // What lay over a list may go at this very touch.
    event.Dragged = NearestWith<IDragHandler>(HitAt(event.PressPosition));
    begins = true;
  }
  if (begins) Send(event.Dragged, &IDragHandler::OnBeginDrag, event);
  Send(event.Dragged, &IDragHandler::OnDrag, event);
}

void EventSystem::Press(int number) {
  if (IsSilenced()) return;
  FingerState& finger = fingers[number];
  PointerEvent& event = finger.Event;
  event.PressPosition = event.Position;
  event.Delta = {};
  event.UseDragThreshold = true;
  finger.IsDown = finger.IsPressDue = true;
  finger.PressTime = Time::UnscaledNow();
  Object* const hit = Aim(finger);
  finger.Pressed = NearestWith<IPressHandler>(hit);
  finger.Released = NearestWith<IPointerUpHandler>(hit);
  finger.Clicked = NearestWith<IPointerClickHandler>(hit);
  event.Dragged = NearestWith<IDragHandler>(hit);

  const auto* focus = dynamic_cast<Component*>(IKeyboardFocus::Current());
  if (focus && !(hit && hit->IsInside(focus->Owner()))) IKeyboardFocus::Give(nullptr);
  Send(NearestWith<IPointerDownHandler>(event.Hit.Object.Get()), &IPointerDownHandler::OnPointerDown, event);
  Send(event.Dragged, &IDragHandler::OnPotentialDrag, event);
}

// A press that has begun is ended even when the input has been switched off since, but it brings nothing about. Nor
// does that of a lost finger, which first leaves all that it is on.
void EventSystem::Release(int number, bool isLost) {
  FingerState& finger = fingers[number];
  PointerEvent& event = finger.Event;
  if (!std::exchange(finger.IsDown, false)) return;
  event.Delta = {};
  if (isLost) Hover(finger, {});
  const bool isVoid = isLost || IsSilenced();
  const Ref<Object> hit = isVoid ? nullptr : Aim(finger);
  const bool isClick = NearestWith<IPointerClickHandler>(hit.Get()) == finger.Clicked.Get();
  if (!isVoid) TellPress(finger, hit.Get());
  Send(finger.Released, &IPointerUpHandler::OnPointerUp, event);
  if (isClick) {
    Send(finger.Clicked, event.IsDragging ? &IPointerClickHandler::OnDragClick : &IPointerClickHandler::OnPointerClick,
         event);
  }
  if (event.IsDragging && event.Dragged) {
    Send(NearestWith<IDropHandler>(hit.Get()), &IDropHandler::OnDrop, event);
    Send(event.Dragged, &IDragHandler::OnEndDrag, event);
  }
  event.IsDragging = false;
  event.Dragged = nullptr;
  if (number != 0) Hover(finger, {});  // only the mouse stays on the screen
}

void EventSystem::Rest() {
  for (FingerState& finger : fingers) {
    const bool isDue = finger.IsDown && finger.IsPressDue && Time::UnscaledNow() >= finger.PressTime + RestSeconds;
    if (isDue && !IsSilenced()) TellPress(finger, Aim(finger));
  }
}

void EventSystem::Scroll(Vector2 notches) {
  if (IsSilenced()) return;
  PointerEvent& event = fingers[0].Event;
  event.Scroll = notches;
  Send(NearestWith<IScrollHandler>(Aim(fingers[0])), &IScrollHandler::OnScroll, event);
  event.Scroll = {};
}

void EventSystem::Reset() {
  for (FingerState& finger : fingers) finger = {};
  fingers[1].Event.Finger = 1;
}

}  // namespace Engine
