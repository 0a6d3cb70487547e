#include "Orvane.Local.Network/SignIn/TokenStorage.h"

#include <exception>

namespace Network {
namespace {

using namespace Framework;

std::string FileOf(const std::string& key) {
  return "auth_" + key;
}

// Does `work`, and returns its result, or the text of the error that it has thrown.
template <class T, class F>
IEither<std::string, T> Try(F work, const std::string& errorPrefix = {}) {
  try {
    return Right<T>(work());
  } catch (const std::exception& error) {
    return Left(errorPrefix + error.what());
  }
}

}  // namespace

FileSystemStorage::FileSystemStorage(const Engine::Files& persistentFiles)
    : _files(persistentFiles.Folder() / "FileTokenStorage") {}

IDataStorage::Answer<Unit> FileSystemStorage::Put(const std::string& key, const std::string& value) {
  // `value` is the player's token. It doesn't get into logs, because errors only name the file.
  const auto write = [&] {
    _files.Write(FileOf(key), value);
    return Unit();
  };
  return ToAsync(Try<Unit>(write, FileOf(key) + ".dat write error "));
}

IDataStorage::Answer<std::optional<std::string>> FileSystemStorage::Get(const std::string& key) {
  return ToAsync(Try<std::optional<std::string>>([&] {
    std::optional<std::string> value = _files.Read(FileOf(key));
    if (value && value->empty()) value.reset();  // an empty text is no token
    return value;
  }));
}

IDataStorage::Answer<Unit> FileSystemStorage::Delete(const std::string& key) {
  return ToAsync(Try<Unit>([&] {
    _files.Remove(FileOf(key));
    return Unit();
  }));
}

IEither<std::string, Unit> FileSystemStorage::DeleteAll() {
  return Try<Unit>([&] {
    if (!std::filesystem::exists(_files.Folder())) return Unit();
    for (const auto& file : std::filesystem::directory_iterator(_files.Folder())) {
      const std::string name = file.path().filename();
      const bool isFromPut = name.starts_with(FileOf(""));  // the names of all these files begin like this
      if (isFromPut) _files.Remove(name);
    }
    return Unit();
  });
}

}  // namespace Network
