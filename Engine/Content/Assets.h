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

// Loads content by key: an address (see ContentIndex), or "Supply/Title" for an asset inside another. One loaded asset
// is one shared object, on which every holder has a handle of its own. What no handle holds any more, and nothing that
// is held refers to, is destroyed at the end of the frame.
//
// Mistakes in a file are logged with their places, and what is right is used. A file that is missing, can't be
// understood or holds something else fails the load, which is logged too.
namespace Engine {

class Assets {
 public:
  explicit Assets(const std::filesystem::path& folder);
  ~Assets();
  Assets(const Assets&) = delete;
  Assets& operator=(const Assets&) = delete;

  // The one there is; throws without one.
  static Assets& Current();
  static bool Exists();

  // T is the class of a data asset or one of its interfaces, Object for a template, or the class of a component that a
  // template carries.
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
  // For the few small things that everybody needs: read inside the call and never freed. Null when there is none.
  Entity* LoadForGood(std::string_view key, const Class* wanted = nullptr);
  bool IsEmpty() const { return _index.IsEmpty(); }
  // The keys of everything that has the label.
  std::vector<std::string> Labelled(std::string_view label) const { return _index.Labelled(label); }
  // The keys of the files in this folder of the content.
  std::vector<std::string> FilesIn(std::string_view folder) const { return _index.FilesIn(folder); }

  // Puts a copy of a template under the parent, or among the roots of the active scene. The template is held for as
  // long as the copy lives.
  Framework::Awaiter<Object*> Instantiate(std::string_view key, Object* parent);

  // Opens a scene beside the others; one content may be open several times. Before its activation a scene has no
  // objects.
  enum class Activation { AtOnce, Later };
  LoadHandle<Scene> OpenScene(std::string_view key, Activation activation = Activation::AtOnce);
  void Activate(Scene& scene);
  // Destroys the scene at the end of the frame. Whoever closes one that is closing already waits for the same end.
  Framework::Awaiter<> Close(Scene& scene);

  // Reads all content and logs every mistake in it, addresses that lead nowhere included.
  void CheckAll();

  // How many handles hold something; it shows a holder that never lets go.
  std::size_t HoldCount() const;
  // Destroys what nobody holds; every frame ends with it.
  void FreeUnused();

 private:
  struct Wanted {
    const std::type_info* Type;
    void* (*As)(Entity& found);
  };
  struct Request;
  struct File;
  struct OpenedScene;

  std::shared_ptr<LoadOperation> Load(std::string_view key, Wanted wanted);
  Framework::Awaiter<> ReadLater(File& file);
  Framework::Awaiter<> OpenLater(std::string address, Activation activation, std::shared_ptr<LoadOperation> operation);
  Framework::Awaiter<> CloseLater(Ref<Scene> scene);
  Entity* LoadNow(std::string_view key, const Class* wanted, std::vector<File*>& uses);
  bool IsMadeByClass(std::string_view key, const Class* wanted) const;
  File* MakeByClass(std::string_view key, const Class& wanted);
  ContentSource SourceFor(std::vector<File*>& uses);

  ContentIndex _index;
  std::map<std::string, File, std::less<>> _files;
  std::vector<std::unique_ptr<OpenedScene>> _scenes;
  std::vector<File*> _kept;
  std::uint64_t _releases = 0;  // that were seen to
  Framework::Tasks _tasks;
};

}  // namespace Engine
