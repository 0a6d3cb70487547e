#pragma once

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class NetworkModel;
}
namespace Zendrik::Shared {
class IUser;
}

// A player invites friends with a link: "zendrik://friend-link?pubid=ID&ts=STAMP". Anybody who knows both numbers can
// become a friend of this player, so STAMP must never be logged.
namespace Zendrik::Game {

class CommandManagerModel;
class DeeplinkImageUrlService;
class DeepLinkManager;
class InvitationLinkGenerator;
class ISocialLoginSdk;
class ISystemLinks;

// If the player opens the link of another player, this controller asks the server to make the two friends.
class FriendDeepLinkController : public IStartable {
 public:
  FriendDeepLinkController(CommandManagerModel& commands, const Network::NetworkModel& network, DeepLinkManager& links,
                           InvitationLinkGenerator& generator, DeeplinkImageUrlService& image, Shared::IUser& user,
                           ISocialLoginSdk& socialLogin)
      : _commands(commands),
        _network(network),
        _links(links),
        _generator(generator),
        _image(image),
        _user(user),
        _socialLogin(socialLogin) {}

  // Set to true when the player has opened a link that isn't valid anymore. The FriendsReferalPopUpFacade then tells
  // the player, and sets this back to false.
  Tools::Property<bool> IsLinkOutdated;

  void Start() override;
  // By this link, other players can become friends of this player. Returns an error as Left.
  Awaiter<Framework::IEither<std::string, std::string>> CreateLink();

 private:
  bool IsFriendRequest() const;
  void TryToSendFriendRequest();
  Awaiter<> SendFriendRequest(std::int64_t publicId, std::int64_t ts, CancellationToken token);

  CommandManagerModel& _commands;
  const Network::NetworkModel& _network;
  DeepLinkManager& _links;
  InvitationLinkGenerator& _generator;
  DeeplinkImageUrlService& _image;
  Shared::IUser& _user;
  ISocialLoginSdk& _socialLogin;
  Framework::CancellationSource _sending;
  Framework::Subscription _updates;
};

// Opens the messenger of the social network with the link. If there is no such messenger, opens the network's dialog
// for sharing.
class DeepLinkFacebookSharingService : public Service {
 public:
  DeepLinkFacebookSharingService(ISystemLinks& system, ISocialLoginSdk& sdk) : _system(system), _sdk(sdk) {}

  Awaiter<> ShareLink(std::string link);

 private:
  ISystemLinks& _system;
  ISocialLoginSdk& _sdk;
};

}  // namespace Zendrik::Game
