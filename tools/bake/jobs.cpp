/*
 * Threads, the calling one included, take indices from one shared counter until it reaches count.
 * Clearing the helpers joins them, so failure is complete when it is read.
 */
#include "tools/bake/jobs.h"

#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace bake {

void inParallel(size_t count, unsigned threads, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::exception_ptr failure;
  std::mutex failing;
  auto run = [&] {
    for (size_t i = next++; i < count; i = next++) try {
        work(i);
      } catch (...) {
        // Hands out no further index; calls that have already begun still finish.
        next = count;
        const std::lock_guard lock(failing);
        if (!failure) failure = std::current_exception();
      }
  };
  std::vector<std::jthread> helpers;
  for (unsigned i = 1; i < threads && i < count; i++) helpers.emplace_back(run);
  run();
  helpers.clear();
  if (failure) std::rethrow_exception(failure);
}

}  // namespace bake
