/*
 * Checks the text of an analytics line with a sink that keeps it in memory and a clock set by
 * hand, and the printed form of AppInfo.
 */
#include "Orvane.Framework/Analytics/Analytics.h"

#include <gtest/gtest.h>

#include <string>

namespace Framework {
namespace {

TEST(Analytics, SendsOneLineForEachEvent) {
  struct Sink : ISink {
    std::string Line;
    void Write(std::string line) override { Line = std::move(line); }
  } sink;
  struct Event : IAnalyticsRequest {
    std::string_view Tag() const override { return "T"; }
    void Write(Csv& csv) const override {
      csv.Add("a\"b,c");
      csv.Add("");
      csv.Add(std::int64_t{-12});
      csv.Add(0.5f);
    }
  };
  SetNow now;
  now.Set(1766731200123);
  Analytics({"zendrik-client", 0, "1.0", "linux"}, sink, now).Send(Event());
  // The tag, the version and the set time come first, then the fields in the order they were
  // added. Texts are quoted, with a quote inside doubled, and numbers stay bare.
  EXPECT_EQ(sink.Line, R"("T","1.0",1766731200123,"a""b,c","",-12,0.5)");
}

TEST(AppInfo, Prints) {
  EXPECT_EQ((AppInfo{"zendrik-client", 0, "1.0", "linux"}.ToString()),
            "AppInfo { Name = zendrik-client, Process = 0, Version = 1.0, Environment = linux }");
}

}  // namespace
}  // namespace Framework
