#include <fmt/ranges.h>

#include <map>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Log/Logger.h"
#include "Engine/Web/WebRequests.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarViewDescription.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Application/TextLists.h"

namespace Zendrik::Game {
namespace {

// Loads pictures from the web, and keeps them.
class BaseNetworkAvatarLoader : public IAvatarLoader {
 public:
  explicit BaseNetworkAvatarLoader(Engine::WebRequests& web) : _web(web) {}

  Avatar TryGetCached(const std::string& address) const override {
    const auto found = _cache.find(address);
    return found == _cache.end() ? nullptr : found->second;
  }

  Awaiter<LoadedAvatar> Load(std::string address, CancellationToken token) override {
    // The chat shows a player's picture beside each of their lines, and asks for all of them at once. They share one
    // download.
    std::erase_if(_downloads, [](const auto& download) { return download.second.IsCompleted(); });
    auto download = _downloads.find(address);
    if (download == _downloads.end()) download = _downloads.emplace(address, Download(address)).first;
    try {
      co_return co_await OrCancelled(download->second, token);
    } catch (const Framework::CancelledError&) {
      co_return Framework::Left(Framework::Unit());
    }
  }

  void Release() override { _cache.clear(); }

 private:
  // A player's picture may be a huge file, or a small file that contains a huge picture.
  static constexpr std::size_t MaxBytes = 1 << 20;
  static constexpr int MaxSide = 1024;

  Awaiter<LoadedAvatar> Download(std::string address) {
    try {
      const Avatar avatar = Decode(co_await _web.Send({.Url = address, .TimeoutSeconds = 5, .MaxBytes = MaxBytes}));
      MakeRoom();
      _cache[address] = avatar;
      co_return Framework::Right(avatar);
    } catch (const std::exception& error) {
      // The part of the address after "?" may contain a secret, so it isn't logged.
      Engine::Logger::Log(fmt::format("Error while loading avatar with id - `{}`: {}",
                                      address.substr(0, address.find('?')), error.what()));
    }
    co_return Framework::Left(Framework::Unit());
  }

  // Destroys the pictures that nobody shows if all together take more than 64 MB, as a thousand usual ones do.
  // Otherwise, a player who changes their picture again and again could fill the memory of others.
  void MakeRoom() {
    constexpr float maxPixels = 16 << 20;  // of four bytes each
    float pixels = 0;
    for (const auto& cached : _cache) pixels += cached.second->Size.X * cached.second->Size.Y;
    const auto isUnused = [](const auto& cached) { return cached.second.use_count() == 1; };
    if (pixels > maxPixels) std::erase_if(_cache, isUnused);
  }

  static std::unique_ptr<Engine::Sprite> Decode(const Engine::WebResponse& response) {
    using Failure = Framework::InvalidOperationError;
    if (response.Code == 0) throw Failure(response.Error);  // there was no answer
    if (response.Code != 200) throw Failure(fmt::format("HTTP {}", response.Code));

    auto sprite = std::make_unique<Engine::Sprite>();
    if (!sprite->Read(response.Body, MaxSide)) throw Failure("That is not a picture, or it is too large");
    return sprite;
  }

  Engine::WebRequests& _web;
  std::map<std::string, Avatar> _cache;
  std::map<std::string, Awaiter<LoadedAvatar>> _downloads;
};

struct HttpsAvatarLoader : BaseNetworkAvatarLoader {
  using BaseNetworkAvatarLoader::BaseNetworkAvatarLoader;

  bool IsValid(const std::string& id) const override { return id.starts_with("https://"); }
};

// Loads the pictures of bots. The game can have several servers with such files, and the first that has the picture is
// used.
class FakeAvatarsLoader : public BaseNetworkAvatarLoader {
 public:
  FakeAvatarsLoader(Engine::WebRequests& web, const GameConfig& config, const ClientBotAvatarsProvider& botAvatars)
      : BaseNetworkAvatarLoader(web), _config(config), _botAvatarsProvider(botAvatars) {}

  bool IsValid(const std::string& id) const override { return _botAvatarsProvider.Contains(id); }

  Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) override {
    std::vector<std::string> addresses;
    for (const std::string& server : _config.CdnUrls()) {
      const std::string serverWithoutSlash = server.substr(0, server.find_last_not_of('/') + 1);
      addresses.push_back(serverWithoutSlash + "/UsersAvatars/" + id);
      const Avatar cached = TryGetCached(addresses.back());
      if (cached) co_return Framework::Right(cached);
    }

    // If one server doesn't have the picture, try the next.
    for (const std::string& address : addresses) {
      const LoadedAvatar loaded = co_await BaseNetworkAvatarLoader::Load(address, token);
      if (token.IsCancelled() || loaded.IsRight()) co_return loaded;
    }
    Engine::Logger::LogError(fmt::format("Avatar {} not found in any CDN: {}", id, fmt::join(addresses, ", ")));
    co_return Framework::Left(Framework::Unit());
  }

 private:
  const GameConfig& _config;
  const ClientBotAvatarsProvider& _botAvatarsProvider;
};

// Loads the game's own avatars.
class ViewDescriptionsAvatarLoader : public IAvatarLoader {
 public:
  bool IsValid(const std::string& id) const override { return std::ranges::count(Shared::AllLocalAvatars, id) > 0; }

  Avatar TryGetCached(const std::string& id) const override {
    const auto found = _cache.find(id);
    return found == _cache.end() ? nullptr : found->second;
  }

  Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) override {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<AvatarViewDescription>(id);
    if (!look || token.IsCancelled()) co_return Framework::Left(Framework::Unit());
    Engine::Sprite* const sprite = co_await _loader->LoadAssetAsync(look->Icon);
    if (!sprite) co_return Framework::Left(Framework::Unit());
    const Avatar avatar(sprite, [](Engine::Sprite*) {});  // it belongs to _loader
    _cache[id] = avatar;
    co_return Framework::Right(avatar);
  }

  void Release() override {
    _loader.emplace();
    _cache.clear();
  }

 private:
  std::optional<AssetManagement::AssetLoader<Engine::Sprite>> _loader{std::in_place};
  std::map<std::string, Avatar> _cache;
};

const Services<FakeAvatarsLoader, HttpsAvatarLoader, ViewDescriptionsAvatarLoader> services;
const Engine::Register<AvatarViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
