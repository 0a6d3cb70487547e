#pragma once

#include <optional>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// A component on a child of an AnimatedLayoutGroup.
class IAnimatedLayoutItem {
 public:
  virtual ~IAnimatedLayoutItem() = default;

  // It wants to be shown.
  Engine::Signal<IAnimatedLayoutItem&> Started;

  virtual Engine::Object& Transform() const = 0;
  virtual bool State() const = 0;
  virtual void SetState(bool isShown) = 0;
  // To a local position.
  virtual Framework::Awaiter<> Move(Engine::Vector3 destination) = 0;
};

// Stands beside a layout group. When an item is to be shown, the others glide to their new places first. The items are
// those that are there when it is created.
class AnimatedLayoutGroup : public Engine::Component {
 public:
  // Until the latest item is shown.
  Framework::Awaiter<> WaitAnimation() const { return _latest.value_or(Framework::ToAsync()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _starts.clear(); }

 private:
  void OnItemStarted(IAnimatedLayoutItem& item);
  Framework::Awaiter<> PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item);
  void SetArranging(bool isArranging);

  std::vector<Engine::Ref<IAnimatedLayoutItem>> _items;
  std::vector<Framework::Subscription> _starts;
  std::optional<Framework::Awaiter<>> _latest;
};

}  // namespace Zendrik::Game
