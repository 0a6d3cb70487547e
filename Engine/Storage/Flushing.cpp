#include "Engine/Storage/Flushing.h"

#include <chrono>
#include <future>

namespace Engine {

void WaitForDisk(const std::function<void()>& write) {
  if (!WhileFilesWait) return write();
  std::future<void> writing = std::async(write);
  while (writing.wait_for(std::chrono::milliseconds(20)) == std::future_status::timeout) WhileFilesWait();
  writing.get();  // throws what `write` has thrown. If the system allows no more threads, `write` only runs here.
}

}  // namespace Engine
