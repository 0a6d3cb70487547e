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

// Loads content by a key. This is the address of a file (see ContentIndex.h), or "Supply/Title" for the asset "Title"
// inside the file "Supply".
//
// If several callers ask for the same asset, all of them get the same object, but each gets a handle of its own. The
// asset stays in memory as long as somebody has a handle, or as another asset in use refers to it. After that, it is
// destroyed at the end of the frame.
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

  // Throws an error if Exists returns false.
  static Assets& Current();
  static bool Exists();

  // For a template, T is Object or the class of one of its components. For a data asset, T is its class, or an
  // interface that this class implements.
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
  // Loads an asset or a template at once, and keeps it in memory until the game ends. Use this only for the few small
  // things that are needed everywhere, such as icons.
  Entity* LoadForGood(std::string_view key, const Class* wanted = nullptr);
  bool IsEmpty() const { return _index.IsEmpty(); }
  // Labels are explained in ContentIndex.h.
  std::vector<std::string> Labelled(std::string_view label) const { return _index.Labelled(label); }
  std::vector<std::string> FilesIn(std::string_view folder) const { return _index.FilesIn(folder); }

  // Loads a template, and puts a copy of it under the parent. If the parent is null, the copy gets into the active
  // scene. The template stays in memory as long as the copy exists.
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

  // Returns how many handles keep an asset in memory. If this number grows and grows, somebody forgets to release
  // handles.
  std::size_t HoldCount() const;
  void FreeUnused();  // called at the end of every frame

 private:
  // What a caller of Load expects to get. `As` returns the loaded asset, or a component of a loaded template, as a
  // pointer to this type.
  struct Wanted {
    const std::type_info* Type;
    void* (*As)(Entity& found);
  };
  // A Request is a call of Load that waits for its asset. A File is a file that was read, with the assets that were
  // made of it. Some files contain many assets that are loaded one by one (*.set.json, see ContentIndex.h). There, each
  // asset gets a File of its own.
  struct Request;
  struct File;
  struct OpenedScene;

  std::shared_ptr<LoadOperation> Load(std::string_view key, Wanted wanted);
  // Load, OpenScene and Close start these coroutines, which run over several frames.
  Framework::Awaiter<> ReadLater(File& file);
  Framework::Awaiter<> OpenLater(std::string address, Activation activation, std::shared_ptr<LoadOperation> operation);
  Framework::Awaiter<> CloseLater(Ref<Scene> scene);
  Entity* LoadNow(std::string_view key, const Class* wanted, std::vector<File*>& uses);
  bool IsMadeByClass(std::string_view key, const Class* wanted) const;
  File* MakeByClass(std::string_view key, const Class& wanted);
  ContentSource LoaderThatListsIn(std::vector<File*>& uses);
  void MarkUsed();

  ContentIndex _index;
  std::map<std::string, File, std::less<>> _files;
  std::vector<std::unique_ptr<OpenedScene>> _scenes;
  std::vector<File*> _kept;     // those that LoadForGood has loaded
  std::uint64_t _releases = 0;  // the number of LoadOperation::Releases when unused assets were last destroyed
  Framework::Tasks _tasks;
};

}  // namespace Engine
