#pragma once

#include <string>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/DataAsset.h"
#include "Orvane.Framework/Collections/OrderedMap.h"
#include "Orvane.Framework/Errors/Errors.h"

// Finds descriptions by their ids. A description is a struct that a JSON file fills in, such as the sounds of one
// weapon. Each description is an asset of its own, and its name is the id, such as "bat". One more asset lists all
// descriptions of the same kind:
//
//   struct WeaponSoundsAsset : BaseGetAssetDescription<WeaponSounds> {};
//   struct WeaponSoundsAssets : BaseGetAssetDescriptionCollection<WeaponSoundsAsset> {};
//
//   const DescriptionCollection<WeaponSounds> sounds(*assets);   // copies them, so the assets can then be unloaded
//   sounds.Get("bat").Shoot
namespace Zendrik::Game {

template <class T>
struct BaseGetAssetDescription : Engine::DataAsset {
  using DescriptionType = T;
  T Description;

  const std::string& Id() const { return Name(); }

  static void DeclareFields(Framework::Fields<BaseGetAssetDescription> fields) {
    fields("Description", &BaseGetAssetDescription::Description);
  }
};

template <class T>
struct BaseGetAssetDescriptionCollection : Engine::DataAsset {
  std::vector<Engine::Ref<T>> Descriptions;

  static void DeclareFields(Framework::Fields<BaseGetAssetDescriptionCollection> fields) {
    fields("Descriptions", &BaseGetAssetDescriptionCollection::Descriptions);
  }
};

// A loop gets pairs of an id and its description, in the order in which they were added.
template <class T>
class DescriptionCollection {
 public:
  DescriptionCollection() = default;
  template <class Asset>
  explicit DescriptionCollection(const BaseGetAssetDescriptionCollection<Asset>& assets) {
    for (const auto& asset : assets.Descriptions) {
      if (asset) Add(asset->Id(), asset->Description);
    }
  }

  void Add(std::string id, T description) {
    if (TryGet(id)) throw Framework::DuplicateKeyError();
    _descriptions.Set(std::move(id), std::move(description));
  }

  const T& Get(const std::string& id) const {
    const T* const found = TryGet(id);
    if (!found) throw Framework::KeyNotFoundError();
    return *found;
  }
  const T* TryGet(const std::string& id) const { return _descriptions.Find(id); }

  std::size_t Count() const { return _descriptions.Count(); }
  auto begin() const { return _descriptions.begin(); }
  auto end() const { return _descriptions.end(); }

 private:
  Framework::OrderedMap<std::string, T> _descriptions;
};

}  // namespace Zendrik::Game
