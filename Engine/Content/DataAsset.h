#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "Engine/Classes/Class.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/EntityCoroutine.h"

namespace Engine {

// Data from the content that isn't part of an object, such as settings or the look of a thing. Everybody who refers to
// the same asset gets the same DataAsset. It is destroyed when nobody uses it any more.
class DataAsset : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // Also called when the fields were copied from another asset.
  virtual void OnLoaded() {}
  // Some assets aren't written as JSON. A class can make them itself, by overriding one of these functions:
  //
  // - ReadText gets a short text that stands where the address of a file would be, such as "box" for a shape.
  // - ReadBytes gets the bytes of a file, such as a picture.
  //
  // They return false if they can't read it. Everybody who names the same text or file gets the same asset.
  virtual bool ReadText(std::string_view /*text*/) { return false; }
  virtual bool ReadBytes(std::string_view /*bytes*/) { return false; }

  static void DeclareCommonFields(Framework::Fields<DataAsset> fields);
  static constexpr Framework::Members<> DeclareFields;  // a class with stored fields has its own one

 private:
  std::string _name;
};

// Use this if the class is only known while the game runs.
std::unique_ptr<DataAsset> Clone(const DataAsset& asset, const Class& itsClass);

// Also copies the name. If the asset refers to another one, the copy refers to the same one.
template <class T>
std::unique_ptr<T> Clone(const T& asset) {
  const Class& itsClass = typeid(asset) == typeid(T) ? Class::Of<T>() : Class::Get(typeid(asset));
  return std::unique_ptr<T>(static_cast<T*>(Clone(asset, itsClass).release()));
}

}  // namespace Engine
