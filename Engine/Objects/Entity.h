#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>

// Whatever has a name and may be destroyed while others still refer to it: objects, components, data assets, scenes.
//
// Ref<T> refers without owning. Once its target is destroyed it reads as absent, which is normal and no error:
//
//   Ref<Button> _close;
//   co_await world.NextFrame();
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
  std::uint64_t InstanceId() const { return std::uint64_t{_life.Number} << 32 | _life.Slot; }
  bool IsDestroyed() const { return !_life.IsPresent(); }

 protected:
  Entity();
  // From here on every reference reads as absent.
  void MarkDestroyed();

 private:
  template <class T>
  friend class Ref;

  // Everything alive has a slot in one table. It holds the entity's number, an even one, while the entity lives, and
  // the odd one after it while the entity is destroyed but still in memory. Slot 0 belongs to nobody.
  struct Life {
    std::uint32_t Slot = 0;
    std::uint32_t Number = 0;

    bool IsPresent() const { return Numbers[Slot] == Number; }
    bool IsInMemory() const { return (Numbers[Slot] | 1) == (Number | 1); }
    static std::uint32_t* Numbers;
  };
  [[noreturn]] static void ThrowAbsent(const std::type_info& type);

  Life _life;
};

// The name, then the class in parentheses: "Toolbar (Canvas)".
std::string ToText(const Entity& entity);

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : _target(target) {
    if (target) _life = LifeOf(*target);
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return _life.IsPresent() ? _target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }

  T* operator->() const {
    if (!_life.IsInMemory()) Entity::ThrowAbsent(typeid(T));
    return _target;
  }
  T& operator*() const { return *operator->(); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  static Entity::Life LifeOf(const T& target) {
    if constexpr (std::is_base_of_v<Entity, T>) {
      return static_cast<const Entity&>(target)._life;
    } else {
      return dynamic_cast<const Entity&>(target)._life;  // an interface of a component
    }
  }

  T* _target = nullptr;
  Entity::Life _life;
};

}  // namespace Engine
