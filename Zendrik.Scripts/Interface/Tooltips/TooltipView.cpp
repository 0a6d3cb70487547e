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
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

using Engine::Localization;
using Engine::Object;
using Engine::Vector2;

const Engine::Register<TooltipView> classes;

// Without a name, that of the panel itself.
template <class T>
T& PartOf(Object& panel, std::string_view name = {}) {
  return *Engine::Ref(Engine::Ref(name.empty() ? &panel : panel.FindChild(name))->template Find<T>());
}

// A line without a text takes no room.
Engine::Text& Write(Object& panel, std::string_view name, const std::string& text) {
  auto& label = PartOf<Engine::Text>(panel, name);
  label.SetText(text);
  label.Owner().SetActive(text.find_first_not_of(' ') != text.npos);
  return label;
}

// Nobody knows how many cards a pack will have while all albums are shut.
void ShowCards(Object& badge, const std::string& amount) {
  Write(badge, "CardsAmount", amount);
  badge.SetActive(!amount.empty() && amount != "0");
}

}  // namespace

void TooltipView::DeclareFields(Framework::Fields<TooltipView> fields) {
  Framework::Members<&TooltipView::_arrow, &TooltipView::_panels, &TooltipView::_rarityColors>()(fields);
}

void TooltipView::DeclareMethods(Engine::Methods<TooltipView> methods) {
  methods("OnHidden", &TooltipView::OnHidden);
}

void TooltipView::Show(const BaseTooltipData& data) {
  for (const PanelType panel : data.Entries) {
    if (panel == PanelType::Line) {
      AddPanel("Line");
    } else if (panel != PanelType::WeaponItemEquipStats && !data.CreatePanel(panel, *this)) {
      throw Framework::NotSupportedError(fmt::format("Tooltip data with type {} doesn't contain IHas{}",
                                                     Framework::TypeName(typeid(data)), Framework::EnumName(panel)));
    }
  }
  for (auto* graphic : Owner().FindAllInChildren<Engine::Graphic>(Engine::Search::All))
    graphic->SetMaskable(data.Maskable);
  auto& canvas = PartOf<Engine::Canvas>(Owner());
  canvas.OverrideSorting = data.OverrideSorting;
  canvas.SortingOrder = data.SortingOrder;
  _side = data.TooltipSide;
  _tail = data.TooltipTaleSide;
  _offset = data.Offset;
  Owner().SetActive(true);
  Engine::Layout::RebuildNow(Engine::Rectangle::Of(Owner()));
  UpdatePosition();
}

// Its clip stops with it, and it would be there again when its screen is.
void TooltipView::OnDisabled() {
  if (_isClosing) OnHidden();
}

void TooltipView::Close() {
  _isClosing = true;
  auto* const animation = Owner().Find<Engine::Animation>();
  if (!IsActiveInScene() || !animation || !animation->Play("Hide")) OnHidden();
}

void TooltipView::OnHidden() {
  Destroy(Owner());
}

bool TooltipView::FitsOppositeOnly() const {
  if (_side != TooltipSide::Top && _side != TooltipSide::Bottom) return false;
  const Engine::Rectangle& parent = Engine::Rectangle::Of(*Owner().Parent());
  const float top = parent.ScreenToLocal({0, static_cast<float>(Engine::Screen::Size.Y)}).Y;
  float room = top - parent.Area().Max.Y, opposite = parent.Area().Min.Y - parent.ScreenToLocal({}).Y;
  if (_side == TooltipSide::Bottom) std::swap(room, opposite);
  return Engine::Rectangle::Of(Owner()).Area().Height() > room && opposite > room;
}

