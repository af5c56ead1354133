#pragma once

#include <cstddef>

namespace httplib {
class SSLServer;
}

namespace services {

// Lets so many threads answer the web. Whoever connects and says nothing, or says it slowly, keeps
// one of them, but not while others wait.
void answerBy(std::size_t threads, httplib::SSLServer& web);

}  // namespace services
