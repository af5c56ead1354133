#pragma once

#include "services/limits.h"

namespace httplib {
class SSLServer;
}

namespace services {

// Answers the web with this many threads. A caller who sends nothing, or sends slowly, loses the
// thread when others are waiting, and no caller can keep many. Null limits: unlimited.
void answerWithThreads(std::size_t threads, httplib::SSLServer& web, Limits* limits);
Caller currentCaller();  // the caller whom this thread answers

}  // namespace services
