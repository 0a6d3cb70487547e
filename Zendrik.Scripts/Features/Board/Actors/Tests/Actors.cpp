/*
 * Plays the actors of the board in a running scene and checks what a player would notice: awards,
 * texts, positions and looks. A test usually rents an actor, starts an action such as Death, Move
 * or Attack, lets game time pass with Pass or Player.Frames, and then reads the actor's public
 * state. Several tests repeat this with the same object, because pooled actors must not carry
 * anything over from one use to the next. Where a check follows a call without a frame in between,
 * the effect has to happen within the call itself.
 */
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/Tests/BoardActorsTest.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/AimIKMono.h"
#include "Zendrik.Scripts/World/Characters/InGameMessages.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponMonoContainer.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// ElementsAre compares this list with the expected one, so an extra text or a different order
// fails just as a wrong text does.
std::vector<std::string> TextsShownBy(const Engine::Component& holder) {
  std::vector<std::string> texts;
  for (const Engine::Text* text : holder.Owner().FindAllInChildren<Engine::Text>()) texts.push_back(text->Value());
  return texts;
}

TEST(DamageNumbers, AreShortenedToFiveSymbols) {
  const std::pair<float, std::string_view> cases[] = {
      {950, "950"},   {1234, "1.2k"},      {1960, "2k"},     {999.96f, "1000"}, {0.25f, "0.2"},
      {0.75f, "0.8"}, {123'400, "123.4k"}, {2.5e6f, "2.5m"}, {7e9f, "7b"},      {1.23456e14f, "12345"}};
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(InGameMessageControllerMono::ConvertFloatToMessageString(value), text) << value;
  }
}

TEST_F(BoardActorsTest, EveryChestHandsItsAwardsOverOnceAndEnds) {
  std::vector<Shared::SharedAwardResult> applied;
  const Framework::Listener rewards(Character().RewardApplied, [&](const Shared::SharedAwardResult& award,
                                                                   RewardSource) { applied.push_back(award); });
  for (const std::string_view address : {"ChestCommon", "ChestRare", "ChestUnique"}) {
    // The same chest serves all rounds below, so a pace or an item left over from one use would
    // show up in the next.
    auto& chest = Rent<ChestCommonMono>(address, OnTile());
    // The use after a skipped one has its own pace again.
    for (const bool isSkipped : {true, false, true, false}) {
      SCOPED_TRACE(testing::Message() << address << ", skipped: " << isSkipped);
      applied.clear();
      // The award of 0 must be handed over like the other, but AddItem makes an item only for a
      // gain above 0. That is why two awards are applied below while only "1,200" is shown.
      const auto first = Supply(1200), nothing = Supply(0);
      chest.Init(OnTile());
      for (const auto& award : {first, nothing}) {
        chest.PrepareDeath(*award, {});
        chest.Death(&Character(), award, nullptr, Engine::Camera::Main());
      }
      // SpeedUp comes after both calls of Death, so it has to hurry two awards that are already
      // waiting. Two frames must then be enough for the chest to end.
      if (isSkipped) chest.SpeedUp();
      Player.Frames(2);
      EXPECT_EQ(chest.IsCurrentProcess(), !isSkipped);
      // Without the skip, nothing may be given yet at this point. This shows that the awards wait
      // for the opening and aren't handed over by Death itself.
      EXPECT_EQ(applied.empty(), !isSkipped);
      if (!isSkipped) Pass(1.4);
      EXPECT_FALSE(chest.IsCurrentProcess());
      EXPECT_THAT(applied, ElementsAre(first, nothing));
      EXPECT_THAT(TextsShownBy(chest), ElementsAre("1,200"));
      // Switching the object off runs RewardsAnimationMono::OnDisabled, which clears the items.
      // Otherwise the next round would find this round's text beside its own.
      chest.Owner().SetActive(false);
      chest.Owner().SetActive(true);
      EXPECT_THAT(TextsShownBy(chest), IsEmpty());
    }

    applied.clear();
    const auto award = Supply(5);
    chest.Init(OnTile());
    chest.Death(&Character(), award, nullptr, Engine::Camera::Main());
    Player.Frames(2);
    // No frame passes between this call and the checks, so a chest that is interrupted must hand
    // over its award at the latest while it is being switched off. Otherwise the player would lose
    // it.
    chest.Owner().SetActive(false);
    EXPECT_THAT(applied, ElementsAre(award)) << address << ", switched off while it opens";
    EXPECT_FALSE(chest.IsCurrentProcess());
  }
}

// The prize at the end of a way comes a moment before that of the tile, and longer before it on a slow frame.
TEST_F(BoardActorsTest, AChestThatIsOpenGivesALaterAwardWithoutOpeningAgain) {
  std::vector<Shared::SharedAwardResult> applied;
  const Framework::Listener rewards(Character().RewardApplied, [&](const Shared::SharedAwardResult& award,
                                                                   RewardSource) { applied.push_back(award); });
  auto& chest = Rent<ChestCommonMono>("ChestUnique", OnTile());
  const auto first = Supply(5), second = Supply(7);
  // Both awards are announced before the first Death, so the chest knows about the second one
  // while it opens for the first.
  for (const auto& award : {first, second}) chest.PrepareDeath(*award, {});
  chest.Death(&Character(), first, nullptr, Engine::Camera::Main());
  Pass(0.7);
  const Engine::Object& lid = *chest.Owner().FindChild("Model/Crate/Lid");
  // This is a copy, so it keeps the open position even if the lid moves afterwards.
  const auto open = lid.Local().Rotation;
  chest.Death(&Character(), second, nullptr, Engine::Camera::Main());
  EXPECT_EQ(lid.Local().Rotation, open);
  // Still within the same frame: the second award is given by the call of Death itself, since
  // there is no opening left to wait for.
  EXPECT_THAT(applied, ElementsAre(first, second));
  Pass(1.4);
  EXPECT_FALSE(chest.IsCurrentProcess());
  // Checked again after the end, because finishing must not hand over either award a second time.
  EXPECT_THAT(applied, ElementsAre(first, second));
}

TEST_F(BoardActorsTest, AnAutomaticRewardIsGivenAtOnceAndFliesToTheCharacter) {
  int applied = 0;
  const Framework::Listener rewards(Character().RewardApplied,
                                    [&](const Shared::SharedAwardResult&, RewardSource) { ++applied; });
  auto& drop = Rent<AutoRewardLandingObject>("RewardDrop", OnTile());
  drop.SetEmitterPosition(Tile().Position() + Vector3{1, 0, 5});
  drop.Death(&Character(), Supply(5), nullptr, nullptr);
  // Checked before the first frame, so the award doesn't depend on the flight, which is only for
  // show.
  EXPECT_EQ(applied, 1);
  float nearest = 100;
  // The limit of 200 frames makes a drop that never ends fail the test instead of hanging it.
  // `nearest` keeps the smallest distance of the whole flight, because the particles may be gone
  // by the last frame.
  for (int frame = 0; frame < 200 && drop.IsCurrentProcess(); ++frame) {
    Player.Frames(1);
    for (const Engine::Particle& particle : drop.Emitter->Particle->Particles) {
      nearest = std::min(nearest, Distance(particle.Position, Character().GetPosition() + Character().HitPoint()));
    }
  }
  EXPECT_FALSE(drop.IsCurrentProcess());
  EXPECT_LT(nearest, 0.3f);
}

TEST_F(BoardActorsTest, ARewardThatFlewFromAnEnemyFliesFromItsTileInItsNextUse) {
  auto& pools = Get<PoolManager>();
  const auto used = pools.Rent<AutoRewardLandingObject>("RewardSupply", true);
  used.Component->SetEmitterPosition(Tile().Position() + Vector3{1, 0, 5});
  used.Return();

  const TileViewPtr tile = Get<PathViewManager>().GetCurrentTileView();
  tile->TrySetViewState(TileView::State::Default, "resource_0");
  ASSERT_TRUE(tile->TrySpawnVFX(TileStateType::Complete, pools, true));
  // The pool must hand out the very object that was returned above. With another one, the distance
  // below would prove nothing.
  ASSERT_EQ(tile->GetRentVFX(TileStateType::Complete), used.Component.Get());
  // An emitter still at its old place would be about 5.1 away, the length of (1, 0, 5).
  EXPECT_LT(Distance(used.Component->Emitter->Root->Position(), tile->Position()), 1);
}

TEST_F(BoardActorsTest, AnEnemyAppearsAtItsDistanceAndArrivesHoweverShortItsWalk) {
  const struct {
    bool IsFirstShowing, IsBoss;
    float Distance;
  } cases[] = {{false, false, 5}, {true, false, 10}, {true, true, 5}};
  for (const auto& [isFirstShowing, isBoss, distance] : cases) {
    LandingZoneObjectContext context = OnTile(5);
    context.IsFirstShowing = isFirstShowing;
    context.IsBoss = isBoss;
    auto& enemy = Rent<EnemyCommonMono>(isBoss ? "Butcher" : "Walker", context);
    // The context is the same but for its two flags: only a first showing that isn't a boss starts
    // at 10 instead of 5.
    EXPECT_NEAR(Distance(enemy.GetPosition(), Tile().Position()), distance, 0.5f);
    EXPECT_FALSE(enemy.LandingObject().IsActive());
    enemy.SetActive(true, nullptr, context.NavigationSystem);
    EXPECT_TRUE(enemy.LandingObject().IsActiveInScene());

    // The second walk takes 0 seconds. It must end at its goal within Move, without dividing by
    // its duration or waiting for a frame.
    for (const auto& [seconds, ahead] : {std::pair(0.3f, 4.0f), {0.0f, 2.0f}}) {
      const Vector3 goal = context.NavigationSystem->GetNavMeshPoint(Tile().Position() + Vector3{0, 0, ahead});
      enemy.Move(*context.NavigationSystem, goal, seconds);
      // Before any time passes, the enemy may be at its goal only if the walk takes no time. This
      // also proves that the walk of 0.3 s doesn't simply jump there.
      EXPECT_EQ(Distance(enemy.GetPosition(), goal) < 0.1f, seconds == 0);
      Pass(seconds);
      EXPECT_LT(Distance(enemy.GetPosition(), goal), 0.1f);
    }
  }
}

TEST_F(BoardActorsTest, AnEnemyFallsAndIsAsNewInItsNextUse) {
  LandingZoneObjectContext context = OnTile(5);
  context.IsFirstShowing = context.IsBoss = true;
  auto& enemy = Rent<EnemyCommonMono>("Walker", context);
  const Engine::Object& head = *enemy.EnemyAnimator->Bone("Head");
  // Read before the first SetActive, which shortens the tween.
  const float authored = enemy.AppearanceTweenAnimations.at(0)->Duration;
  for (int use = 0; use < 2; ++use) {
    enemy.Init(context);
    enemy.SetActive(true, nullptr, context.NavigationSystem);
    // Both uses must give half of the authored duration. If the second use multiplied the
    // shortened value again, 1 s would become 0.5 s and then 0.25 s.
    EXPECT_FLOAT_EQ(enemy.AppearanceTweenAnimations[0]->Duration, authored / 2);
    Pass(0.1);
    EXPECT_EQ(enemy.EnemyAnimator->CurrentState(1).Name, "Unhurt") << "the last blow of its last life is forgotten";
    Pass(0.4);
    // The height of the head tells standing from lying: above 1.1 the enemy is up, and below 0.85,
    // as checked after its death, it is down. In the second round this proves that it has got up
    // again.
    EXPECT_GT(head.Position().Y - enemy.GetPosition().Y, 1.1f);
    EXPECT_TRUE(enemy.IsCurrentProcess());

    Character().Attack(enemy, true, nullptr);
    enemy.GetHit(Character().GetPosition(), 10, 0);
    enemy.Death(&Character(), nullptr, nullptr, nullptr);
    EXPECT_FALSE(enemy.IsCurrentProcess());
    Pass(EnemyCommonMono::RagdollFreezeTime + 0.1);
    EXPECT_LT(head.Position().Y - enemy.GetPosition().Y, 0.85f);
    EXPECT_GT(head.Position().Z, enemy.GetPosition().Z);  // away from the shot
    // A kinematic body is no longer moved by physics, so the fallen enemy lies still once
    // RagdollFreezeTime is over.
    EXPECT_TRUE(enemy.Owner().FindInChildren<Engine::RigidBody>()->IsKinematic);
  }
}

TEST_F(BoardActorsTest, TheCharacterShootsIsHurtFallsAndGetsUpWithItsWeapon) {
  auto& enemy = Rent<EnemyCommonMono>("Walker", OnTile(8));
  enemy.SetActive(true, nullptr, nullptr);
  const CharacterAnimationMono& rig = Character().CharacterAnimationMono();
  ASSERT_TRUE(rig.Weapon);
  const Engine::Object& weapon = rig.Weapon->Owner();
  ASSERT_TRUE(weapon.IsActiveInScene());

  // The shot follows a target that moves.
  Character().Attack(enemy, false, &Get<AudioManager>());
  // The step of 3 to the side is twice the limit of 1.5 below, so a shot at the old place would
  // fail.
  enemy.LandingObjectTransform().SetPosition(enemy.GetPosition() + Vector3{3, 0, 0});
  Vector3 last;
  for (int frame = 0; frame < 60 && !rig.Weapon->ProjectileParticles->Particles.empty(); ++frame) {
    // Read before each frame, so that `last` is where the projectile was just before it vanished.
    last = rig.Weapon->ProjectileParticles->Particles.front().Position;
    Player.Frames(1);
  }
  EXPECT_LT(Distance(last, enemy.GetPosition() + enemy.HitPoint()), 1.5f);

  Character().SpawnDamageNumbers(enemy.GetPosition(), 1234);
  Character().SpawnDamageNumbers(enemy.GetPosition(), 7);
  EXPECT_THAT(TextsShownBy(Character()), ElementsAre("1.2k", "7"));

  std::vector<std::int64_t> healths;
  const Framework::Listener hurt(Character().DamageReceived,
                                 [&](std::int64_t, std::int64_t health) { healths.push_back(health); });
  Character().GetHit(enemy.GetPosition(), 0, 100);
  Character().GetHit(enemy.GetPosition(), 30, 70);
  // The blow with damage 0 must not be reported, so only the health after the second one is in the
  // list.
  EXPECT_THAT(healths, ElementsAre(70));

  const Engine::Object* const hand = weapon.Parent();
  const Engine::Placement grip = weapon.Local();
  const auto heightOf = [&](const Engine::Object& part) { return part.Position().Y - Character().GetPosition().Y; };
  const float pace = rig.Animator->GetFloat("RunningAnimationSpeed");
  // If the pace were 0 here, the comparison after Revive could succeed without anything having
  // been restored.
  ASSERT_GT(pace, 0);
  // The second Death hits a character that is already falling. It must not take the weapon's place
  // on the ground for its grip, or Revive would put it back wrongly.
  for (int blow = 0; blow < 2; ++blow) Character().Death(&enemy, nullptr, nullptr, nullptr);
  Pass(1.2);
  EXPECT_LT(heightOf(*rig.GetBoneTransform("Head")), 0.7f);
  EXPECT_LT(heightOf(weapon), 0.4f);
  EXPECT_THAT(TextsShownBy(Character()), IsEmpty());
  Character().Revive();
  Player.Frames(2);
  EXPECT_GT(heightOf(*rig.GetBoneTransform("Head")), 1.3f);
  EXPECT_EQ(weapon.Parent(), hand);
  EXPECT_EQ(weapon.Local(), grip);
  EXPECT_EQ(rig.Animator->GetFloat("RunningAnimationSpeed"), pace);

  Character().Greet();
  Pass(0.5);
  EXPECT_TRUE(Character().IsCurrentProcess());
  Pass(1);
  EXPECT_FALSE(Character().IsCurrentProcess());
}

TEST_F(BoardActorsTest, ACrossbowDrawsOnItsQuiverAndLeavesBoltsInItsTarget) {
  const auto loading = ViewDescriptionManager::GetViewDescription<WeaponViewDescription>("weapon_crossbow_basic");
  Player.WaitUntil([&] { return loading.IsCompleted(); }, "the crossbow");
  const auto look = loading.GetResult();
  look->ContainerWeaponSettings->IsLeftHandSpawn = true;
  // Setting the same weapon twice must not leave two quivers, hence the single child expected
  // below.
  for (int change = 0; change < 2; ++change) Character().SetWeapon(look.Get(), nullptr);
  Player.Frames(1);
  CharacterAnimationMono& rig = Character().CharacterAnimationMono();
  const WeaponMonoContainer& bow = *rig.Weapon;
  EXPECT_EQ(bow.Owner().Parent()->Name(), "WeaponLeft");
  EXPECT_EQ(rig.AimIk->AdditionalEquipment->Children().size(), 1u);

  auto& target = Rent<EnemyCommonMono>("Walker", OnTile(8));
  target.SetActive(true, nullptr, nullptr);
  const Engine::ParticleSystem& stuck = *Player.Wait("StuckProjectiles").Find<Engine::ParticleSystem>();
  const std::size_t spare = bow.ReserveProjectileParticles->MaxParticles;
  // One shot more than the quiver holds, to see what happens when it runs low.
  for (std::size_t shot = 1; shot <= spare + 1; ++shot) {
    Character().Attack(target, false, nullptr);
    EXPECT_THAT(bow.ProjectileParticles->Particles, IsEmpty()) << "its clip lets it go";
    Pass(0.1);
    EXPECT_FALSE(bow.ReloadProjectileGameObject->IsActive());
    Pass(0.5);
    EXPECT_TRUE(bow.ReloadProjectileGameObject->IsActive());
    EXPECT_EQ(stuck.Particles.size(), shot);
    // The quiver shows one bolt less after each shot, but never fewer than one. With a spare of 5,
    // shots 1 to 4 leave 4, 3, 2 and 1, and shots 5 and 6 still leave 1. The maximum also keeps
    // the unsigned subtraction from going below zero.
    EXPECT_EQ(bow.ReserveProjectileParticles->Particles.size(), std::max(spare, shot + 1) - shot);
  }

  Character().SetWeapon(nullptr, nullptr);
  Player.Frames(1);
  EXPECT_THAT(rig.AimIk->AdditionalEquipment->Children(), IsEmpty());
}

TEST_F(BoardActorsTest, TheLookFollowsThePlayersChoices) {
  // Looks the renderer up anew at each call, because a change of gender brings another model.
  // Don't keep the returned reference across such a change.
  const auto part = [this](BodyPartType type) -> Engine::FigureRenderer& {
    const auto& model = *Character().CharacterAnimationMono().Owner().Find<CharacterCustomizationMono>();
    return *model.CharacterContainer->CharacterParts.at(static_cast<std::size_t>(type));
  };
  Shared::CharacterCustomizeData& style = User().Customization();
  EXPECT_TRUE(Character().GetBoneTransform("Head")->FindChild("DriftingLeaves"));
  EXPECT_FALSE(part(BodyPartType::Beard).SharedMesh);

  const std::uint64_t firstHair = part(BodyPartType::Haircut).SharedMesh.InstanceId();
  const Color firstSkin = part(BodyPartType::Torso).OwnMaterial().GetColor("_SkinColor");
  style.SetHairStyleIndex(4);
  style.SetBeardStyleIndex(6);
  style.SkinColorIndex.SetValue(2);
  Player.Frames(5);
  EXPECT_TRUE(part(BodyPartType::Haircut).SharedMesh);
  EXPECT_NE(part(BodyPartType::Haircut).SharedMesh.InstanceId(), firstHair);
  EXPECT_TRUE(part(BodyPartType::Beard).SharedMesh);
  EXPECT_NE(part(BodyPartType::Torso).OwnMaterial().GetColor("_SkinColor"), firstSkin);

  // A hat hides the hair for as long as it is worn.
  CharacterCustomizeBuilderFacade& look = *Get<ClientData>().SelfCustomizationBuilder;
  CharacterBodyPartResourcesAsset helmet;
  helmet.DisableHaircut = true;
  look.CharacterBodyPartBuilder.UpdateBodyPart(helmet);
  // The result isn't awaited and no frame follows, so the hair must be hidden by the time this
  // call returns.
  Forget(look.CharacterEquipBuilder.UpdateDirtySlotsCustomize());
  EXPECT_FALSE(part(BodyPartType::Haircut).IsEnabled());
  // A full rebuild starts from what the player really wears. The helmet was only given to the
  // builder, so the hair comes back.
  Forget(look.FullRebuildCharacter());
  Player.Frames(5);
  EXPECT_TRUE(part(BodyPartType::Haircut).IsEnabled());

  style.SelectedGender.SetValue(&Shared::GenderDescription::Enum().Female);
  Player.Frames(10);
  EXPECT_EQ(Character().CharacterAnimationMono().Name(), "Female");
  EXPECT_TRUE(part(BodyPartType::Torso).IsActiveInScene() && part(BodyPartType::Torso).SharedMesh);
  // The beard chosen above is still set in the style, but this model must not show it.
  EXPECT_FALSE(part(BodyPartType::Beard).SharedMesh);
  // Exactly one weapon may be left in the whole character, that of the new model. One that stayed
  // with the former model would be found too.
  EXPECT_THAT(Character().Owner().FindAllInChildren<WeaponMonoContainer>(Engine::Search::All),
              ElementsAre(Character().CharacterAnimationMono().Weapon.Get()));
}

TEST_F(BoardActorsTest, AnOpponentWearsTheNearestLooksThatAreKnown) {
  using Items = std::vector<std::pair<std::string, int>>;
  SkinStyleDataProvider& provider = Get<ClientData>().EnemyCustomizationBuilder->Provider;
  const struct {
    Items Sent;
    std::string Hat, Weapon;
  } cases[] = {{{{"equipment_hat", 2}, {"equipment_weapon", 1}}, "collection_2", "weapon_nailgun_basic"},
               {{{"equipment_hat", 99}, {"equipment_weapon", -1}, {"cloak", 0}}, "collection_4", "collection_0"},
               {{}, "collection_0", "collection_0"}};
  // Looks beyond the known range go to its nearest end: 99 becomes collection_4 and -1 becomes
  // collection_0. The unknown slot "cloak" is ignored. The provider is shared by all cases, so the
  // empty list must also replace the hat of the case before it.
  for (const auto& [sent, hat, weapon] : cases) {
    Shared::PvpUserInfo opponent;
    for (const auto& [id, look] : sent) opponent.Equipments.Add().SetData(id, look);
    provider.SetStyle(User().Customization(), opponent.Equipments);
    EXPECT_EQ(provider.EquipCustomizeData().FindSlot("equipment_hat")->CollectionId.Value(), hat);
    EXPECT_EQ(provider.EquipCustomizeData().GetWeapon().CollectionId.Value(), weapon);
  }
}

}  // namespace
}  // namespace Zendrik::Game
