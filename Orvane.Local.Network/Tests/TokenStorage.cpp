/*
 * Tests the storage that keeps each key's text in a file of its own, using real files in a
 * temporary folder. The answers are read with GetResult at once, without a loop to wait in.
 */
#include "Orvane.Local.Network/SignIn/TokenStorage.h"

#include <gtest/gtest.h>

#include <fstream>

#include "Engine/Tests/TemporaryFolder.h"

namespace Network {
namespace {

class TokenStorage : public testing::Test {
 protected:
  // Folds the three outcomes into one text: "failed" for an error, "nothing" for a key without a
  // text, or else the text itself.
  static std::string Get(IDataStorage& storage, const std::string& key) {
    const auto answer = storage.Get(key).GetResult();
    return answer.IsLeft() ? "failed" : answer.AsRight().value_or("nothing");
  }

  Engine::TemporaryFolder _folder;
};

TEST_F(TokenStorage, KeepsTheLastTextOfAKeyUntilItIsDeleted) {
  FileSystemStorage storage{Engine::Files(_folder)};
  EXPECT_EQ(Get(storage, "auth_key"), "nothing");
  for (const char* text : {"first", "second"}) EXPECT_TRUE(storage.Put("auth_key", text).GetResult().IsRight());
  EXPECT_TRUE(storage.Put("device_id", "phone").GetResult().IsRight());
  // A write that was cut off leaves the text alone.
  std::ofstream(_folder / "FileTokenStorage/.auth_auth_key.new") << "thi";
  // A second storage over the same folder knows only what is on the disk, as after a restart.
  FileSystemStorage restarted{Engine::Files(_folder)};
  EXPECT_EQ(Get(restarted, "auth_key"), "second");

  EXPECT_TRUE(restarted.Delete("auth_key").GetResult().IsRight());
  // Deleting a key that is already gone succeeds as well.
  EXPECT_TRUE(restarted.Delete("auth_key").GetResult().IsRight());
  EXPECT_EQ(Get(restarted, "auth_key"), "nothing");
  EXPECT_EQ(Get(restarted, "device_id"), "phone");
  std::ofstream(_folder / "FileTokenStorage/notes") << "not a token";
  EXPECT_TRUE(restarted.DeleteAll().IsRight());
  // DeleteAll removes the storage's own files and leaves others in the folder.
  EXPECT_TRUE(std::filesystem::exists(_folder / "FileTokenStorage/notes"));
  EXPECT_EQ(Get(restarted, "device_id"), "nothing");
}

TEST_F(TokenStorage, AnswersWhereItCannotKeepAnything) {
  // A file with the folder's name keeps the storage from making its folder.
  std::ofstream(_folder / "FileTokenStorage") << "in the way";
  FileSystemStorage blocked{Engine::Files(_folder)};
  const auto answer = blocked.Put("auth_key", "secret").GetResult();
  EXPECT_TRUE(answer.AsLeft().starts_with("auth_auth_key.dat write error ")) << answer.AsLeft();
  // The error names the file but must not give away the text.
  EXPECT_EQ(answer.AsLeft().find("secret"), std::string::npos);

  FileSystemStorage storage{Engine::Files(_folder / "free")};
  // A key that would lead out of the folder is answered with an error.
  EXPECT_TRUE(storage.Put("/../../outside", "secret").GetResult().IsLeft());
  EXPECT_FALSE(std::filesystem::exists(_folder / "outside"));
}

}  // namespace
}  // namespace Network
