#include "Engine/Content/DataAsset.h"

#include "Engine/Classes/Class.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Fields/Records.h"

namespace Engine {

void DataAsset::DeclareCommonFields(Framework::Fields<DataAsset> fields) {
  fields("name", &DataAsset::_name);
}

}  // namespace Engine
