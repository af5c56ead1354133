#pragma once

#include "services/limits.h"

namespace httplib {
class SSLServer;
}

namespace services {

// Lets so many threads answer the web. Whoever connects and says nothing, or says it slowly, keeps
// one of them, but not while others wait; and nobody keeps many. Without limits anybody may.
void answerBy(std::size_t threads, httplib::SSLServer& web, Limits* limits);
Caller presentCaller();  // whom this thread answers

}  // namespace services
