#include "Orvane.Local.Shared/PathGenerator/Rules.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void IRule::DeclareVariants(Variants<RulePointer> variants) {
  variants.Add<ForkTileRule>("fork");
  variants.Add<EveryXTileRule>("every_x_tiles");
  variants.Add<CycleTilesRule>("cycle_tiles");
  variants.Add<LimitedTilesRuleWrapper>("limited_tiles");
  variants.Add<CustomRule>("custom");
}

void BaseRule::Before(IUser& user, Blackboard&) const {
  BeforeReward->Award(user);
}

const TileDescription* BaseRule::TryGetTile(IUser& user, Blackboard& blackboard) const {
  const TileDescription* tile = TryGetTileInternal(user, blackboard);
  if (tile) ApplyAction->Award(user);
  return tile;
}

const TileDescription* BaseRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  return ApplyRequirement->IsMet(user) ? &TileProvider->GetTile(user, blackboard) : nullptr;
}

void BaseRule::Skip(IUser& user, Blackboard& blackboard, bool forced) const {
  SkipInternal(blackboard, forced);
  SkipReward->Award(user);
}

void BaseRule::After(IUser& user, Blackboard& blackboard) const {
  AfterInternal(blackboard);
  AfterReward->Award(user);
}

void BaseRule::DeclareFields(Fields<BaseRule> fields) {
  fields("name", &BaseRule::Name);
  fields("tile", &BaseRule::TileProvider);
  fields("apply_requirement", &BaseRule::ApplyRequirement);
  fields("before_reward", &BaseRule::BeforeReward);
  fields("after_reward", &BaseRule::AfterReward);
  fields("skip_reward", &BaseRule::SkipReward);
  fields("apply_reward", &BaseRule::ApplyAction);
}

const TileDescription* CycleTilesRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  if (!ApplyRequirement->IsMet(user)) return nullptr;
  const auto& provider = Cast<const IndexTileProvider>(*TileProvider);
  ICounterData& position = blackboard.GetCounter(provider.CounterName);
  const std::int64_t count = std::ssize(provider.Tiles);
  if (count != 0 && position.Amount() >= count) position.SetAmount(position.Amount() % count);
  const TileDescription& tile = provider.GetTile(user, blackboard);
  position.Add(1);
  return &tile;
}

void CycleTilesRule::SkipInternal(Blackboard& blackboard, bool forced) const {
  if (forced) blackboard.GetCounter(Cast<const IndexTileProvider>(*TileProvider).CounterName).Add(1);
}

const TileDescription* EveryXTileRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  ICounterData& sweeps = blackboard.GetCounter(FrequencyBlackboardKey);
  const std::int64_t passed = sweeps.Amount();
  if (passed < Frequency->GetValue(user)) return nullptr;
  const TileDescription* tile = BaseRule::TryGetTileInternal(user, blackboard);
  if (tile) {
    Frequency->UpdateValue(user);
    sweeps.SetAmount(0);
  }
  return tile;
}

void EveryXTileRule::AfterInternal(Blackboard& blackboard) const {
  blackboard.GetCounter(FrequencyBlackboardKey).Add(1);
}

void EveryXTileRule::DeclareFields(Fields<EveryXTileRule> fields) {
  BaseRule::DeclareFields(fields);
  fields("frequency", &EveryXTileRule::Frequency);
  fields("frequency_blackboard_key", &EveryXTileRule::FrequencyBlackboardKey);
}

const TileDescription* ForkTileRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  auto* completed = dynamic_cast<BoolCounterData*>(&blackboard.GetCounter(ChunkCompletedKey));
  return completed && completed->Amount() == 1 ? EveryXTileRule::TryGetTileInternal(user, blackboard) : nullptr;
}

bool LimitedTilesRuleWrapper::IsLimitReached(IUser& user, Blackboard& blackboard) const {
  return ReachedRequirement->IsMet(user) || blackboard.GetCounter(CounterName).Amount() > TilesLimit;
}

void LimitedTilesRuleWrapper::Before(IUser& user, Blackboard& blackboard) const {
  if (!IsLimitReached(user, blackboard)) SourceRule->Before(user, blackboard);
}

const TileDescription* LimitedTilesRuleWrapper::TryGetTile(IUser& user, Blackboard& blackboard) const {
  if (IsLimitReached(user, blackboard)) return nullptr;
  const TileDescription* tile = SourceRule->TryGetTile(user, blackboard);
  if (tile) blackboard.GetCounter(CounterName).Add(1);
  return tile;
}

void LimitedTilesRuleWrapper::Skip(IUser& user, Blackboard& blackboard, bool forced) const {
  if (!IsLimitReached(user, blackboard)) SourceRule->Skip(user, blackboard, forced);
}

void LimitedTilesRuleWrapper::After(IUser& user, Blackboard& blackboard) const {
  if (!IsLimitReached(user, blackboard)) SourceRule->After(user, blackboard);
}

void LimitedTilesRuleWrapper::DeclareFields(Fields<LimitedTilesRuleWrapper> fields) {
  fields("src_rule", &LimitedTilesRuleWrapper::SourceRule);
  fields("counter_name", &LimitedTilesRuleWrapper::CounterName);
  fields("tiles_limit", &LimitedTilesRuleWrapper::TilesLimit, 0);
  fields("reached_requirement", &LimitedTilesRuleWrapper::ReachedRequirement);
}

}  // namespace Zendrik::Shared
