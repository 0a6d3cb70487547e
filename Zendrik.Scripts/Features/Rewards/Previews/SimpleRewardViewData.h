#pragma once

#include <string>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/Factories/CompositeFactory.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// An icon and a line for the rewards that have no view of their own: mini events and packs of cards.
namespace Zendrik::Game {

class ISimpleRewardViewData {
 public:
  virtual ~ISimpleRewardViewData() = default;

  std::string Text;  // both kinds show their icon alone
  // Refers to nothing where the reward has no look, or that has no icon. The wait may outlive this object.
  virtual Framework::Awaiter<SpriteReference> GetIconReference() const = 0;
};

using ISimpleRewardViewDataFactory = IConcreteFactory<Shared::Reward, ISimpleRewardViewData>;

struct MiniEventSimpleRewardViewDataFactory : ISimpleRewardViewDataFactory {
  std::unique_ptr<ISimpleRewardViewData> TryCreate(const Shared::Reward& source) const override;
};

struct CardPackSimpleRewardViewDataFactory : ISimpleRewardViewDataFactory {
  std::unique_ptr<ISimpleRewardViewData> TryCreate(const Shared::Reward& source) const override;
};

struct SimpleRewardViewDataFactory : CompositeFactory<Shared::Reward, ISimpleRewardViewData> {
  explicit SimpleRewardViewDataFactory(Engine::All<ISimpleRewardViewDataFactory> factories);
};

}  // namespace Zendrik::Game
