#include "Engine/Objects/Lifetime.h"

namespace Engine {
namespace {

struct Lifetime : Component {
  Framework::CancellationSource Source;

  void OnDestroyed() override { Source.Cancel(); }
};

}  // namespace

Framework::CancellationToken UntilDestroyed(Object& object) {
  Lifetime* lifetime = object.Find<Lifetime>();
  return (lifetime ? *lifetime : object.Add<Lifetime>()).Source.Token();
}

}  // namespace Engine
