#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/EventBanner.h"

// The events that come and go: mini events, tournaments, mega heists.
namespace Zendrik::Game {

enum class EventType { Default, Mini, Pve, MegaHeist, Tournament, MiniBaseRush, Album, Collection };

struct EventView : IEventBanner {
  virtual ~EventView() = default;

  static constexpr Members<&EventView::Name, &EventView::Banner> DeclareFields;
  static void DeclareVariants(Framework::Variants<std::unique_ptr<EventView>> variants);
};

// For events that have an icon among the buttons of the main screen.
struct IEventIcon {
  SpriteReference Icon;
};

enum class PopUpWindowType { HighRoller, Reinforcing, ResourceBoost, TheCollector, CardBoom, AlbumFever };

struct MiniEventView : EventView, IEventIcon {
  std::string Description;
  SpriteReference AdditionalIcon;
  std::string AdditionalValue;  // beside the additional icon
  Game::PopUpWindowType PopUpWindowType = PopUpWindowType::HighRoller;
  bool ShowPopUpOnStart = false;

  using Self = MiniEventView;
  static constexpr MembersAfter<EventView, &Self::Description, &Self::Icon, &Self::AdditionalIcon,
                                &Self::AdditionalValue, &Self::PopUpWindowType, &Self::ShowPopUpOnStart>
      DeclareFields;
};

struct MegaHeistEventView : MiniEventView {
  std::vector<std::string> VisibleCounters;

  static constexpr MembersAfter<MiniEventView, &MegaHeistEventView::VisibleCounters> DeclareFields;
};

struct PveEventTileView {
  std::string Term;
  SpriteReference Icon;
  int ItemAmount = 0;
  int Rarity = 0;  // 0 to 5

  using Self = PveEventTileView;
  static constexpr Members<&Self::Term, &Self::Icon, &Self::ItemAmount, &Self::Rarity> DeclareFields;
};

struct PveEventView : EventView {
  std::string DescriptionLocale;
  int Palette = 0;
  std::vector<PveEventTileView> TileViews;

  using Self = PveEventView;
  static constexpr MembersAfter<EventView, &Self::DescriptionLocale, &Self::Palette, &Self::TileViews> DeclareFields;
};

// The banner is that of the tournament's screen.
struct TournamentEventView : EventView, IEventIcon {
  SpriteReference ScoreIcon;
  SpriteReference DefaultMilestoneIcon;
  // Points, as shown.
  int RaidBlockedReward = 0;
  int RaidSuccessReward = 0;
  int HeistSmallRaidReward = 0;
  int HeistBigRaidReward = 0;
  int HeistLargeRaidReward = 0;

  using Self = TournamentEventView;
  static constexpr MembersAfter<EventView, &Self::Icon, &Self::ScoreIcon, &Self::DefaultMilestoneIcon,
                                &Self::RaidBlockedReward, &Self::RaidSuccessReward, &Self::HeistSmallRaidReward,
                                &Self::HeistBigRaidReward, &Self::HeistLargeRaidReward>
      DeclareFields;
};

struct AlbumEventView : EventView {};
struct CollectionCardEventView : EventView {};

struct EventViewDescription : ViewDescription {
  EventType Type = EventType::Default;
  std::unique_ptr<EventView> View = std::make_unique<EventView>();

  // A view of another class than the type's gives way to an empty one of that class.
  void OnLoaded() override;

  static constexpr Members<&EventViewDescription::Type, &EventViewDescription::View> DeclareFields;
};

}  // namespace Zendrik::Game
