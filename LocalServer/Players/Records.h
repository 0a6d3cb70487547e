#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "Orvane.Framework/Fields/FieldType.h"

namespace LocalServer {

// What features keep for themselves, of one player or of the world. A record is a struct with a list of fields
// (Orvane.Framework/Fields/Fields.h) and a RecordName; it is new when first asked for.
class Records {
 public:
  using Texts = std::map<std::string, std::string, std::less<>>;  // JSON by name

  template <class T>
  T& Get(bool forChange) {
    Open& open = _open[T::RecordName];
    if (!open.Value) {
      open = {std::make_shared<T>(), &Framework::FieldTypeOf<T>::Type};
      if (!TryRead(T::RecordName, open)) open.Value = std::make_shared<T>();
    }
    open.MayHaveChanged |= forChange;
    return *static_cast<T*>(open.Value.get());
  }

  // With all changes.
  const Texts& Write();
  void Reset(const Texts& texts);

 private:
  struct Open {
    std::shared_ptr<void> Value;
    const Framework::FieldType* Type = nullptr;
    bool MayHaveChanged = false;
  };

  bool TryRead(std::string_view name, const Open& open) const;

  Texts _texts;
  std::map<std::string_view, Open> _open;
};

}  // namespace LocalServer
