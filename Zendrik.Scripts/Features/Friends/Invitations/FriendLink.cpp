#include "Zendrik.Scripts/Features/Friends/Invitations/FriendLink.h"

#include <fmt/format.h>

#include <charconv>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Sdks/SocialLoginSdk.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

const Services<FriendDeepLinkController, DeepLinkFacebookSharingService> services;

constexpr std::string_view FriendLinkBase = "zendrik://friend-link";

void Log(std::string_view line) {
  Engine::Logger::Log(line, "client");
}

std::optional<std::int64_t> TryGetNumber(const std::string& text) {
  const char* const textEnd = text.data() + text.size();
  std::int64_t number = 0;
  const auto [numberEnd, error] = std::from_chars(text.data(), textEnd, number);
  if (error != std::errc() || numberEnd != textEnd) return std::nullopt;
  return number;
}

}  // namespace

void FriendDeepLinkController::Start() {
  Log(fmt::format("deeplink DeepLinkFriendRequestController.Activate IsFriendRequest:{0}", IsFriendRequest()));
  _updates = _links.ListenToUpdates(Framework::On<&FriendDeepLinkController::TryToSendFriendRequest>(this));
}

bool FriendDeepLinkController::IsFriendRequest() const {
  if (!_links.DeepLink()) return false;
  const std::string& url = _links.DeepLink()->BaseUrl;
  return url.substr(0, url.find_last_not_of('/') + 1) == FriendLinkBase;
}

// Called when the game was opened by a link.
void FriendDeepLinkController::TryToSendFriendRequest() {
  Log(fmt::format("deeplink OnDeeplinkUpdated IsFriendRequest:{0}", IsFriendRequest()));
  if (!IsFriendRequest()) return;

  // The link names the other player by "pubid". When they made the link, the server gave them the number "ts" for it.
  // It makes the two players friends only if this number is right.
  const auto& parameters = _links.DeepLink()->Parameters;
  const auto id = parameters.find("pubid"), stamp = parameters.find("ts");
  if (id == parameters.end()) return Log("deeplink error get public id");
  const std::optional publicId = TryGetNumber(id->second);
  if (!publicId || *publicId <= 0) return Log("deeplink error parse public id: '" + id->second + "'");
  if (stamp == parameters.end()) return;  // the link isn't complete
  const std::optional ts = TryGetNumber(stamp->second);
  if (!ts) return Log("deeplink error parse ts");

  // Only the last link counts.
  std::exchange(_sending, {}).Cancel();
  Forget(SendFriendRequest(*publicId, *ts, _sending.Token()));
}

// `ts` is a number from the other player's link, by which the server knows that the link is valid.
Awaiter<> FriendDeepLinkController::SendFriendRequest(std::int64_t publicId, std::int64_t ts, CancellationToken token) {
  Log("deeplink SendFriendRequest publicId:" + std::to_string(publicId));

  // The link may have started the game, so the client may not be connected yet.
  co_await Engine::Until([this] { return _network.UserPeer.IsConnected().Value() && _user.PublicId().Value() > 0; },
                         token);
  _links.Clear();  // only now, because the game may be loaded anew during the wait, and then still needs the link
  const Framework::Reply reply = co_await _commands.Send<Shared::InvitedRequest>(publicId, ts);
  if (reply.IsRight()) {
    Log("invite request success : " + reply.AsRight().ToString());
    co_return;
  }
  Engine::Logger::LogWarning("invite request failed : " + reply.AsLeft().ToString(), "client");

  std::string error;
  const bool isLinkOutdated = reply.AsLeft().TryAsString(error) && error == "link_not_found";
  if (isLinkOutdated && IsTutorialComplete(_user)) IsLinkOutdated.SetValue(true);
}

Awaiter<Framework::IEither<std::string, std::string>> FriendDeepLinkController::CreateLink() {
  Framework::Reply reply = co_await _commands.Send<Shared::CreateInvitationRequest>();
  // The server has made a link before, but its answer was lost. So ask for another one.
  if (Replies::IsDuplicate(reply)) reply = co_await _commands.Send<Shared::CreateInvitationRequest>();
  if (reply.IsLeft()) co_return Framework::Left(reply.AsLeft().ToString());
  // This number belongs to the player's links. The server accepts friends only if they send it too.
  std::int64_t stamp = 0;
  if (!reply.AsRight().TryAsLong(stamp)) co_return Framework::Left(std::string("The server's answer is no number."));

  // The link names this player by "pubid". The parameters that begin with "af_og" say how a messenger shows the link:
  // with a title, a text and a picture.
  const DeeplinkImageUrlService::Url image = co_await _image.GetImageUrl();
  LinkParameters parameters{{"pubid", std::to_string(_user.PublicId().Value())},
                            {"ts", std::to_string(stamp)},
                            {"af_og_title", Translate("game_title")},
                            {"af_og_description", Translate("game_description")},
                            {"af_og_image", image.IsRight() ? image.AsRight() : ""},
                            {"af_og_app_id", _socialLogin.AppId()},
                            {"af_og_image_width", "200"},
                            {"af_og_image_height", "200"}};
  co_return co_await _generator.GenerateInviteLink(InvitationType::InviteFriend, std::string(FriendLinkBase),
                                                   std::move(parameters));
}

Awaiter<> DeepLinkFacebookSharingService::ShareLink(std::string link) {
  const auto log = [](std::string_view line) { Engine::Logger::Log(line, "facebook"); };
  const std::string messengerApp = "com.facebook.orca";
  if (_system.TrySendText(messengerApp, link)) {
    log("Opened Messenger with referral link");
    co_return;
  }

  // The dialog of the network's app may fail. Then let the network choose another one, for example in the browser.
  ShareResult result = co_await _sdk.ShareLink(link, ShareDialogMode::Native);
  const bool hasFailed = !result.Cancelled && !result.Error.empty();
  if (hasFailed) result = co_await _sdk.ShareLink(link, ShareDialogMode::Automatic);

  if (result.Cancelled) {
    log("Facebook invitation link sharing cancelled");
  } else if (result.Error.empty()) {
    log("Facebook invitation link shared successfully");
  } else {
    log("Facebook invitation link sharing failed");
  }
}

}  // namespace Zendrik::Game
