#pragma once

#include <ctime>

// The CPU time of this thread, so that other programs don't matter.
inline double processorSeconds() {
  timespec t;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
