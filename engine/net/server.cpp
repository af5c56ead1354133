#include "engine/net/server.h"

#include <httplib.h>
#include <openssl/ssl.h>

#include <condition_variable>

#include "engine/core/event.h"
#include "engine/net/ping.h"
#include "engine/platform/web.h"
#include "engine/scene/game.h"
#include "services/identity.h"
#include "services/server.h"

namespace engine::net::server {

namespace {

struct Question {
  std::string path, json;
  std::function<void(const Answer&)> done;  // only called by the game's thread
  Answer answer;
};

// Sends the requests one by one, in its own thread, which can outlive the game while it is waiting.
struct Asker {
  std::string invitation;  // empty: runs its own server
  std::string database;    // of its own server
  int patience = 5;        // timeout in seconds

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::unique_ptr<Question>> asked, answered;
  bool ends = false, hasEnded = false;

  void run();
  Answer ask(const Question& question);

  std::unique_ptr<services::Server> own;
};

std::shared_ptr<Asker> asker;
std::string chosen;
std::string lastAddress;
Clerk standIn;

// Only accepts the server with the fingerprint in the player's invitation.
int checkFingerprint(X509_STORE_CTX* shown, void* wanted) {
  return services::fingerprintOf(X509_STORE_CTX_get0_cert(shown)) ==
         *static_cast<std::string*>(wanted);
}

}  // namespace

Answer Asker::ask(const Question& question) {
  if (invitation.empty() && !own)
    own = std::make_unique<services::Server>(services::ServerOptions{database, 0, true});
  services::Invitation server(own ? own->invitation() : invitation);
  const std::string address = addressOf(server.host);
  if (address.empty()) return {};
  httplib::SSLClient client(address, server.port);
  client.enable_server_certificate_verification(false);  // checked by fingerprint instead
  SSL_CTX_set_verify(client.ssl_context(), SSL_VERIFY_PEER, nullptr);
  SSL_CTX_set_cert_verify_callback(client.ssl_context(), checkFingerprint, &server.fingerprint);
  client.set_connection_timeout(patience);
  client.set_read_timeout(patience);
  client.set_write_timeout(patience);
  const httplib::Result result = client.Post(question.path, question.json, "application/json");
  if (!result) return {};
  const std::string relay = result->get_header_value(services::relayHeader);
  return {result->status, result->body, relay.empty() ? address : relay};
}

void Asker::run() {
  web::ignoreClosedConnections();
  std::unique_lock lock(mutex);
  while (true) {
    changed.wait(lock, [&] { return ends || !asked.empty(); });
    if (ends) break;
    std::unique_ptr<Question> question = std::move(asked.front());
    asked.pop_front();
    lock.unlock();
    try {
      question->answer = ask(*question);
    } catch (const std::exception&) {
      question->answer = {};  // as if the server were down
    }
    lock.lock();
    answered.push_back(std::move(question));
  }
  lock.unlock();
  own.reset();
  lock.lock();
  hasEnded = true;
  changed.notify_all();
}

void use(const std::string& invitation) {
  if (!invitation.empty()) services::Invitation{invitation};  // throws if invalid
  forget();
  chosen = invitation;
}

bool isOwn() { return chosen.empty(); }

void ask(std::string path, std::string json, std::function<void(const Answer&)> done) {
  if (standIn) return standIn(std::move(path), std::move(json), std::move(done));
  if (!asker) {
    asker = std::make_shared<Asker>();
    asker->invitation = chosen;
    const std::string& data = Game::current()->options().data;
    if (!data.empty()) asker->database = data + "/server.db";
    // Nobody is waiting in front of a headless game, and its machine may be running many at once.
    if (Game::current()->options().headless) asker->patience = 120;
    std::thread([mine = asker] { mine->run(); }).detach();
  }
  std::lock_guard lock(asker->mutex);
  asker->asked.push_back(
      std::make_unique<Question>(Question{std::move(path), std::move(json), std::move(done), {}}));
  asker->changed.notify_all();
}

void deliver() {
  if (!asker) return;
  std::deque<std::unique_ptr<Question>> answered;
  {
    std::lock_guard lock(asker->mutex);
    answered.swap(asker->answered);
  }
  for (const auto& question : answered) {
    if (!question->answer.host.empty()) lastAddress = question->answer.host;
    guarded("answer of the server", nullptr, [&] { question->done(question->answer); });
  }
}

void answerLocallyWith(Clerk clerk) { standIn = std::move(clerk); }

std::string address() { return lastAddress; }

void forget() {
  chosen.clear();
  lastAddress.clear();
  standIn = nullptr;
  if (!asker) return;
  const std::shared_ptr<Asker> old = std::exchange(asker, nullptr);
  std::unique_lock lock(old->mutex);
  old->ends = true;
  old->changed.notify_all();
  // An idle thread ends at once. One that is waiting for a server is left behind.
  old->changed.wait_for(lock, std::chrono::milliseconds(200), [&] { return old->hasEnded; });
  old->asked.clear();
  old->answered.clear();
}

}  // namespace engine::net::server
