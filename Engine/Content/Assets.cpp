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

// The asset "Supply/Title" is in the file "Supply".
std::string_view AddressOf(std::string_view key) {
  return key.substr(0, key.find('/'));
}

// What another thread has read from a file. The main thread then makes objects and assets of it.
struct Parsed {
  std::string Place;            // names the file in errors
  std::string Bytes;            // the whole file
  nlohmann::ordered_json Json;  // null if the file isn't JSON
};

Parsed Parse(const ContentIndex::Entry& entry) {
  Parsed parsed{.Place = entry.Path.string(), .Bytes = ReadWholeFile(entry.Path), .Json = {}};
  if (entry.Path.extension() != ".json") return parsed;

  const bool isInSet = !entry.Member.empty();
  if (isInSet) {
    parsed.Place += "/" + entry.Member;
    // Only the text of this asset is parsed. But the line breaks in front of it are kept, so that errors name the right
    // line of the file.
    const std::size_t begin = std::min(entry.Begin, parsed.Bytes.size());  // the file may have become shorter
    const auto linesBefore = std::ranges::count(std::string_view(parsed.Bytes).substr(0, begin), '\n');
    parsed.Bytes =
        std::string(static_cast<std::size_t>(linesBefore), '\n') + parsed.Bytes.substr(begin, entry.End - begin);
  }

  try {
    parsed.Json = Framework::ParseJson(parsed.Bytes);
  } catch (const Framework::FormatError& error) {
    throw Framework::FormatError(fmt::format("{}: {}", parsed.Place, error.what()));
  }
  return parsed;
}

// Makes the objects and assets that a file describes. `find` loads whatever else the file refers to.
void Fill(Content& content, Parsed parsed, std::string name, ContentSource find) {
  if (parsed.Json.is_null()) {  // the file isn't JSON, so its bytes are kept as they are
    auto asset = std::make_unique<TextAsset>();
    asset->SetName(std::move(name));
    asset->Bytes = std::move(parsed.Bytes);
    content.Assets.push_back(std::move(asset));
    return;
  }
  ReadContent(std::move(parsed.Json), std::move(parsed.Place), std::move(name), content, std::move(find));
}

// An object carries a class if it has a component of this class.
bool IsOrCarries(const Entity& entity, const Class& wanted) {
  const auto* const object = dynamic_cast<const Object*>(&entity);
  if (!object) {
    const Class* const assetClass = Class::Find(typeid(entity));
    return assetClass && assetClass->IsDerivedFrom(wanted.Type());
  }
  return std::ranges::any_of(object->Components(),
                             [&](const auto& each) { return each->RuntimeClass().IsDerivedFrom(wanted.Type()); });
}

// Assets and objects must stay in memory as long as one of their coroutines runs.
bool HasCoroutines(const Content& content) {
  const auto has = [](const auto& entity) { return entity->HasCoroutines(); };
  return std::ranges::any_of(content.Assets, has) || std::ranges::any_of(content.Objects, has);
}

// Returns a pointer for the coroutine that will end this load. If the coroutine is destroyed before that, nobody can
// end the load any more. The pointer then also destroys the coroutines that wait for the load. Otherwise, they and the
// LoadOperation would keep each other in memory forever.
std::shared_ptr<LoadOperation> ToEnd(const std::shared_ptr<LoadOperation>& operation) {
  return {operation.get(), [operation](LoadOperation*) {
            if (!operation->Done.IsCompleted()) operation->Done = {};
          }};
}

// Nothing is logged if the handle was released before, because the caller doesn't need the asset any more.
void Fail(LoadOperation& operation, const std::exception_ptr& error, const std::type_info* missing = nullptr) {
  if (!operation.IsReleased) Log::Error(Framework::Describe(error), /*context=*/nullptr, error, missing);
  operation.Fail(error);
}
void Fail(LoadOperation& operation, std::string text) {
  Fail(operation, std::make_exception_ptr(Framework::Error(std::move(text))));
}
void FailMissing(LoadOperation& operation, std::string_view key, const std::type_info* wanted) {
  Fail(operation, std::make_exception_ptr(Framework::Error(fmt::format("There is no asset \"{}\".", key))), wanted);
}

}  // namespace

struct Assets::Request {
  std::string Key;
  Wanted As;
  std::shared_ptr<LoadOperation> Operation;
};

struct Assets::File {
  std::string Address;
  bool IsRead = false;                                          // also true while it is being read
  Content Loaded;                                               // what the file describes
  std::vector<File*> Uses;                                      // the files to which this one refers
  std::shared_ptr<const void> Hold = std::make_shared<char>();  // each handle has a copy of this pointer
  std::vector<Request> Waiting;                                 // those who wait until it is read
  bool IsUsed = false;                                          // only needed within FreeUnused

