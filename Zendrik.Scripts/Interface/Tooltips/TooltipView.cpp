#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"

#include <fmt/format.h>

#include "Engine/Animation/Animation.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/Components/ShiftIntoScreen.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

using Engine::Localization;
using Engine::Object;
using Engine::Vector2;

const Engine::Register<TooltipView> classes;

// Without a name, the component is that of the panel itself.
template <class T>
T& PartOf(Object& panel, std::string_view name = {}) {
  return *Engine::Ref(Engine::Ref(name.empty() ? &panel : panel.FindChild(name))->template Find<T>());
}

// If the text is empty, hides the label, so that it takes no room.
Engine::Text& Write(Object& panel, std::string_view name, const std::string& text) {
  auto& label = PartOf<Engine::Text>(panel, name);
  label.SetText(text);
  label.Owner().SetActive(text.find_first_not_of(' ') != text.npos);
  return label;
}

// While no album is open, the amount isn't known, and is empty or "0".
void ShowCards(Object& badge, const std::string& amount) {
  Write(badge, "CardsAmount", amount);
  badge.SetActive(!amount.empty() && amount != "0");
}

// The direction leads from the parent to the tooltip. {0, 1} is upwards.
Vector2 DirectionOf(TooltipSide side) {
  constexpr Vector2 directions[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // in the order of TooltipSide
  return directions[static_cast<unsigned>(side) % std::size(directions)];
}

// {0.5, 0} is the middle of the tooltip's lower edge.
Vector2 PlaceOfArrow(ArrowState arrow) {
  constexpr Vector2 places[] = {{0.5f, 0},  {0, 0.5f},  {0.5f, 1},  {1, 0.5f},
                                {0.15f, 0}, {0.85f, 0}, {0.15f, 1}, {0.85f, 1}};  // in the order of ArrowState
  return places[static_cast<unsigned>(arrow) % std::size(places)];
}

// For the direction {0, 1}, which is upwards, the middle of the tooltip's lower edge comes to the middle of the
// parent's upper edge.
void PutAtEdgeOfParent(Engine::Rectangle& tooltip, Vector2 direction, Vector2 distance) {
  constexpr Vector2 middle{0.5f, 0.5f};
  const Vector2 edgeOfParent = middle + direction / 2;   // upwards: {0.5, 1}
  const Vector2 edgeOfTooltip = middle - direction / 2;  // upwards: {0.5, 0}
  const Engine::Rect& area = tooltip.Area();
  tooltip.SetPlace({.AnchorMin = edgeOfParent,
                    .AnchorMax = edgeOfParent,
                    .Pivot = edgeOfTooltip,
                    .Size = {area.Width(), area.Height()},  // keeps its size
                    .Position = distance});
}

void PutArrow(Engine::Rectangle& arrow, Vector2 place, float shift) {
  arrow.SetPlace(
      {.AnchorMin = place, .AnchorMax = place, .Pivot = {0.5f, 0.5f}, .Size = arrow.Size(), .Position = {shift, 0}});
}

}  // namespace

void TooltipView::DeclareFields(Framework::Fields<TooltipView> fields) {
  Framework::Members<&TooltipView::_arrow, &TooltipView::_panels, &TooltipView::_rarityColors>()(fields);
}

void TooltipView::DeclareMethods(Engine::Methods<TooltipView> methods) {
  methods("OnHidden", &TooltipView::OnHidden);
}

void TooltipView::Show(const BaseTooltipData& data) {
  for (const PanelType panel : data.Entries) AddPanelOf(data, panel);

  // Some objects cut off whatever reaches over their edges, such as a list that scrolls. Maskable says whether they may
  // cut off the tooltip.
  for (auto* graphic : Owner().FindAllInChildren<Engine::Graphic>(Engine::Search::All)) {
    graphic->SetMaskable(data.Maskable);
  }
  auto& canvas = PartOf<Engine::Canvas>(Owner());
  canvas.OverrideSorting = data.OverrideSorting;
  canvas.SortingOrder = data.SortingOrder;

  // UpdatePosition needs these values.
  _side = data.TooltipSide;
  _tail = data.TooltipTaleSide;
  _offset = data.Offset;
  Owner().SetActive(true);
  Engine::Layout::RebuildNow(Engine::Rectangle::Of(Owner()));  // gives the tooltip the height of its panels
  UpdatePosition();
}

