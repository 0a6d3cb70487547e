#pragma once

#include <optional>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// An item of an AnimatedLayoutGroup. Derive a component from this class, and put it on the item's object.
class IAnimatedLayoutItem {
 public:
  virtual ~IAnimatedLayoutItem() = default;

  // The item raises this when it wants to be shown. The group then makes room for it, and shows it.
  Engine::Signal<IAnimatedLayoutItem&> Started;

  // Returns the item's object.
  virtual Engine::Object& Transform() const = 0;
  // State returns whether the item is shown, and SetState shows or hides it.
  virtual bool State() const = 0;
  virtual void SetState(bool isShown) = 0;
  // Moves the item smoothly to another position in its parent.
  virtual Framework::Awaiter<> Move(Engine::Vector3 destination) = 0;
};

// Lets hidden items of a layout group appear smoothly: first the other items move aside, and then the item is shown.
// Put this component on the object of the layout group. It doesn't know items that are added to the group later.
class AnimatedLayoutGroup : public Engine::Component {
 public:
  // Waits until the animation that began last has ended. Its item can then be seen.
  Framework::Awaiter<> WaitAnimation() const { return _latest.value_or(Framework::ToAsync()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _starts.clear(); }

 private:
  // An item that has to make room for a new one: where it is now (From), and where it has to go (To).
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
