#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Engine {
class Button;
class Sprite;
}  // namespace Engine
namespace Zendrik::Shared {
struct AmountTrigger;
struct Reward;
}  // namespace Zendrik::Shared

// What a tooltip shows, and when it comes up. There is a struct for each kind, such as a text or a reward. A tooltip
// consists of panels, one below the other: a header, a text, a line and so on. Each kind has its usual panels. A JSON
// file can list other panels in "Entries", from top to bottom.
namespace Zendrik::Game {

class TooltipView;

enum class TooltipType { RewardSmall, RewardBig, Images, SmallText, BigText, InventoryItem, DailyReward, CardPack };
enum class PanelType {
  Header,
  Reward,
  Line,
  SmallText,
  ColoredSmallText,
  CheckCounter,
  Images,
  BigText,
  EquipHeader,
  InventoryItemEquipStats,
  WeaponItemEquipStats,
  CardPack
};
enum class TooltipSide { Top, Bottom, Left, Right };
// Where the tooltip has its arrow, which points to the object that the tooltip explains.
enum class ArrowState { Bottom, Left, Top, Right, BottomLeft, BottomRight, TopLeft, TopRight };
// The touch that opens the tooltip.
enum class InteractType { Tap, LongPointerDown, PointerDown };
// What closes a tooltip that was opened by a long press.
enum class HideCondition { PointerUp, Click };
// How often a tooltip opens by itself: once in each run of the program, once and never again, or whenever it is
// activated.
enum class AutoShowMode { SessionSingle = 1, GameSingle, Always };

struct BaseTooltipData {
  virtual ~BaseTooltipData() = default;

  std::vector<PanelType> Entries;
  Game::TooltipSide TooltipSide = Game::TooltipSide::Top;  // the side of the object on which the tooltip is shown
  ArrowState TooltipTaleSide = ArrowState::Bottom;
  Engine::Vector2 Offset;
  bool OverrideSorting = false;
  int SortingOrder = 0;
  bool Maskable = true;

  bool ShowOnInteract = false;                 // if true, a touch of the object opens the tooltip
  bool IgnoreActiveStatusRequirement = false;  // if true, a touch opens even a tooltip that isn't active
  Game::InteractType InteractType = Game::InteractType::Tap;
  float ShowTime = 0;  // seconds until a tooltip with the InteractType Tap closes by itself; 0 for never
  // ButtonToBlock and the following fields are for tooltips that a long press opens. The button is blocked while the
  // tooltip is shown. If the press is too short for the tooltip, the button is clicked instead.
  Engine::Ref<Engine::Button> ButtonToBlock;
  float InteractThreshold = 0.5f;  // seconds until the tooltip opens
  Game::HideCondition HideCondition = Game::HideCondition::PointerUp;
  bool HideOnDrag = false;             // if true, moving the finger closes the tooltip
  float DragMagnitudeThreshold = 200;  // how far the finger must move for that: the square of the distance in pixels

  bool AutoShow = false;  // if true, the tooltip opens by itself when it is activated
  AutoShowMode Mode = AutoShowMode::SessionSingle;
  // By the screen and the Index, the game remembers which tooltips have already opened by themselves. ConnectedWindow
  // is a number for the screen. If it is 0, the screen's name is used.
  std::int64_t ConnectedWindow = 0;
  int Index = 0;
  bool AutoIncrementIndex = false;  // if true, the tooltip gets the next free index whenever it opens by itself
  // Only tooltips with these indices open by themselves. If the list is empty, all do.
  std::vector<int> AutoShowForIndices;

  virtual TooltipType Type() const = 0;
  // Loads the pictures that the panels need.
  virtual Framework::Awaiter<> Prepare(TooltipView&) const { return Framework::ToAsync(); }
  // Returns false if this kind of data has nothing to show in such a panel.
  virtual bool CreatePanel(PanelType panel, TooltipView& view) const = 0;

  static void DeclareFields(Framework::Fields<BaseTooltipData> fields);
  static void DeclareVariants(Framework::Variants<std::unique_ptr<BaseTooltipData>> variants);
};

struct RewardTooltipData : BaseTooltipData {
  std::string HeaderLocale, HeaderForCompositeReward;  // the keys of the header for one reward, and for several
  std::vector<const Shared::Reward*> Rewards;

  // If the reward consists of several, each of them is shown by itself.
  void Initialize(const Shared::Reward& reward);

