#pragma once

#include <memory>
#include <string>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// A feature lock says how far the player must have come before a part of the interface can be used. The lock is
// described in a JSON file. In this example, the store opens at level 3:
//
//   "FeatureLockViewDescription_store": { "FeatureLockViewDescription": { "Settings": {
//       "CounterFeatureLockSettings": { "TooltipLocaleId": "store_locked", "CounterId": "level", "Value": 3 } } } }
//
// FeatureLocks.cpp has all kinds of settings with their fields. FeatureLockView.h shows a lock.
namespace Zendrik::Game {

// Watches whether the player has reached the goal of one lock.
class FeatureLockBehaviour {
 public:
  virtual ~FeatureLockBehaviour() = default;

  Tools::Property<bool> Unlocked;

  virtual std::string GetTooltipLocale() const = 0;  // the key of the text that says why the feature is locked
};

// Says what opens a lock, such as a level that the player must reach.
struct FeatureLockSettings {
  virtual ~FeatureLockSettings() = default;

  // Throws an error if the settings name something that doesn't exist, such as an unknown building.
  virtual std::unique_ptr<FeatureLockBehaviour> BuildBehaviour(Shared::IUser& user) const = 0;

  static constexpr Members<> DeclareFields{};
  static void DeclareVariants(Framework::Variants<std::unique_ptr<FeatureLockSettings>> variants);
};

struct FeatureLockViewDescription : ViewDescription {
  std::unique_ptr<FeatureLockSettings> Settings;  // if there are none, the lock is always open

  static void DeclareFields(Framework::Fields<FeatureLockViewDescription> fields);
};

}  // namespace Zendrik::Game
