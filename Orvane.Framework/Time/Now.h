#pragma once

#include <cstdint>

namespace Framework {

// A clock: milliseconds since 1970-01-01 UTC.
class INow {
 public:
  virtual ~INow() = default;
  virtual double Get() const = 0;
};

class RealNow final : public INow {
 public:
  double Get() const override;
};

// Shows the time that it is told.
class SetNow final : public INow {
 public:
  double Get() const override { return static_cast<double>(_time); }
  void Set(std::int64_t time) { _time = time; }

 private:
  std::int64_t _time = 0;
};

}  // namespace Framework
