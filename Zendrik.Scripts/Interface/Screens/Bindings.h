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

// Keeps everything that a screen listens to, and the coroutines that it has started, and ends all of that at once. All
// screens derive from Bindings, so these functions are there in each of them. A presenter ends its bindings when it is
// hidden, a reactive view when it is unbound, and a bound view model when its view is released. Any other class can
// have a Bindings as a member.
//
//   Keep(wallet.Changed.Listen(On<&GiftView::ShowPrice>(this)));
//   Listen(ViewModel().Claimed, [this] { Celebrate(); });
//   OnClick(Instance().Close, [this] { ViewModel().Close(); });
//   Follow(ViewModel().Amount, Instance().Amount);   // shows the amount now, and again at each change
//   StartTask(LoadIcon());
namespace Zendrik::Game {

using Engine::Ref;
using Engine::Register;
using Framework::On;
using Framework::Subscription;

// Called when a screen has been shown or hidden. May be empty.
using Completion = std::function<void()>;

class Bindings {
 public:
  Bindings();
  ~Bindings();
  Bindings(const Bindings&) = delete;
  Bindings& operator=(const Bindings&) = delete;

  // Ends the subscription together with the other bindings.
  void Keep(Subscription subscription);

  template <class... Args>
  void Listen(Framework::Event<Args...>& event, std::type_identity_t<std::function<void(Args...)>> call) {
    Keep(event.Listen(Hold<Args...>(std::move(call))));
  }
  template <class... T>
  void Listen(const Tools::BasicTrigger<T...>& trigger, std::type_identity_t<std::function<void(const T&...)>> call) {
    Listen(trigger.OnCall, std::move(call));
  }
  // To listen to anything other than an event or a trigger, such as a property of a model, use Hold:
  //
  //   Keep(model.Page.Listen(Hold<const int&>([this](int page) { ShowPage(page); })));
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
  // `getText` is called again when the value or the language changes:
  //
  //   Follow(ViewModel().Price, Instance().Price, [](std::int64_t price) { return NumberFormatter::AsPrice(price); });
  template <class T>
  void Follow(const Tools::Property<T>& property, const Ref<Engine::Text>& label,
              std::type_identity_t<std::function<std::string(const T&)>> getText) {
    const std::function<void()> write =
        Write(label, [&property, getText = std::move(getText)] { return getText(property.Value()); });
    Listen(property.Changed, [write](const T&, const T&) { write(); });
  }
  void Follow(const Tools::Property<bool>& isActive, const Ref<Engine::Object>& object);
  void Follow(const Tools::Property<float>& fill, const Ref<Engine::Image>& image);
  void Follow(const Tools::Property<Ref<Engine::Sprite>>& sprite, const Ref<Engine::Image>& image);

  // Runs a coroutine, and stops it when the bindings end. So the coroutine may use `this` and the view after each
  // co_await.
  void StartTask(Awaiter<> task) { _bound.Start(std::move(task)); }

  // Even a function that is called by one of the bindings may call this.
  void ClearBindings();

 private:
  // Returns a function that calls `getText` again and shows the new text.
  std::function<void()> Write(const Ref<Engine::Text>& label, std::function<std::string()> getText);

  // The function of a binding may call ClearBindings, which would destroy it while it is still running. So it holds a
  // pointer to itself (Self) meanwhile.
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
