#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "Orvane.Framework/Fields/FieldType.h"

namespace LocalServer {

// The records that the server's features keep about one player, or about the world. A record is a struct with a list of
// fields (Orvane.Framework/Fields/Fields.h) and a RecordName. LocalServer/Feature.h has an example.
//
// Changes can be taken back: Revert returns to the records as they were at the last Keep.
class Records {
 public:
  using Texts = std::map<std::string, std::string, std::less<>>;  // each record as JSON, by its name

  // Returns the record of the type T, for reading and changing. If none is stored yet, or if it can't be read, the
  // record has its default values. The reference is valid until the next Revert, Clear or Load.
  template <class T>
  T& Get() {
    Open& open = OpenRecord<T>();
    open.MayHaveChanged = _mayHaveChanged = true;
    return *static_cast<T*>(open.Value.get());
  }
  // Returns the record only for reading. This is cheaper, because Keep doesn't look for changes in it.
  template <class T>
  const T& Peek() const {
    return *static_cast<const T*>(OpenRecord<T>().Value.get());
  }

  // From now on, Revert returns to the records as they are now. Returns whether they have changed since the last Keep.
  bool Keep();
  // Takes back all changes since the last Keep.
  void Revert();
  // Returns the records as they were at the last Keep.
  const Texts& Kept() const { return _kept; }

  // Gives all records their default values. Revert can take this back.
  void Clear();
  // Replaces all records. Revert can't take this back.
  void Load(Texts texts);

 private:
  // A record that a feature has asked for, and that was read from its text. All other records are only kept as texts.
  struct Open {
    std::shared_ptr<void> Value;
    const Framework::FieldType* Type = nullptr;
    bool MayHaveChanged = false;
  };

  template <class T>
  Open& OpenRecord() const {
    Open& open = _open[T::RecordName];
    if (!open.Value) {
      open = {std::make_shared<T>(), &Framework::FieldTypeOf<T>::Type};
      const bool isRead = TryRead(T::RecordName, open);
      if (!isRead) open.Value = std::make_shared<T>();  // the first one may be half filled
    }
    return open;
  }
  bool TryRead(std::string_view name, const Open& open) const;

  mutable std::map<std::string_view, Open> _open;
  Texts _texts;  // all records, but without the changes of the open ones since the last Keep
  Texts _kept;
  bool _mayHaveChanged = false;  // since the last Keep or Revert
};

}  // namespace LocalServer
