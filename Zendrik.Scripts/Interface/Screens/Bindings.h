#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Engine {
class Button;
class Image;
class Sprite;
class Text;
}  // namespace Engine

// What a screen listens to and has under way, ended all at once. Presenters (until the hide), reactive views (until
// unbound) and bound view models (until the view is released) are one; anything else may hold one.
//
//   Keep(wallet.Changed.Listen(On<&GiftView::ShowPrice>(this)));
//   Listen(ViewModel().Claimed, [this] { Celebrate(); });
//   OnClick(Instance().Close, [this] { ViewModel().Close(); });
//   Follow(ViewModel().Amount, Instance().Amount);   // now, and at each change
//   StartTask(LoadIcon());
namespace Zendrik::Game {

using Engine::Ref;
using Engine::Register;
using Framework::On;
using Framework::Subscription;

// Called when a show or a hide is over; may be empty.
using Completion = std::function<void()>;

class Bindings {
 public:
  Bindings();
  ~Bindings();
  Bindings(const Bindings&) = delete;
  Bindings& operator=(const Bindings&) = delete;

  void Keep(Subscription subscription);

  template <class... Args>
  void Listen(Framework::Event<Args...>& event, std::type_identity_t<std::function<void(Args...)>> call) {
    Keep(event.Listen(Hold<Args...>(std::move(call))));
  }
  template <class... T>
  void Listen(const Tools::BasicTrigger<T...>& trigger, std::type_identity_t<std::function<void(const T&...)>> call) {
    Listen(trigger.OnCall, std::move(call));
  }
  // Makes a handler of a call, for whatever else can be listened to: Keep(model.Page.Listen(Hold<const int&>(...))).
  template <class... Args>
  Framework::Handler<Args...> Hold(std::type_identity_t<std::function<void(Args...)>> call) {
    auto* const held = new HeldCall<Args...>(std::move(call));
    Adopt(held);
    return On(*held);
  }
  void OnClick(const Ref<Engine::Button>& button, std::function<void()> call);

  template <class T>
  void Follow(const Tools::Property<T>& property, std::type_identity_t<std::function<void(const T&)>> show) {
    show(property.Value());
    Listen(property.Changed, [show = std::move(show)](const T&, const T& value) { show(value); });
  }
  void Follow(const Tools::Property<std::string>& text, const Ref<Engine::Text>& label);
  // The label shows what the call makes of the value; anew at each change of the language, too:
  // Follow(ViewModel().Price, Instance().Price, [](std::int64_t price) { return NumberFormatter::AsPrice(price); }).
  template <class T>
  void Follow(const Tools::Property<T>& property, const Ref<Engine::Text>& label,
              std::type_identity_t<std::function<std::string(const T&)>> say) {
    const std::function<void()> write =
        Write(label, [&property, say = std::move(say)] { return say(property.Value()); });
    Listen(property.Changed, [write](const T&, const T&) { write(); });
  }
  void Follow(const Tools::Property<bool>& isActive, const Ref<Engine::Object>& object);
  void Follow(const Tools::Property<float>& fill, const Ref<Engine::Image>& image);
  void Follow(const Tools::Property<Ref<Engine::Sprite>>& sprite, const Ref<Engine::Image>& image);

  // The coroutine is stopped with the rest, so it may use "this" and the view after a wait.
  void StartTask(Awaiter<> task) { _bound.Start(std::move(task)); }

  // May be called by one of the handlers.
  void ClearBindings();

 private:
  // Now, whenever the language changes, and at each call of the result.
  std::function<void()> Write(const Ref<Engine::Text>& label, std::function<std::string()> say);

  // A call keeps itself while it runs.
  struct Held {
    virtual ~Held() = default;
    std::weak_ptr<Held> Self;
  };
  template <class... Args>
  struct HeldCall final : Held {
    explicit HeldCall(std::function<void(Args...)> call) : Call(std::move(call)) {}
    void operator()(Args... args) const {
      const std::shared_ptr<Held> running = Self.lock();
      Call(args...);
    }
    std::function<void(Args...)> Call;
  };
  void Adopt(Held* held);

  std::vector<std::shared_ptr<Held>> _calls;
  std::vector<Subscription> _subscriptions;
  Framework::Tasks _bound;
};

}  // namespace Zendrik::Game
