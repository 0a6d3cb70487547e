#include "LocalServer/Vault.h"

#include <fmt/format.h>

#include <fstream>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace LocalServer {
namespace {

using namespace Framework;

constexpr const char* Journal = "Journal";
constexpr std::size_t SealLength = 64 + 2;

constexpr std::string_view CopyEnding = ".copy";

std::string CopyOf(const std::string& name) {
  return name + std::string(CopyEnding);
}

std::string Sealed(const std::string& content) {
  return content + '\n' + Sha256(content) + '\n';
}

std::optional<std::string> Unsealed(const std::optional<std::string>& file) {
  if (!file || file->size() < SealLength) return std::nullopt;
  std::string content = file->substr(0, file->size() - SealLength);
  return Sealed(content) == *file ? std::optional(std::move(content)) : std::nullopt;
}

Vault::Contents ContentsOf(const std::string& journal) {
  const IValue stored = MessagePackDecoder::Decode(Bytes(journal.begin(), journal.end()));
  Vault::Contents contents;
  for (const auto& [name, content] : stored.AsMap()) {
    const Bytes bytes = content.AsByteArray();
    contents[name.AsString()].assign(bytes.begin(), bytes.end());
  }
  return contents;
}

}  // namespace

Vault::Vault(const Engine::Files& files) : _files(files) {
  if (!_files.Has(Journal)) return;
  const std::optional<std::string> journal = Unsealed(_files.Read(Journal));
  if (!journal) {
    _files.PutAside(Journal, "its checksum is wrong");
    return;
  }
  _unfinished = ContentsOf(*journal);
  FinishWrite();
}

std::optional<std::string> Vault::Peek(const Engine::Files& files, const std::string& name) {
  if (const std::optional<std::string> journal = Unsealed(files.Read(Journal))) {
    const Contents unfinished = ContentsOf(*journal);
    if (const auto found = unfinished.find(name); found != unfinished.end()) return found->second;
  }
  const std::optional<std::string> content = Unsealed(files.Read(name));
  return content ? content : Unsealed(files.Read(CopyOf(name)));
}

bool Vault::Has(const std::string& name) const {
  return _unfinished.contains(name) || _files.Has(name) || _files.Has(CopyOf(name));
}

std::set<std::string> Vault::Names(std::string_view ending) const {
  std::set<std::string> names;
  const auto add = [&](std::string name) {
    if (name.ends_with(CopyEnding)) name.resize(name.size() - CopyEnding.size());
    if (name.ends_with(ending)) names.insert(std::move(name));
  };
  for (const auto& [name, content] : _unfinished) add(name);
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(_files.Folder(), missing)) add(entry.path().filename());
  return names;
}

std::optional<std::string> Vault::Read(const std::string& name) const {
  if (const auto found = _unfinished.find(name); found != _unfinished.end()) return found->second;
  if (std::optional<std::string> content = Unsealed(_files.Read(name))) return content;
  std::optional<std::string> copy = Unsealed(_files.Read(CopyOf(name)));
  if (_files.Has(name)) {
    _files.PutAside(name, copy ? "its checksum is wrong; the game goes on from its copy"
                               : "its checksum is wrong, and it has no good copy");
  }
  // The next write must not find the copy alone, for it overwrites that in place.
  if (copy) Engine::Guard([&] { _files.Write(name, Sealed(*copy)); });
  return copy;
}

void Vault::Write(Contents contents) {
  if (contents.size() == 1 && _unfinished.empty()) return WriteOne(contents.begin()->first, contents.begin()->second);
  contents.insert(_unfinished.begin(), _unfinished.end());
  std::vector<std::pair<std::string_view, IValue>> pairs;
  for (const auto& [name, content] : contents) {
    pairs.emplace_back(name, ByteArrayValue({reinterpret_cast<const std::uint8_t*>(content.data()), content.size()}));
  }
  const Bytes journal = WriteMessagePack(DictionaryValue(std::move(pairs)));
  _files.Write(Journal, Sealed({journal.begin(), journal.end()}));
  _unfinished = std::move(contents);
  FinishWrite();
}

// With the journal on the disk the write has happened. Where the files can't follow now, they do with the next.
void Vault::FinishWrite() {
  Engine::Guard([this] {
    for (const auto& [name, content] : _unfinished) WriteOne(name, content);
    _files.Remove(Journal);
    _unfinished.clear();
  });
}

void Vault::WriteOne(const std::string& name, const std::string& content) const {
  const std::string sealed = Sealed(content);
  _files.Write(name, sealed);
  // Nobody waits for the spare to reach the disk: while it is torn, the file itself is good.
  const std::filesystem::path copy = _files.Path(CopyOf(name));
  std::error_code ignored;
  std::filesystem::remove(copy, ignored);
  std::ofstream spare(copy, std::ios::binary);
  std::filesystem::permissions(copy, std::filesystem::status(_files.Path(name), ignored).permissions(), ignored);
  spare << sealed;
}

void Vault::PutAside(const std::string& name, std::string_view reason) const {
  // Where the disk was full, the copy is the only one that there is.
  if (!_files.Has(name) && _files.Has(CopyOf(name))) {
    std::filesystem::rename(_files.Path(CopyOf(name)), _files.Path(name));
  }
  _files.Remove(CopyOf(name));
  if (_files.Has(name)) _files.PutAside(name, reason);
}

}  // namespace LocalServer
