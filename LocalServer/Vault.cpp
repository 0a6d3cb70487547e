#include "LocalServer/Vault.h"

#include <cerrno>
#include <fstream>
#include <system_error>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Flushing.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace LocalServer {
namespace {

using namespace Framework;

// Holds the new contents of several files while these are being written.
constexpr const char* Journal = "Journal";
constexpr std::string_view CopyEnding = ".copy";
constexpr std::size_t ChecksumLineLength = 64 + 2;  // with the line breaks before and after the checksum

std::string CopyOf(const std::string& name) {
  return name + std::string(CopyEnding);
}

std::string AddChecksum(const std::string& content) {
  return content + '\n' + Sha256(content) + '\n';
}

// Returns the content before the line with the checksum, or nothing if the file is missing or damaged.
std::optional<std::string> CheckAndRemoveChecksum(const std::optional<std::string>& file) {
  if (!file || file->size() < ChecksumLineLength) return std::nullopt;
  std::string content = file->substr(0, file->size() - ChecksumLineLength);
  const bool isIntact = AddChecksum(content) == *file;
  if (!isIntact) return std::nullopt;
  return content;
}

// The journal is an empty file once its files are written.
bool HasJournal(const Engine::Files& files) {
  return files.Has(Journal) && !std::filesystem::is_empty(files.Path(Journal));
}

// A journal holds the contents of several files.
Vault::Contents ReadJournal(const std::string& journal) {
  const IValue stored = MessagePackDecoder::Decode(Bytes(journal.begin(), journal.end()));
  Vault::Contents contents;
  for (const auto& [name, content] : stored.AsMap()) {
    const Bytes bytes = content.AsByteArray();
    contents[name.AsString()].assign(bytes.begin(), bytes.end());
  }
  return contents;
}

}  // namespace

// The journal still holds files if the last server was killed while it was writing them.
Vault::Vault(const Engine::Files& files) : _files(files) {
  if (!HasJournal(_files)) return;
  const std::optional<std::string> journal = CheckAndRemoveChecksum(_files.Read(Journal));
  if (!journal) {
    _files.PutAside(Journal, "its checksum is wrong");
    return;
  }
  _unfinished = ReadJournal(*journal);
  FinishWrite();
}

// Unlike Read, changes nothing on the disk, because a server may be using the files.
std::optional<std::string> Vault::Peek(const Engine::Files& files, const std::string& name) {
  // If a write was interrupted, the new contents of the files are still in the journal.
  if (const std::optional<std::string> journal = CheckAndRemoveChecksum(files.Read(Journal))) {
    const Contents unfinished = ReadJournal(*journal);
    const auto found = unfinished.find(name);
    if (found != unfinished.end()) return found->second;
  }

  const std::optional<std::string> content = CheckAndRemoveChecksum(files.Read(name));
  return content ? content : CheckAndRemoveChecksum(files.Read(CopyOf(name)));
}

bool Vault::Has(const std::string& name) const {
  return _unfinished.contains(name) || _files.Has(name) || _files.Has(CopyOf(name));
}

std::set<std::string> Vault::PeekNames(const Engine::Files& files, std::string_view ending) {
  std::set<std::string> names;
  for (const auto& entry : std::filesystem::directory_iterator(files.Folder())) {
    std::string name = entry.path().filename();
    // If a file was lost, its copy may still be there. So the name of a copy counts as that of its file.
    if (name.ends_with(CopyEnding)) name.resize(name.size() - CopyEnding.size());
    const bool isHidden = name.starts_with('.');  // a Mac puts "._player1.account" beside "player1.account"
    if (name.ends_with(ending) && !isHidden) names.insert(std::move(name));
  }
  return names;
}

std::set<std::string> Vault::Names(std::string_view ending) const {
  std::set<std::string> names = PeekNames(_files, ending);
  // Some files may be only in the journal, because they couldn't be written yet.
  for (const auto& [name, content] : _unfinished) {
    if (name.ends_with(ending)) names.insert(name);
  }
  return names;
}

std::optional<std::string> Vault::Read(const std::string& name) const {
  // The last write may have failed halfway. Then _unfinished has a newer content than the file.
  const auto unfinished = _unfinished.find(name);
  if (unfinished != _unfinished.end()) return unfinished->second;

  try {
    std::optional<std::string> content = CheckAndRemoveChecksum(_files.Read(name));
    if (content) return content;
  } catch (const std::system_error&) {
    // The disk can't read the file. If there is no good copy either, leave the file as it is.
    if (!CheckAndRemoveChecksum(_files.Read(CopyOf(name)))) throw;
  }
  return RestoreFromCopy(name);
}

