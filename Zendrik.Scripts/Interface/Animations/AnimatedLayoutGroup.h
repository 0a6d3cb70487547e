#pragma once

#include <optional>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// The base of the items of an AnimatedLayoutGroup. Each item has a component on its object that derives from this
// class.
class IAnimatedLayoutItem {
 public:
  virtual ~IAnimatedLayoutItem() = default;

  // Raised when the item wants to be shown.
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
  // An item raises Started when it wants to be shown. Waits until the last item that has done this can be seen.
  Framework::Awaiter<> WaitAnimation() const { return _latest.value_or(Framework::ToAsync()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _starts.clear(); }

 private:
  // Says where an item was, and where it has to be when another item is shown too.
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
