/*
 * Measures the resident memory of the process on Linux, after handing freed heap memory back to
 * the system.
 */
#pragma once

#include <malloc.h>

#include <cstdio>

// The memory used by this program.
inline double megabytes() {
  malloc_trim(0);
  long pages = 0, resident = 0;
  FILE* file = std::fopen("/proc/self/statm", "r");
  if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
  std::fclose(file);
  // The file counts pages, taken as 4096 bytes here, so 50,000 pages give 204.8.
  return double(resident) * 4096 / 1e6;
}
