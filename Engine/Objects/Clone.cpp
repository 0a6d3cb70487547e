#include <unordered_map>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

// Copies trees, and remembers what became of each part so that references can follow.
class Cloner {
 public:
  std::unique_ptr<Object> Clone(const Object& source) {
    auto copy = std::make_unique<Object>(source.Name());
    copy->SetActive(source.IsActive());
    copy->SetLayer(source.Layer());
    copy->SetLocal(source.Local());
    _copies.emplace(source.InstanceId(), Copied{&source, copy.get()});
    for (const auto& component : source.Components()) {
      if (!component->IsDestroyed()) Clone(*component, *copy);
    }
    for (const auto& child : source.Children()) {
      if (!child->IsDestroyed()) copy->AddChild(Clone(*child));
    }
    return copy;
  }

  void PointInside() const {
    for (Component* component : _referring) {
      for (const Framework::Field& field : component->RuntimeClass().ReferringFields()) {
        ForEachReference(*field.Type, field.In(dynamic_cast<void*>(component)), [&](AnyRef& reference) {
          const auto copied = _copies.find(reference.InstanceId());
          if (copied != _copies.end()) reference = reference.MovedTo(*copied->second.From, *copied->second.To);
        });
      }
    }
  }

 private:
  struct Copied {
    const Entity* From;
    Entity* To;
  };

  void Clone(const Component& source, Object& owner) {
    const Class& itsClass = source.RuntimeClass();
    Component& copy = owner.Add(itsClass);
    itsClass.CopyFields(dynamic_cast<void*>(&copy), dynamic_cast<const void*>(&source));
    _copies.emplace(source.InstanceId(), Copied{&source, &copy});
    if (!itsClass.ReferringFields().empty()) _referring.push_back(&copy);
  }

  std::unordered_map<std::uint64_t, Copied> _copies;
  std::vector<Component*> _referring;
};

}  // namespace

std::unique_ptr<Object> Object::Clone() const {
  Cloner cloner;
  auto copy = cloner.Clone(*this);
  cloner.PointInside();
  return copy;
}

}  // namespace Engine
