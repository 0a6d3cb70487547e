#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/EventBanner.h"

// How live events look, such as a tournament or a boost.
namespace Zendrik::Game {

enum class EventType { Default, Mini, Pve, MegaHeist, Tournament, MiniBaseRush, Album, Collection };

// Most types of events show more than a name and a banner, and have classes that derive from this one.
struct EventView : IEventBanner {
  virtual ~EventView() = default;

  static constexpr Members<&EventView::Name, &EventView::Banner> DeclareFields;
  static void DeclareVariants(Framework::Variants<std::unique_ptr<EventView>> variants);
};

// Boosts and tournaments have an icon.
struct IEventIcon {
  SpriteReference Icon;
};

// The kinds of windows that explain a mini event to the player.
enum class PopUpWindowType { HighRoller, Reinforcing, ResourceBoost, TheCollector, CardBoom, AlbumFever };

// A short event, such as one that doubles the supplies for two hours.
struct MiniEventView : EventView, IEventIcon {
  std::string Description;
  SpriteReference AdditionalIcon;
  std::string AdditionalValue;  // stands for "{0}" in the description
  Game::PopUpWindowType PopUpWindowType = PopUpWindowType::HighRoller;
  bool ShowPopUpOnStart = false;

  using Self = MiniEventView;
  static constexpr MembersAfter<EventView, &Self::Description, &Self::Icon, &Self::AdditionalIcon,
                                &Self::AdditionalValue, &Self::PopUpWindowType, &Self::ShowPopUpOnStart>
      DeclareFields;
};

// A boost with which heists bring more than usual.
struct MegaHeistEventView : MiniEventView {
  std::vector<std::string> VisibleCounters;  // only these counters of a heist's reward are shown

  static constexpr MembersAfter<MiniEventView, &MegaHeistEventView::VisibleCounters> DeclareFields;
};

// A tile of the board on which the player finds items in the hunt, which is an event. The hunt's window lists these
// tiles, with the number of items on each.
struct PveEventTileView {
  std::string Term;
  SpriteReference Icon;
  int ItemAmount = 0;
  int Rarity = 0;  // decides the colour: 0 to 5

  using Self = PveEventTileView;
  static constexpr Members<&Self::Term, &Self::Icon, &Self::ItemAmount, &Self::Rarity> DeclareFields;
};

// The hunt.
struct PveEventView : EventView {
  std::string DescriptionLocale;
  int Palette = 0;
  std::vector<PveEventTileView> TileViews;

  using Self = PveEventView;
  static constexpr MembersAfter<EventView, &Self::DescriptionLocale, &Self::Palette, &Self::TileViews> DeclareFields;
};

// The banner is shown on the tournament's own screen.
struct TournamentEventView : EventView, IEventIcon {
  SpriteReference ScoreIcon;
  SpriteReference DefaultMilestoneIcon;
  // The numbers below are only shown: they tell the player how many points a raid or a heist brings. How many points
  // the player really gets is set in the rules.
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

  // If the class of `View` doesn't fit `Type`, logs an error, and uses an empty object of the right class instead.
  void OnLoaded() override;

  static constexpr Members<&EventViewDescription::Type, &EventViewDescription::View> DeclareFields;
};

}  // namespace Zendrik::Game
