#include "Engine/Content/Assets.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "Engine/Content/AssetReference.h"
#include "Engine/Content/TextAsset.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Lifetime.h"
#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {
namespace {

using Framework::Awaiter;

Assets* CurrentAssets = nullptr;

std::string_view AddressOf(std::string_view key) {
  return key.substr(0, key.find('/'));
}

// What a worker makes of a file.
struct Parsed {
  std::string Place;
  std::string Bytes;
  nlohmann::ordered_json Json;  // of authored content
};

Parsed Parse(const ContentIndex::Entry& entry) {
  Parsed parsed{entry.Path.string(), ReadWholeFile(entry.Path), {}};
  if (entry.Path.extension() != ".json") return parsed;
  if (!entry.Member.empty()) {
    parsed.Place += "/" + entry.Member;
    // The lines before it stay, so that an error tells the right one.
    const std::size_t begin = std::min(entry.Begin, parsed.Bytes.size());
    const auto lines = std::ranges::count(std::string_view(parsed.Bytes).substr(0, begin), '\n');
    parsed.Bytes = std::string(static_cast<std::size_t>(lines), '\n') + parsed.Bytes.substr(begin, entry.End - begin);
  }
  try {
    parsed.Json = Framework::ParseJson(parsed.Bytes);
  } catch (const Framework::FormatError& error) {
    throw Framework::FormatError(fmt::format("{}: {}", parsed.Place, error.what()));
  }
  return parsed;
}

void Fill(Content& content, Parsed parsed, std::string name, ContentSource find) {
  if (parsed.Json.is_null()) {
    auto asset = std::make_unique<TextAsset>();
    asset->SetName(std::move(name));
    asset->Bytes = std::move(parsed.Bytes);
    content.Assets.push_back(std::move(asset));
    return;
  }
  ReadContent(std::move(parsed.Json), std::move(parsed.Place), std::move(name), content, std::move(find));
}

bool IsOrCarries(const Entity& entity, const Class& wanted) {
  const auto* object = dynamic_cast<const Object*>(&entity);
  if (!object) {
    const Class* its = Class::Find(typeid(entity));
    return its && its->IsDerivedFrom(wanted.Type());
  }
  return std::ranges::any_of(object->Components(),
                             [&](const auto& each) { return each->RuntimeClass().IsDerivedFrom(wanted.Type()); });
}

bool HasCoroutines(const Content& content) {
  const auto has = [](const auto& entity) { return entity->HasCoroutines(); };
  return std::ranges::any_of(content.Assets, has) || std::ranges::any_of(content.Objects, has);
}

// For the one who is to end the load. Once all copies of it are gone nobody will, and those who wait go as well: they
// would keep the load, which keeps them.
std::shared_ptr<LoadOperation> ToEnd(const std::shared_ptr<LoadOperation>& operation) {
  return {operation.get(), [operation](LoadOperation*) {
            if (!operation->Done.IsCompleted()) operation->Done = {};
          }};
}

void Fail(LoadOperation& operation, const std::exception_ptr& error) {
  if (!operation.IsReleased) Log::Error(Framework::Describe(error));
  operation.Fail(error);
}
void Fail(LoadOperation& operation, std::string text) {
  Fail(operation, std::make_exception_ptr(Framework::Error(std::move(text))));
}

}  // namespace

struct Assets::Request {
  std::string Key;
  Wanted As;
  std::shared_ptr<LoadOperation> Operation;
};

struct Assets::File {
  std::string Address;
  bool IsRead = false;  // or being read
  Content Loaded;
  std::vector<File*> Uses;
  std::shared_ptr<const void> Hold = std::make_shared<char>();  // shared by those who hold it
  std::vector<Request> Waiting;
  bool IsUsed = false;

  Entity* Find(std::string_view key) const {
    return key == Address ? Loaded.Main() : Loaded.FindInside(key.substr(Address.size() + 1));
  }
  bool IsHeld() const { return Hold.use_count() > 1 || !Waiting.empty() || HasCoroutines(Loaded); }
  void Answer(const Request& request) const {
    const auto& [key, wanted, operation] = request;
    Entity* const found = Find(key);
    if (!found) return Fail(*operation, fmt::format("There is no asset \"{}\".", key));
    if (void* const result = wanted.As(*found)) return operation->Succeed({result, *found}, Hold);
    Fail(*operation, fmt::format("{} is no {}.", ToText(*found), Framework::TypeName(*wanted.Type)));
  }
};

struct Assets::OpenedScene {
  Ref<Scene> Opened;
  Content Loaded;
  std::vector<File*> Uses;
};

Assets::Assets(const std::filesystem::path& folder) : _index(folder) {
  CurrentAssets = this;
}

Assets::~Assets() {
  CurrentAssets = nullptr;
}

bool Assets::Exists() {
  return CurrentAssets != nullptr;
}

Assets& Assets::Current() {
  if (!CurrentAssets) throw Framework::InvalidOperationError("There is no content.");
  return *CurrentAssets;
}