  // In the file "Supply", "Supply" is the file's own asset, and "Supply/Title" another one inside it.
  Entity* Find(std::string_view key) const {
    if (key == Address) return Loaded.Main();
    return Loaded.FindInside(key.substr(Address.size() + 1));
  }
  bool IsHeld() const { return Hold.use_count() > 1 || !Waiting.empty() || HasCoroutines(Loaded); }

  void GiveAssetTo(const Request& request) const {
    const auto& [key, wanted, operation] = request;
    Entity* const found = Find(key);
    if (!found) return FailMissing(*operation, key, wanted.Type);
    void* const result = wanted.As(*found);
    if (!result) {
      return Fail(*operation, fmt::format("{} is no {}.", ToText(*found), Framework::TypeName(*wanted.Type)));
    }
    operation->Succeed({result, *found}, Hold);  // its copy of Hold keeps this file in memory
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

// Begins to load an asset. If its file was read before, the load has already ended when this function returns.
std::shared_ptr<LoadOperation> Assets::Load(std::string_view key, Wanted wanted) {
  auto operation = std::make_shared<LoadOperation>();
  // If the request is destroyed without an answer, ToEnd ends the waits for this load.
  Request request{.Key = std::string(key), .As = wanted, .Operation = ToEnd(operation)};

  const Class* const wantedClass = Class::Find(*wanted.Type);
  // Most assets are described by a JSON file, which is read below. But some classes make theirs directly from the bytes
  // of a file, such as a picture, or from a short text: the key "box" gives a sprite that shows a box.
  if (IsMadeByClass(key, wantedClass)) {
    if (const File* const made = MakeByClass(key, *wantedClass)) {
      request.Key = made->Address;
      made->GiveAssetTo(request);
    } else {
      FailMissing(*operation, key, wanted.Type);
    }
    return operation;
  }

  const std::string_view address = AddressOf(key);
  if (!_index.Find(address)) {
    FailMissing(*operation, key, wanted.Type);
    return operation;
  }
  File& file = _files[std::string(address)];
  if (file.IsRead) {
    file.GiveAssetTo(request);
    return operation;
  }

  // The first caller who asks for a file starts to read it. All others only wait until it is read.
  file.Address = address;
  file.Waiting.push_back(std::move(request));
  if (file.Waiting.size() == 1) _tasks.Start(ReadLater(file));
  return operation;
}

// Reads a file in the background, and then answers everybody who waits for it.
Awaiter<> Assets::ReadLater(File& file) {
  std::exception_ptr error;
  try {
    Parsed parsed = co_await OnWorker([entry = *_index.Find(file.Address)] { return Parse(entry); });

    // Meanwhile, LoadNow may have read the file, because another file needed it at once.
    if (!file.IsRead) {
      // Fill also reads the files to which this one refers. If one of them refers back to this file, it must not be
      // read again. From here on, no error gets out: Fill logs mistakes, and uses the rest of the file.
      file.IsRead = true;
      Fill(file.Loaded, std::move(parsed), file.Address, LoaderThatListsIn(file.Uses));
    }
  } catch (...) {
    error = std::current_exception();
  }

  const std::vector<Request> waiting = std::exchange(file.Waiting, {});
  if (file.IsRead) {
    const std::shared_ptr<const void> hold = file.Hold;  // keeps the file in memory until all have their answers
    for (const Request& request : waiting) file.GiveAssetTo(request);
  } else {
    _files.erase(_files.find(file.Address));  // so the next one who asks tries it again
    for (const Request& request : waiting) Fail(*request.Operation, error);
  }
}

// Returns a function that loads what a file refers to. It also adds the loaded files to `uses`, so that they stay in
// memory as long as the first file.
ContentSource Assets::LoaderThatListsIn(std::vector<File*>& uses) {
  return [this, &uses](std::string_view key, const Class* wanted) { return LoadNow(key, wanted, uses); };
}

// Some assets aren't written as JSON. Their class makes them from a short text, such as "box", or from a file of
// another kind, such as a picture.
bool Assets::IsMadeByClass(std::string_view key, const Class* wanted) const {
  if (!wanted || !wanted->CanBeMade() || !wanted->IsDerivedFrom(typeid(DataAsset))) return false;
  const ContentIndex::Entry* const entry = _index.Find(AddressOf(key));
  const bool isShortText = !entry;
  if (isShortText) return true;
  const bool isJson = entry->Path.extension() == ".json";
  // A class such as Sprite can read its own kind of file. A TextAsset has nothing to read: Fill makes one of any file
  // that isn't JSON, and it just holds the bytes. Who asks for any DataAsset gets one too.
  const bool isTextAsset = wanted->Type() == typeid(TextAsset) || wanted->Type() == typeid(DataAsset);
  return !isJson && !isTextAsset;
}

// Lets a class make an asset from a short text or from a file. The asset is kept like a file that was read, so that
// everybody who names the same text or file gets the same asset.
Assets::File* Assets::MakeByClass(std::string_view key, const Class& wanted) {
  // For the text "box", this is the address "Shape/box". It can't be the address of a real file, because it has a
  // slash.
  const std::string address = fmt::format("{}/{}", wanted.Name(), key);
  if (const auto known = _files.find(address); known != _files.end()) return &known->second;

  std::unique_ptr<DataAsset> asset = wanted.Make<DataAsset>();
  asset->SetName(std::string(key));
  const ContentIndex::Entry* const entry = _index.Find(key);
  bool isMade = false;  // also stays false if there is an error, which is logged
  Guard([&] {
    isMade = entry ? asset->ReadBytes(ReadWholeFile(entry->Path)) : asset->ReadText(key);
    if (isMade) asset->OnLoaded();
  });
  if (!isMade) {
    if (entry) Log::Error(fmt::format("{} can't be read as a {}.", entry->Path.string(), wanted.Name()));
    return nullptr;
  }

  File& file = _files[address];
  file.Address = address;
  file.IsRead = true;
  file.Loaded.Assets.push_back(std::move(asset));
  return &file;
}

Entity* Assets::LoadForGood(std::string_view key, const Class* wanted) {
  std::vector<File*> uses;
  Entity* const found = LoadNow(key, wanted, uses);

  // FreeUnused never destroys the files in _kept.
  for (File* file : uses) {
    if (std::ranges::find(_kept, file) == _kept.end()) _kept.push_back(file);
  }
  return found;
}

void Assets::CheckAll() {
  // Reads all files, which already logs the mistakes in them.
  std::vector<File*> files;
  for (const auto& [address, entry] : _index.Entries()) {
    if (entry.Path.extension() == ".json") LoadNow(address, nullptr, files);
  }

  // An AssetReference is only the key of an asset, which isn't loaded together with the file.
  for (const File* file : files) {
    for (const auto& [key, type, place] : file->Loaded.Addresses) {
      const Class* const wanted = Class::Find(type->TargetName());
      std::vector<File*> foundFiles;
      const Entity* const found = LoadNow(key, wanted, foundFiles);
      // LoadNow returns null for a scene, because a scene isn't a single object. But it adds each file that it has
      // found to its last argument. So if the key is the address of this file, the file is a scene.
      const bool isScene = !found && !foundFiles.empty() && key == foundFiles.front()->Address;
      if (!found && !isScene) {
        Log::Error(fmt::format("{}: there is no \"{}\"", place, key));
      } else if (found && wanted && !IsOrCarries(*found, *wanted)) {
        Log::Error(fmt::format("{}: {} is no {}", place, ToText(*found), wanted->Name()));
      }
    }
  }
  ++LoadOperation::Releases;  // makes FreeUnused look for unused assets, because nobody holds what was read here
}

// Returns the content with this key, or null if there is none. Reads its file now if nobody has done so yet, and adds
// it to `uses`, the list of all files that the caller needs.
Entity* Assets::LoadNow(std::string_view key, const Class* wanted, std::vector<File*>& uses) {
  if (IsMadeByClass(key, wanted)) {  // such as a shape from the key "box"
    File* const made = MakeByClass(key, *wanted);
    if (!made) return nullptr;
    uses.push_back(made);
    return made->Loaded.Main();
  }

  const std::string address(AddressOf(key));  // the file: "Supply" for "Supply/Title"
  const ContentIndex::Entry* const entry = _index.Find(address);
  if (!entry) return nullptr;
  File& file = _files[address];
  if (!file.IsRead) {
    file.IsRead = true;  // before it is read, because files may refer to each other in a circle
    file.Address = address;
    try {
      // Fill also loads the files to which this one refers.
      Fill(file.Loaded, Parse(*entry), address, LoaderThatListsIn(file.Uses));
    } catch (const std::exception& error) {
      Log::Error(error.what());
      file.IsRead = false;
      // `Waiting` are those who have asked for the file by Load. ReadLater still needs the file to answer them.
      if (file.Waiting.empty()) _files.erase(address);
      return nullptr;
    }
  }
  uses.push_back(&file);
  return file.Find(key);
}

Awaiter<Object*> Assets::Instantiate(std::string_view key, Object* parent) {
  const Ref<Object> parentReference = parent;  // tells whether the parent still exists after the wait
  const LoadHandle<Object> handle = Load<Object>(key);
  const Object* const source = co_await handle;
  const bool isParentDestroyed = parent && !parentReference;
  if (isParentDestroyed) {
    handle.Release();
    throw Framework::CancelledError();
  }
  Object& copy = parent ? parent->AddChild(source->Clone()) : World::Current().ActiveScene().Add(source->Clone());
  // Until the copy is destroyed, it needs the pictures and other assets of the template.
  UntilDestroyed(copy).OnCancelled([handle] { handle.Release(); });
  co_return &copy;
}

LoadHandle<Scene> Assets::OpenScene(std::string_view key, Activation activation) {
  auto operation = std::make_shared<LoadOperation>();
  if (_index.Find(key)) {
    // If this coroutine is stopped early, ToEnd ends the waits for the scene.
    _tasks.Start(OpenLater(std::string(key), activation, ToEnd(operation)));
  } else {
    Fail(*operation, fmt::format("There is no scene \"{}\".", key));
  }
  return LoadHandle<Scene>(std::move(operation));
}

// Reads a scene in the background, and then opens it.
Awaiter<> Assets::OpenLater(std::string address, Activation activation, std::shared_ptr<LoadOperation> operation) {
  std::exception_ptr error;
  try {
    Parsed parsed = co_await OnWorker([entry = *_index.Find(address)] { return Parse(entry); });
    if (operation->IsReleased) co_return;  // the caller doesn't need the scene any more
    if (!parsed.Json.is_array()) throw Framework::FormatError(parsed.Place + ": is not a scene");

    // The scene's objects are made here, but Activate adds them to the scene. Fill also loads the files to which this
    // one refers.
    auto opened = std::make_unique<OpenedScene>();
    OpenedScene& scene = *opened;
    Fill(scene.Loaded, std::move(parsed), address, LoaderThatListsIn(scene.Uses));
    scene.Opened = World::Current().OpenScene(address);
    _scenes.push_back(std::move(opened));
    if (activation == Activation::AtOnce) Activate(*scene.Opened);
    operation->Succeed(scene.Opened, /*hold=*/nullptr);  // _scenes keeps it in memory
  } catch (...) {
    error = std::current_exception();
  }
  // Not within `catch`, because Fail wakes those who wait for the scene. What they log would get the stack of this
  // error.
  if (error) Fail(*operation, error);
}

// Puts the objects that were read from the scene's file into the scene.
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

// Returns how many load handles keep something in memory, so that tests find those that are never released. Each handle
// has a copy of its file's Hold.
std::size_t Assets::HoldCount() const {
  std::size_t count = 0;
  for (const auto& [address, file] : _files) {
    count += static_cast<std::size_t>(file.Hold.use_count() - 1);  // one of the pointers is the file's own
  }
  return count;
}

void Assets::MarkUsed() {
  std::vector<File*> used;
  const auto mark = [&](File& file) {
    if (file.IsUsed) return;
    file.IsUsed = true;
    used.push_back(&file);
  };
  for (auto& [address, file] : _files) {
    if (file.IsHeld()) mark(file);
  }
  for (File* file : _kept) mark(*file);  // LoadForGood has loaded these
  for (const auto& scene : _scenes) {
    for (File* file : scene->Uses) mark(*file);
  }
  for (std::size_t i = 0; i < used.size(); ++i) {  // the list grows meanwhile
    for (File* file : used[i]->Uses) mark(*file);
  }
}

void Assets::FreeUnused() {
  const std::size_t closedScenes = std::erase_if(_scenes, [](const std::unique_ptr<OpenedScene>& scene) {
    return !scene->Opened && !HasCoroutines(scene->Loaded);  // coroutines may still use the objects of a closed scene
  });

  // In most frames, no handle was released, so everything is still in use.
  const bool hasReleases = _releases != LoadOperation::Releases;
  _releases = LoadOperation::Releases;
  if (!hasReleases && closedScenes == 0) return;

  // Destroying an asset may load or release others, which changes _files. So this loop only moves unused assets out of
  // _files. They are destroyed together with `unused`, when the function ends.
  MarkUsed();
  std::vector<Content> unused;
  for (auto i = _files.begin(); i != _files.end();) {
    File& file = i->second;
    if (file.IsUsed) {
      file.IsUsed = false;  // for the next time
      ++i;
    } else {
      unused.push_back(std::move(file.Loaded));
      i = _files.erase(i);
    }
  }
}

}  // namespace Engine
