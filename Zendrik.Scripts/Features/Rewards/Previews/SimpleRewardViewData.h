#pragma once

#include <string>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/Factories/CompositeFactory.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// Icons for the two kinds of reward that aren't counters: mini events and packs of cards. Pass a reward to a factory,
// and get an ISimpleRewardViewData that knows its icon.
namespace Zendrik::Game {

class ISimpleRewardViewData {
 public:
  virtual ~ISimpleRewardViewData() = default;

  std::string Text;  // stands beside the icon; at present, it is always empty
  // Returns an empty reference if the reward has no icon. This object may be destroyed before the call completes.
  virtual Framework::Awaiter<SpriteReference> GetIconReference() const = 0;
};

using ISimpleRewardViewDataFactory = IConcreteFactory<Shared::Reward, ISimpleRewardViewData>;

struct MiniEventSimpleRewardViewDataFactory : ISimpleRewardViewDataFactory {
  std::unique_ptr<ISimpleRewardViewData> TryCreate(const Shared::Reward& source) const override;
};

struct CardPackSimpleRewardViewDataFactory : ISimpleRewardViewDataFactory {
  std::unique_ptr<ISimpleRewardViewData> TryCreate(const Shared::Reward& source) const override;
};

// For any reward but a mini event or a pack of cards, TryCreate returns null.
struct SimpleRewardViewDataFactory : CompositeFactory<Shared::Reward, ISimpleRewardViewData> {
  explicit SimpleRewardViewDataFactory(Engine::All<ISimpleRewardViewDataFactory> factories);
};

}  // namespace Zendrik::Game
