#include <fmt/ranges.h>
#include <stb/stb_image.h>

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

class BaseNetworkAvatarLoader : public IAvatarLoader {
 public:
  explicit BaseNetworkAvatarLoader(Engine::WebRequests& web) : _web(web) {}

  Engine::Sprite* TryGetCached(const std::string& address) const override {
    const auto found = _cache.find(address);
    return found == _cache.end() ? nullptr : found->second.get();
  }

  Awaiter<LoadedAvatar> Load(std::string address, CancellationToken token) override {
    try {
      const auto request = _web.Send({.Url = address, .TimeoutSeconds = 5, .MaxBytes = MaxBytes});
      auto sprite = Decode(co_await OrCancelled(request, token));
      co_return Framework::Right(_cache.try_emplace(address, std::move(sprite)).first->second.get());
    } catch (const std::exception& failure) {
      // The query of a picture's address may hold a grant.
      Engine::Logger::Log(fmt::format("Error while loading avatar with id - `{}`: {}",
                                      address.substr(0, address.find('?')), failure.what()));
    }
    co_return Framework::Left(Framework::Unit());
  }

  void Release() override { _cache.clear(); }

 private:
  // Somebody else has chosen the address, and a small file can hold a huge picture.
  static constexpr std::size_t MaxBytes = 1 << 20;
  static constexpr int MaxSide = 1024;

  static std::unique_ptr<Engine::Sprite> Decode(const Engine::WebResponse& response) {
    using Failure = Framework::InvalidOperationError;
    if (response.Code == 0) throw Failure(response.Error);
    if (response.Code != 200) throw Failure(fmt::format("HTTP {}", response.Code));
    int width = 0, height = 0;
    stbi_info_from_memory(reinterpret_cast<const stbi_uc*>(response.Body.data()),
                          static_cast<int>(response.Body.size()), &width, &height, nullptr);
    if (width > MaxSide || height > MaxSide) throw Failure("The picture is too large");
    auto sprite = std::make_unique<Engine::Sprite>();
    if (!sprite->ReadBytes(response.Body)) throw Failure("That is no picture");
    return sprite;
  }

  Engine::WebRequests& _web;
  std::map<std::string, std::unique_ptr<Engine::Sprite>> _cache;
};

struct HttpsAvatarLoader : BaseNetworkAvatarLoader {
  using BaseNetworkAvatarLoader::BaseNetworkAvatarLoader;

  bool IsValid(const std::string& id) const override { return id.starts_with("https://"); }
};

// The pictures that only bots have, from the first of the content's hosts that has them.
class FakeAvatarsLoader : public BaseNetworkAvatarLoader {
 public:
  FakeAvatarsLoader(Engine::WebRequests& web, const GameConfig& config, const ClientBotAvatarsProvider& botAvatars)
      : BaseNetworkAvatarLoader(web), _config(config), _botAvatarsProvider(botAvatars) {}

  bool IsValid(const std::string& id) const override { return _botAvatarsProvider.Contains(id); }

  Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) override {
    std::vector<std::string> addresses;
    for (const std::string& base : _config.CdnUrls()) {
      addresses.push_back(base.substr(0, base.find_last_not_of('/') + 1) + "/UsersAvatars/" + id);
      if (Engine::Sprite* const cached = TryGetCached(addresses.back())) co_return Framework::Right(cached);
    }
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

class ViewDescriptionsAvatarLoader : public IAvatarLoader {
 public:
  bool IsValid(const std::string& id) const override { return std::ranges::count(Shared::AllLocalAvatars, id) > 0; }

  Engine::Sprite* TryGetCached(const std::string& id) const override {
    const auto found = _cache.find(id);
    return found == _cache.end() ? nullptr : found->second.Get();
  }

  Awaiter<LoadedAvatar> Load(std::string id, CancellationToken token) override {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<AvatarViewDescription>(id);
    if (!look || token.IsCancelled()) co_return Framework::Left(Framework::Unit());
    Engine::Sprite* const sprite = co_await _loader->LoadAssetAsync(look->Icon);
    if (!sprite) co_return Framework::Left(Framework::Unit());
    _cache[id] = sprite;
    co_return Framework::Right(sprite);
  }

  void Release() override {
    _loader.emplace();
    _cache.clear();
  }

 private:
  std::optional<AssetManagement::AssetLoader<Engine::Sprite>> _loader{std::in_place};
  std::map<std::string, Ref<Engine::Sprite>> _cache;
};

const Services<FakeAvatarsLoader, HttpsAvatarLoader, ViewDescriptionsAvatarLoader> services;
const Engine::Register<AvatarViewDescription> classes;

}  // namespace
}  // namespace Zendrik::Game
