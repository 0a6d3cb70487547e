#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Log/Log.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

// A few authored looks, switched by one number. An element holds a snapshot of its target for each state, and a group
// switches several at once, or simply shows one object for each state:
//
//   "StateGroup": ["#Locked", "#Ready"]
//   "StateGroup": { "Shows": ["#Locked", "#Ready"], "Elements": ["#Frame"] }
//   "StateGraphicColor": ["Grey", "Gold"]
//
// The kinds of elements are in StateKinds.h.
namespace DataBinding {

class StateElementBase : public Engine::Component {
 public:
  int State() const { return _state; }
  // Kept within the states that there are, and applied even where it is the present one.
  virtual void SetState(int state) = 0;
  // An unknown name changes nothing.
  virtual void SetState(std::string_view stateName) = 0;
  virtual int MaxState() const = 0;
  virtual std::string StateName() const = 0;
  virtual bool IsStatesExists() const = 0;
  // -1 when there is none.
  virtual int GetStateIndex(std::string_view stateName) const = 0;
  // Shows a state without recording it, or stores the present look as that state.
  virtual void ApplyStateToTarget(int index) = 0;
  virtual void ApplyStateToTarget(std::string_view stateName) = 0;
  virtual void TakeTargetToState(int index) = 0;
  virtual void TakeTargetToState(std::string_view stateName) = 0;

  // Only for another state than before.
  Framework::Event<int> StateChanged;

  static void DeclareFields(Framework::Fields<StateElementBase> fields);

 protected:
  int Clamp(int state) const { return std::clamp(state, 0, MaxState()); }
  void Record(int state);

 private:
  int _state = 0;
};

// What all elements do with their list of snapshots.
class SnapshotElement : public StateElementBase {
 public:
  // Throws without any snapshot.
  void SetState(int state) override;
  void SetState(std::string_view stateName) override;
  int MaxState() const override { return std::max(Count() - 1, 0); }
  std::string StateName() const override { return Count() > 0 ? NameAt(Clamp(State())) : ""; }
  bool IsStatesExists() const override { return Count() > 0; }
  int GetStateIndex(std::string_view stateName) const override;
  // These throw for a name, the last two also for an index, that no snapshot has.
  void ApplyStateToTarget(int index) override { Apply(Checked(Clamp(index))); }
  void ApplyStateToTarget(std::string_view stateName) override { Apply(Checked(GetStateIndex(stateName))); }
  void TakeTargetToState(int index) override { Take(Checked(index)); }
  void TakeTargetToState(std::string_view stateName) override { Take(Checked(GetStateIndex(stateName))); }

 protected:
  std::size_t Checked(int index) const;

 private:
  virtual int Count() const = 0;
  virtual const std::string& NameAt(int index) const = 0;
  virtual void Apply(std::size_t index) = 0;
  virtual void Take(std::size_t index) = 0;
};

// A snapshot has the operations Apply(target) and Take(target). Its first field may be written bare.
struct StateInfo {
  std::string Name;

  static constexpr Framework::Members<&StateInfo::Name> DeclareFields{};
};

template <class TTarget, class TStateInfo>
class StateElement : public SnapshotElement {
 public:
  std::vector<TStateInfo> States;

  // Unless content names one, it is on the element's object; null when there is none.
  TTarget* Target() {
    if (!_target) _target = FindTarget();
    return _target.Get();
  }
  void SetTarget(TTarget* target) { _target = target; }
  TStateInfo& Current() { return States[Checked(State())]; }
  // Null when there is none.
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
    return static_cast<const Engine::Entity*>(found) == this ? nullptr : found;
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

class StateGroup : public StateElementBase {
 public:
  // The object of each state, which may be none; from the group's creation on only the present state's is active. Their
  // names are names of states.
  std::vector<Ref<Engine::Object>> Shows;
  std::vector<Ref<StateElementBase>> Elements;

  void SetState(int state) override;
  // Each element takes its state of that name; the group's own changes only for the name of an object that it shows.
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

// Takes state 0 on a long screen, 2 on a tablet's and 1 on any other.
class StateGroupIphoneX : public StateGroup {
 public:
  void OnStarted() override;
};

enum class DeviceType { Unknown, Handheld, Console, Desktop };

// Takes state 1 on a long handheld, 2 on any other handheld and 0 elsewhere.
class StateGroupPlatformDependency : public StateGroup {
 public:
  DeviceType CurrentDeviceType = DeviceType::Unknown;

  void UpdateState();

  void OnCreated() override { UpdateState(); }
  static constexpr Framework::MembersAfter<StateGroup, &StateGroupPlatformDependency::CurrentDeviceType>
      DeclareFields{};
};

// By the screen's width over its height.
bool IsLongScreen();
bool IsTabletScreen();

}  // namespace DataBinding
