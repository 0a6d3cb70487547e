#pragma once

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Whose base it is, and at which bet it is attacked.
struct TargetModel {
  std::string Username, Avatar;
  bool IsRevenge = false;
  std::int64_t Rate = 1;
  bool IsMaxRate = false;
};

struct TargetPanelView : Engine::Component {
  Ref<Engine::Image> Avatar, Bet;
  Ref<Engine::Text> Name, BetText;
  Ref<Engine::Object> Revenge;
  Color BetColor, MaxBetColor;

  void Show(const TargetModel& target, bool useRandomAvatar = false) const;

  static void DeclareFields(Framework::Fields<TargetPanelView> fields);
};

}  // namespace Zendrik::Game
