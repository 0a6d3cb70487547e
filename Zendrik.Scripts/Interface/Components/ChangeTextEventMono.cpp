#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Interface/Text.h"

namespace Zendrik::Game {
namespace {

// Raises an event whenever the text on its object is prepared for drawing, which happens after each change.
class ChangeTextEventMono : public Engine::Component {
 public:
  Engine::AuthoredEvent<> Changed;

  void OnEnabled() override {
    auto* const text = Owner().Find<Engine::Text>();
    if (text) _built = text->Populated.Listen(Framework::On<&ChangeTextEventMono::OnBuilt>(this));
  }
  void OnDisabled() override { _built = {}; }
  static constexpr Framework::Members<&ChangeTextEventMono::Changed> DeclareFields{};

 private:
  void OnBuilt(Engine::Quads&) { Changed.Raise(); }

  Framework::Subscription _built;
};

const Engine::Register<ChangeTextEventMono> classes;

}  // namespace
}  // namespace Zendrik::Game
