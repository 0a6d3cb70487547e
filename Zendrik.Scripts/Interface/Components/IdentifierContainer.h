/*
 * Gives data assets a numeric ID, parsed from the asset's name or read from a field of its own.
 */
#pragma once

#include "Orvane.DataBinding/Models/ModelAsset.h"

namespace Zendrik::Game {

class IdentifierContainer : public Engine::DataAsset {
 public:
  // Follows the name, so renaming the asset changes the ID.
  virtual std::int64_t Id() const { return DataBinding::StringToLong(Name()); }
};

class CustomIdentifierContainer : public IdentifierContainer {
 public:
  std::int64_t Id() const override { return _id; }

  static void DeclareFields(Framework::Fields<CustomIdentifierContainer> fields) {
    fields("Id", &CustomIdentifierContainer::_id);
  }

 private:
  std::int64_t _id = 0;
};

}  // namespace Zendrik::Game
