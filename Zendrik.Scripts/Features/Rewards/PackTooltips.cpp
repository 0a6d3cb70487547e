#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"

#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

namespace Zendrik::Game {
namespace {

using PackLook = CollectionItemsPackViewDescription;

constexpr int PackTiers = 6;  // there are six kinds of packs: "collection_items_pack_t1" and so on

Framework::Awaiter<CardPackLook> LoadCardPackLook(Ref<PackLook> look, std::string cardsAmount) {
  CardPackLook pack{.Sprite = nullptr,
                    .Rarity = static_cast<int>(look->Rarity),
                    .CounterText = look->CounterDescriptionLocalize,
                    .RarityText = look->RarityDescriptionLocalize,
                    .CardsAmount = std::move(cardsAmount)};
  pack.Sprite = co_await look->Icons.GetIconByType(IconSizeType::Large);
  co_return pack;
}

// Returns what a tooltip shows for a pack of cards in a reward.
Framework::Awaiter<std::optional<RewardPanel>> TryCreatePackPanel(Shared::IUser& user, const Shared::Reward& source) {
  const auto* const reward = dynamic_cast<const Shared::CollectionItemsPackReward*>(&source);
  if (!reward || !WouldGetPack(*reward, user)) co_return std::nullopt;

  // The id and the number of cards are read before the first wait, because the reward may be destroyed during a wait.
  const std::string id = reward->CollectionItemsPack;
  const int cards = Shared::GetCardsInPack(user, id);

  const Ref<PackLook> look = co_await ViewDescriptionManager::GetViewDescription<PackLook>(id);
  if (!look) {
    Engine::Logger::LogError("Cannot find CollectionItemsPackViewDescription for counter - `" + id + "`");
    co_return std::nullopt;
  }
  const auto packLook = LoadCardPackLook(look, std::to_string(cards));  // loaded at the same time as the icon
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(IconSizeType::Medium);
  co_return RewardPanel{.CounterIcon = icon, .CounterText = "", .Pack = co_await packLook};
}

const RewardPanelFactory packPanels(&TryCreatePackPanel);

}  // namespace

// The player only gets the pack while an album is open from which it can take its cards.
bool WouldGetPack(const Shared::CollectionItemsPackReward& pack, Shared::IUser& user) {
  const auto& albums = user.Metadata().CollectionAlbums;
  if (albums.Count() == 0) return true;  // the configuration has no albums, so no pack depends on them
  return std::ranges::any_of(albums, [&](const Shared::CollectionAlbumDescription& album) {
    return pack.AlbumsSelector->IsSelected(album, user);
  });
}

Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount) {
  const std::string name = sprite->Name();
  for (int tier = 1; tier <= PackTiers; ++tier) {
    const std::string id = "collection_items_pack_t" + std::to_string(tier);
    const Ref<PackLook> look = co_await ViewDescriptionManager::GetViewDescription<PackLook>(id);
    if (look && look->Icons.HasIcon(name)) co_return co_await LoadCardPackLook(look, cardsAmount);
  }
  Engine::Logger::LogError("The specified sprite " + name + " is not stored in any description.");
  co_return CardPackLook{
      .Sprite = sprite, .Rarity = 0, .CounterText = "", .RarityText = "", .CardsAmount = cardsAmount};
}

}  // namespace Zendrik::Game
