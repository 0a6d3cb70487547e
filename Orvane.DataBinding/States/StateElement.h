#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Log/Log.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

// A JSON file can describe several looks of an object. Code switches between them by a number, the state. Here, a
// locked card has state 0, and a card that is ready has state 1:
//
//   "StateGraphicColor": ["Grey", "Gold"]      its colour in each state
//   "StateGroup": ["#Locked", "#Ready"]        the child that is shown in each state
//   "StateGroup": { "Shows": ["#Locked", "#Ready"], "Elements": ["#Frame"] }
//
// The first line is an element. For each state, it has a snapshot: the values that its target (usually the widget on
// the same object) gets. StateKinds.h lists the elements. A group shows one object for each state, and can also pass
// the state on to the elements of other objects, here those of "Frame".
namespace DataBinding {

// An element changes how one thing looks in each state of an object, and a group switches several elements at once.
class StateElementBase : public Engine::Component {
 public:
  int State() const { return _state; }
  // Shows the state even if it is the present one. A number out of range gives the first or last state.
  virtual void SetState(int state) = 0;
  // Does nothing if there is no state of this name.
  virtual void SetState(std::string_view stateName) = 0;
  virtual int MaxState() const = 0;
  virtual std::string StateName() const = 0;
  virtual bool IsStatesExists() const = 0;
  // Returns -1 if there is no state with this name.
  virtual int GetStateIndex(std::string_view stateName) const = 0;
  // ApplyStateToTarget shows how a state looks, without switching to it. TakeTargetToState does the reverse: it stores
  // how the target looks now as the look of this state.
  virtual void ApplyStateToTarget(int index) = 0;
  virtual void ApplyStateToTarget(std::string_view stateName) = 0;
  virtual void TakeTargetToState(int index) = 0;
  virtual void TakeTargetToState(std::string_view stateName) = 0;

  Framework::Event<int> StateChanged;

  static void DeclareFields(Framework::Fields<StateElementBase> fields);

 protected:
  int Clamp(int state) const { return std::clamp(state, 0, MaxState()); }
  void Record(int state);

 private:
  int _state = 0;
};

// The base of all elements. For each state, an element has a snapshot: the values that its target gets.
class SnapshotElement : public StateElementBase {
 public:
  // Throws an IndexError if the element has no snapshots.
  void SetState(int state) override;
  void SetState(std::string_view stateName) override;
  int MaxState() const override { return std::max(Count() - 1, 0); }
  std::string StateName() const override { return Count() > 0 ? NameAt(Clamp(State())) : ""; }
  bool IsStatesExists() const override { return Count() > 0; }
  int GetStateIndex(std::string_view stateName) const override;
  // If the number is too small or too large, the first function uses the first or last state. The other functions throw
  // an IndexError if there is no such state.
  void ApplyStateToTarget(int index) override { Apply(Checked(Clamp(index))); }
  void ApplyStateToTarget(std::string_view stateName) override { Apply(Checked(GetStateIndex(stateName))); }
  void TakeTargetToState(int index) override { Take(Checked(index)); }
  void TakeTargetToState(std::string_view stateName) override { Take(Checked(GetStateIndex(stateName))); }

 protected:
  // Throws an IndexError if no snapshot has this index.
  std::size_t Checked(int index) const;

 private:
  virtual int Count() const = 0;
  virtual const std::string& NameAt(int index) const = 0;
  virtual void Apply(std::size_t index) = 0;
  virtual void Take(std::size_t index) = 0;
};

// A snapshot says how something looks in one state, for example which sprite an image shows. Each kind of snapshot has
// a function Apply, which lets the image look like this, and a function Take, which stores how the image looks now.
struct StateInfo {
  std::string Name;

  static constexpr Framework::Members<&StateInfo::Name> DeclareFields{};
};

// The base of elements that change a TTarget, such as an image. `States` says how the TTarget looks in each state.
template <class TTarget, class TStateInfo>
class StateElement : public SnapshotElement {
 public:
  std::vector<TStateInfo> States;

