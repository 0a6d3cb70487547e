#pragma once

#include <string_view>

#include "Orvane.Framework/Fields/JsonText.h"

// A record of the client that outlasts the run in a small JSON file:
//
//   struct QuestsSaveData : ClientSaveData<SavedQuests> {
//     std::string_view FileName() const override { return SaveExtension::QuestsFileName; }
//   };
namespace Zendrik::Game {

class AnyClientSaveData {
 public:
  virtual ~AnyClientSaveData() = default;

  virtual std::string_view FileName() const = 0;
  // A file that is missing or damaged leaves the record as it is; a damaged one is logged as an error.
  void Load();
  // Where the disk takes nothing, such as a full one, the player is told so and plays on: the game can do without the
  // file. The next change tries again.
  void Save();

 protected:
  explicit AnyClientSaveData(const std::type_info& record) : _record(record) {}

 private:
  virtual void Read(std::string_view text) = 0;
  virtual std::string Write() const = 0;

  const std::type_info& _record;
  bool _isRefused = false;  // since the last save that the disk has taken
};

template <class T>
class ClientSaveData : public AnyClientSaveData {
 public:
  T SaveData;

 protected:
  ClientSaveData() : AnyClientSaveData(typeid(T)) {}

  // After each load that succeeded.
  virtual void OnLoadHandler(T&) {}

 private:
  void Read(std::string_view text) final {
    if (std::optional<T> read = Framework::FromJson<T>(text)) SaveData = std::move(*read);
    OnLoadHandler(SaveData);
  }
  std::string Write() const final { return Framework::ToJson(SaveData); }
};

}  // namespace Zendrik::Game
