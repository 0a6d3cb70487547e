#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "Orvane.Framework/Promises/Waiting.h"

// An entity has a name, and can be destroyed while others still refer to it. Objects, components, data assets and
// scenes are entities.
//
// Ref<T> refers to an entity without keeping it alive. When the entity is destroyed, the reference becomes empty. This
// is normal, so check it:
//
//   Ref<Button> _close;
//   co_await NextFrame();
//   if (_close) _close->SetInteractable(true);
//
// References become empty as soon as Destroy is called, although the entity stays in memory until the end of the frame.
// "->" still works until then, so that things which are destroyed together can use each other in OnDestroyed. After
// that, it throws an error.
namespace Engine {

class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity();

  virtual const std::string& Name() const = 0;
  // No other entity has this number, or has ever had it since the start.
  std::uint64_t InstanceId() const { return IdOf(_life); }
  bool IsDestroyed() const { return !_life.IsPresent(); }

  // Coroutines that use this entity. Until they end, the entity stays in memory, even if it is destroyed: see
  // EntityCoroutine.h.
  Framework::Promises::WaiterList& Coroutines() const;
  bool HasCoroutines() const { return _coroutines && !_coroutines->IsEmpty(); }

 protected:
  Entity();
  // Makes all references to this entity empty.
  void MarkDestroyed();

 private:
  friend class AnyRef;

  // Lets a reference find out whether its entity still exists, without touching its memory. All entities share a table,
  // in which each has a slot with a number:
  //
  // - While the entity lives, the slot holds the entity's own number, which is even.
  // - After it was destroyed, as long as it is in memory, the slot holds the next number, which is odd.
  // - When its memory is freed, the slot gets the next even number, and later another entity.
  //
  // Slot 0 belongs to nobody, so an empty reference uses it.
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

std::string ToText(const Entity& entity);  // such as "Toolbar (Canvas)"

// The part of Ref<T> that is the same for every T.
class AnyRef {
 public:
  AnyRef() = default;
  // `target` is what a Ref<T> points to, and `entity` tells whether it still exists. Usually, both are the same object.
  // But if T is an interface, `target` is only the part of the component that implements it.
  AnyRef(void* target, const Entity& entity) : _target(target), _life(entity._life) {}

  explicit operator bool() const { return _life.IsPresent(); }
  void* Target() const { return _life.IsPresent() ? _target : nullptr; }
  std::uint64_t InstanceId() const { return Entity::IdOf(_life); }  // also after the entity was destroyed
  // Used when an object is copied, because references to its parts must then lead to the copied parts. This reference
  // leads to the part `from`, and the result leads to the copy of this part, `to`.
  AnyRef MovedTo(const Entity& from, const Entity& to) const {
    const auto* base = reinterpret_cast<const std::byte*>(&from);
    const auto offset = static_cast<const std::byte*>(_target) - base;
    return {const_cast<std::byte*>(reinterpret_cast<const std::byte*>(&to)) + offset, to};
  }

 protected:
  // Also works for a destroyed entity, until its memory is freed.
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
