#include "Engine/Objects/Lifetime.h"

namespace Engine {
namespace {

// An object gets this component when UntilDestroyed is called for it.
struct Lifetime : Component {
  Framework::CancellationSource Source;

  void OnDestroyed() override { Source.Cancel(); }
};

}  // namespace

Framework::CancellationToken UntilDestroyed(Object& object) {
  if (const Lifetime* lifetime = object.Find<Lifetime>()) return lifetime->Source.Token();
  auto& lifetime = object.Add<Lifetime>();

  // If the object is just being destroyed, OnDestroyed won't be called for the new component.
  if (lifetime.IsDestroyed()) lifetime.Source.Cancel();
  return lifetime.Source.Token();
}

}  // namespace Engine
