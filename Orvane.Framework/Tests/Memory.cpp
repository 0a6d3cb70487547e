/*
 * Checks that nodes from NodeAllocator keep their values while another thread frees most of their
 * neighbours in shuffled order and makes new ones; the main thread reads the vector only after the
 * join.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <random>
#include <thread>
#include <vector>

#include "Orvane.Framework/Memory/NodeMemory.h"

namespace Framework {
namespace {

TEST(NodeMemory, KeepsWhatLivesWhileOthersComeAndGoOnOtherThreads) {
  std::vector<std::shared_ptr<const int>> nodes;
  const auto make = [&nodes](int from, int count) {
    for (int i = from; i < from + count; ++i) nodes.push_back(std::allocate_shared<const int>(NodeAllocator<int>(), i));
  };
  make(0, 200'000);
  std::shuffle(nodes.begin(), nodes.end(), std::mt19937(1));
  std::thread([&] {
    nodes.resize(100);
    make(200'000, 200'000);
  }).join();
  nodes.resize(200);
  // Slots 100 to 199 hold the first numbers made on the thread, so slot 100 holds 200'000.
  for (std::size_t i = 100; i < 200; ++i) EXPECT_EQ(*nodes[i], 199'900 + static_cast<int>(i));
  for (std::size_t i = 0; i < 100; ++i) EXPECT_LT(*nodes[i], 200'000);
}

}  // namespace
}  // namespace Framework
