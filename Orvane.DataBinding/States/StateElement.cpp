#include "Orvane.DataBinding/States/StateElement.h"

#include "Engine/Application/Screen.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<StateGroup, StateGroupIphoneX, StateGroupPlatformDependency> classes;

float ScreenRatio() {
  return Engine::Screen::Extent().X / Engine::Screen::Extent().Y;
}

}  // namespace

void StateElementBase::DeclareFields(Framework::Fields<StateElementBase> fields) {
  fields("State", &StateElementBase::_state);
}

void StateElementBase::Record(int state) {
  if (_state == state) return;
  _state = state;
  StateChanged.Raise(state);
}

void SnapshotElement::SetState(int state) {
  ApplyStateToTarget(state);
  Record(Clamp(state));
}

void SnapshotElement::SetState(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) SetState(index);
}

int SnapshotElement::GetStateIndex(std::string_view stateName) const {
  for (int i = 0; i < Count(); ++i) {
    if (NameAt(i) == stateName) return i;
  }
  return -1;
}

std::size_t SnapshotElement::Checked(int index) const {
  if (index < 0 || index >= Count()) throw Framework::IndexError();
  return static_cast<std::size_t>(index);
}

void StateGroup::DeclareFields(Framework::Fields<StateGroup> fields) {
  fields("Shows", &StateGroup::Shows);
  fields("Elements", &StateGroup::Elements);
  StateElementBase::DeclareFields(fields);
}

// Calls `call` for everything that gets the same state as this group. Each entry of `Elements` stands for an object:
// - If it refers to another group there, only that group is meant, which passes the state on to its own elements.
// - Otherwise, all SnapshotElements on the object are meant. A group that lists itself means those on its own object.
void StateGroup::ForElements(Framework::FunctionRef<void(StateElementBase&)> call) const {
  for (const Ref<StateElementBase>& element : Elements) {
    if (!element) continue;
    const bool isOtherGroup = dynamic_cast<StateGroup*>(element.Get()) && element != this;
    if (isOtherGroup) {
      call(*element);
    } else {
      for (SnapshotElement* each : element->Owner().FindAll<SnapshotElement>()) call(*each);  // these aren't groups
    }
  }
}

void StateGroup::Show(int state) {
  const bool hasObject = state >= 0 && std::cmp_less(state, Shows.size());
  const Ref<Engine::Object> shown = hasObject ? Shows[static_cast<std::size_t>(state)] : nullptr;
  // The same object may be shown in several states. So hide only the objects that aren't shown in this state.
  for (const Ref<Engine::Object>& object : Shows) {
    if (object && object != shown) object->SetActive(false);
  }
  if (shown) shown->SetActive(true);
}

void StateGroup::SetState(int state) {
  state = Clamp(state);
  Show(state);
  ForElements([&](StateElementBase& element) { element.SetState(state); });
  Record(state);
}

void StateGroup::SetState(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) SetState(index);
  ForElements([&](StateElementBase& element) { element.SetState(stateName); });
}

int StateGroup::MaxState() const {
  int maxState = std::max(static_cast<int>(Shows.size()) - 1, 0);
  ForElements([&](StateElementBase& element) { maxState = std::max(maxState, element.MaxState()); });
  return maxState;
}

// `Shows` lists the object that is shown in each state, whose name is also the name of the state. `Elements` lists what
// else changes with the state, such as the colour of an image. If the state shows no object, the element at the same
// place of `Elements` gives the name. If there is none, the name is empty.
std::string StateGroup::StateName() const {
  const auto state = static_cast<std::size_t>(State());
  if (state < Shows.size() && Shows[state]) return Shows[state]->Name();

  const bool hasElement = state < Elements.size() && Elements[state] && Elements[state] != this;
  return hasElement ? Elements[state]->StateName() : "";
}

bool StateGroup::IsStatesExists() const {
  bool haveAllStates = true;
  ForElements([&](StateElementBase& element) { haveAllStates = haveAllStates && element.IsStatesExists(); });
  return haveAllStates;
}

int StateGroup::GetStateIndex(std::string_view stateName) const {
  const auto found =
      std::ranges::find_if(Shows, [&](const auto& object) { return object && object->Name() == stateName; });
  return found == Shows.end() ? -1 : static_cast<int>(found - Shows.begin());
}

void StateGroup::ApplyStateToTarget(int index) {
  Show(Clamp(index));
  ForElements([&](StateElementBase& element) { element.ApplyStateToTarget(index); });
}

void StateGroup::ApplyStateToTarget(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) Show(index);
  ForElements([&](StateElementBase& element) { element.ApplyStateToTarget(stateName); });
}

void StateGroup::TakeTargetToState(int index) {
  ForElements([&](StateElementBase& element) { element.TakeTargetToState(index); });
}

void StateGroup::TakeTargetToState(std::string_view stateName) {
  ForElements([&](StateElementBase& element) { element.TakeTargetToState(stateName); });
}

void StateGroupIphoneX::OnStarted() {
  constexpr int longScreen = 0, otherScreen = 1, tablet = 2;
  if (IsTabletScreen()) {
    SetState(tablet);
  } else {
    SetState(IsLongScreen() ? longScreen : otherScreen);
  }
}

void StateGroupPlatformDependency::UpdateState() {
  constexpr int otherDevice = 0, longHandheld = 1, otherHandheld = 2;
  if (CurrentDeviceType == DeviceType::Handheld) {
    SetState(IsLongScreen() ? longHandheld : otherHandheld);
  } else {
    SetState(otherDevice);
  }
}

bool IsLongScreen() {
  return ScreenRatio() > 1.8f;
}

bool IsTabletScreen() {
  return ScreenRatio() > 1.3f && ScreenRatio() < 1.4f;
}

}  // namespace DataBinding
