#pragma once

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

namespace Zendrik::Game {

// The bubble of a tooltip, the template "Tooltip". Its panels are copies of templates, and go with it.
class TooltipView : public Engine::Component {
 public:
  // Once its data has prepared it: fills it, puts it beside its parent and shows it. Throws for an entry that the data
  // has nothing for.
  void Show(const BaseTooltipData& data);
  // Fades out and destroys itself.
  void Close();

  // For the kinds of data. Texts are terms.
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
  // The screen and what it stands beside may change.
  void Update() override { UpdatePosition(); }
  void OnDisabled() override;
  Engine::Object& AddPanel(const std::string& name, Engine::Object* parent = nullptr);
  // Into the row, which is replaced by a new one when there is none or it is full.
  Engine::Object& AddToRows(const std::string& name, Engine::Object*& row);
  void UpdatePosition();
  // Whether it would leave the screen at the top or the bottom, and has more room on the other side of its parent.
  bool FitsOppositeOnly() const;
  Engine::Color RarityColor(int rarity) const;
  void OnHidden();

  Engine::Ref<Engine::Object> _arrow;
  Framework::OrderedMap<std::string, Engine::Ref<Engine::Object>> _panels;
  std::vector<Engine::Color> _rarityColors;

  // As its data says.
  TooltipSide _side = TooltipSide::Top;
  ArrowState _tail = ArrowState::Bottom;
  Engine::Vector2 _offset;
  std::vector<RewardPanel> _rewards;
  bool _isOnePack = false;
  bool _isClosing = false;
};

}  // namespace Zendrik::Game
