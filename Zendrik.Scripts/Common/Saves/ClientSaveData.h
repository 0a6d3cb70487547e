#pragma once

#include <string_view>

#include "Orvane.Framework/Fields/JsonText.h"

// A record that is stored in a small JSON file, so that the client still has it after a restart:
//
//   struct QuestsSaveData : ClientSaveData<SavedQuests> {
//     std::string_view FileName() const override { return SaveExtension::QuestsFileName; }
//   };
namespace Zendrik::Game {

class AnyClientSaveData {
 public:
  virtual ~AnyClientSaveData() = default;

  virtual std::string_view FileName() const = 0;
  // If the file is missing or damaged, the record doesn't change.
  void Load();
  // If this fails, for example because the disk is full, the player is told so and plays on without the file.
  void Save();

 protected:
  explicit AnyClientSaveData(const std::type_info& record) : _record(record) {}

 private:
  virtual void Read(std::string_view text) = 0;
  virtual std::string Write() const = 0;

  const std::type_info& _record;
  bool _isRefused = false;  // true if the last save has failed
};

template <class T>
class ClientSaveData : public AnyClientSaveData {
 public:
  T SaveData;

 protected:
  ClientSaveData() : AnyClientSaveData(typeid(T)) {}

  virtual void OnLoadHandler(T&) {}

 private:
  void Read(std::string_view text) final {
    if (std::optional<T> read = Framework::FromJson<T>(text)) SaveData = std::move(*read);
    OnLoadHandler(SaveData);
  }
  std::string Write() const final { return Framework::ToJson(SaveData); }
};

}  // namespace Zendrik::Game
