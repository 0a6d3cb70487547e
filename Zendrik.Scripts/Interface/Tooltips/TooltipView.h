#pragma once

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

namespace Zendrik::Game {

// The bubble of a tooltip. It consists of panels, one below the other, which the tooltip's data lists (TooltipData.h).
class TooltipView : public Engine::Component {
 public:
  // Call Prepare of the data before. Throws a NotSupportedError if the data can't fill one of the panels that it lists.
  void Show(const BaseTooltipData& data);
  void Close();  // destroys the tooltip after its animation

  // The kinds of tooltips call these functions to add their panels. Texts are given by their keys (Content/**/*.terms).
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
  // The size of the window may change, and the object beside which the tooltip is shown may move.
  void Update() override { UpdatePosition(); }
  void OnDisabled() override;
  void AddPanelOf(const BaseTooltipData& data, PanelType panel);
  Engine::Object& AddPanel(const std::string& name, Engine::Object* parent = nullptr);
  Engine::Object& AddToRows(const std::string& name, Engine::Object*& row);
  void UpdatePosition();
  bool FitsOppositeOnly() const;
  Engine::Color RarityColor(int rarity) const;
  void OnHidden();

  Engine::Ref<Engine::Object> _arrow;
  Framework::OrderedMap<std::string, Engine::Ref<Engine::Object>> _panels;
  std::vector<Engine::Color> _rarityColors;

  // Where the tooltip has to be, seen from the object that it explains.
  TooltipSide _side = TooltipSide::Top;
  ArrowState _tail = ArrowState::Bottom;
  Engine::Vector2 _offset;
  std::vector<RewardPanel> _rewards;
  bool _isOnePack = false;
  bool _isClosing = false;
};

}  // namespace Zendrik::Game
