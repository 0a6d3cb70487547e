#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLocks.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

class SingleFeatureLockBehaviour : public FeatureLockBehaviour {
 public:
  template <class... Watched>
  SingleFeatureLockBehaviour(std::string tooltip, std::function<bool()> isUnlocked, Watched&... watched)
      : _tooltip(std::move(tooltip)), _observer(watched..., [this, isUnlocked] { Unlocked.SetValue(isUnlocked()); }) {
    Unlocked.SetValue(isUnlocked());
  }

  std::string GetTooltipLocale() const override { return _tooltip; }

 private:
  std::string _tooltip;
  Shared::SharedDataObserver _observer;
};

// This lock consists of several others, and opens when all of them are open.
class CompositeFeatureLockBehaviour : public FeatureLockBehaviour {
 public:
  CompositeFeatureLockBehaviour(const std::vector<std::unique_ptr<FeatureLockSettings>>& locks, Shared::IUser& user) {
    for (const auto& lock : locks) {
      if (!lock) continue;
      _parts.push_back(lock->BuildBehaviour(user));
      _parts.back()->Unlocked.Changed.Subscribe(Framework::On<&CompositeFeatureLockBehaviour::OnPartChanged>(this));
    }
    UpdateUnlocked();
  }

  std::string GetTooltipLocale() const override { return _failed ? _failed->GetTooltipLocale() : ""; }

 private:
  void OnPartChanged(const bool&, const bool&) { UpdateUnlocked(); }
  void UpdateUnlocked() {
    const auto locked = std::ranges::find_if(_parts, [](const auto& part) { return !part->Unlocked.Value(); });
    const bool areAllUnlocked = locked == _parts.end();
    if (!areAllUnlocked) _failed = locked->get();      // the tooltip explains this one
    Unlocked.SetValueWithCallChanged(areAllUnlocked);  // even if it stays locked, the tooltip may have changed
  }

  std::vector<std::unique_ptr<FeatureLockBehaviour>> _parts;
  const FeatureLockBehaviour* _failed = nullptr;
};

// The base of all locks with a single condition, such as a level.
struct SingleFeatureLockSettings : FeatureLockSettings {
  std::string TooltipLocaleId;  // the key of the text that says why this is locked

  // `watched` are the parts of the player's state on which `isUnlocked` depends.
  std::unique_ptr<FeatureLockBehaviour> Watch(std::function<bool()> isUnlocked, auto&... watched) const {
    return std::make_unique<SingleFeatureLockBehaviour>(TooltipLocaleId, std::move(isUnlocked), watched...);
  }
};

struct CounterFeatureLockSettings : SingleFeatureLockSettings {
  std::string CounterId;
  std::int64_t Value = 1;

  std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const override {
    Shared::ICounterData& counter = user.GetCounter(CounterId);
    return Watch([&counter, needed = Value] { return counter.Amount() >= needed; }, counter);
  }
  using Self = CounterFeatureLockSettings;
  static constexpr Members<&Self::TooltipLocaleId, &Self::CounterId, &Self::Value> DeclareFields{};
};

// The grade of a building is the level to which it has been upgraded.
struct BuildingFeatureLockSettings : SingleFeatureLockSettings {
  std::string BuildingId;
  bool FinalGrade = false;
  int GradeIndex = 1;

  std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const override {
    Shared::BuildingData& building = user.GetBuilding(BuildingId);
    const auto isUnlocked = [&building, isFinal = FinalGrade, needed = GradeIndex] {
      return isFinal ? building.IsFinalGrade() : building.GradeIndex.Value() >= needed;
    };
    return Watch(isUnlocked, building);  // calls isUnlocked whenever the building has changed
  }
  using Self = BuildingFeatureLockSettings;
  static constexpr Members<&Self::TooltipLocaleId, &Self::BuildingId, &Self::FinalGrade, &Self::GradeIndex>
      DeclareFields{};
};

// Unlocked when a piece of equipment has been upgraded to its last level (Full), to a certain level (Grade), or to a
// certain group of levels (GradeInterval).
struct EquipmentFeatureLockSettings : SingleFeatureLockSettings {
  enum class CheckType { Full, Grade, GradeInterval };

  std::string EquipmentId;
  CheckType Type = CheckType::Full;
  int Index = 1;

  std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const override {
    Shared::EquipmentData& item = user.GetEquipment(EquipmentId);
    const auto isUnlocked = [&item, type = Type, needed = Index] {
      if (type == CheckType::Full) return item.IsFinalGrade();
      if (type == CheckType::Grade) return item.GradeIndex.Value() >= needed;
      // An interval is a group of grades that look alike.
      return type == CheckType::GradeInterval && item.GetIntervalIndex() >= needed;
    };
    return Watch(isUnlocked, item);  // calls isUnlocked whenever the item has changed
  }
  using Self = EquipmentFeatureLockSettings;
  static constexpr Members<&Self::TooltipLocaleId, &Self::EquipmentId, &Self::Type, &Self::Index> DeclareFields{};
};

struct CardExchangeFeatureLockSettings : SingleFeatureLockSettings {
  std::string Exchanger;
  int Grade = 0;  // the number of the prize

  // The player can exchange duplicate cards for prizes: each card is worth some points.
  std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const override {
    const auto& exchanger = user.Metadata().CollectionsExchangers.Get(Exchanger);
    if (Grade < 0 || Grade >= std::ssize(exchanger.Grades)) throw Framework::ArgumentRangeError("Grade");
    const auto isUnlocked = [&exchanger, &user, needed = exchanger.Grades[Grade].Points] {
      return exchanger.GetDuplicatePoints(user, exchanger.GetDuplicates(user)) >= needed;
    };
    return Watch(isUnlocked, exchanger, user);  // calls isUnlocked whenever the player's cards have changed
  }
  using Self = CardExchangeFeatureLockSettings;
  static constexpr Members<&Self::TooltipLocaleId, &Self::Exchanger, &Self::Grade> DeclareFields{};
};

struct CompositeFeatureLockSettings : FeatureLockSettings {
  std::vector<std::unique_ptr<FeatureLockSettings>> Locks;

  std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const override {
    return std::make_unique<CompositeFeatureLockBehaviour>(Locks, user);
  }
  static constexpr Members<&CompositeFeatureLockSettings::Locks> DeclareFields{};
};

const Engine::Register<FeatureLockViewDescription, CounterFeatureLockSettings, BuildingFeatureLockSettings,
                       EquipmentFeatureLockSettings, CardExchangeFeatureLockSettings, CompositeFeatureLockSettings>
    classes;

}  // namespace

void FeatureLockSettings::DeclareVariants(Framework::Variants<std::unique_ptr<FeatureLockSettings>> variants) {
  Engine::AddRegistered(variants);
}

void FeatureLockViewDescription::DeclareFields(Framework::Fields<FeatureLockViewDescription> fields) {
  fields("Settings", &FeatureLockViewDescription::Settings);
}

}  // namespace Zendrik::Game