void TooltipView::AddPanelOf(const BaseTooltipData& data, PanelType panel) {
  if (panel == PanelType::Line) {
    AddPanel("Line");
    return;
  }
  if (panel == PanelType::WeaponItemEquipStats) return;  // JSON files may list it, but there is no such panel

  const bool isAdded = data.CreatePanel(panel, *this);
  if (isAdded) return;
  throw Framework::NotSupportedError(fmt::format("Tooltip data with type {} doesn't contain IHas{}",
                                                 Framework::TypeName(typeid(data)), Framework::EnumName(panel)));
}

// If the screen is switched off while the tooltip is fading out, the animation stops, and its end never calls OnHidden.
void TooltipView::OnDisabled() {
  if (_isClosing) OnHidden();
}

void TooltipView::Close() {
  _isClosing = true;
  auto* const animation = Owner().Find<Engine::Animation>();
  const bool isFadingOut = IsActiveInScene() && animation && animation->Play("Hide");
  if (!isFadingOut) OnHidden();
}

// Called at the end of the animation "Hide".
void TooltipView::OnHidden() {
  Destroy(Owner());
}

// Returns true if the tooltip would reach over the top or bottom edge of the screen, and has more room on the opposite
// side of its parent.
bool TooltipView::FitsOppositeOnly() const {
  if (_side != TooltipSide::Top && _side != TooltipSide::Bottom) return false;

  const Engine::Rectangle& parent = Engine::Rectangle::Of(*Owner().Parent());
  const float topOfScreen = parent.ScreenToLocal({0, static_cast<float>(Engine::Screen::Size.Y)}).Y;
  const float bottomOfScreen = parent.ScreenToLocal({}).Y;
  const float roomAbove = topOfScreen - parent.Area().Max.Y;
  const float roomBelow = parent.Area().Min.Y - bottomOfScreen;

  const bool isAbove = _side == TooltipSide::Top;
  const float room = isAbove ? roomAbove : roomBelow;
  const float oppositeRoom = isAbove ? roomBelow : roomAbove;
  const float height = Engine::Rectangle::Of(Owner()).Area().Height();
  return height > room && oppositeRoom > room;
}

// The parent is the object that the tooltip explains.
void TooltipView::UpdatePosition() {
  Vector2 direction = DirectionOf(_side);
  Vector2 arrowAt = PlaceOfArrow(_tail);
  Vector2 offset = _offset;

  // If there is no room above the parent, the tooltip goes below it, or the other way round. One on the left or right
  // always stays there.
  if (FitsOppositeOnly()) {
    direction.Y = -direction.Y;
    offset.Y = -offset.Y;
    arrowAt.Y = 1 - arrowAt.Y;  // from the lower edge of the tooltip to the upper one, or back
  }

  // Leave room for half of the arrow between the parent and the tooltip.
  Engine::Rectangle& tooltip = Engine::Rectangle::Of(Owner());
  Engine::Rectangle& arrow = Engine::Rectangle::Of(*_arrow);
  PutAtEdgeOfParent(tooltip, direction, direction * arrow.Size() / 2 + offset);

  // A tooltip above or below its parent may reach over the left or right edge of the screen. The arrow moves with the
  // tooltip, so it is moved back to point to the parent.
  const bool isAboveOrBelow = direction.X == 0;
  const float shift = isAboveOrBelow ? ShiftIntoScreen(tooltip) : 0;
  tooltip.SetPosition(tooltip.Position() + Vector2{shift, 0});
  PutArrow(arrow, arrowAt, -shift);
}

Object& TooltipView::AddPanel(const std::string& name, Object* parent) {
  const Engine::Ref<Object>* const source = _panels.Find(name);
  if (!source) throw Framework::KeyNotFoundError();
  return (parent ? *parent : Owner()).AddChild((*source)->Clone());
}

Object& TooltipView::AddToRows(const std::string& name, Object*& row) {
  constexpr std::size_t MaxInRow = 4;
  const bool isFull = row && row->Children().size() == MaxInRow;
  if (!row || isFull) row = &AddPanel("Row");
  return AddPanel(name, row);
}

Engine::Color TooltipView::RarityColor(int rarity) const {
  const bool isKnown = rarity >= 0 && rarity < std::ssize(_rarityColors);
  return isKnown ? _rarityColors[rarity] : Engine::Color();  // white
}

