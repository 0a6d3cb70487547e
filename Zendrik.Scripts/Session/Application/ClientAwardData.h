#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

namespace Zendrik::Game {

// Keeps an award aside that is to be shown later than the action which earned it.
class ClientAwardData {
 public:
  Framework::Event<const Shared::IAwardResult&> OnAwardChanged;

  void SetAward(Shared::SharedAwardResult award) {
    _award = award;
    OnAwardChanged.Raise(GetAward());
  }
  // The empty result while it holds none.
  const Shared::IAwardResult& GetAward() const { return _award ? *_award : _empty; }
  bool IsEmpty() const { return dynamic_cast<const Shared::EmptyReward::Result*>(&GetAward()) != nullptr; }
  void Dispose() { SetAward(nullptr); }

 private:
  Shared::SharedAwardResult _award;
  Shared::EmptyReward::Result _empty;
};

}  // namespace Zendrik::Game
