/*
 * Checks which log lines reach the console listener, which reach the crash reporter, and in what
 * order. The fixture plays both receivers and puts what they get into one list, so a test can
 * compare the order across them. The loop runs to frame 12 first, and that number then turns up in
 * the prefixes. The reporter and the switch for reports are static in Logger, so the fixture puts
 * them back when it ends.
 */
#include "Engine/Log/Logger.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Log/ClientDebug.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

using testing::ElementsAre;

struct LoggerTest : testing::Test, ICrashReporter {
  LoggerTest() {
    Logger::CrashReporter = this;
    Loop.Run(12);
  }
  ~LoggerTest() override {
    Logger::CrashReporter = nullptr;
    Logger::EnableCrashReports = false;
  }

  void Log(const std::string& line) override { Written.push_back("report: " + line); }
  void RecordException(const std::exception_ptr& exception) override {
    Written.push_back("report exception: " + Framework::Describe(exception));
  }

  std::vector<std::string> Written;
  // An entry with a context shows it after "about"; for LogError the text already has it in
  // brackets as well.
  Framework::Listener<std::function<void(const LogEntry&)>> Console{
      Log::Written(), [this](const LogEntry& entry) {
        Written.push_back((entry.Kind == LogKind::Error ? "console: " : "console exception: ") + entry.Text +
                          (entry.Context ? " about " + entry.Context->Name() : ""));
      }};
  FrameLoop Loop;
  Object Door{"Door"};
  std::exception_ptr Failure = std::make_exception_ptr(Framework::Error("broken"));
};

TEST_F(LoggerTest, WritesLinesWithFrameAndContextToWhereTheyBelong) {
  const auto writeAll = [this] {
    Written.clear();
    Logger::Log("Seed = 42");
    Logger::LogWarning("Connected", "network");
    Logger::LogDebug("", &Door);
    Logger::LogError("Failed", "client");
    Logger::LogError("Stuck", &Door);
    Logger::LogException(Failure, &Door);
    Logger::SendCrashReport(Failure);
  };
  writeAll();
  // With reports off, the plain line, the warning, the debug line and SendCrashReport leave
  // nothing here. LogException still reaches the reporter, and does so before the console.
  EXPECT_THAT(Written, ElementsAre("console: [12] Failed", "console: [12][Door (Object)] Stuck about Door",
                                   "report exception: broken", "console exception: broken about Door"));
  Logger::EnableCrashReports = true;
  writeAll();
  // With reports on, an error goes to the reporter first and then to the console. The last entry
  // comes from SendCrashReport, which has no console line.
  EXPECT_THAT(Written,
              ElementsAre("report: [12] Seed = 42", "report: [12][network] Connected", "report: [12][Door (Object)] ",
                          "report: [12] Failed", "console: [12] Failed", "report: [12][Door (Object)] Stuck",
                          "console: [12][Door (Object)] Stuck about Door", "report exception: broken",
                          "console exception: broken about Door", "report exception: broken"));
}

TEST_F(LoggerTest, AStructuredLoggerPassesErrorsOn) {
  const Framework::StructuredLogger logger = Logger::CreateStructuredLogger();
  Logger::EnableCrashReports = true;
  logger.Write({Framework::LogLevel::Warning, "no stat", Failure});
  EXPECT_THAT(Written, ElementsAre());
  logger.Write({Framework::LogLevel::Error, "no item", Failure});
  // The exception goes ahead of the text and has no frame prefix. The warning above left nothing,
  // though it carries the same exception.
  EXPECT_THAT(Written, ElementsAre("report exception: broken", "console exception: broken", "report: [12] no item",
                                   "console: [12] no item"));
}

TEST_F(LoggerTest, ChannelsNameThemselves) {
  ClientDebug::EntityPing.LogError("lost");
  EXPECT_THAT(Written, ElementsAre("console: [entity_ping_error] lost"));
}

}  // namespace
}  // namespace Engine
