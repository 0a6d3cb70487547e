#pragma once

#include "Orvane.DataBinding/Models/ModelAsset.h"

namespace Zendrik::Game {

// An asset with a number as its id. The number is computed from the asset's name.
class IdentifierContainer : public Engine::DataAsset {
 public:
  virtual std::int64_t Id() const { return DataBinding::StringToLong(Name()); }
};

// An asset with a number as its id. The number is written in the asset's JSON file.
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