std::shared_ptr<LoadOperation> Assets::Load(std::string_view key, Wanted wanted) {
  auto operation = std::make_shared<LoadOperation>();
  Request request{std::string(key), wanted, ToEnd(operation)};
  const std::string_view address = AddressOf(key);
  if (const Class* itsClass = Class::Find(*wanted.Type); IsMadeByClass(key, itsClass)) {
    if (const File* made = MakeByClass(key, *itsClass)) {
      request.Key = made->Address;
      made->Answer(request);
    } else {
      Fail(*operation, fmt::format("There is no asset \"{}\".", key));
    }
    return operation;
  }
  if (!_index.Find(address)) {
    Fail(*operation, fmt::format("There is no asset \"{}\".", key));
    return operation;
  }
  File& file = _files[std::string(address)];
  if (file.IsRead) {
    file.Answer(request);
    return operation;
  }
  file.Address = address;
  file.Waiting.push_back(std::move(request));
  if (file.Waiting.size() == 1) _tasks.Start(ReadLater(file));
  return operation;
}

Awaiter<> Assets::ReadLater(File& file) {
  std::exception_ptr error;
  try {
    Parsed parsed = co_await OnWorker([entry = *_index.Find(file.Address)] { return Parse(entry); });
    if (!std::exchange(file.IsRead, true)) {
      Fill(file.Loaded, std::move(parsed), file.Address, SourceFor(file.Uses));
    }
  } catch (...) {
    error = std::current_exception();
  }
  const std::vector<Request> waiting = std::exchange(file.Waiting, {});
  if (file.IsRead) {
    const std::shared_ptr<const void> hold = file.Hold;
    for (const Request& request : waiting) file.Answer(request);
  } else {
    _files.erase(_files.find(file.Address));
    for (const Request& request : waiting) Fail(*request.Operation, error);
  }
}

ContentSource Assets::SourceFor(std::vector<File*>& uses) {
  return [this, &uses](std::string_view key, const Class* wanted) { return LoadNow(key, wanted, uses); };
}

// Whether the key is a short text or a file of bytes, which only the class can make sense of.
bool Assets::IsMadeByClass(std::string_view key, const Class* wanted) const {
  if (!wanted || !wanted->CanBeMade() || !wanted->IsDerivedFrom(typeid(DataAsset))) return false;
  const ContentIndex::Entry* entry = _index.Find(AddressOf(key));
  return !entry || (entry->Path.extension() != ".json" && wanted->Type() != typeid(TextAsset) &&
                    wanted->Type() != typeid(DataAsset));
}

Assets::File* Assets::MakeByClass(std::string_view key, const Class& wanted) {
  const std::string address = fmt::format("{}/{}", wanted.Name(), key);  // no file has a slash in its address
  if (const auto known = _files.find(address); known != _files.end()) return &known->second;
  std::unique_ptr<DataAsset> asset = wanted.Make<DataAsset>();
  asset->SetName(std::string(key));
  const ContentIndex::Entry* entry = _index.Find(key);
  bool isMade = false;
  Guard([&] {
    isMade = entry ? asset->ReadBytes(ReadWholeFile(entry->Path)) : asset->ReadText(key);
    if (isMade) asset->OnLoaded();
  });
  if (!isMade && entry) Log::Error(fmt::format("{} can't be read as a {}.", entry->Path.string(), wanted.Name()));
  if (!isMade) return nullptr;
  File& file = _files[address];
  file.Address = address;
  file.IsRead = true;
  file.Loaded.Assets.push_back(std::move(asset));
  return &file;
}

Entity* Assets::LoadForGood(std::string_view key, const Class* wanted) {
  std::vector<File*> uses;
  Entity* const found = LoadNow(key, wanted, uses);
  for (File* file : uses) {
    if (std::ranges::find(_kept, file) == _kept.end()) _kept.push_back(file);
  }
  return found;
}

void Assets::CheckAll() {
  std::vector<File*> files;
  for (const auto& [address, entry] : _index.Entries()) {
    if (entry.Path.extension() == ".json") LoadNow(address, nullptr, files);
  }
  for (const File* file : files) {
    for (const auto& [key, type, place] : file->Loaded.Addresses) {
      const Class* wanted = Class::Find(type->TargetName());
      std::vector<File*> uses;
      const Entity* found = LoadNow(key, wanted, uses);
      const bool isScene = !found && !uses.empty() && key == uses.back()->Address;
      if (!found && !isScene) {
        Log::Error(fmt::format("{}: there is no \"{}\"", place, key));
      } else if (found && wanted && !IsOrCarries(*found, *wanted)) {
        Log::Error(fmt::format("{}: {} is no {}", place, ToText(*found), wanted->Name()));
      }
    }
  }
  ++LoadOperation::Releases;  // nobody holds what was read
}

