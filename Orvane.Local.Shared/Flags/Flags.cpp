/*
 * Carries a change of one flag up to the flags that depend on it. Set raises ValueChanged, on
 * which each parent runs Recalculate and so its own Set, until a value stays the same. Parent and
 * child know each other, through _children and _parents, so either may be destroyed first.
 */
#include "Orvane.Local.Shared/Flags/Flags.h"

#include <algorithm>

namespace Zendrik::Shared {

// RemoveFlag takes the parent out of _parents each time.
IFlag::~IFlag() {
  while (!_parents.empty()) _parents.back()->RemoveFlag(*this);
}

void IFlag::Set(bool value) {
  if (_value == value) return;
  _value = value;
  ValueChanged.Raise();
}

void CompositeFlag::AddFlag(IFlag& flag) {
  _children.push_back({&flag, flag.ValueChanged.Listen(Framework::On<&CompositeFlag::Recalculate>(this))});
  flag._parents.push_back(this);
  Recalculate();
}

bool CompositeFlag::AddUniqueFlag(IFlag& flag) {
  if (std::ranges::find(_children, &flag, &Child::Flag) != _children.end()) return false;
  AddFlag(flag);
  return true;
}

bool CompositeFlag::RemoveFlag(IFlag& flag) {
  const auto child = std::ranges::find(_children, &flag, &Child::Flag);
  if (child == _children.end()) return false;
  _children.erase(child);
  flag._parents.erase(std::ranges::find(flag._parents, this));
  Recalculate();
  return true;
}

void CompositeFlag::Clear() {
  // A child that was added twice loses both entries at once, and the second pass finds none.
  for (const Child& child : _children) std::erase(child.Flag->_parents, this);
  _children.clear();
  _value = _defaultValue;  // not by Set, because nobody is to be told
}

// Without the check for children, NotFlag would read the front of an empty vector.
void CompositeFlag::Recalculate() {
  Set(_children.empty() ? _defaultValue : RecalculateValue(_children));
}

bool AndFlag::RecalculateValue(const std::vector<Child>& children) const {
  return std::ranges::all_of(children, [](const Child& child) { return child.Flag->Value(); });
}

bool OrFlag::RecalculateValue(const std::vector<Child>& children) const {
  return std::ranges::any_of(children, [](const Child& child) { return child.Flag->Value(); });
}

}  // namespace Zendrik::Shared
