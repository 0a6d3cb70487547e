#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "Orvane.Framework/Fields/FieldType.h"

namespace LocalServer {

// The records that the server's features keep about one player, or about the world. A record is a struct with a list of
// fields (Orvane.Framework/Fields/Fields.h) and a RecordName. LocalServer/Feature.h has an example.
class Records {
 public:
  using Texts = std::map<std::string, std::string, std::less<>>;  // each record as JSON, by its name

  // Returns the record of this class. If there is none yet, or none that can be read, it has its default values. Pass
  // forChange if the caller may change the record: otherwise Write leaves the changes out.
  template <class T>
  T& Get(bool forChange) {
    Open& open = _open[T::RecordName];
    if (!open.Value) {
      open = {std::make_shared<T>(), &Framework::FieldTypeOf<T>::Type};
      const bool isRead = TryRead(T::RecordName, open);
      if (!isRead) open.Value = std::make_shared<T>();  // the first one may be half filled
    }
    open.MayHaveChanged |= forChange;
    return *static_cast<T*>(open.Value.get());
  }

  // Returns all records as texts, with the latest changes.
  const Texts& Write();
  // Replaces all records by these. References to the old ones become invalid.
  void Reset(const Texts& texts);

 private:
  // A record that has been asked for since the last Reset. All others exist only as texts.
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
