/*
 * Turns an avatar id into a picture by asking the registered loaders in turn. Load tries the given
 * id first and, if the caller allows it, a random local avatar second; both go through
 * LoadInternal. The constructor makes the service available through Current, and the controller
 * empties the loaders when the lobby ends.
 */
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"

#include "Orvane.Local.Shared/Avatars/BotAvatars.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"

namespace Zendrik::Game {
namespace {

AvatarsService* currentAvatars = nullptr;  // the service of the present lobby

// Loads the list of the bots' pictures at the start of the lobby, and destroys all pictures at its end.
class AvatarsController : public IStartable, public IDisposable {
 public:
  AvatarsController(Shared::BotAllAvatarsProvider& botAvatars, AvatarsService& avatars)
      : _botAllAvatarsProvider(botAvatars), _avatarsService(avatars) {}

  void Start() override { Forget(_botAllAvatarsProvider.Load()); }
  void Dispose() override { _avatarsService.Release(); }

 private:
  Shared::BotAllAvatarsProvider& _botAllAvatarsProvider;
  AvatarsService& _avatarsService;
};

const Services<AvatarsService, AvatarsController> services;

}  // namespace

AvatarsService::AvatarsService(All<IAvatarLoader> avatarLoaders) : _avatarLoaders(std::move(avatarLoaders)) {
  currentAvatars = this;
}

AvatarsService::~AvatarsService() {
  // If another service was created before this one is destroyed, the pointer already leads to that
  // one and has to stay.
  if (currentAvatars == this) currentAvatars = nullptr;
}

AvatarsService* AvatarsService::Current() {
  return currentAvatars;
}

void AvatarsService::Preload(std::string id, CancellationToken token) {
  // Nobody gets the result, so a random replacement would be of no use here and the fallback is
  // off.
  Forget(Load(std::move(id), false, std::move(token)));
}

Awaiter<LoadedAvatar> AvatarsService::Load(std::string id, bool useRandomAsFallback, CancellationToken token) {
  if (!id.empty()) {
    const LoadedAvatar loaded = co_await LoadInternal(id, token);
    if (loaded.IsRight()) co_return loaded;
  }
  // An empty id asks no loader and comes straight here, so without the fallback it gives Left.
  if (!useRandomAsFallback) co_return Framework::Left(Framework::Unit());
  const std::string randomId(Shared::RandomAvatar(_random));
  co_return co_await LoadInternal(randomId, token);
}

// Each loader knows one kind of pictures, for example those on the web.
Awaiter<LoadedAvatar> AvatarsService::LoadInternal(std::string id, CancellationToken token) {
  for (IAvatarLoader& loader : _avatarLoaders) {
    if (!loader.IsValid(id)) continue;
    Engine::Sprite* const cached = loader.TryGetCached(id);
    if (cached) co_return Framework::Right(cached);
    const LoadedAvatar loaded = co_await loader.Load(id, token);
    // A failure doesn't end the search, because a later loader may accept the same id.
    if (loaded.IsRight()) co_return loaded;
  }
  co_return Framework::Left(Framework::Unit());
}

void AvatarsService::Release() {
  for (IAvatarLoader& loader : _avatarLoaders) loader.Release();
}

}  // namespace Zendrik::Game
