/*
 * Copies an object tree in two passes. The first builds the new objects and components with their
 * values, and notes each original beside its copy. The second redirects references, and needs the
 * finished tree, because a reference may lead to a part that is copied later.
 */
#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

namespace Engine {

// Copies trees, and remembers what became of each part so that references can follow.
class Cloner {
 public:
  std::unique_ptr<Object> Clone(const Object& source) {
    auto copy = std::make_unique<Object>(source._name);
    copy->_isActive = source._isActive;
    copy->_layer = source._layer;
    copy->_local = source._local;
    _copies.push_back({source.InstanceId(), &source, copy.get()});

    copy->_components.reserve(source._components.size());
    for (const auto& component : source._components) {
      if (!component->IsDestroyed()) Clone(*component, *copy);
    }
    copy->_children.reserve(source._children.size());
    for (const auto& child : source._children) {
      if (!child->IsDestroyed()) copy->AddChild(Clone(*child));
    }
    return copy;
  }

  void PointInside() {
    if (_referring.empty()) return;
    // The binary search needs ascending ids, but a reused slot breaks creation order: slot 5 in
    // its second use has number 2, so its id exceeds that of a newer entity in fresh slot 9,
    // number 0.
    if (!std::ranges::is_sorted(_copies, {}, &Copy::Source)) std::ranges::sort(_copies, {}, &Copy::Source);
    for (Component* component : _referring) {
      for (const Framework::Field& field : component->RuntimeClass().ReferringFields()) {
        ForEachReference(*field.Type, field.In(dynamic_cast<void*>(component)), [&](AnyRef& reference) {
          const auto copy = std::ranges::lower_bound(_copies, reference.InstanceId(), {}, &Copy::Source);
          // Empty references and those to things outside the tree, or to destroyed parts that
          // weren't copied, have no entry and stay unchanged.
          if (copy == _copies.end() || copy->Source != reference.InstanceId()) return;
          reference = reference.MovedTo(*copy->From, *copy->To);
        });
      }
    }
  }

 private:
  struct Copy {
    std::uint64_t Source;
    const Entity* From;
    Entity* To;
  };

  void Clone(const Component& source, Object& owner) {
    const Class& itsClass = source.RuntimeClass();
    Component& copy = owner.Add(itsClass);
    itsClass.CopyFields(dynamic_cast<void*>(&copy), dynamic_cast<const void*>(&source));
    _copies.push_back({source.InstanceId(), &source, &copy});
    // Until PointInside runs, these copied fields still refer to the original's parts.
    if (!itsClass.ReferringFields().empty()) _referring.push_back(&copy);
  }

  std::vector<Copy> _copies;
  std::vector<Component*> _referring;
};

std::unique_ptr<Object> Object::Clone() const {
  Cloner cloner;
  auto copy = cloner.Clone(*this);
  cloner.PointInside();
  return copy;
}

}  // namespace Engine