// Loads the icons and texts by which CreateRewardsPanel shows the rewards.
Framework::Awaiter<> TooltipView::LoadRewards(std::vector<const Shared::Reward*> rewards) {
  std::vector<Framework::Awaiter<std::optional<RewardPanel>>> loads;
  for (const Shared::Reward* reward : rewards) {
    const bool isInSession = GameManager::UserData != nullptr;  // otherwise, the player's state isn't there
    if (isInSession) loads.push_back(RewardPanelFactory::TryCreate(*GameManager::UserData, *reward));
  }
  for (const auto& load : loads) {
    std::optional<RewardPanel> panel = co_await load;
    if (panel) _rewards.push_back(std::move(*panel));
  }

  // A single pack of cards is shown by a large panel, and without the usual header.
  _isOnePack = rewards.size() == 1 && !_rewards.empty() && _rewards.front().Pack;
}

void TooltipView::CreateRewardsPanel() {
  if (_isOnePack) return CreateCardPack(*_rewards.front().Pack);
  Object* row = nullptr;  // the row to which AddToRows adds; when it is full, AddToRows begins a new one
  for (const RewardPanel& reward : _rewards) {
    Object& panel = AddToRows(reward.Pack ? "Pack" : "Reward", row);
    PartOf<Engine::Image>(panel, "Icon").SetSprite(reward.CounterIcon);
    if (reward.Pack) {
      ShowCards(*panel.FindChild("Cards"), reward.Pack->CardsAmount);
    } else {
      Write(panel, "Amount", reward.CounterText);
    }
  }
}

void TooltipView::CreateHeaderPanel(const std::string& title) {
  Write(AddPanel("Header"), {}, Localization::Translate(title));
}

void TooltipView::CreateSmallTextPanel(const std::string& text, const std::optional<Engine::Color>& color) {
  Engine::Text& label = Write(AddPanel("SmallText"), {}, Localization::Translate(text));
  if (color) label.SetColor(*color);
}

void TooltipView::CreateBigTextPanel(const std::string& text) {
  Write(AddPanel("BigText"), {}, Localization::Translate(text));
}

void TooltipView::CreateCheckCounterPanel(std::int64_t hasValue, std::int64_t targetValue) {
  // AsReward rounds large numbers down, and AsPrice rounds them up. So the two never look equal before the goal is
  // reached.
  Object& panel = AddPanel("CheckCounter");
  Write(panel, "Label", NumberFormatter::AsReward(hasValue) + " / " + NumberFormatter::AsPrice(targetValue));

  const bool isReached = hasValue >= targetValue;
  const float progress = isReached ? 1 : static_cast<float>(hasValue) / static_cast<float>(targetValue);
  PartOf<Engine::Image>(panel, "Fill").SetFillAmount(progress);
}

void TooltipView::CreateImagesPanel(const std::vector<Engine::Ref<Engine::Sprite>>& sprites) {
  Object* row = nullptr;  // AddToRows makes the first row, and a new one when it is full
  for (const auto& sprite : sprites) PartOf<Engine::Image>(AddToRows("Image", row)).SetSprite(sprite);
}

void TooltipView::CreateHeaderEquipPanel(const InventoryItemTooltipData& item) {
  Object& panel = AddPanel("EquipHeader");
  Write(panel, "Name", Localization::Translate(item.EquipNameLocale));
  Write(panel, "Rarity", Localization::Translate(item.RarityLocale)).SetColor(RarityColor(item.RarityState));

  const std::string level = std::to_string(item.Level);
  const bool hasLevel = item.Level != 0;
  const std::string levelText = hasLevel ? Localization::Translate(item.LevelLocale, {{"LVL", level}}) : "";
  Write(panel, "Level", levelText);  // hides the label if the text is empty
}

void TooltipView::CreateEquipStatsPanel(const std::vector<EquipStatUIInfo>& stats) {
  std::string lines;
  for (const auto& [term, value] : stats) {
    if (!lines.empty()) lines += "\n";
    lines += fmt::format("{}: +{}", Localization::Translate(term), value);
  }
  Write(AddPanel("EquipStats"), /*name=*/{}, lines);
}

void TooltipView::CreateCardPack(const CardPackLook& pack) {
  Object& panel = AddPanel("CardPack");
  PartOf<Engine::Image>(panel, "Icon").SetSprite(pack.Sprite);
  ShowCards(*panel.FindChild("Icon/Cards"), pack.CardsAmount);
  Write(panel, "Name", Localization::Translate(pack.CounterText));
  Write(panel, "Rarity", Localization::Translate(pack.RarityText)).SetColor(RarityColor(pack.Rarity));
}

}  // namespace Zendrik::Game
