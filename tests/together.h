#pragma once

#include <functional>
#include <string>
#include <vector>

// Does work 0 to count - 1 in processes of their own, as many at a time as there are cores, all
// test programs counted. Each answers with a text; who crashes, or needs more than its seconds,
// answers with that. They are seconds of CPU, so that a busy machine fails nobody.
std::vector<std::string> doTogether(int count, int seconds,
                                    const std::function<std::string(int)>& work);
