/*
 * Puts one attack's target on the screen. Both Show methods set their widgets again from the
 * TargetModel on each call, so the same panel can show one opponent after another and keeps
 * nothing of the last.
 */
#include "Zendrik.Scripts/Features/Raids/TargetPanel.h"

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

namespace Zendrik::Game {

const Engine::Register<TargetPanelView, AttackBetView> classes;

void TargetPanelView::Show(const TargetModel& target, bool useRandomAvatar) const {
  ShowAvatar(*Avatar, target.Avatar, useRandomAvatar);
  Name->SetText(target.Username);
  Revenge->SetActive(target.IsRevenge);
}

void AttackBetView::Show(const TargetModel& target) const {
  Owner().SetActive(target.Rate > 1);
  Owner().Find<Engine::Image>()->SetColor(target.IsMaxRate ? Highest : Usual);
  Factor->SetText("×" + std::to_string(target.Rate));
}

}  // namespace Zendrik::Game
