#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"

// Booleans that several parts of the program raise independently. Each adds a flag of its own to a combining one for as
// long as its reason holds:
//
//   ConstFlag _blocks{true};
//   feedback.GlobalWidgetsFlag.AddUniqueFlag(_blocks);   // ... RemoveFlag(_blocks), or just let it be destroyed
namespace Zendrik::Shared {

class CompositeFlag;

// One that is destroyed leaves the flags that it was added to.
class IFlag {
 public:
  IFlag(const IFlag&) = delete;
  IFlag& operator=(const IFlag&) = delete;
  virtual ~IFlag();

  bool Value() const { return _value; }
  Framework::Event<> ValueChanged;

 protected:
  explicit IFlag(bool value) : _value(value) {}
  void Set(bool value);

 private:
  friend class CompositeFlag;

  bool _value;
  std::vector<CompositeFlag*> _parents;
};
using IChangeableFlag = IFlag;

struct ConstFlag : IFlag {
  explicit ConstFlag(bool value) : IFlag(value) {}
};

struct SetFlag : IFlag {
  explicit SetFlag(bool value) : IFlag(value) {}
  void SetValue(bool value) { Set(value); }
};

// Without children it has its default value.
class CompositeFlag : public IFlag {
 public:
  ~CompositeFlag() override { Clear(); }

  void AddFlag(IFlag& flag);
  // False when it is a child already.
  bool AddUniqueFlag(IFlag& flag);
  // Its first occurrence; false without one.
  bool RemoveFlag(IFlag& flag);
  // Forgets the children and has its default value again; nobody is told.
  void Clear();
  std::size_t Count() const { return _children.size(); }

 protected:
  struct Child {
    IFlag* Flag;
    Framework::Subscription Changed;
  };

  explicit CompositeFlag(bool defaultValue) : IFlag(defaultValue), _defaultValue(defaultValue) {}
  // Of at least one.
  virtual bool RecalculateValue(const std::vector<Child>& children) const = 0;

 private:
  void Recalculate();

  bool _defaultValue;
  std::vector<Child> _children;
};

class AndFlag : public CompositeFlag {
 public:
  explicit AndFlag(bool defaultValue) : CompositeFlag(defaultValue) {}

 private:
  bool RecalculateValue(const std::vector<Child>& children) const override;
};

class OrFlag : public CompositeFlag {
 public:
  explicit OrFlag(bool defaultValue) : CompositeFlag(defaultValue) {}

 private:
  bool RecalculateValue(const std::vector<Child>& children) const override;
};

// Of its first child.
class NotFlag : public CompositeFlag {
 public:
  explicit NotFlag(bool defaultValue) : CompositeFlag(defaultValue) {}

 private:
  bool RecalculateValue(const std::vector<Child>& children) const override { return !children.front().Flag->Value(); }
};

}  // namespace Zendrik::Shared
