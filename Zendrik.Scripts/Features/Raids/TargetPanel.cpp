#include "Zendrik.Scripts/Features/Raids/TargetPanel.h"

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"

namespace Zendrik::Game {

const Engine::Register<TargetPanelView> classes;

void TargetPanelView::DeclareFields(Framework::Fields<TargetPanelView> fields) {
  using Self = TargetPanelView;
  Members<&Self::Avatar, &Self::Bet, &Self::Name, &Self::BetText, &Self::Revenge, &Self::BetColor,
          &Self::MaxBetColor>()(fields);
}

void TargetPanelView::Show(const TargetModel& target, bool useRandomAvatar) const {
  ShowAvatar(*Avatar, target.Avatar, useRandomAvatar);
  Name->SetText(target.Username);
  Revenge->SetActive(target.IsRevenge);
  Bet->Owner().SetActive(target.Rate > 1);
  Bet->SetColor(target.IsMaxRate ? MaxBetColor : BetColor);
  BetText->SetText("×" + std::to_string(target.Rate));
}

}  // namespace Zendrik::Game
