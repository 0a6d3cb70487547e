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

// How a tooltip behaves and what it shows: content says the one, and content or code the other. "Entries" lists the
// panels from top to bottom, where they are not those that the kind has by itself.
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
enum class ArrowState { Bottom, Left, Top, Right, BottomLeft, BottomRight, TopLeft, TopRight };
enum class InteractType { Tap, LongPointerDown, PointerDown };
enum class HideCondition { PointerUp, Click };
// Once in a run, once on the device, or each time that it is made active.
enum class AutoShowMode { SessionSingle = 1, GameSingle, Always };

struct BaseTooltipData {
  virtual ~BaseTooltipData() = default;

  std::vector<PanelType> Entries;
  Game::TooltipSide TooltipSide = Game::TooltipSide::Top;
  ArrowState TooltipTaleSide = ArrowState::Bottom;
  Engine::Vector2 Offset;
  bool OverrideSorting = false;
  int SortingOrder = 0;
  bool Maskable = true;

  bool ShowOnInteract = false;
  bool IgnoreActiveStatusRequirement = false;
  Game::InteractType InteractType = Game::InteractType::Tap;
  float ShowTime = 0;  // after a tap; 0 is until the next touch
  // These are for a long press. One that is too short clicks the button.
  Engine::Ref<Engine::Button> ButtonToBlock;
  float InteractThreshold = 0.5f;
  Game::HideCondition HideCondition = Game::HideCondition::PointerUp;
  bool HideOnDrag = false;
  float DragMagnitudeThreshold = 200;  // pixels, squared

  bool AutoShow = false;
  AutoShowMode Mode = AutoShowMode::SessionSingle;
  // What has been shown is remembered by a number for the screen and one within it.
  std::int64_t ConnectedWindow = 0;
  int Index = 0;
  bool AutoIncrementIndex = false;
  std::vector<int> AutoShowForIndices;  // for all where there are none

  virtual TooltipType Type() const = 0;
  // Loads what the panels need.
  virtual Framework::Awaiter<> Prepare(TooltipView&) const { return Framework::ToAsync(); }
  // False for a panel that the kind has nothing for.
  virtual bool CreatePanel(PanelType panel, TooltipView& view) const = 0;

  static void DeclareFields(Framework::Fields<BaseTooltipData> fields);
  static void DeclareVariants(Framework::Variants<std::unique_ptr<BaseTooltipData>> variants);
};

struct RewardTooltipData : BaseTooltipData {
  std::string HeaderLocale, HeaderForCompositeReward;
  // The leaves of the reward, which belongs to the configuration.
  std::vector<const Shared::Reward*> Rewards;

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

// With how far the player has come towards it.
struct RewardDailyTooltipData : RewardTooltipData {
  RewardDailyTooltipData() {
    Entries = {PanelType::Header, PanelType::Reward, PanelType::Line, PanelType::CheckCounter};
  }

  std::int64_t HasValue = 0, TargetValue = 0;

  void Update(std::int64_t hasValue, std::int64_t targetValue) { HasValue = hasValue, TargetValue = targetValue; }

  TooltipType Type() const override { return TooltipType::DailyReward; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
};

struct RewardBigTooltipData : RewardDailyTooltipData {
  RewardBigTooltipData() { Entries.insert(Entries.end() - 1, PanelType::SmallText); }

  std::string SmallTextLocale;

  using RewardTooltipData::Initialize;
  // An empty term leaves the authored one.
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
  Framework::OrderedMap<std::string, std::string> Keys;  // terms by a word for the occasion

  // No text for a word that it lacks.
  void SetBigTextByType(const std::string& type);

  TooltipType Type() const override { return TooltipType::BigText; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<BigTextTooltipData> fields);
};

struct EquipStatUIInfo {
  std::string Locale;
  std::int64_t StatValue = 0;
};

struct InventoryItemTooltipData : BaseTooltipData {
  InventoryItemTooltipData() {
    Entries = {PanelType::EquipHeader, PanelType::SmallText, PanelType::Line, PanelType::InventoryItemEquipStats};
  }

  std::string EquipNameLocale, RarityLocale, SmallTextLocale;
  std::string LevelLocale = "tooltip_level";  // with {[LVL]}
  int RarityState = 0;                        // from common to legendary
  int Level = 0;                              // not shown at 0
  std::vector<EquipStatUIInfo> EquipStatsUIInfo;

  TooltipType Type() const override { return TooltipType::InventoryItem; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
  static void DeclareFields(Framework::Fields<InventoryItemTooltipData> fields);
};

struct CardPackLook {
  Engine::Ref<Engine::Sprite> Sprite;
  int Rarity = 0;
  std::string CounterText, RarityText;  // terms
  std::string CardsAmount;
};

struct CardPackTooltipData : BaseTooltipData, CardPackLook {
  CardPackTooltipData() { Entries = {PanelType::CardPack}; }

  TooltipType Type() const override { return TooltipType::CardPack; }
  bool CreatePanel(PanelType panel, TooltipView& view) const override;
};

}  // namespace Zendrik::Game
