#pragma once

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

namespace Zendrik::Game {

// The bubble of a tooltip. It is a copy of the template "Tooltip", and consists of panels, one below the other. The
// data of the tooltip says which panels these are (TooltipData.h).
class TooltipView : public Engine::Component {
 public:
  // Adds the panels that the data lists, puts the tooltip beside its parent, and shows it. Call Prepare of the data
  // before. Throws a NotSupportedError if the data can't fill one of the panels.
  void Show(const BaseTooltipData& data);
  // Plays the animation "Hide", and destroys the tooltip after it.
  void Close();

  // The different kinds of tooltips call the following functions to add their panels. Each text is given by its key
  // (Content/**/*.terms), and is translated here.
  Framework::Awaiter<> LoadRewards(std::vector<const Shared::Reward*> rewards);
  bool ShowsOnePack() const { return _isOnePack; }
  void CreateRewardsPanel();
  void CreateHeaderPanel(const std::string& title);
  void CreateSmallTextPanel(const std::string& text, const std::optional<Engine::Color>& color = {});
  void CreateBigTextPanel(const std::string& text);
  void CreateCheckCounterPanel(std::int64_t hasValue, std::int64_t targetValue);
  void CreateImagesPanel(const std::vector<Engine::Ref<Engine::Sprite>>& sprites);
  void CreateHeaderEquipPanel(const InventoryItemTooltipData& item);
  void CreateEquipStatsPanel(const std::vector<EquipStatUIInfo>& stats);
  void CreateCardPack(const CardPackLook& pack);

  static void DeclareFields(Framework::Fields<TooltipView> fields);
  static void DeclareMethods(Engine::Methods<TooltipView> methods);

 private:
  // Called in each frame, because the size of the window may change, and the object beside which the tooltip is shown
  // may move.
  void Update() override { UpdatePosition(); }
  void OnDisabled() override;
  void AddPanelOf(const BaseTooltipData& data, PanelType panel);
  Engine::Object& AddPanel(const std::string& name, Engine::Object* parent = nullptr);
  // Adds a panel to a row of small panels. If there is no row yet or it is full, begins a new one, and stores it in
  // `row`.
  Engine::Object& AddToRows(const std::string& name, Engine::Object*& row);
  void UpdatePosition();
  // Returns true if the tooltip would reach over the top or bottom edge of the screen, and has more room on the
  // opposite side of its parent.
  bool FitsOppositeOnly() const;
  Engine::Color RarityColor(int rarity) const;
  void OnHidden();

  Engine::Ref<Engine::Object> _arrow;
  Framework::OrderedMap<std::string, Engine::Ref<Engine::Object>> _panels;
  std::vector<Engine::Color> _rarityColors;

  // Where the tooltip has to be: on which side of the object that it explains, where it has its arrow, and how far it
  // is moved.
  TooltipSide _side = TooltipSide::Top;
  ArrowState _tail = ArrowState::Bottom;
  Engine::Vector2 _offset;
  std::vector<RewardPanel> _rewards;
  bool _isOnePack = false;
  bool _isClosing = false;
};

}  // namespace Zendrik::Game
