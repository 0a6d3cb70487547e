#pragma once

#include <sys/resource.h>

namespace Framework {

// While this exists, the process can open no file, socket or the like.
class NoFreeFiles {
 public:
  NoFreeFiles() {
    getrlimit(RLIMIT_NOFILE, &_usual);
    const rlimit none{0, _usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
  }
  NoFreeFiles(const NoFreeFiles&) = delete;
  NoFreeFiles& operator=(const NoFreeFiles&) = delete;
  ~NoFreeFiles() { setrlimit(RLIMIT_NOFILE, &_usual); }

 private:
  rlimit _usual;
};

}  // namespace Framework
