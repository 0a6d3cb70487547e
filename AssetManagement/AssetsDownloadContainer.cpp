#include "AssetManagement/AssetsDownloadContainer.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <utility>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"

namespace AssetManagement {

using Framework::Awaiter;

AssetsDownloadContainer::AssetsDownloadContainer(std::vector<std::string> labels, Download download)
    : _labels(std::move(labels)), _download(std::move(download)) {}

// There is nothing to download, so this download is already over.
Engine::AnyLoadHandle AssetsDownloadContainer::NoDownload(const std::vector<std::string>& /*labels*/) {
  auto operation = std::make_shared<Engine::LoadOperation>();
  operation->Succeed({}, nullptr);
  return Engine::AnyLoadHandle(std::move(operation));
}

Awaiter<AssetsDownloadResult> AssetsDownloadContainer::StartDownloadAsync() {
  const bool isRunning = _downloadStatus.Status == DownloadOperationStatus::Pending;
  if (!isRunning) {
    _downloadStatus.Status = DownloadOperationStatus::Pending;
    _task = _tasks.Own(Run());
  }
  return _task.value();
}

Awaiter<AssetsDownloadResult> AssetsDownloadContainer::Run() {
  AssetsDownloadResult result;
  try {
    const Engine::AnyLoadHandle handle = _download(_labels);
    while (!handle.IsDone()) {
      Report({handle.Percent(), DownloadOperationStatus::Pending});
      co_await Engine::NextFrame();
    }
    result.Exception = handle.Error();
  } catch (...) {
    result.Exception = std::current_exception();
  }

  if (result.Exception) {
    const std::string text =
        fmt::format("[Asset Manager] Error while download container with labels {}", fmt::join(_labels, ","));
    Engine::Logger::LogException(std::make_exception_ptr(Framework::Error(text, result.Exception)));
    Report({0, DownloadOperationStatus::Failed});
  } else {
    Report({1, DownloadOperationStatus::Succeeded});
  }
  co_return result;
}

void AssetsDownloadContainer::Report(AssetsDownloadStatus status) {
  _downloadStatus = status;
  for (const auto& tracker : std::vector(_trackers)) tracker(status);  // a copy, for a receiver may add another one
}

}  // namespace AssetManagement
