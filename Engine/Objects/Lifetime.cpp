#include "Engine/Objects/Lifetime.h"

namespace Engine {
namespace {

struct Lifetime : Component {
  Framework::CancellationSource Source;

  void OnDestroyed() override { Source.Cancel(); }
};

}  // namespace

Framework::CancellationToken UntilDestroyed(Object& object) {
  if (const Lifetime* lifetime = object.Find<Lifetime>()) return lifetime->Source.Token();
  auto& lifetime = object.Add<Lifetime>();
  if (lifetime.IsDestroyed()) lifetime.Source.Cancel();  // it came too late for its hook
  return lifetime.Source.Token();
}

}  // namespace Engine