  Framework::Awaiter<> Prepare(TooltipView& view) const override;
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<RewardTooltipData> fields);

 private:
  void FillRewardCounters(const Shared::Reward& reward);
};

struct RewardSmallTooltipData : RewardTooltipData {
  RewardSmallTooltipData() { Entries = {PanelType::Header, PanelType::Reward}; }
  TooltipType Type() const override { return TooltipType::RewardSmall; }
};

// Also shows how far the player has come, for example 3 of 10 steps.
struct RewardDailyTooltipData : RewardTooltipData {
  RewardDailyTooltipData() {
    Entries = {PanelType::Header, PanelType::Reward, PanelType::Line, PanelType::CheckCounter};
  }

  std::int64_t HasValue = 0, TargetValue = 0;

  void Update(std::int64_t hasValue, std::int64_t targetValue) { HasValue = hasValue, TargetValue = targetValue; }

  TooltipType Type() const override { return TooltipType::DailyReward; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
};

// The small text says what the player has to do.
struct RewardBigTooltipData : RewardDailyTooltipData {
  RewardBigTooltipData() { Entries.insert(Entries.end() - 1, PanelType::SmallText); }

  std::string SmallTextLocale;

  using RewardTooltipData::Initialize;
  // If no text is given, the text from the JSON file stays.
  void Initialize(const Shared::Reward& reward, std::int64_t hasValue, std::int64_t targetValue,
                  const std::string& smallTextLocale = {});
  void Initialize(Shared::IUser& user, const Shared::Reward& reward, const Shared::AmountTrigger& trigger,
                  const std::string& smallTextLocale = {});

  TooltipType Type() const override { return TooltipType::RewardBig; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<RewardBigTooltipData> fields);
};

struct ImagesTooltipData : BaseTooltipData {
  ImagesTooltipData() { Entries = {PanelType::Header, PanelType::Images}; }

  std::string HeaderLocale;
  std::vector<Engine::Ref<Engine::Sprite>> Sprites;

  TooltipType Type() const override { return TooltipType::Images; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<ImagesTooltipData> fields);
};

// If Entries contains ColoredSmallText, there is also a second text, which has a colour of its own.
struct SmallTextTooltipData : BaseTooltipData {
  SmallTextTooltipData() { Entries = {PanelType::SmallText}; }

  std::string SmallTextLocale, ColoredSmallTextLocale;
  std::optional<Engine::Color> TextColor;

  TooltipType Type() const override { return TooltipType::SmallText; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<SmallTextTooltipData> fields);
};

struct BigTextTooltipData : BaseTooltipData {
  BigTextTooltipData() { Entries = {PanelType::BigText}; }

  std::string BigTextLocale;
  Framework::OrderedMap<std::string, std::string> Keys;  // the keys of the texts from which SetBigTextByType can choose

  // If there is no text for this key, the tooltip is empty.
  void SetBigTextByType(const std::string& type);

  TooltipType Type() const override { return TooltipType::BigText; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<BigTextTooltipData> fields);
};

// What an item does for the player, for example 5 more health.
struct EquipStatUIInfo {
  std::string Locale;
  std::int64_t StatValue = 0;
};

struct InventoryItemTooltipData : BaseTooltipData {
  InventoryItemTooltipData() {
    Entries = {PanelType::EquipHeader, PanelType::SmallText, PanelType::Line, PanelType::InventoryItemEquipStats};
  }

  std::string EquipNameLocale, RarityLocale, SmallTextLocale;
  std::string LevelLocale = "tooltip_level";  // the key of a text in which {[LVL]} stands for the level
  int RarityState = 0;                        // 0 for common, and more for rarer ones
  int Level = 0;                              // 0 if the item has no level
  std::vector<EquipStatUIInfo> EquipStatsUIInfo;

  TooltipType Type() const override { return TooltipType::InventoryItem; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<InventoryItemTooltipData> fields);
};

// A pack of cards for the album.
struct CardPackLook {
  Engine::Ref<Engine::Sprite> Sprite;
  int Rarity = 0;
  std::string CounterText, RarityText;  // the keys of its name and of its rarity
  std::string CardsAmount;              // how many cards are in it
};

struct CardPackTooltipData : BaseTooltipData, CardPackLook {
  CardPackTooltipData() { Entries = {PanelType::CardPack}; }

  TooltipType Type() const override { return TooltipType::CardPack; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
};

}  // namespace Zendrik::Game
