#include "Orvane.Local.Shared/PathGenerator/Rules.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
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
  if (!ApplyRequirement->IsMet(user)) return nullptr;
  return &TileProvider->GetTile(user, blackboard);
}

void BaseRule::Skip(IUser& user, Blackboard& blackboard, bool forced) const {
  SkipInternal(blackboard, forced);
  SkipReward->Award(user);
}

void BaseRule::After(IUser& user, Blackboard& blackboard) const {
  AfterInternal(blackboard);
  AfterReward->Award(user);
}

// The rules choose the tiles of a path. For each new tile, every rule first awards its BeforeReward, then chooses the
// tile or leaves it to another rule, and at last awards its AfterReward.
void BaseRule::DeclareFields(Fields<BaseRule> fields) {
  fields("name", &BaseRule::Name);
  fields("tile", &BaseRule::TileProvider);
  fields("apply_requirement", &BaseRule::ApplyRequirement);
  fields("before_reward", &BaseRule::BeforeReward);
  fields("after_reward", &BaseRule::AfterReward);
  fields("skip_reward", &BaseRule::SkipReward);    // when this rule hasn't chosen the tile
  fields("apply_reward", &BaseRule::ApplyAction);  // when it has; a reward, in spite of its name
}

const TileDescription* CycleTilesRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  if (!ApplyRequirement->IsMet(user)) return nullptr;
  const auto& provider = Cast<const IndexTileProvider>(*TileProvider);
  ICounterData& index = blackboard.GetCounter(provider.CounterName);
  const std::int64_t count = std::ssize(provider.Tiles);
  if (count != 0 && index.Amount() >= count) index.SetAmount(index.Amount() % count);

  const TileDescription& tile = provider.GetTile(user, blackboard);  // the one at this index
  index.Add(1);
  return &tile;
}

void CycleTilesRule::SkipInternal(Blackboard& blackboard, bool forced) const {
  // `forced` means that the tile was chosen by the rules of a fork's branch. It replaces the next tile of this list.
  if (forced) blackboard.GetCounter(Cast<const IndexTileProvider>(*TileProvider).CounterName).Add(1);
}

const TileDescription* EveryXTileRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  ICounterData& tilesSinceLast = blackboard.GetCounter(FrequencyBlackboardKey);
  const std::int64_t tiles = tilesSinceLast.Amount();
  const bool isDue = tiles >= Frequency->GetValue(user);
  if (!isDue) return nullptr;

  const TileDescription* const tile = BaseRule::TryGetTileInternal(user, blackboard);
  if (tile) {
    Frequency->UpdateValue(user);  // if the frequency is random, it is drawn again for the next time
    tilesSinceLast.SetAmount(0);
  }
  return tile;
}

// Called after each tile, whichever rule has chosen it.
void EveryXTileRule::AfterInternal(Blackboard& blackboard) const {
  blackboard.GetCounter(FrequencyBlackboardKey).Add(1);
}

void EveryXTileRule::DeclareFields(Fields<EveryXTileRule> fields) {
  BaseRule::DeclareFields(fields);
  fields("frequency", &EveryXTileRule::Frequency);
  fields("frequency_blackboard_key", &EveryXTileRule::FrequencyBlackboardKey);
}

const TileDescription* ForkTileRule::TryGetTileInternal(IUser& user, Blackboard& blackboard) const {
  // Tiles are grouped in chunks, and a fork must be the first tile of one. GenerateTilesReward has set this counter.
  auto* const chunkCompleted = dynamic_cast<BoolCounterData*>(&blackboard.GetCounter(ChunkCompletedKey));
  const bool startsChunk = chunkCompleted && chunkCompleted->Amount() == 1;
  if (!startsChunk) return nullptr;
  return EveryXTileRule::TryGetTileInternal(user, blackboard);
}

// SourceRule is then switched off.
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
