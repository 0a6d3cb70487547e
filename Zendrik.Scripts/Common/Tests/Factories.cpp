/*
 * Checks that a CompositeFactory asks its factories in the order of the list and takes the first
 * target it gets.
 */
#include <gtest/gtest.h>

#include "Zendrik.Scripts/Common/Factories/CompositeFactory.h"

namespace Zendrik::Game {
namespace {

struct Animal {
  virtual ~Animal() = default;
};
struct Cat : Animal {};
struct Dog : Animal {};
struct Fish : Animal {};

template <class T>
struct FactoryFor : IConcreteFactory<Animal, std::string> {
  explicit FactoryFor(std::string name) : Name(std::move(name)) {}
  // Null means that this factory can't handle the source, and the next one gets its turn.
  std::unique_ptr<std::string> TryCreate(const Animal& source) const override {
    return dynamic_cast<const T*>(&source) ? std::make_unique<std::string>(Name) : nullptr;
  }
  std::string Name;
};

TEST(CompositeFactory, TheFirstThatCanMakesTheTarget) {
  const FactoryFor<Cat> cats("cat");
  const FactoryFor<Dog> dogs("dog"), others("other dog");
  const CompositeFactory<Animal, std::string> factory({&cats, &dogs, &others});
  // Both dogs and others accept a Dog; the earlier one wins.
  EXPECT_EQ(*factory.Create(Dog()), "dog");
  EXPECT_EQ(factory.TryCreate(Fish()), nullptr);
  try {
    (void)factory.Create(Fish());
    // Reached if Create returns instead of throwing.
    FAIL();
  } catch (const Framework::Error& error) {
    // The message names the class of the object itself, without its namespaces, not the Animal of
    // the parameter.
    EXPECT_STREQ(error.what(), "Can't find factory for Fish");
  }
}

}  // namespace
}  // namespace Zendrik::Game
