#include "Orvane.Framework/Memory/NodeMemory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <thread>
#include <vector>

namespace Framework {
namespace {

// Nodes of all sizes are made on two threads, each keeping its own number, and freed on a third while more are made.
TEST(NodeMemory, KeepsNodesApartAndFreesThemOnAnyThread) {
  struct Node {
    unsigned char* Bytes;
    std::size_t Size;
    unsigned char Number;
  };
  const auto make = [](std::vector<Node>& nodes) {
    for (std::size_t i = 0; i < 50'000; ++i) {
      const std::size_t size = 1 + i * 7 % 100;
      const auto number = static_cast<unsigned char>(i);
      nodes.push_back({static_cast<unsigned char*>(AllocateNode(size)), size, number});
      std::fill_n(nodes.back().Bytes, size, number);
    }
  };
  const auto release = [](const std::vector<Node>& nodes) {
    int broken = 0;
    for (const Node& node : nodes) {
      broken += std::count(node.Bytes, node.Bytes + node.Size, node.Number) != static_cast<std::ptrdiff_t>(node.Size);
      FreeNode(node.Bytes);
    }
    EXPECT_EQ(broken, 0);
  };
  std::vector<Node> first, second, third;
  std::thread(make, std::ref(first)).join();
  std::thread other(make, std::ref(second));
  std::thread releasing(release, std::cref(first));
  make(third);
  other.join();
  releasing.join();
  release(second);
  release(third);
}

}  // namespace
}  // namespace Framework
