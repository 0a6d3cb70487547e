#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "Orvane.Framework/Promises/Waiting.h"

// Whatever has a name and may be destroyed while others still refer to it: objects, components, data assets, scenes.
//
// Ref<T> refers without owning. Once its target is destroyed it reads as absent, which is normal and no error:
//
//   Ref<Button> _close;
//   co_await NextFrame();
//   if (_close) _close->SetInteractable(true);
//
// What is destroyed at the end of the frame is absent from that call on. "->" still reaches it for as long as it is in
// memory, so that parts which go together can use each other in their last hooks; afterwards it throws.
namespace Engine {

class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity();

  virtual const std::string& Name() const = 0;
  // Unique among everything that ever lived in this run.
  std::uint64_t InstanceId() const { return IdOf(_life); }
  bool IsDestroyed() const { return !_life.IsPresent(); }

  // The coroutines that keep it in memory; see EntityCoroutine.h.
  Framework::Promises::WaiterList& Coroutines() const;
  bool HasCoroutines() const { return _coroutines && !_coroutines->IsEmpty(); }

 protected:
  Entity();
  // From here on every reference reads as absent.
  void MarkDestroyed();

 private:
  friend class AnyRef;

  // Everything alive has a slot in one table. It holds the entity's number, an even one, while the entity lives, and
  // the odd one after it while the entity is destroyed but still in memory. Slot 0 belongs to nobody.
  struct Life {
    std::uint32_t Slot = 0;
    std::uint32_t Number = 0;

    bool IsPresent() const { return Numbers[Slot] == Number; }
    bool IsInMemory() const { return (Numbers[Slot] | 1) == (Number | 1); }
    static std::uint32_t* Numbers;
  };
  static std::uint64_t IdOf(const Life& life) { return std::uint64_t{life.Number} << 32 | life.Slot; }

  Life _life;
  mutable std::unique_ptr<Framework::Promises::WaiterList> _coroutines;
};

// The name, then the class in parentheses: "Toolbar (Canvas)".
std::string ToText(const Entity& entity);

// What every Ref<T> is: a T and the life that it depends on.
class AnyRef {
 public:
  AnyRef() = default;
  // The target as its T, and the entity that it is or belongs to.
  AnyRef(void* target, const Entity& entity) : _target(target), _life(entity._life) {}

  explicit operator bool() const { return _life.IsPresent(); }
  void* Target() const { return _life.IsPresent() ? _target : nullptr; }
  // The target's, whether it is still there or not.
  std::uint64_t InstanceId() const { return Entity::IdOf(_life); }
  // The same part of another entity of the target's class.
  AnyRef MovedTo(const Entity& from, const Entity& to) const {
    const auto* base = reinterpret_cast<const std::byte*>(&from);
    const auto offset = static_cast<const std::byte*>(_target) - base;
    return {const_cast<std::byte*>(reinterpret_cast<const std::byte*>(&to)) + offset, to};
  }

 protected:
  void* TargetInMemory(const std::type_info& type) const {
    if (!_life.IsInMemory()) ThrowAbsent(type);
    return _target;
  }

 private:
  [[noreturn]] static void ThrowAbsent(const std::type_info& type);

  void* _target = nullptr;
  Entity::Life _life;
};

template <class T>
class Ref : public AnyRef {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (target) AnyRef::operator=({const_cast<std::remove_const_t<T>*>(target), EntityOf(*target)});
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return static_cast<T*>(Target()); }
  T* operator->() const { return static_cast<T*>(TargetInMemory(typeid(T))); }
  T& operator*() const { return *operator->(); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  static const Entity& EntityOf(const T& target) {
    if constexpr (std::is_base_of_v<Entity, T>) {
      return target;
    } else {
      return dynamic_cast<const Entity&>(target);  // an interface of a component
    }
  }
};

}  // namespace Engine
