#include "engine/platform/web.h"

#include <httplib.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <atomic>
#include <csignal>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/date.h"
#include "engine/core/event.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"

namespace engine {

namespace web {

namespace {

// Shared with the thread that waits for the server, which may outlive the game.
struct Question {
  Request request;
  Answer answer;
  std::atomic<bool> answered = false;
};

struct Waiting {
  std::shared_ptr<Question> question;
  std::function<void(const Answer&)> done;
};
std::vector<Waiting> waiting;
std::optional<StandIn> chosen;  // empty: the default

// No choice and a chosen empty function differ: the first follows the game's options, the second
// means the internet, even in a headless game.
StandIn currentStandIn() {
  if (chosen) return *chosen;
  return Game::current()->options().headless ? StandIn(localServer) : StandIn();
}

std::string asciiLower(std::string text) {
  // std::tolower is undefined for negative values, hence the cast.
  for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
  return text;
}

Answer ask(const Request& request) {
  const std::size_t server = request.address.find("://");
  if (server == request.address.npos) return {Outcome::ConnectionError, "not an address", {}};
  // Starting at server + 3 skips the slashes of "://". Without a path, the result is npos: the
  // client takes the whole address and the request asks for "/".
  const std::size_t path = request.address.find('/', server + 3);
  httplib::Client client(request.address.substr(0, path));
  client.set_connection_timeout(request.seconds);
  client.set_read_timeout(request.seconds);
  client.set_write_timeout(request.seconds);
  client.set_follow_location(true);
  const httplib::Result result =
      client.Head(path == request.address.npos ? "/" : request.address.substr(path),
                  httplib::Headers(request.headers.begin(), request.headers.end()));
  if (!result) return {Outcome::ConnectionError, httplib::to_string(result.error()), {}};
  Answer answer;
  for (const auto& [name, value] : result->headers) answer.headers[asciiLower(name)] = value;
  // An error status still counts as an answer, so the headers read above are kept beside the
  // error.
  if (result->status >= 400) {
    answer.outcome = Outcome::ProtocolError;
    answer.error = "HTTP " + std::to_string(result->status);
  }
  return answer;
}

void askInternet(const std::shared_ptr<Question>& question) {
  // The thread holds its own share of the question, so it can finish writing after forgetNet has
  // emptied the list.
  std::thread([question] {
    ignoreClosedConnections();
    // An exception that left the thread would end the whole program.
    try {
      question->answer = ask(question->request);
    } catch (const std::exception& e) {
      question->answer = {Outcome::DataProcessingError, e.what(), {}};
    }
    // Set last: once deliverAnswers sees the flag, the answer is complete and no longer written
    // to.
    question->answered = true;
  }).detach();
}

}  // namespace

void head(const Request& request, std::function<void(const Answer&)> done) {
  const auto question = std::make_shared<Question>();
  question->request = request;
  waiting.push_back({question, std::move(done)});
  const StandIn local = currentStandIn();
  if (!local) return askInternet(question);
  question->answer = local(request).value_or(Answer{Outcome::ConnectionError, "no connection", {}});
  question->answered = true;
}

void ignoreClosedConnections() {
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

bool isReachable() {
  if (const StandIn local = currentStandIn()) return local({}).has_value();
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return true;  // unknown, so let requests try
  bool found = false;
  // One running interface with an IPv4 or IPv6 address is enough, apart from loopback. Entries
  // without an address have a null ifa_addr, which must be tested before its family.
  for (const ifaddrs* one = all; one; one = one->ifa_next)
    found |= one->ifa_addr && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK) &&
             (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
  freeifaddrs(all);
  return found;
}

std::optional<Answer> localServer(const Request&) {
  return Answer{Outcome::Success, "", {{"date", Date::utc().toHttp()}}};
}

void useStandIn(StandIn answers) { chosen = std::move(answers); }

}  // namespace web

void steps::deliverAnswers() {
  // Answered requests leave the list before any callback runs, because a callback may call head,
  // which adds to the same list.
  std::vector<web::Waiting> answered;
  std::erase_if(web::waiting, [&](const web::Waiting& one) {
    if (!one.question->answered) return false;
    answered.push_back(one);
    return true;
  });
  for (const web::Waiting& one : answered)
    guarded("answer of a web server", nullptr, [&] { one.done(one.question->answer); });
}

void steps::forgetNet() {
  web::waiting.clear();
  web::chosen.reset();
}

}  // namespace engine
