#include "Engine/Objects/Lifetime.h"

namespace Engine {
namespace {

// Cancels its token when its object is destroyed. An object gets this component when UntilDestroyed is called for it.
struct Lifetime : Component {
  Framework::CancellationSource Source;

  void OnDestroyed() override { Source.Cancel(); }
};

}  // namespace

// Returns a token that is cancelled when the object is destroyed.
Framework::CancellationToken UntilDestroyed(Object& object) {
  if (const Lifetime* lifetime = object.Find<Lifetime>()) return lifetime->Source.Token();
  auto& lifetime = object.Add<Lifetime>();

  // If the object is just being destroyed, OnDestroyed won't be called for the new component. So the token is cancelled
  // here.
  if (lifetime.IsDestroyed()) lifetime.Source.Cancel();
  return lifetime.Source.Token();
}

}  // namespace Engine
