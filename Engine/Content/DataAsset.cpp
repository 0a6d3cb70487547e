/*
 * Makes a copy of an asset through its runtime class, for callers that know just the base class.
 */
#include "Engine/Content/DataAsset.h"

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"

namespace Engine {

void DataAsset::DeclareCommonFields(Framework::Fields<DataAsset> fields) {
  fields("name", &DataAsset::_name);
}

std::unique_ptr<DataAsset> Clone(const DataAsset& asset, const Class& itsClass) {
  auto copy = itsClass.Make<DataAsset>();
  if (!copy) throw Framework::ArgumentError(itsClass.FullName() + " can't be made without arguments.");
  itsClass.CopyFields(dynamic_cast<void*>(copy.get()), dynamic_cast<const void*>(&asset));
  // Must follow the copying, since an override may compute values from the fields, as FigureMesh
  // does.
  copy->OnLoaded();
  return copy;
}

}  // namespace Engine
