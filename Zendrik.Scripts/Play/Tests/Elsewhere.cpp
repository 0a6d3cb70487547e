// What happens by itself while the player uses another window is told when they are back.

#include "LocalServer/Companion.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

struct News {
  const char* Name;
  const char* Screen;  // tells of it
  // A plain function pointer, so the lambdas below capture nothing and reach the game through
  // their argument.
  void (*Come)(SteppedGame& game);
};

// The client asks for an invitation, and the wait brings its answer, without which there is no
// number to pass on. The companion "ann" then follows it by the player's public id and that
// number.
void BeFollowed(SteppedGame& game) {
  const CommandModel invitation = game.Get<CommandManagerModel>().Send<Shared::CreateInvitationRequest>();
  game.WaitForServer();
  LocalServer::Companion(game.Play.Services, "ann")
      .Send(Shared::InvitedRequest(game.User().PublicId().Value(), invitation.GetResult().AsRight().AsLong()));
}

const News AllNews[] = {
    {"Purchase", "RewardScreen",
     [](SteppedGame& game) {
       // The purchase isn't awaited here, because it goes on only through the clicks of the next
       // line.
       Forget(game.Get<PaymentFacade>().Buy(game.User().Metadata().Offers.Get("builder_bundle")));
       game.Player.Run("click LocalShopDialog/PayLater\nclick LocalShopDialog/Ok");
     }},
    {"PrizeForAFriend", "RewardScreen", BeFollowed},
    {"NewFriend", "NewFriendPopup",
     [](SteppedGame& game) {
       // With the counter at 5 the same follower brings the popup instead of the reward screen of
       // the row above.
       game.ChangeClientAndServer([](Shared::IUser& user) {
         user.GetCounter("current_invitation_reward_deep_link").SetAmount(5);  // there are no more prizes
       });
       BeFollowed(game);
     }},
    {"ConnectedAccount", "RewardScreen",
     [](SteppedGame& game) {
       game.Player.Run("click OpenMenuButton\nframes 10\nclick MenuPanel/SettingsButton\nclick ExecuteFacebookAction");
     }},
    {"Attack", "RaidHeistWidget", [](SteppedGame& game) { game.Play.Pass(15h); }},
    {"EndOfAnAlbum", "EventRewardScreen/Title=Duplicates traded!",
     [](SteppedGame& game) {
       // The copies must be there before the 28 days pass, for the screen looked for is the one
       // that trades duplicates.
       game.ChangeClientAndServer([](Shared::IUser& user) { user.GetCollectionItem("camp_1").AddCopies(12); });
       game.Play.Pass(std::chrono::days(28));
     }},
    {"Gift", "EventRewardScreen",
     [](SteppedGame& game) {
       game.ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("opening_gift_given").SetAmount(0); });
     }},
};

class Elsewhere : public GameTest, public testing::WithParamInterface<News> {};

TEST_P(Elsewhere, NewsWaitForThePlayer) {
  StartAt = "board+menu+store+friends+base+attacks+albums";
  Start();
  // The purchase needs the store ready, and that is awaited while the game still has the focus.
  Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
  // The news comes between the loss of focus and its return, and the loading screen must follow
  // before it is told.
  Application->SetFocus(false);
  GetParam().Come(*this);
  Player.FramesFor(90);
  Application->SetFocus(true);
  Player.Wait("LoadingScreen");
  Player.Run(std::string("pressing Collect\nuntil ") + GetParam().Screen);
}

// The names become parts of test names, so they have to be unique and without spaces.
INSTANTIATE_TEST_SUITE_P(All, Elsewhere, testing::ValuesIn(AllNews),
                         [](const auto& news) { return std::string(news.param.Name); });

}  // namespace
}  // namespace Zendrik::Game
