#pragma once

#include <ctime>

// Of this thread alone, so that other programs do not count.
inline double processorSeconds() {
  timespec t;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
