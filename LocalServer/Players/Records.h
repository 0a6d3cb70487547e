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
// Changes can be taken back: RollBack returns to the records as they were at the last Commit.
class Records {
 public:
  using Texts = std::map<std::string, std::string, std::less<>>;  // each record as JSON, by its name

  // If no record of this type is stored yet, or if it can't be read, the record has its default values. The reference
  // is valid until the next RollBack, Clear or Load.
  template <class T>
  T& Get() {
    Open& open = OpenRecord<T>();
    open.MayHaveChanged = _mayHaveChanged = true;
    return *static_cast<T*>(open.Value.get());
  }
  // Cheaper than Get, because Commit doesn't look for changes in the record.
  template <class T>
  const T& Peek() const {
    return *static_cast<const T*>(OpenRecord<T>().Value.get());
  }

  // Returns whether the records have changed since the last Commit.
  bool Commit();
  void RollBack();
  const Texts& Committed() const { return _committed; }

  void Clear();            // RollBack can take this back
  void Load(Texts texts);  // RollBack can't take this back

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
  Texts _texts;  // all records, but without the changes of the open ones since the last Commit
  Texts _committed;
  bool _mayHaveChanged = false;  // since the last Commit or RollBack
};

}  // namespace LocalServer
