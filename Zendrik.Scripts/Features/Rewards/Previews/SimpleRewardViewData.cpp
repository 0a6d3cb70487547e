/*
 * Finds the icon reference for a mini event or a pack of cards. A factory recognizes its kind of
 * reward by the type and wraps it in a small object, which looks up the view description only when
 * GetIconReference is called. The wrapper refers to the reward without copying it, so the reward
 * must still exist at that call.
 */
#include "Zendrik.Scripts/Features/Rewards/Previews/SimpleRewardViewData.h"

#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {
namespace {

using Framework::Awaiter;

const Engine::Services<MiniEventSimpleRewardViewDataFactory, CardPackSimpleRewardViewDataFactory,
                       SimpleRewardViewDataFactory>
    services;

class MiniEventSimpleRewardViewData final : public ISimpleRewardViewData {
 public:
  explicit MiniEventSimpleRewardViewData(const Shared::MiniEventReward& reward) : _reward(reward) {}

  Awaiter<SpriteReference> GetIconReference() const override {
    // The reward is read before the wait, and no member is used after it, because this object may
    // be gone by then.
    const auto look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(_reward.EventId);
    // dynamic_cast gives null for a null view as well, so a missing description, a missing view
    // and a view that isn't an IEventIcon all end in an empty reference.
    const auto* const view = look ? dynamic_cast<const IEventIcon*>(look->View.get()) : nullptr;
    co_return view ? view->Icon : SpriteReference();
  }

 private:
  const Shared::MiniEventReward& _reward;
};

class CardPackSimpleRewardViewData final : public ISimpleRewardViewData {
 public:
  explicit CardPackSimpleRewardViewData(const Shared::CollectionItemsPackReward& reward) : _reward(reward) {}

  Awaiter<SpriteReference> GetIconReference() const override {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionItemsPackViewDescription>(
        _reward.CollectionItemsPack);
    // Here too, only the local `look` is used after the wait.
    co_return look ? look->Icons.GetIconReferenceByType(IconSizeType::Medium) : SpriteReference();
  }

 private:
  const Shared::CollectionItemsPackReward& _reward;
};

SimpleRewardViewDataFactory::Factories ListOf(const Engine::All<ISimpleRewardViewDataFactory>& factories) {
  // The list holds plain pointers and owns nothing, so the factories must exist for as long as it
  // is used.
  SimpleRewardViewDataFactory::Factories list;
  for (const ISimpleRewardViewDataFactory& factory : factories) list.push_back(&factory);
  return list;
}

}  // namespace

std::unique_ptr<ISimpleRewardViewData> MiniEventSimpleRewardViewDataFactory::TryCreate(
    const Shared::Reward& source) const {
  const auto* const reward = dynamic_cast<const Shared::MiniEventReward*>(&source);
  return reward ? std::make_unique<MiniEventSimpleRewardViewData>(*reward) : nullptr;
}

std::unique_ptr<ISimpleRewardViewData> CardPackSimpleRewardViewDataFactory::TryCreate(
    const Shared::Reward& source) const {
  const auto* const reward = dynamic_cast<const Shared::CollectionItemsPackReward*>(&source);
  return reward ? std::make_unique<CardPackSimpleRewardViewData>(*reward) : nullptr;
}

SimpleRewardViewDataFactory::SimpleRewardViewDataFactory(Engine::All<ISimpleRewardViewDataFactory> factories)
    : CompositeFactory(ListOf(factories)) {}

}  // namespace Zendrik::Game
