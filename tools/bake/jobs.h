#pragma once

#include <cstddef>
#include <functional>

namespace bake {

// Calls work(0) to work(count - 1) on several threads, in any order. When all threads have stopped,
// it throws their first exception.
void inParallel(size_t count, unsigned threads, const std::function<void(size_t)>& work);

}  // namespace bake
