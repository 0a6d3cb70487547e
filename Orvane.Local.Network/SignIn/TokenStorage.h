#pragma once

#include <optional>
#include <string>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"

// Keeps the player's token and the device's id between runs.
namespace Network {

// What the platform offers for it. Every call is answered; Left says why it failed.
class IDataStorage {
 public:
  template <class T>
  using Answer = Framework::Awaiter<Framework::IEither<std::string, T>>;

  virtual ~IDataStorage() = default;

  virtual Answer<Framework::Unit> Put(const std::string& key, const std::string& value) = 0;
  // Nothing where there is no text, or an empty one.
  virtual Answer<std::optional<std::string>> Get(const std::string& key) = 0;
  virtual Answer<Framework::Unit> Delete(const std::string& key) = 0;
};

// One file for each key, in a folder of their own. Only the player can read them.
class FileSystemStorage final : public IDataStorage {
 public:
  explicit FileSystemStorage(const Engine::Files& persistentFiles);

  Answer<Framework::Unit> Put(const std::string& key, const std::string& value) override;
  Answer<std::optional<std::string>> Get(const std::string& key) override;
  Answer<Framework::Unit> Delete(const std::string& key) override;
  Framework::IEither<std::string, Framework::Unit> DeleteAll();

 private:
  Engine::Files _files;
};

}  // namespace Network
