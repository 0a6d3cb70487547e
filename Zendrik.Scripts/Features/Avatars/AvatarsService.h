#pragma once

#include <string>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Random/Random.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Engine {
class Sprite;
}

// Turns the id of a player's picture into a sprite. A screen that only shows one needs no more than AvatarImage.h.
namespace Zendrik::Game {

// The sprite belongs to its loader, and stays until the lobby ends.
using LoadedAvatar = Framework::IEither<Framework::Unit, Engine::Sprite*>;

// Knows one kind of id.
struct IAvatarLoader : Service {
  virtual bool IsValid(const std::string& id) const = 0;
  // Null for what it has not loaded.
  virtual Engine::Sprite* TryGetCached(const std::string& id) const = 0;
  virtual Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) = 0;
  virtual void Release() = 0;
};

class AvatarsService : public Service {
 public:
  explicit AvatarsService(All<IAvatarLoader> avatarLoaders);
  ~AvatarsService() override;
  // That of the lobby; null without one.
  static AvatarsService* Current();

  void Preload(std::string id, CancellationToken token = {});
  // The fallback is a local avatar, another at each call. A failure is not remembered.
  Awaiter<LoadedAvatar> Load(std::string id, bool useRandomAsFallback = false, CancellationToken token = {});
  void Release();

 private:
  Awaiter<LoadedAvatar> LoadInternal(std::string id, CancellationToken token);

  All<IAvatarLoader> _avatarLoaders;
  Tools::Random _random;
};

}  // namespace Zendrik::Game
