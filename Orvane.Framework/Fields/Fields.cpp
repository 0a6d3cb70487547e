#include "Orvane.Framework/Fields/Fields.h"

namespace Framework {

void AddField(FieldList& list, std::string_view name, std::size_t offset, const FieldType& type,
              std::shared_ptr<const void> defaultValue) {
  list.push_back({name, offset, &type, std::move(defaultValue)});
}

const FieldList& KeepFields(void (*declare)(FieldList& fields)) {
  auto list = std::make_unique<FieldList>();
  declare(*list);
  return *list.release();  // never destroyed, because static objects may still use their fields at the program's end
}

}  // namespace Framework
