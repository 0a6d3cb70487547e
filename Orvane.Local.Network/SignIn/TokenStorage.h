#pragma once

#include <optional>
#include <string>

#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"

// Stores the player's token and the device's id, so that they are still there when the game is started again.
namespace Network {

// In an answer, Left says why the call has failed.
class IDataStorage {
 public:
  template <class T>
  using Answer = Framework::Awaiter<Framework::IEither<std::string, T>>;

  virtual ~IDataStorage() = default;

  virtual Answer<Framework::Unit> Put(const std::string& key, const std::string& value) = 0;
  // The answer is empty if there is no text under this key, or if the text is empty.
  virtual Answer<std::optional<std::string>> Get(const std::string& key) = 0;
  virtual Answer<Framework::Unit> Delete(const std::string& key) = 0;
};

// Stores each text in a file of its own. Other users of this device can't read these files.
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
