#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"

// Flags let several parts of the program decide together on one bool, without knowing of each other. For example, no
// widget comes up on the screen while anybody holds them back. Whoever does so adds a flag of their own to an OrFlag:
//
//   ConstFlag _holdsBack{true};
//   feedback.GlobalWidgetsFlag.AddUniqueFlag(_holdsBack);  // no widget comes up
//   feedback.GlobalWidgetsFlag.RemoveFlag(_holdsBack);     // they may come again, unless others still hold them back
//
// A flag that is destroyed is removed from all flags that it was added to.
namespace Zendrik::Shared {

class CompositeFlag;

// A bool that tells when it has changed.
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

// The base class of flags whose value depends on others, the children. A flag without children has the default value.
class CompositeFlag : public IFlag {
 public:
  ~CompositeFlag() override { Clear(); }

  void AddFlag(IFlag& flag);
  // If the flag is a child already, this changes nothing and returns false, while AddFlag would add it a second time.
  bool AddUniqueFlag(IFlag& flag);
  // Returns false if the flag isn't a child. If it was added twice, it remains a child once.
  bool RemoveFlag(IFlag& flag);
  // The flag gets its default value again, but ValueChanged isn't raised.
  void Clear();
  std::size_t Count() const { return _children.size(); }

 protected:
  struct Child {
    IFlag* Flag;
    Framework::Subscription Changed;
  };

  explicit CompositeFlag(bool defaultValue) : IFlag(defaultValue), _defaultValue(defaultValue) {}
  // Only called if there are children.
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

// Only the first child counts.
class NotFlag : public CompositeFlag {
 public:
  explicit NotFlag(bool defaultValue) : CompositeFlag(defaultValue) {}

 private:
  bool RecalculateValue(const std::vector<Child>& children) const override { return !children.front().Flag->Value(); }
};

}  // namespace Zendrik::Shared
