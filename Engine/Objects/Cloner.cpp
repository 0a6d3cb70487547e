#include "Engine/Objects/Cloner.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"

namespace Engine {

// The fields of the components are copied later, by CopyFields. It needs to know which copy belongs to which original.
std::unique_ptr<Object> Cloner::Clone(const Object& source) {
  auto copy = std::make_unique<Object>(source._name);
  copy->_isActive = source._isActive;
  copy->_layer = source._layer;
  copy->_local = source._local;
  _parts.push_back({source.InstanceId(), &source, *copy});

  copy->_components.reserve(source._components.size());
  for (const auto& component : source._components) {
    if (component->IsDestroyed()) continue;
    Component& added = copy->Add(component->RuntimeClass());
    _parts.push_back({component->InstanceId(), component.get(), added});
    _components.push_back({component.get(), added});
  }
  copy->_children.reserve(source._children.size());
  for (const auto& child : source._children) {
    if (!child->IsDestroyed()) copy->AddChild(Clone(*child));
  }
  return copy;
}

void Cloner::CopyFields() {
  // The parts are looked up by the ids of their originals, so they must be sorted by these ids. Mostly, they are in
  // order already, because newer things have greater ids.
  if (!std::ranges::is_sorted(_parts, {}, &Part::Source)) std::ranges::sort(_parts, {}, &Part::Source);
  for (const auto& [from, to] : _components) {
    if (!to) continue;  // the copy was removed since
    const Class& itsClass = from->RuntimeClass();
    void* const copy = dynamic_cast<void*>(to.Get());
    itsClass.CopyFields(copy, dynamic_cast<const void*>(from));

    // References still point to the original's parts. Let them point to the copies of these parts, or to nothing if the
    // copy was removed. A reference may point into the middle of a part, to an interface that it implements. MovedTo
    // finds the same place in the copy.
    for (const Framework::Field& field : itsClass.ReferringFields()) {
      ForEachReference(*field.Type, field.In(copy), [&](AnyRef& reference) {
        const auto part = std::ranges::lower_bound(_parts, reference.InstanceId(), {}, &Part::Source);
        const bool isInside = part != _parts.end() && part->Source == reference.InstanceId();
        if (isInside) reference = part->To ? reference.MovedTo(*part->From, *part->To) : AnyRef();
      });
    }
  }
}

std::unique_ptr<Object> Object::Clone() const {
  Cloner cloner;
  auto copy = cloner.Clone(*this);
  cloner.CopyFields();
  return copy;
}

}  // namespace Engine
