/*
 * Checks the pools that lend out copies of a template object. A rented copy may be moved,
 * returned, destroyed or kept beyond the life of its pool, and the pool has to cope with each.
 * Idle copies wait, inactive, under the pool's own object; the tests count the children there to
 * see how many are at home.
 */
#include <gmock/gmock.h>

#include "Engine/Classes/FieldTypes.h"
#include "Zendrik.Scripts/Common/Pools/PoolingManager.h"

namespace Zendrik::Game {
namespace {

using Engine::Object;
using testing::SizeIs;

struct Guest : Engine::Component, IObjectRentable, IObjectReturnable {
  int Rents = 0, Returns = 0;
  void OnRent() override { ++Rents; }
  void OnReturn() override {
    ++Returns;
    // Every return in these tests goes through this error, which must not keep the copy from
    // getting back.
    throw std::runtime_error("the copy comes back all the same");
  }
};

struct PoolTest : testing::Test {
  PoolTest() {
    Template.Add<Guest>();
    // A second guest on a child shows which components are told about renting.
    Template.AddChild("pocket").Add<Guest>();
  }

  Engine::World World;
  Object Template{"guest"};
  Object& Root = World.FirstScene().Add("root");
  Object& Party = World.FirstScene().Add("party");
};

TEST_F(PoolTest, WhatComesBackIsRentedAgain) {
  Pool pool(Template, Root, 2);
  pool.Prewarm(1);
  // The pool has two copies by its capacity, and Prewarm(1) adds none, as one is already there.
  ASSERT_THAT(Root.Children(), SizeIs(2));
  EXPECT_FALSE(Root.Children()[0]->IsActive());

  const PooledTypedObject<Guest> first = pool.Rent<Guest>(true);
  const PooledObject second = pool.Rent(false), third = pool.Rent(true);
  EXPECT_THAT(Root.Children(), SizeIs(3)) << "the third was made when it was asked for";
  EXPECT_TRUE(first.Instance->IsActive());
  EXPECT_FALSE(second.Instance->IsActive());

  first.Instance->SetLocalPosition({1, 2, 3});
  first.Instance->SetParent(&Party);
  // The order of the returns matters: the copy that comes back last is the next to be rented.
  third.Return();
  first.Return();
  EXPECT_EQ(first.Instance->Parent(), &Root);
  // A return changes the parent and switches the copy off, but leaves its local position, so
  // whoever rents it must set that anew.
  EXPECT_EQ(first.Instance->Local().Position, Engine::Vector3(1, 2, 3));
  EXPECT_FALSE(first.Instance->IsActive());
  EXPECT_EQ(pool.Rent(true).Instance, first.Instance);
  EXPECT_EQ(first.Component->Rents, 2);
  EXPECT_EQ(first.Component->Returns, 1);
  // Only the components on the copy's own object are told, not those of its children.
  EXPECT_EQ(first.Instance->FindChild("pocket")->Find<Guest>()->Rents, 0);
}

TEST_F(PoolTest, DestroyedCopiesAreNotRented) {
  Pool pool(Template, Root);
  const PooledObject destroyed = pool.Rent(true), idle = pool.Rent(true);
  Destroy(*destroyed.Instance);
  // On a destroyed copy, Activate and Return do nothing.
  destroyed.Activate();
  destroyed.Return();
  idle.Return();
  Destroy(*idle.Instance);
  // The idle copy was destroyed while it waited in the pool, so Rent must pass over it.
  EXPECT_TRUE(pool.Rent(true).Instance);
}

TEST_F(PoolTest, ACopyMayOutliveItsPool) {
  std::optional<PoolingManager> manager(Root);
  const PooledObject rented = manager->GetPool(Template).Rent(true);
  rented.Instance->SetParent(&Party);
  EXPECT_EQ(Root.Children()[0]->Name(), "[Pool] guest");
  // The rented copy now belongs to the party and is missing from the full number.
  EXPECT_THAT(Root.Children()[0]->Children(), SizeIs(PoolingManager::DefaultCapacity - 1));

  manager->DestroyPool(Template);
  EXPECT_FALSE(manager->HasPool(Template));
  manager->Warm(Template, 1);
  // The first Warm has made a new pool with one copy; a second one doesn't enlarge a pool that
  // exists.
  manager->Warm(Template, 5);
  // Destroyed objects leave their parent at the end of the frame; before that, the old pool's
  // object could still be counted.
  World.EndFrame();
  ASSERT_THAT(Root.Children(), SizeIs(1));
  EXPECT_THAT(Root.Children()[0]->Children(), SizeIs(1));

  manager.reset();
  World.EndFrame();
  rented.Return();
  // With its pool gone, the copy can't be taken back: Return leaves it as it is.
  EXPECT_TRUE(rented.Instance->IsActive());
}

}  // namespace
}  // namespace Zendrik::Game
