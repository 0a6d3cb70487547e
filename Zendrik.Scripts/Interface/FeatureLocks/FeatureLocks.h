#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// What keeps a part of the interface locked until the player has come far enough:
//
//   "FeatureLockViewDescription_store": { "FeatureLockViewDescription": { "Settings": {
//       "CounterFeatureLockSettings": { "TooltipLocaleId": "store_locked", "CounterId": "level", "Value": 3 } } } }
//
// FeatureLocks.cpp has every kind with its fields.
namespace Zendrik::Game {

// Follows the player's state for as long as it lives.
class FeatureLockBehaviour {
 public:
  virtual ~FeatureLockBehaviour() = default;

  Tools::Property<bool> Unlocked;

  // The term that says why it is locked.
  virtual std::string GetTooltipLocale() const = 0;
};

struct FeatureLockSettings {
  virtual ~FeatureLockSettings() = default;

  // Throws for ids that the configuration lacks.
  virtual std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const = 0;

  static constexpr Members<> DeclareFields{};
  static void DeclareVariants(Framework::Variants<std::unique_ptr<FeatureLockSettings>> variants);
};

struct FeatureLockViewDescription : ViewDescription {
  std::unique_ptr<FeatureLockSettings> Settings;  // without any, it is never locked

  static void DeclareFields(Framework::Fields<FeatureLockViewDescription> fields);
};

}  // namespace Zendrik::Game
