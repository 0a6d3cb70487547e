#pragma once

#include <optional>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// Derive a component from this class, and put it on an item of an AnimatedLayoutGroup.
class IAnimatedLayoutItem {
 public:
  virtual ~IAnimatedLayoutItem() = default;

  // The item raises this when it wants to be shown.
  Engine::Signal<IAnimatedLayoutItem&> Started;

  virtual Engine::Object& Transform() const = 0;
  virtual bool State() const = 0;  // whether the item is shown
  virtual void SetState(bool isShown) = 0;
  // `destination` is a position in the item's parent.
  virtual Framework::Awaiter<> Move(Engine::Vector3 destination) = 0;
};

// Lets hidden items of a layout group appear smoothly: first the other items move aside, and then the item is shown.
// This doesn't work for items that are added to the group later.
class AnimatedLayoutGroup : public Engine::Component {
 public:
  Framework::Awaiter<> WaitAnimation() const { return _latest.value_or(Framework::ToAsync()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _starts.clear(); }

 private:
  // An item that has to make room for a new one.
  struct Move {
    IAnimatedLayoutItem* Item;
    Engine::Vector3 From, To;
  };

  void OnItemStarted(IAnimatedLayoutItem& item);
  Framework::Awaiter<> PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item);
  std::vector<Move> FindMovesFor(IAnimatedLayoutItem& item);
  void SetArranging(bool isArranging);

  std::vector<Engine::Ref<IAnimatedLayoutItem>> _items;
  std::vector<Framework::Subscription> _starts;
  std::optional<Framework::Awaiter<>> _latest;
};

}  // namespace Zendrik::Game