void TooltipView::UpdatePosition() {
  constexpr Vector2 Directions[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
  constexpr Vector2 Arrows[] = {{0.5f, 0},  {0, 0.5f},  {0.5f, 1},  {1, 0.5f},
                                {0.15f, 0}, {0.85f, 0}, {0.15f, 1}, {0.85f, 1}};
  Vector2 out = Directions[static_cast<unsigned>(_side) % std::size(Directions)], offset = _offset;
  Vector2 arrowAt = Arrows[static_cast<unsigned>(_tail) % std::size(Arrows)];
  if (FitsOppositeOnly()) {
    out.Y = -out.Y;
    offset.Y = -offset.Y;
    arrowAt.Y = 1 - arrowAt.Y;
  }
  constexpr Vector2 middle{0.5f, 0.5f};
  Engine::Rectangle &window = Engine::Rectangle::Of(Owner()), &arrow = Engine::Rectangle::Of(*_arrow);
  // With the height that its layout has given it: without one, it would seem to fit anywhere until the next layout.
  const Vector2 size{window.Area().Width(), window.Area().Height()};
  window.SetPlace({middle + out / 2, middle + out / 2, middle - out / 2, size, out * arrow.Size() / 2 + offset});
  // Near an edge of the screen the bubble moves inwards, and its arrow stays.
  const float margin = 16, left = window.ScreenToLocal({}).X + margin;
  const float right = window.ScreenToLocal({static_cast<float>(Engine::Screen::Size.X), 0}).X - margin;
  const float shift =
      out.X != 0 ? 0 : std::max(left - window.Area().Min.X, 0.0f) + std::min(right - window.Area().Max.X, 0.0f);
  window.SetPosition(window.Position() + Vector2{shift, 0});
  arrow.SetPlace({arrowAt, arrowAt, middle, arrow.Size(), {-shift, 0}});
}

Object& TooltipView::AddPanel(const std::string& name, Object* parent) {
  const Engine::Ref<Object>* const source = _panels.Find(name);
  if (!source) throw Framework::KeyNotFoundError();
  return (parent ? *parent : Owner()).AddChild((*source)->Clone());
}

Object& TooltipView::AddToRows(const std::string& name, Object*& row) {
  constexpr std::size_t MostInARow = 4;
  if (!row || row->Children().size() == MostInARow) row = &AddPanel("Row");
  return AddPanel(name, row);
}

Engine::Color TooltipView::RarityColor(int rarity) const {
  return rarity >= 0 && rarity < std::ssize(_rarityColors) ? _rarityColors[rarity] : Engine::Color();
}

Framework::Awaiter<> TooltipView::LoadRewards(std::vector<const Shared::Reward*> rewards) {
  std::vector<Framework::Awaiter<std::optional<RewardPanel>>> answers;
  for (const Shared::Reward* reward : rewards) {
    if (GameManager::UserData) answers.push_back(RewardPanelFactory::TryCreate(*GameManager::UserData, *reward));
  }
  for (const auto& answer : answers) {
    if (std::optional<RewardPanel> panel = co_await answer) _rewards.push_back(std::move(*panel));
  }
  _isOnePack = rewards.size() == 1 && !_rewards.empty() && _rewards.front().Pack;
}

void TooltipView::CreateRewardsPanel() {
  if (_isOnePack) return CreateCardPack(*_rewards.front().Pack);
  Object* row = nullptr;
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
  Object& panel = AddPanel("CheckCounter");
  Write(panel, "Label", NumberFormatter::AsReward(hasValue) + " / " + NumberFormatter::AsPrice(targetValue));
  PartOf<Engine::Image>(panel, "Fill")
      .SetFillAmount(hasValue < targetValue ? static_cast<float>(hasValue) / static_cast<float>(targetValue) : 1);
}

void TooltipView::CreateImagesPanel(const std::vector<Engine::Ref<Engine::Sprite>>& sprites) {
  Object* row = nullptr;
  for (const auto& sprite : sprites) PartOf<Engine::Image>(AddToRows("Image", row)).SetSprite(sprite);
}

void TooltipView::CreateHeaderEquipPanel(const InventoryItemTooltipData& item) {
  Object& panel = AddPanel("EquipHeader");
  const std::string level = std::to_string(item.Level);
  Write(panel, "Name", Localization::Translate(item.EquipNameLocale));
  Write(panel, "Rarity", Localization::Translate(item.RarityLocale)).SetColor(RarityColor(item.RarityState));
  Write(panel, "Level", item.Level ? Localization::Translate(item.LevelLocale, {{"LVL", level}}) : "");
}

void TooltipView::CreateEquipStatsPanel(const std::vector<EquipStatUIInfo>& stats) {
  std::string lines;
  for (const auto& [term, value] : stats) {
    lines += fmt::format("{}{}: +{}", lines.empty() ? "" : "\n", Localization::Translate(term), value);
  }
  Write(AddPanel("EquipStats"), {}, lines);
}

void TooltipView::CreateCardPack(const CardPackLook& pack) {
  Object& panel = AddPanel("CardPack");
  PartOf<Engine::Image>(panel, "Icon").SetSprite(pack.Sprite);
  ShowCards(*panel.FindChild("Icon/Cards"), pack.CardsAmount);
  Write(panel, "Name", Localization::Translate(pack.CounterText));
  Write(panel, "Rarity", Localization::Translate(pack.RarityText)).SetColor(RarityColor(pack.Rarity));
}

}  // namespace Zendrik::Game
