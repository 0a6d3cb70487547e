#pragma once

#include <memory>
#include <string>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Random/Random.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Engine {
class Sprite;
}

// Loads the pictures of players. To show one on a screen, use AvatarImage.h instead.
namespace Zendrik::Game {

// A player's picture. Whoever shows it keeps this pointer, because pictures that nobody has may be destroyed.
using Avatar = std::shared_ptr<Engine::Sprite>;
// Left if the picture can't be loaded.
using LoadedAvatar = Framework::IEither<Framework::Unit, Avatar>;

// Loads one kind of pictures, for example those on the web.
struct IAvatarLoader : Service {
  // Returns true if this loader can load the picture with this id.
  virtual bool IsValid(const std::string& id) const = 0;
  virtual Avatar TryGetCached(const std::string& id) const = 0;
  virtual Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) = 0;
  virtual void Release() = 0;
};

class AvatarsService : public Service {
 public:
  explicit AvatarsService(All<IAvatarLoader> avatarLoaders);
  ~AvatarsService() override;
  static AvatarsService* Current();  // null if there is none at the moment

  void Preload(std::string id, CancellationToken token = {});
  // With `useRandomAsFallback`, one of the game's own avatars replaces a picture that can't be loaded.
  Awaiter<LoadedAvatar> Load(std::string id, bool useRandomAsFallback = false, CancellationToken token = {});
  // Forgets all pictures that have been loaded.
  void Release();

 private:
  Awaiter<LoadedAvatar> LoadInternal(std::string id, CancellationToken token);

  All<IAvatarLoader> _avatarLoaders;
  Tools::Random _random;
};

}  // namespace Zendrik::Game
