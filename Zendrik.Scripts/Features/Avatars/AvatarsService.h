#pragma once

#include <string>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Random/Random.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Engine {
class Sprite;
}

// Loads the pictures of players. To show one on a screen, use AvatarImage.h instead.
namespace Zendrik::Game {

// The result of loading a player's picture: the picture, or Left if it can't be loaded. The picture can be used until
// AvatarsService::Release is called.
using LoadedAvatar = Framework::IEither<Framework::Unit, Engine::Sprite*>;

// Loads one kind of pictures, for example those on the web.
struct IAvatarLoader : Service {
  // Returns true if this loader can load the picture with this id.
  virtual bool IsValid(const std::string& id) const = 0;
  // Returns the picture if it has already been loaded, otherwise null.
  virtual Engine::Sprite* TryGetCached(const std::string& id) const = 0;
  virtual Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) = 0;
  virtual void Release() = 0;
};

class AvatarsService : public Service {
 public:
  explicit AvatarsService(All<IAvatarLoader> avatarLoaders);
  ~AvatarsService() override;
  static AvatarsService* Current();  // null if there is none at the moment

  void Preload(std::string id, CancellationToken token = {});
  // Loads the picture with this id. If this fails and `useRandomAsFallback` is true, returns one of the game's own
  // avatars instead, which may be another one at each call.
  Awaiter<LoadedAvatar> Load(std::string id, bool useRandomAsFallback = false, CancellationToken token = {});
  // Destroys all pictures that have been loaded.
  void Release();

 private:
  Awaiter<LoadedAvatar> LoadInternal(std::string id, CancellationToken token);

  All<IAvatarLoader> _avatarLoaders;
  Tools::Random _random;
};

}  // namespace Zendrik::Game
