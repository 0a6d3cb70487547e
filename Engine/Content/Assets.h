#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/ContentIndex.h"
#include "Engine/Content/ContentReader.h"
#include "Engine/Content/LoadHandle.h"
#include "Engine/Objects/World.h"

// Loads content by a key. This is the address of a file (see ContentIndex), or "Supply/Title" for the asset "Title"
// inside the file "Supply".
//
// If several ask for the same asset, all get the same object, and each gets a handle of its own. The asset stays in
// memory as long as somebody has a handle, or as another asset in use refers to it. Otherwise it is destroyed at the
// end of the frame.
//
// Mistakes in a file are logged with their places, and the rest of the file is used. The load fails if the file is
// missing, can't be read, or contains something else than was asked for. This is logged too.
namespace Engine {

class Assets {
 public:
  explicit Assets(const std::filesystem::path& folder);
  ~Assets();
  Assets(const Assets&) = delete;
  Assets& operator=(const Assets&) = delete;

  // Returns the content of the application. Throws an error if there is none; Exists tells whether there is one.
  static Assets& Current();
  static bool Exists();

  // Begins to load an asset. T says what is expected: Object for a template, the class of a component on it, the class
  // of a data asset, or an interface of that.
  template <class T>
  LoadHandle<T> Load(std::string_view key) {
    return LoadHandle<T>(Load(key, {&typeid(T), [](Entity& found) -> void* {
                                      if constexpr (std::is_base_of_v<Component, T>) {
                                        auto* const object = dynamic_cast<Object*>(&found);
                                        return object ? object->Find<T>() : nullptr;
                                      } else {
                                        return dynamic_cast<T*>(&found);
                                      }
                                    }}));
  }
  // Loads something at once and keeps it in memory until the game ends. This is for the few small things that everybody
  // needs, such as icons. Returns null if there is no such thing.
  Entity* LoadForGood(std::string_view key, const Class* wanted = nullptr);
  bool IsEmpty() const { return _index.IsEmpty(); }
  // Returns the keys of all content with this label. Labels are explained in ContentIndex.h.
  std::vector<std::string> Labelled(std::string_view label) const { return _index.Labelled(label); }
  // Returns the keys of the files in this folder of the content.
  std::vector<std::string> FilesIn(std::string_view folder) const { return _index.FilesIn(folder); }

  // Loads a template and puts a copy of it under the parent or, if this is null, into the active scene. The template
  // stays in memory as long as the copy exists.
  Framework::Awaiter<Object*> Instantiate(std::string_view key, Object* parent);

  // Opens a scene in addition to those that are open. The same scene can be open several times. With Activation::Later,
  // it stays empty until Activate is called, which adds its objects.
  enum class Activation { AtOnce, Later };
  LoadHandle<Scene> OpenScene(std::string_view key, Activation activation = Activation::AtOnce);
  void Activate(Scene& scene);
  // Destroys the scene at the end of the frame, and waits for that. Calling it twice does no harm.
  Framework::Awaiter<> Close(Scene& scene);

  // Reads all content and logs every mistake in it, including keys that lead nowhere.
  void CheckAll();

  // Returns how many handles keep an asset in memory. If this grows and grows, somebody forgets to release theirs.
  std::size_t HoldCount() const;
  // Destroys all assets that nobody uses any more. This is called at the end of every frame.
  void FreeUnused();

 private:
  // The type that a caller of Load expects. The function `As` returns what was found as a pointer to this type. It
  // returns null if the entity isn't of this type and doesn't contain a component of it.
  struct Wanted {
    const std::type_info* Type;
    void* (*As)(Entity& found);
  };
  // A Request is a caller of Load who waits for an asset. A File is what was read from a file, or from one asset of a
  // set.
  struct Request;
  struct File;
  struct OpenedScene;

  std::shared_ptr<LoadOperation> Load(std::string_view key, Wanted wanted);
  // The parts of Load, OpenScene and Close that run over several frames. ReadLater and OpenLater read a file in the
  // background.
  Framework::Awaiter<> ReadLater(File& file);
  Framework::Awaiter<> OpenLater(std::string address, Activation activation, std::shared_ptr<LoadOperation> operation);
  Framework::Awaiter<> CloseLater(Ref<Scene> scene);
  // Returns the content with this key, and reads it now if needed. Adds its file to `uses`, so that it stays in memory.
  Entity* LoadNow(std::string_view key, const Class* wanted, std::vector<File*>& uses);
  // Some assets aren't written as JSON: their class makes them from a short text or from a file such as a picture.
  // IsMadeByClass returns whether the key names such an asset, and MakeByClass makes it.
  bool IsMadeByClass(std::string_view key, const Class* wanted) const;
  File* MakeByClass(std::string_view key, const Class& wanted);
  // Returns a function that loads what a file refers to. Each time, the function adds the loaded file to `uses`.
  ContentSource SourceFor(std::vector<File*>& uses);
  void MarkUsed();

  ContentIndex _index;
  std::map<std::string, File, std::less<>> _files;
  std::vector<std::unique_ptr<OpenedScene>> _scenes;
  std::vector<File*> _kept;     // those that LoadForGood has loaded
  std::uint64_t _releases = 0;  // the number of LoadOperation::Releases when unused assets were last destroyed
  Framework::Tasks _tasks;
};

}  // namespace Engine