  // The TTarget that the JSON file names under "Widget" or, if it names none, the one on the element's own object.
  TTarget* Target() {
    if (!_target) _target = FindTarget();
    return _target.Get();
  }
  void SetTarget(TTarget* target) { _target = target; }
  TStateInfo& Current() { return States[Checked(State())]; }
  TStateInfo* GetState(std::string_view stateName) {
    const int index = GetStateIndex(stateName);
    return index < 0 ? nullptr : &States[Checked(index)];
  }

  using SnapshotElement::ApplyStateToTarget;
  using SnapshotElement::TakeTargetToState;
  void ApplyStateToTarget(std::string_view stateName, TTarget& target) {
    States[Checked(GetStateIndex(stateName))].Apply(target);
  }
  void TakeTargetToState(std::string_view stateName, TTarget& target) {
    States[Checked(GetStateIndex(stateName))].Take(target);
  }

  static void DeclareFields(Framework::Fields<StateElement> fields) {
    fields("States", &StateElement::States);
    fields("Widget", &StateElement::_target);
    StateElementBase::DeclareFields(fields);
  }

 private:
  TTarget* FindTarget() {
    TTarget* const found = PartOf<TTarget>(Owner());
    // An element that can change any component may find itself here, because it is a component too. That doesn't count.
    const bool isThis = static_cast<const Engine::Entity*>(found) == this;
    return isThis ? nullptr : found;
  }
  int Count() const final { return static_cast<int>(States.size()); }
  const std::string& NameAt(int index) const final { return States[Checked(index)].Name; }
  void Apply(std::size_t index) final {
    if (TTarget* target = Target()) States[index].Apply(*target);
  }
  void Take(std::size_t index) final {
    if (TTarget* target = Target()) States[index].Take(*target);
  }

  Ref<TTarget> _target;
};

// Shows another object in each state, such as a lock or a gift, and switches other elements to the same state.
class StateGroup : public StateElementBase {
 public:
  // The object that is shown in each state. A state may have none. The objects' names are also the names of the states.
  std::vector<Ref<Engine::Object>> Shows;
  std::vector<Ref<StateElementBase>> Elements;

  void SetState(int state) override;
  // Each element of the group that has a state of this name switches to it. The group's own state changes only if one
  // of the objects in `Shows` has this name.
  void SetState(std::string_view stateName) override;
  int MaxState() const override;
  std::string StateName() const override;
  bool IsStatesExists() const override;
  int GetStateIndex(std::string_view stateName) const override;
  void ApplyStateToTarget(int index) override;
  void ApplyStateToTarget(std::string_view stateName) override;
  void TakeTargetToState(int index) override;
  void TakeTargetToState(std::string_view stateName) override;

  void OnCreated() override { Show(State()); }
  static void DeclareFields(Framework::Fields<StateGroup> fields);

 private:
  void ForElements(Framework::FunctionRef<void(StateElementBase&)> call) const;
  void Show(int state);
};

// Chooses its state by the shape of the screen: 0 on a long screen, 2 on a tablet, and 1 on any other screen.
class StateGroupIphoneX : public StateGroup {
 public:
  void OnStarted() override;
};

enum class DeviceType { Unknown, Handheld, Console, Desktop };

// A group that chooses its state by CurrentDeviceType, which the JSON file has to give: for Handheld, 1 on a long
// screen and 2 on any other, and for all other types 0.
class StateGroupPlatformDependency : public StateGroup {
 public:
  DeviceType CurrentDeviceType = DeviceType::Unknown;

  void UpdateState();

  void OnCreated() override { UpdateState(); }
  static constexpr Framework::MembersAfter<StateGroup, &StateGroupPlatformDependency::CurrentDeviceType>
      DeclareFields{};
};

// Both functions divide the screen's width by its height. A screen with more than 1.8 is long, and one with 1.3 to 1.4
// is a tablet's. So if the screen is held upright, both functions return false.
bool IsLongScreen();
bool IsTabletScreen();

}  // namespace DataBinding
