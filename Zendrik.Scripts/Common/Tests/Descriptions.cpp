/*
 * Checks how descriptions get from JSON assets into a DescriptionCollection. The fixture offers
 * two descriptions and two lists that refer to them by the names of their files; Load brings in a
 * list, and the collection built from it finds each description by that name.
 */
#include <gmock/gmock.h>

#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/Common/Descriptions/DescriptionCollection.h"

namespace Zendrik::Game {
namespace {

struct Sounds {
  std::string Shoot;
  static void DeclareFields(Framework::Fields<Sounds> fields) { fields("Shoot", &Sounds::Shoot); }
  bool operator==(const Sounds&) const = default;
};
// The two classes need no code of their own: they give the templates names under which the JSON
// can refer to them.
struct SoundsAsset : BaseGetAssetDescription<Sounds> {};
struct SoundsAssets : BaseGetAssetDescriptionCollection<SoundsAsset> {};
const Engine::Register<SoundsAsset, SoundsAssets> classes;

struct DescriptionsTest : Engine::ContentTest {
  DescriptionsTest()
      : ContentTest({{"pistol.json", R"({ "SoundsAsset": { "Description": { "Shoot": "bang" } } })"},
                     {"bat.json", R"({ "SoundsAsset": { "Description": { "Shoot": "swish" } } })"},
                     {"weapons.json", R"({ "SoundsAssets": { "Descriptions": ["pistol", "lost", "bat"] } })"},
                     {"twice.json", R"({ "SoundsAssets": { "Descriptions": ["bat", "bat"] } })"}}) {}

  Engine::LoadHandle<SoundsAssets> Load(std::string_view key) {
    const auto handle = Application->Assets().Load<SoundsAssets>(key);
    // The load needs a step of the application before the handle has a result.
    Step();
    return handle;
  }
};

TEST_F(DescriptionsTest, AreFoundByTheNameOfTheirAsset) {
  const auto weapons = Load("weapons");
  const DescriptionCollection<Sounds> sounds(*weapons.Result());
  // The collection must still work after the list is released, so it may not depend on the handle.
  weapons.Release();
  Step();
  EXPECT_EQ(sounds.Get("bat").Shoot, "swish") << "what is missing stops none of the others";
  // Names are compared with their case. TryGet answers an unknown one with null, where Get throws.
  EXPECT_EQ(sounds.TryGet("Bat"), nullptr);
  EXPECT_THROW(sounds.Get("Bat"), Framework::KeyNotFoundError);
  // The order is that of the list, not of the alphabet, which would put "bat" first.
  EXPECT_EQ(sounds.begin()->first, "pistol") << "they keep their order";

  // A name may appear once in a list, since it is the key.
  EXPECT_THROW(DescriptionCollection<Sounds>(*Load("twice").Result()), Framework::DuplicateKeyError);
}

}  // namespace
}  // namespace Zendrik::Game
