#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

namespace Zendrik::Game {

// Keeps a reward that the player has already got, but that will be shown to them only later.
class ClientAwardData {
 public:
  Framework::Event<const Shared::IAwardResult&> OnAwardChanged;

  void SetAward(Shared::SharedAwardResult award) {
    _award = award;
    OnAwardChanged.Raise(GetAward());
  }
  const Shared::IAwardResult& GetAward() const { return _award ? *_award : _empty; }
  bool IsEmpty() const { return dynamic_cast<const Shared::EmptyReward::Result*>(&GetAward()) != nullptr; }
  // Forgets the reward.
  void Dispose() { SetAward(nullptr); }

 private:
  Shared::SharedAwardResult _award;
  Shared::EmptyReward::Result _empty;
};

}  // namespace Zendrik::Game
