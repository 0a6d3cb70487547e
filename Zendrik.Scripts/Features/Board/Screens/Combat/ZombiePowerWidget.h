#pragma once

#include <cstdint>
#include <string>

#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

// Tells during a fight on the board how strong the other side is. The fight asks for it through
// IZombiePowerWidgetController (BoardScreens.h).
namespace Zendrik::Game {

// Also the states of the icon.
enum class EnemyIcon { Enemy1, Enemy2, Enemy3, Boss };

// By the look of the fight's tile, or else by their number.
EnemyIcon GetEnemyIcon(bool isBoss, std::string_view tileView, int enemyCount);

struct ZombiePowerWidgetViewModel : WidgetViewModel<> {
  Property<Game::EnemyIcon> EnemyIcon;
  Property<std::string> DescriptionTerm;
  Property<std::int64_t> PowerScore;

  void Init(Game::EnemyIcon enemyIcon, std::string descriptionTerm, std::int64_t powerScore);
};

}  // namespace Zendrik::Game