// What is referred to has to be there as soon as the one who refers to it.
Entity* Assets::LoadNow(std::string_view key, const Class* wanted, std::vector<File*>& uses) {
  if (IsMadeByClass(key, wanted)) {
    File* made = MakeByClass(key, *wanted);
    if (made) uses.push_back(made);
    return made ? made->Loaded.Main() : nullptr;
  }
  const std::string address(AddressOf(key));
  const ContentIndex::Entry* entry = _index.Find(address);
  if (!entry) return nullptr;
  File& file = _files[address];
  if (!std::exchange(file.IsRead, true)) {
    file.Address = address;
    try {
      Fill(file.Loaded, Parse(*entry), address, SourceFor(file.Uses));
    } catch (const std::exception& error) {
      Log::Error(error.what());
      file.IsRead = false;
      if (file.Waiting.empty()) _files.erase(address);
      return nullptr;
    }
  }
  uses.push_back(&file);
  return file.Find(key);
}

Awaiter<Object*> Assets::Instantiate(std::string_view key, Object* parent) {
  const Ref<Object> place = parent;
  const LoadHandle<Object> handle = Load<Object>(key);
  const Object* const source = co_await handle;
  if (parent && !place) {
    handle.Release();
    throw Framework::CancelledError();
  }
  Object& copy = parent ? parent->AddChild(source->Clone()) : World::Current().ActiveScene().Add(source->Clone());
  UntilDestroyed(copy).OnCancelled([handle] { handle.Release(); });
  co_return &copy;
}

LoadHandle<Scene> Assets::OpenScene(std::string_view key, Activation activation) {
  auto operation = std::make_shared<LoadOperation>();
  if (_index.Find(key)) {
    _tasks.Start(OpenLater(std::string(key), activation, ToEnd(operation)));
  } else {
    Fail(*operation, fmt::format("There is no scene \"{}\".", key));
  }
  return LoadHandle<Scene>(std::move(operation));
}

Awaiter<> Assets::OpenLater(std::string address, Activation activation, std::shared_ptr<LoadOperation> operation) {
  std::exception_ptr error;
  try {
    Parsed parsed = co_await OnWorker([entry = *_index.Find(address)] { return Parse(entry); });
    if (operation->IsReleased) co_return;
    if (!parsed.Json.is_array()) throw Framework::FormatError(parsed.Place + ": is no scene");
    auto opened = std::make_unique<OpenedScene>();
    OpenedScene& scene = *opened;
    Fill(scene.Loaded, std::move(parsed), address, SourceFor(scene.Uses));
    scene.Opened = World::Current().OpenScene(address);
    _scenes.push_back(std::move(opened));
    if (activation == Activation::AtOnce) Activate(*scene.Opened);
    operation->Succeed({scene.Opened.operator->(), *scene.Opened}, nullptr);
  } catch (...) {
    error = std::current_exception();
  }
  if (error) Fail(*operation, error);
}

void Assets::Activate(Scene& scene) {
  const auto opened =
      std::ranges::find_if(_scenes, [&](const std::unique_ptr<OpenedScene>& each) { return each->Opened == &scene; });
  if (opened != _scenes.end()) scene.Add(std::exchange((*opened)->Loaded.Objects, {}));
}

Awaiter<> Assets::Close(Scene& scene) {
  Awaiter<> closing = CloseLater(scene);
  _tasks.Start(closing);
  return closing;
}

Awaiter<> Assets::CloseLater(Ref<Scene> scene) {
  co_await EndOfFrame();
  if (scene) World::Current().CloseScene(*scene);
}

std::size_t Assets::HoldCount() const {
  std::size_t count = 0;
  for (const auto& [address, file] : _files) count += static_cast<std::size_t>(file.Hold.use_count() - 1);
  return count;
}

void Assets::FreeUnused() {
  const std::size_t closed = std::erase_if(_scenes, [](const std::unique_ptr<OpenedScene>& scene) {
    return !scene->Opened && !HasCoroutines(scene->Loaded);
  });
  if (std::exchange(_releases, LoadOperation::Releases) == LoadOperation::Releases && closed == 0) return;

  std::vector<File*> used;
  const auto use = [&](File& file) {
    if (!std::exchange(file.IsUsed, true)) used.push_back(&file);
  };
  for (auto& [address, file] : _files) {
    if (file.IsHeld()) use(file);
  }
  for (File* file : _kept) use(*file);
  for (const auto& scene : _scenes) {
    for (File* file : scene->Uses) use(*file);
  }
  for (std::size_t i = 0; i < used.size(); ++i) {
    for (File* file : used[i]->Uses) use(*file);
  }

  std::vector<Content> unused;  // its destructors may load and release in turn
  for (auto i = _files.begin(); i != _files.end();) {
    if (std::exchange(i->second.IsUsed, false)) {
      ++i;
    } else {
      unused.push_back(std::move(i->second.Loaded));
      i = _files.erase(i);
    }
  }
}

}  // namespace Engine
