#pragma once

#include <functional>
#include <string>
#include <vector>

// Runs tasks 0 to count - 1, each in its own process. All test programs together use one process
// per core. Returns each task's text, or how it failed, such as by taking longer than `seconds`.
// These are CPU seconds, so that a busy machine makes no task fail.
std::vector<std::string> doTogether(int count, int seconds,
                                    const std::function<std::string(int)>& work);
