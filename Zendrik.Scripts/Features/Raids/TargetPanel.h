/*
 * Describes the target of an attack and the two components that show it: one for the player, one
 * for the bet. The caller fills a TargetModel and hands it to each component's Show.
 */
#pragma once

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// The player whose base is attacked, and the attacker's bet (Rate), which multiplies the loot.
struct TargetModel {
  std::string Username, Avatar;
  bool IsRevenge = false;
  std::int64_t Rate = 1;
  bool IsMaxRate = false;
};

struct TargetPanelView : Engine::Component {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Text> Name;
  Ref<Engine::Object> Revenge;

  void Show(const TargetModel& target, bool useRandomAvatar = false) const;

  static constexpr Members<&TargetPanelView::Avatar, &TargetPanelView::Name, &TargetPanelView::Revenge> DeclareFields{};
};

struct AttackBetView : Engine::Component {
  Ref<Engine::Text> Factor;
  Color Usual, Highest;

  // Hides the whole object at a Rate of 1, as such a bet multiplies nothing. A Rate of 3 shows
  // "×3".
  void Show(const TargetModel& target) const;

  static constexpr Members<&AttackBetView::Factor, &AttackBetView::Usual, &AttackBetView::Highest> DeclareFields{};
};

}  // namespace Zendrik::Game