// Called when the file can't be used. Returns nothing if there is no good copy.
std::optional<std::string> Vault::RestoreFromCopy(const std::string& name) const {
  std::optional<std::string> copy = CheckAndRemoveChecksum(_files.Read(CopyOf(name)));
  if (_files.Has(name)) {
    _files.PutAside(name, copy ? "it is damaged; the game goes on from its copy"
                               : "its checksum is wrong, and it has no good copy");
  }
  // If the file can't be restored, the copy can still be used. So the error is only logged.
  if (copy) Engine::Guard([&] { Engine::WaitForDisk([&] { _files.Write(name, AddChecksum(*copy)); }); });
  return copy;
}

// Puts the contents into a journal first. If the server is killed during the write, the next start finishes it.
void Vault::Write(Contents contents) {
  // An earlier call may have failed to write some files. Write them now, unless `contents` has newer ones.
  contents.insert(_unfinished.begin(), _unfinished.end());

  // A single file needs no journal, because it is replaced in one step anyway. But if there is still an old journal,
  // replace it by a new one: otherwise, the next start would write the old contents again. So look on the disk, which
  // may have taken a journal although it has reported an error.
  const bool hasOldJournal = !_unfinished.empty() || HasJournal(_files);
  const bool needsJournal = contents.size() > 1 || hasOldJournal;
  if (needsJournal) {
    Engine::WaitForDisk([&] { WriteJournal(contents); });
    _unfinished = std::move(contents);
    FinishWrite();
  } else {
    Engine::WaitForDisk([&] {
      for (const auto& [name, content] : contents) WriteOne(name, content);
    });
  }
}

// If the server is killed before it has written each of these files, ReadJournal reads them from here.
void Vault::WriteJournal(const Contents& contents) const {
  std::vector<std::pair<std::string_view, IValue>> pairs;
  for (const auto& [name, content] : contents) {
    pairs.emplace_back(name, ByteArrayValue({reinterpret_cast<const std::uint8_t*>(content.data()), content.size()}));
  }
  const Bytes journal = WriteMessagePack(DictionaryValue(std::move(pairs)));
  WriteFile(Journal, AddChecksum({journal.begin(), journal.end()}));
}

// If a file can't be written, the error is only logged, because nothing is lost: Read takes the contents from
// _unfinished, and the next Write or the next start of the server tries again.
void Vault::FinishWrite() {
  Engine::Guard([this] {
    Engine::WaitForDisk([this] {
      for (const auto& [name, content] : _unfinished) WriteOne(name, content);
      // Many backups keep files that are gone, and would bring back this journal one day. So leave an empty one.
      _files.Remove(Journal);
      std::ofstream{_files.Path(Journal)};
    });
    _unfinished.clear();
  });
}

// If somebody has moved or deleted the folder while the server runs, this throws. Files::Write would make a new folder,
// and the next start would find no account there, and begin a new game.
void Vault::WriteFile(const std::string& name, const std::string& file) const {
  const std::filesystem::path& folder = _files.Folder();
  if (!std::filesystem::exists(folder)) throw std::system_error(ENOENT, std::generic_category(), folder);
  _files.Write(name, file);
}

void Vault::WriteOne(const std::string& name, const std::string& content) const {
  const std::string file = AddChecksum(content);
  WriteFile(name, file);

  // Replace the old copy, even if it is read-only. Don't use _files.Write, which would wait until the copy is on the
  // disk: if a crash damages the copy, the file itself is intact.
  const std::filesystem::path copyPath = _files.Path(CopyOf(name));
  std::error_code ignored;
  std::filesystem::remove(copyPath, ignored);
  std::ofstream copy(copyPath, std::ios::binary);

  // Whoever can't read the file must not be able to read its copy.
  std::filesystem::permissions(copyPath, std::filesystem::status(_files.Path(name), ignored).permissions(), ignored);
  copy << file;
}

// The caller has read this file, but can't understand it. So the file is kept, but not read again.
void Vault::PutAside(const std::string& name, std::string_view reason) const {
  // If the file is missing, the caller has got the content of its copy. So treat the copy as the file.
  const bool isOnlyCopyLeft = !_files.Has(name) && _files.Has(CopyOf(name));
  if (isOnlyCopyLeft) std::filesystem::rename(_files.Path(CopyOf(name)), _files.Path(name));

  // The copy has the same content, which the caller can't understand. If it stayed, Read would restore the file.
  _files.Remove(CopyOf(name));
  if (_files.Has(name)) _files.PutAside(name, reason);
}

}  // namespace LocalServer
