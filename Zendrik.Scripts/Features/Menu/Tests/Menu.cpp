/*
 * Plays the game through scripted commands to Player and checks what its screens show. Each test
 * calls Start first, since the commands and Get need a running game. Three tests follow the menu
 * as it hands over to a window or back to the HUD; the others compare the lock texts with the
 * game's rules and renew an expired sign-in.
 */
#include <fmt/format.h>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Text/Localization.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Menu/MenuPanel.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

struct MenuTest : GameTest {
  MenuTest() { StartAt = "board+menu+chat+friends+store+trophy_road+albums"; }

  void Choose(const std::string& button) { Player.Run("frames 15\nclick OpenMenuButton\nclick MenuPanel/" + button); }

  // How much of the board is seen through the menu and the window over it.
  static float BoardThrough(const std::string& window) {
    const auto opacity = [](const std::string& screen) {
      const Engine::Object* const shown = Engine::Player::Shown(screen);
      return shown ? shown->Find<Engine::CanvasGroup>()->Alpha : 0;
    };
    // An opaque menu alone lets 1 - 0.55 = 0.45 of the board through, and an opaque window lets
    // none through. If the menu has gone and the window's opacity is 0.4, the result is 0.6, which
    // the test below counts as a flash.
    return (1 - 0.55f * opacity("MenuPanel")) * (1 - opacity(window));
  }
};

TEST_F(MenuTest, EachEntryOpensItsWindowAndItsCrossLeadsToAWholeHud) {
  const struct {
    const char *Button, *Window;
    bool MenuStays;
  } entries[] = {{"ProfileButton", "ProfileWindow", true},          {"SettingsButton", "SettingsWindow", true},
                 {"FriendsButton", "FriendsScreen", false},         {"StoreButton", "StoreScreen", false},
                 {"ProgressButton", "TrophyRoadScreen", false},     {"DailyButton", "AlbumScreen", false},
                 {"CollectionItemsButton", "CollectionList", false}};
  Start();
  // Fifteen frames are 495 ms at the first frame time and 1500 ms at the second, so the handover
  // is watched in fine and in coarse steps. All entries run in one game, so each has to leave a
  // HUD from which the next can start.
  for (const int frameTime : {33, 100}) {
    Player.FrameTime = std::chrono::milliseconds(frameTime);
    for (const auto& [button, window, menuStays] : entries) {
      SCOPED_TRACE(fmt::format("{} at {} ms", button, frameTime));
      Choose(button);
      for (int frame = 0; frame < 15; ++frame) {
        EXPECT_LT(BoardThrough(window), 0.5f) << "it flashes in frame " << frame;
        const Engine::Object* const bet = Engine::Player::Shown("BetButton");
        EXPECT_FALSE(bet && bet->Find<Engine::Animation>()->IsPlaying()) << "it rises below the window";
        Player.Frames(1);
      }
      EXPECT_EQ(Player.Shown("MenuPanel") != nullptr, menuStays);
      EXPECT_FALSE(Player.Shown("DiceButton"));
      Player.Click(window + std::string("/Close"));
      Player.WaitUntilGone(window);
      if (menuStays) Player.Click("MenuPanel/CloseButton");
      Player.Run("wait DiceButton\nwait BetButton\nwait OpenChatButton\ngone MenuPanel\nframes 20");
    }
  }
}

TEST_F(MenuTest, OpensNothingMoreWhileItGivesWay) {
  Start();
  Player.Run("click OpenMenuButton\nwait MenuPanel\nframes 15");
  // To a window that is still being loaded, and then closed.
  MenuTarget& friends = Get<MenuPanelViewModel>().Target("Friends");
  // Raised by hand without Open, so that the window isn't loaded and GiveWayTo keeps waiting with
  // the buttons blocked.
  friends.CoversChanged.Raise(true);
  Player.Run("point MenuPanel/StoreButton\nframes 15");
  EXPECT_FALSE(Player.Shown("StoreScreen"));
  EXPECT_TRUE(Player.Shown("MenuPanel"));
  friends.CoversChanged.Raise(false);
  EXPECT_FALSE(Player.Shown("MenuPanel"));
  Player.Run("click DiceButton");
}

TEST_F(MenuTest, LeavesAWholeHudAlsoWhenItGoesWithTheBoard) {
  Start();
  // "gone BetButton" makes sure that the HUD was hidden, so that the later "wait BetButton" proves
  // its return.
  Player.Run("click OpenMenuButton\nwait MenuPanel\ngone BetButton");
  // Leaving the board calls StateDeactivate, which closes the menu without OnCloseTrigger.
  Get<ZendrikStateMachine>().SwitchToInventory();
  Player.Run("wait InventoryScreen\nframes 30\nclick InventoryScreen/CloseButton");
  Player.Run("wait DiceButton\nwait BetButton\nwait OpenChatButton\ngone MenuPanel\nframes 20");
}

TEST_F(MenuTest, WhatIsLockedOpensWithTheRollThatItNames) {
  Start();
  const std::unique_ptr<Shared::Metadata> rules = LocalGame::LoadConfiguration();
  const auto opensAt = [&](const std::string& feature, int roll) {
    // Each call has its own player. The counter is set one short and a real roll follows, so for
    // roll 12 it is set to 11, and what the roll and its steps bring about takes part too.
    Shared::UserClientData player(*rules);
    LocalGame::SetUpNewPlayer(player, 1, StartTime);
    player.ActivateAll();
    player.GetCounter("features_shut").SetAmount(0);
    player.GetCounter("rolls_made").SetAmount(roll - 1);
    rules->Actions.Get("dice_roll").Make(player);
    while (rules->Actions.Get("make_step").Make(player).IsRight()) continue;
    const bool isOpen = LocalGame::IsFeatureOpen(player, feature);
    player.DeactivateAll();
    return isOpen;
  };
  const std::pair<const char*, const char*> locks[] = {{"albums", "menu_albums_locked"},
                                                       {"friends", "menu_friends_locked"}};
  for (const char* language : {"en", "de"}) {
    Engine::Localization::SetLanguage(language);
    for (const auto& [feature, term] : locks) {
      const std::string text = Engine::Localization::Translate(term);
      // Takes the first number in the text, so this has to be the roll. A text without digits
      // makes substr throw, which fails the test.
      const int roll = std::stoi(text.substr(text.find_first_of("0123456789")));
      // The two checks pin the number: a feature that opens a roll earlier or later than the text
      // says fails one of them.
      EXPECT_FALSE(opensAt(feature, roll - 1)) << text;
      EXPECT_TRUE(opensAt(feature, roll)) << text;
    }
  }
  // Otherwise the engine would stay in German after this test.
  Engine::Localization::SetLanguage("en");
}

TEST_F(MenuTest, ItsSocialButtonSignsInAgainWhereTheSignInHasRunOut) {
  constexpr Network::SocialType network = Network::SocialType::Facebook;
  Start();
  Choose("FacebookButton");
  Player.Run("click RewardScreen/Collect\ngone RewardScreen");
  SocialServiceModel& social = Get<SocialServiceModel>();
  SocialServiceModel::Authorization expired = social.GetAuthorization(network).Value();
  expired.value().ExpirationTime = StartTime - 1;
  social.SetAuthorization(network, expired);
  // Without this check, the wait at the end could succeed with no new sign-in.
  ASSERT_FALSE(Get<FacebookSocialFacade>().IsConnected());
  Player.Click("MenuPanel/FacebookButton");
  Player.WaitUntil([&] { return Get<FacebookSocialFacade>().IsConnected(); }, "the sign-in");
}

}  // namespace
}  // namespace Zendrik::Game
