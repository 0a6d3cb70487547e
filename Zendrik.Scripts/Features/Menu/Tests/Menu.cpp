#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"

namespace Zendrik::Game {
namespace {

struct MenuTest : GameTest {
  MenuTest() { StartAt = "board+menu+chat+friends+store+trophy_road+albums"; }

  void Choose(const std::string& button) { Player.Run("click OpenMenuButton\nframes 10\nclick MenuPanel/" + button); }
};

TEST_F(MenuTest, EachEntryOpensItsWindowAndTheBackKeyLeadsToAWholeHud) {
  const struct {
    const char *Button, *Window;
    bool MenuStays;
  } entries[] = {{"ProfileButton", "ProfileWindow", true},          {"SettingsButton", "SettingsWindow", true},
                 {"FriendsButton", "FriendsScreen", false},         {"StoreButton", "StoreScreen", false},
                 {"ProgressButton", "TrophyRoadScreen", false},     {"DailyButton", "AlbumScreen", false},
                 {"CollectionItemsButton", "CollectionList", false}};
  Start();
  for (const auto& [button, window, menuStays] : entries) {
    SCOPED_TRACE(button);
    Choose(button);
    Player.Wait(window);
    Player.Frames(12);
    EXPECT_EQ(static_cast<bool>(Player.Shown("MenuPanel")), menuStays);
    EXPECT_FALSE(Player.Shown("DiceButton"));
    Player.Back();
    Player.WaitUntilGone(window);
    if (menuStays) Player.Back();
    Player.Run("wait DiceButton\nwait BetButton\nwait OpenChatButton\ngone MenuPanel");
  }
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
  ASSERT_FALSE(Get<FacebookSocialFacade>().IsConnected());
  Player.Click("MenuPanel/FacebookButton");
  Player.WaitUntil([&] { return Get<FacebookSocialFacade>().IsConnected(); }, "the sign-in");
}

}  // namespace
}  // namespace Zendrik::Game
