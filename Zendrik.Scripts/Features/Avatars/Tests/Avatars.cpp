/*
 * Checks the loading of avatars in a running game, against a local web server whose answer each
 * test chooses. The first test covers the kinds of ids, the limits of a download and an image
 * whose id changes. The second covers shared downloads and the removal of unused pictures. An
 * answer stays set until it is replaced, so the order of the steps matters.
 */
#include <fstream>
#include <sstream>

#include "Engine.Devices/Drawing/Picture.h"
#include "Engine/Interface/Image.h"
#include "Engine/Objects/World.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

struct AvatarsTest : GameTest {
  // Waits until the load is completed. The plain pointer that it returns doesn't keep a downloaded
  // sprite alive, and the last test depends on that.
  Engine::Sprite* Load(const std::string& id, bool useRandomAsFallback = false) {
    const auto load = Get<AvatarsService>().Load(id, useRandomAsFallback);
    Player.WaitUntil([&] { return load.IsCompleted(); }, id);
    return load.GetResult().IsRight() ? load.GetResult().AsRight().get() : nullptr;
  }

  std::string Png(int side) const {
    Engine::Picture picture;
    picture.Size = {side, side};
    picture.Pixels.resize(static_cast<std::size_t>(side * side));
    picture.SaveAsPng(DataFolder / "avatar.png");
    return (std::ostringstream() << std::ifstream(DataFolder / "avatar.png").rdbuf()).str();
  }
};

TEST_F(AvatarsTest, EachKindOfIdHasItsPictureAndADownloadIsBounded) {
  Start();
  std::set<Engine::Sprite*> local;
  for (const std::string_view id : Shared::AllLocalAvatars) local.insert(Load(std::string(id)));
  EXPECT_EQ(local.size(), 20u);
  EXPECT_FALSE(local.contains(nullptr));
  for (const std::string& id : {std::string(), std::string("avatar_19"), Play.Services.Url() + "/a.png"}) {
    EXPECT_EQ(Load(id), nullptr) << id;
    EXPECT_TRUE(local.contains(Load(id, true))) << id;
  }

  Player.ExpectsErrors = true;
  auto& answer = Play.Services.Http.AnswerWith;
  // Each body breaks another rule of the loader: a side of 1025 is one pixel over MaxSide, the
  // added spaces take a good picture over MaxBytes, and the last isn't a picture at all.
  for (const std::string& body : {Png(1025), Png(8) + std::string(1 << 20, ' '), std::string("<html>")}) {
    answer = {200, body};
    EXPECT_EQ(Load("bot_avatar_0"), nullptr);
  }
  EXPECT_THAT(Player.Errors, testing::AllOf(testing::SizeIs(3), testing::Each(testing::HasSubstr("not found in any"))));
  answer = {200, Png(8)};
  Engine::Sprite* const downloaded = Load("bot_avatar_0");
  ASSERT_TRUE(downloaded);
  answer = {404, ""};
  // The server would now answer 404, so the same sprite can only come from the cache.
  EXPECT_EQ(Load("bot_avatar_0"), downloaded);

  // An image follows the last id that it was given, and keeps nobody else's face.
  auto& image = Engine::World::Current().FirstScene().Add("Picture").Add<Engine::Image>();
  ShowAvatar(image, "avatar_3");
  EXPECT_EQ(image.Sprite(), Load("avatar_3"));
  ShowAvatar(image, "bot_avatar_1");
  EXPECT_FALSE(Load("bot_avatar_1"));
  EXPECT_EQ(image.Sprite(), nullptr);
  answer = {200, Png(8)};
  ShowAvatar(image, "bot_avatar_2");
  ShowAvatar(image, "avatar_4");
  ASSERT_TRUE(Load("bot_avatar_2"));
  // The picture of bot_avatar_2 has arrived by now. These frames give its late Show a chance to
  // replace avatar_4, which it must not do.
  Player.Frames(3);
  EXPECT_EQ(image.Sprite(), Load("avatar_4"));
}

TEST_F(AvatarsTest, AllWhoShowAPictureShareOneDownloadAndWhatNobodyShowsGoes) {
  Start();
  LocalServer::HttpServer& web = Play.Services.Http;
  web.AnswerWith = {200, Png(1024)};
  // The server holds back its answer, so all the requests below meet while the first download is
  // still running.
  web.Holds = "/UsersAvatars/";
  Framework::CancellationSource impatient;
  const auto cancelled = Get<AvatarsService>().Load("bot_avatar_0", false, impatient.Token());
  Engine::Object& lines = Engine::World::Current().FirstScene().Add("Lines");
  std::vector<Engine::Image*> images;
  for (int i = 0; i < 50; ++i) {
    images.push_back(&lines.AddChild("Line").Add<Engine::Image>());
    ShowAvatar(*images.back(), "bot_avatar_0");
  }
  // Cancelling ends the wait of this one caller, but the download goes on for the 50 images.
  impatient.Cancel();
  EXPECT_TRUE(cancelled.GetResult().IsLeft());
  Player.WaitUntil([&] { return web.Held() > 0; }, "the request");
  Player.Frames(3);
  EXPECT_EQ(web.Held(), 1u);

  web.Holds.clear();
  const Engine::Ref<Engine::Sprite> shown = Load("bot_avatar_0"), unseen = Load("bot_avatar_1");
  for (int i = 2; i < 20; ++i) ASSERT_TRUE(Load(fmt::format("bot_avatar_{}", i)));
  // Each picture has 1024 * 1024 pixels, so 16 of them just reach the limit of MakeRoom. When the
  // 18th arrives, 17 are in the cache and the unused ones go; bot_avatar_0 stays because the
  // images hold it.
  EXPECT_FALSE(unseen);
  ASSERT_TRUE(shown);
  for (const Engine::Image* image : images) EXPECT_EQ(image->Sprite(), shown.Get());
}

}  // namespace
}  // namespace Zendrik::Game
