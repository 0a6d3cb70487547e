#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "Engine/Classes/Class.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/EntityCoroutine.h"

namespace Engine {

// Authored data that belongs to no object: looks, settings, the steps of a story. All who refer to a loaded asset see
// the same one; it is destroyed by whoever owns it.
class DataAsset : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // Called once its stored fields have been read, or copied from another asset.
  virtual void OnLoaded() {}
  // A registered class may be made from a short text that stands where an address would ("box"), or from a file that
  // is no JSON (a picture). All who name the same text or file share the asset. False when it is nothing of the kind.
  virtual bool ReadText(std::string_view /*text*/) { return false; }
  virtual bool ReadBytes(std::string_view /*bytes*/) { return false; }

  static void DeclareCommonFields(Framework::Fields<DataAsset> fields);
  static constexpr Framework::Members<> DeclareFields;  // a class that has stored fields declares them in its place

 private:
  std::string _name;
};

std::unique_ptr<DataAsset> Clone(const DataAsset& asset, const Class& itsClass);

// Another asset with the same stored fields, the name included; it refers to the same other assets. Everything else
// starts anew. A class derived from T must be registered.
template <class T>
std::unique_ptr<T> Clone(const T& asset) {
  const Class& itsClass = typeid(asset) == typeid(T) ? Class::Of<T>() : Class::Get(typeid(asset));
  return std::unique_ptr<T>(static_cast<T*>(Clone(asset, itsClass).release()));
}

}  // namespace Engine
