#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"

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

constexpr int PackTiers = 6;

Framework::Awaiter<CardPackLook> LoadCardPackLook(Ref<PackLook> look, std::string cardsAmount) {
  CardPackLook pack{nullptr, static_cast<int>(look->Rarity), look->CounterDescriptionLocalize,
                    look->RarityDescriptionLocalize, std::move(cardsAmount)};
  pack.Sprite = co_await look->Icons.GetIconByType(IconSizeType::Large);
  co_return pack;
}

Framework::Awaiter<std::optional<RewardPanel>> TryCreatePackPanel(Shared::IUser& user, const Shared::Reward& source) {
  const auto* const reward = dynamic_cast<const Shared::CollectionItemsPackReward*>(&source);
  if (!reward || IsPackWithheld(*reward, user)) co_return std::nullopt;
  const std::string id = reward->CollectionItemsPack;
  const int cards = Shared::GetCardsInPack(user, id);
  const Ref<PackLook> look = co_await ViewDescriptionManager::GetViewDescription<PackLook>(id);
  if (!look) {
    Engine::Logger::LogError("Cannot find CollectionItemsPackViewDescription for counter - `" + id + "`");
    co_return std::nullopt;
  }
  const auto whole = LoadCardPackLook(look, std::to_string(cards));
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(IconSizeType::Medium);
  co_return RewardPanel{icon, "", co_await whole};
}

const RewardPanelFactory packPanels(&TryCreatePackPanel);

}  // namespace

bool IsPackWithheld(const Shared::CollectionItemsPackReward& pack, Shared::IUser& user) {
  bool hasAlbums = false;
  for (const Shared::CollectionAlbumDescription& album : user.Metadata().CollectionAlbums) {
    if (pack.AlbumsSelector->IsSelected(album, user)) return false;
    hasAlbums = true;
  }
  return hasAlbums;
}

Framework::Awaiter<CardPackLook> FindCardPackLook(Engine::Ref<Engine::Sprite> sprite, std::string cardsAmount) {
  const std::string name = sprite->Name();
  for (int tier = 1; tier <= PackTiers; ++tier) {
    const std::string id = "collection_items_pack_t" + std::to_string(tier);
    const Ref<PackLook> look = co_await ViewDescriptionManager::GetViewDescription<PackLook>(id);
    if (look && look->Icons.HasIcon(name)) co_return co_await LoadCardPackLook(look, cardsAmount);
  }
  Engine::Logger::LogError("The specified sprite " + name + " is not stored in any description.");
  co_return CardPackLook{sprite, 0, "", "", cardsAmount};
}

}  // namespace Zendrik::Game
