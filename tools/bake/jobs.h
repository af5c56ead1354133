#pragma once

#include <cstddef>
#include <functional>

namespace bake {

// Calls work(0) to work(count - 1) on several threads, in any order. The first exception comes back
// to the caller once all threads have stopped.
void inParallel(size_t count, unsigned threads, const std::function<void(size_t)>& work);

}  // namespace bake
