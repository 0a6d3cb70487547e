#include "Engine/Objects/Lifetime.h"

namespace Engine {
namespace {

// Cancels its token when its object is destroyed. An object gets one when somebody asks for the first time.
struct Lifetime : Component {
  Framework::CancellationSource Source;

  void OnDestroyed() override { Source.Cancel(); }
};

}  // namespace

Framework::CancellationToken UntilDestroyed(Object& object) {
  if (const Lifetime* lifetime = object.Find<Lifetime>()) return lifetime->Source.Token();
  auto& lifetime = object.Add<Lifetime>();
  if (lifetime.IsDestroyed())
    lifetime.Source.Cancel();  // the object is being destroyed, so OnDestroyed won't be called
  return lifetime.Source.Token();
}

}  // namespace Engine
