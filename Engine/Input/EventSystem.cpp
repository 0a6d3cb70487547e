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

// How far a finger may move in a tap, as a share of the screen's shorter side. SlipRadius is for objects that can be
// tapped but not dragged, so that they also notice the tap of a hasty thumb. A finger rests as long as it stays within
// TapRadius.
constexpr float TapRadius = 0.02f, SlipRadius = 0.05f;
// When a finger has stayed in its place for this long, it is not going to swipe.
constexpr double RestSeconds = 0.1;

struct FingerState {
  PointerEvent Event;
  std::vector<Ref<Object>> Entered;  // the object under the finger, then its parents
  // The objects that get OnPress, OnPointerUp and OnPointerClick. They are found when the finger goes down.
  Ref<Object> Pressed, Released, Clicked;
  double PressTime = 0;  // when it went down
  bool IsDown = false;
  bool IsPressDue = false;  // true until OnPress is sent, or it is clear that it won't be
};

FingerState fingers[2];
std::vector<Raycaster*> raycasters;
std::vector<InputModule*> inputModules;
std::vector<PointerHit> scratchHits;  // always used anew; it only saves taking memory each time

// While an InputModule is disabled, all touches are switched off.
bool AreTouchesOff() {
  return !std::ranges::all_of(inputModules, &InputModule::IsActiveInScene);
}

// A Handler is an interface such as IDropHandler.
template <class Handler>
Handler* AsHandler(Component& component) {
  return component.IsActiveInScene() && !component.IsDestroyed() ? dynamic_cast<Handler*>(&component) : nullptr;
}

// An event goes to the nearest object that has a handler for it.
template <class Handler>
Object* NearestWith(Object* object) {
  for (; object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      if (AsHandler<Handler>(*component)) return object;
    }
  }
  return nullptr;
}

// A handler may add components, or destroy the object, so the loop uses an index.
template <class Handler>
void Send(Ref<Object> object, void (Handler::*callback)(PointerEvent&), PointerEvent& event) {
  for (std::size_t i = 0; object && i < object->Components().size(); ++i) {
    Component& component = *object->Components()[i];
    Handler* const handler = AsHandler<Handler>(component);
    if (handler) Guard([&] { (handler->*callback)(event); }, &component);
  }
}

// Notes what is under the finger now. An object counts as touched if anything inside it is.
void Hover(FingerState& finger, const PointerHit& hit) {
  PointerEvent& event = finger.Event;
  event.Hit = hit;
  for (const Ref<Object>& entered : finger.Entered) {
    const bool isStillTouched = entered && hit.Object && hit.Object->IsInside(*entered);
    if (entered && !isStillTouched) Send(entered, &IPointerExitHandler::OnPointerExit, event);
  }
  for (Object* object = hit.Object.Get(); object; object = object->Parent()) {
    const bool isNew = std::ranges::find(finger.Entered, object, &Ref<Object>::Get) == finger.Entered.end();
    if (isNew) Send(object, &IPointerEnterHandler::OnPointerEnter, event);
  }
  finger.Entered.clear();
  for (Object* object = hit.Object.Get(); object; object = object->Parent()) finger.Entered.emplace_back(object);
}

// Returns the topmost object under the finger.
Object* UpdateHit(FingerState& finger) {
  EventSystem::RaycastAll(finger.Event.Position, scratchHits);
  // Hover calls components, and these may look for hits themselves, which overwrites scratchHits.
  const PointerHit topmost = scratchHits.empty() ? PointerHit{} : scratchHits.front();
  Hover(finger, topmost);                // stores the hit in finger.Event.Hit
  return finger.Event.Hit.Object.Get();  // null if a component has just destroyed the object
}

bool IsWithin(float radius, const PointerEvent& event) {
  const float shorterSide = std::min(Screen::Extent().X, Screen::Extent().Y);
  return Distance(event.Position, event.PressPosition) < radius * shorterSide;
}

