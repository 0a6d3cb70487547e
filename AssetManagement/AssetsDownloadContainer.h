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

// Makes sure that everything with one of the labels is on this machine before it is needed.
class AssetsDownloadContainer {
 public:
  using Download = std::function<Engine::AnyLoadHandle(const std::vector<std::string>& labels)>;

  // All content comes with the game: by default there is nothing to download.
  explicit AssetsDownloadContainer(std::vector<std::string> labels, Download download = &NoDownload);

  // The receiver is told of the download in every frame, and of its end.
  void TrackProgress(Progress<AssetsDownloadStatus> receiver) { _trackers.push_back(std::move(receiver)); }
  // Joins a download that is running. A failure is logged, and part of the result.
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
