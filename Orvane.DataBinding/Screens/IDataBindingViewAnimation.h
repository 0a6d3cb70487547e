#pragma once

#include <functional>

namespace DataBinding {

class IDataBindingViewAnimation {
 public:
  virtual ~IDataBindingViewAnimation() = default;

  // Each action is called once, when the next such animation has ended.
  virtual void InvokeAfterShowCompletion(std::function<void()> action) = 0;
  virtual void InvokeAfterHideCompletion(std::function<void()> action) = 0;
  virtual void PlayShowAnimation() = 0;
  virtual void PlayHideAnimation() = 0;
};

}  // namespace DataBinding