// Sends OnPress. A button gets it once for each touch: when the finger has rested on it, or at the end of a quick tap.
void SendPressOnce(FingerState& finger, Object* hit) {
  const bool isDue = finger.IsPressDue && !finger.Event.IsDragging;
  finger.IsPressDue = false;
  if (!isDue) return;
  const bool isOnSameObject = NearestWith<IPressHandler>(hit) == finger.Pressed.Get();
  if (isOnSameObject) Send(finger.Pressed, &IPressHandler::OnPress, finger.Event);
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

  // The topmost hit comes first. Of hits that are alike in everything else, this is the one that is drawn last.
  std::ranges::sort(hits, [](const PointerHit& a, const PointerHit& b) {
    if (a.IsInScene != b.IsInScene) return b.IsInScene;  // the interface covers the scene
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
  event.Delta = position - event.Position;
  event.Position = position;
  if (AreTouchesOff() || event.Delta == Vector2{}) return;

  const bool isMouse = number == 0;  // it also points at things while its button is up
  if (isMouse || finger.IsDown) UpdateHit(finger);
  if (!finger.IsDown) return;

  // A drag begins when the finger has moved too far for a tap, or at once if the object asks for that.
  const bool wasDragging = event.IsDragging;
  const bool canOnlyTap = finger.Clicked && !event.Dragged;
  const bool mayBeTap = event.UseDragThreshold && IsWithin(canOnlyTap ? SlipRadius : TapRadius, event);
  if (!wasDragging && mayBeTap) return;
  event.IsDragging = true;

  // As long as there is nothing to drag, each move looks again at the place where the finger went down. Something may
  // have covered a list there, such as the speech of a tutorial, and this touch may have closed it. The finger then
  // drags the list.
  const bool hasTarget = event.Dragged.Get() != nullptr;
  if (!hasTarget) event.Dragged = NearestWith<IDragHandler>(HitAt(event.PressPosition));
  if (!wasDragging || !hasTarget) Send(event.Dragged, &IDragHandler::OnBeginDrag, event);
  Send(event.Dragged, &IDragHandler::OnDrag, event);
}

// Called when a finger goes down. Notes which objects will get the events of this touch, even if the finger moves away
// from them.
void EventSystem::Press(int number) {
  if (AreTouchesOff()) return;
  FingerState& finger = fingers[number];
  PointerEvent& event = finger.Event;
  event.PressPosition = event.Position;
  event.Delta = {};
  event.UseDragThreshold = true;
  finger.IsDown = finger.IsPressDue = true;
  finger.PressTime = Time::UnscaledNow();

  Object* const hit = UpdateHit(finger);
  // `Pressed` gets OnPress only when the finger has rested for a moment, because it may be going to swipe. Until then,
  // IsPressDue is true.
  finger.Pressed = NearestWith<IPressHandler>(hit);
  finger.Released = NearestWith<IPointerUpHandler>(hit);
  finger.Clicked = NearestWith<IPointerClickHandler>(hit);
  event.Dragged = NearestWith<IDragHandler>(hit);

  // A touch outside of the text field that is being typed into ends the typing.
  const auto* const focus = dynamic_cast<Component*>(IKeyboardFocus::Current());
  const bool isInFocus = focus && hit && hit->IsInside(focus->Owner());
  if (focus && !isInFocus) IKeyboardFocus::Give(nullptr);

  // The end of the typing may have destroyed the object. event.Hit.Object is null then, but `hit` isn't.
  Send(NearestWith<IPointerDownHandler>(event.Hit.Object.Get()), &IPointerDownHandler::OnPointerDown, event);
  Send(event.Dragged, &IDragHandler::OnPotentialDrag, event);
}

// Called when a finger is lifted, or lost, which means that the window can't follow it any more. If it was lost, or if
// touches have been switched off meanwhile, the touch has no effect: nothing is pressed, clicked or dropped.
void EventSystem::Release(int number, bool isLost) {
  FingerState& finger = fingers[number];
  PointerEvent& event = finger.Event;
  if (!finger.IsDown) return;
  finger.IsDown = false;
  event.Delta = {};
  if (isLost) Hover(finger, {});  // it is on nothing any more

  const bool hasEffect = !isLost && !AreTouchesOff();
  const Ref<Object> hit = hasEffect ? UpdateHit(finger) : nullptr;
  // `Released` and `Clicked` are the objects on which the finger has gone down. It clicks only if it is still there.
  const bool isClick = NearestWith<IPointerClickHandler>(hit.Get()) == finger.Clicked.Get();
  // A button gets OnPress when the finger has rested on it for a moment. A quick tap ends before that, so it is sent
  // now.
  if (hasEffect) SendPressOnce(finger, hit.Get());
  Send(finger.Released, &IPointerUpHandler::OnPointerUp, event);
  if (isClick) {
    const auto callback = event.IsDragging ? &IPointerClickHandler::OnDragClick : &IPointerClickHandler::OnPointerClick;
    Send(finger.Clicked, callback, event);
  }
  if (event.IsDragging && event.Dragged) {
    Send(NearestWith<IDropHandler>(hit.Get()), &IDropHandler::OnDrop, event);
    Send(event.Dragged, &IDragHandler::OnEndDrag, event);
  }
  event.IsDragging = false;
  event.Dragged = nullptr;

  const bool isMouse = number == 0;  // it stays on the screen when its button is up, but a finger doesn't
  if (!isMouse) Hover(finger, {});
}

// Sends OnPress for fingers that have been resting on something for a moment.
void EventSystem::Rest() {
  for (FingerState& finger : fingers) {
    const bool isDue = finger.IsDown && finger.IsPressDue && Time::UnscaledNow() >= finger.PressTime + RestSeconds;
    const bool rests = IsWithin(TapRadius, finger.Event);  // otherwise, it may have begun to swipe
    if (isDue && rests && !AreTouchesOff()) SendPressOnce(finger, UpdateHit(finger));
  }
}

void EventSystem::Scroll(Vector2 notches) {
  if (AreTouchesOff()) return;
  PointerEvent& event = fingers[0].Event;  // the first finger is the mouse
  event.Scroll = notches;
  Send(NearestWith<IScrollHandler>(UpdateHit(fingers[0])), &IScrollHandler::OnScroll, event);
  event.Scroll = {};  // other events of this finger have none
}

// Forgets all touches, for a new run of the game.
void EventSystem::Reset() {
  for (FingerState& finger : fingers) finger = {};
  fingers[1].Event.Finger = 1;
}

}  // namespace Engine
