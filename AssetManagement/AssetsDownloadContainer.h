#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AssetManagement/Progress.h"

namespace AssetManagement {

enum class DownloadOperationStatus { None, Failed, Pending, Succeeded };

struct AssetsDownloadStatus {
  float PercentProgress = 0;  // from 0 to 1
  DownloadOperationStatus Status = DownloadOperationStatus::None;
};

struct AssetsDownloadResult {
  std::exception_ptr Exception;

  bool IsSuccess() const { return !Exception; }
};

// Downloads all content that has one of the given labels, so that it is on this machine before it is needed.
class AssetsDownloadContainer {
 public:
  // The returned handle tells how far the download has come.
  using Download = std::function<Engine::AnyLoadHandle(const std::vector<std::string>& labels)>;

  // By default, there is nothing to download, because all content comes with the game.
  explicit AssetsDownloadContainer(std::vector<std::string> labels, Download download = &NoDownload);

  // Calls the receiver in every frame of a download, and when it is over.
  void TrackProgress(Progress<AssetsDownloadStatus> receiver) { _trackers.push_back(std::move(receiver)); }
  // If a download is already running, waits for that one. If it fails, the error is logged, and is part of the result.
  Framework::Awaiter<AssetsDownloadResult> StartDownloadAsync();

 private:
  static Engine::AnyLoadHandle NoDownload(const std::vector<std::string>& labels);

  Framework::Awaiter<AssetsDownloadResult> Run();
  void Report(AssetsDownloadStatus status);

  std::vector<std::string> _labels;
  Download _download;
  std::vector<Progress<AssetsDownloadStatus>> _trackers;
  AssetsDownloadStatus _downloadStatus;
  std::optional<Framework::Awaiter<AssetsDownloadResult>> _task;
  Framework::Tasks _tasks;
};

}  // namespace AssetManagement
