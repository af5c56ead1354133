#include "services/callers.h"

#include <httplib.h>
#include <netdb.h>
#include <openssl/ssl.h>

#include <condition_variable>
#include <deque>

namespace services {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::size_t mostWaiting = 300;
constexpr int mostOfOneCaller = 32;                 // at a time: enough for a whole class
constexpr std::chrono::milliseconds ownTime(1000);  // guaranteed to every caller

struct Call {
  int socket = -1;  // a duplicate: the original may be closed and its number reused
  Clock::time_point begun;
  bool isUnwanted = false;
  Caller caller = 0;  // set together with `socket`

  void hangUp() const { shutdown(socket, SHUT_RDWR); }  // ends the thread's wait for data
};

Caller callerBehind(int socket) {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  char text[NI_MAXHOST] = "";
  const auto* place = reinterpret_cast<sockaddr*>(&address);
  if (getpeername(socket, reinterpret_cast<sockaddr*>(&address), &length) == 0)
    getnameinfo(place, length, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  return callerAt(text);
}

class Callers : public httplib::TaskQueue {
 public:
  Callers(std::size_t threads, Limits* limits) : listeners_(threads), limits_(limits) {
    while (threads-- > 0) threads_.emplace_back([this] { answer(); });
    threads_.emplace_back([this] { watch(); });
  }

  // OpenSSL's callback: only now is it known which socket the call uses.
  static void begin(const SSL* ssl, int what, int) {
    if (!(what & SSL_CB_HANDSHAKE_START) || !current_ || current_->socket >= 0) return;
    std::lock_guard lock(mutex_);
    current_->socket = dup(SSL_get_fd(ssl));
    current_->caller = callerBehind(current_->socket);
    if (current_->isUnwanted || queue_->refuse(current_->caller)) current_->hangUp();
  }

  static Caller current() { return current_->caller; }

  void enqueue(std::function<void()> call) override {
    std::unique_lock lock(mutex_);
    waiting_.push_back(std::move(call));
    called_.notify_one();
    isBusy_.notify_one();
    if (waiting_.size() <= mostWaiting) return;
    const std::function<void()> longest = std::move(waiting_.front());
    waiting_.pop_front();
    listen(lock, longest, {.isUnwanted = true});
  }

  void shutdown() override {
    {
      std::lock_guard lock(mutex_);
      ends_ = true;
      for (Call* call : calls_) {
        call->isUnwanted = true;
        call->hangUp();
      }
    }
    called_.notify_all();
    isBusy_.notify_one();
    for (std::thread& thread : threads_) thread.join();
  }

 private:
  bool refuse(Caller caller) const {
    const auto isHis = [caller](const Call* call) { return call->caller == caller; };
    return limits_ &&
           (std::ranges::count_if(calls_, isHis) > mostOfOneCaller || !limits_->allow(caller, ""));
  }

  // Answers the newest caller first, because those who have waited for long may have given up.
  void answer() {
    std::unique_lock lock(mutex_);
    while (true) {
      called_.wait(lock, [&] { return ends_ || !waiting_.empty(); });
      if (waiting_.empty()) return;
      const std::function<void()> call = std::move(waiting_.back());
      waiting_.pop_back();
      listen(lock, call, {.isUnwanted = ends_});
    }
  }

  void listen(std::unique_lock<std::mutex>& lock, const std::function<void()>& listen, Call call) {
    call.begun = Clock::now();
    calls_.insert(&call);
    current_ = &call;
    queue_ = this;
    lock.unlock();
    listen();
    lock.lock();
    current_ = nullptr;
    calls_.erase(&call);
    if (call.socket >= 0) close(call.socket);
  }

  void watch() {
    std::unique_lock lock(mutex_);
    while (true) {
      isBusy_.wait(lock, [&] { return ends_ || !waiting_.empty(); });
      if (isBusy_.wait_for(lock, ownTime / 10, [&] { return ends_; })) return;
      if (waiting_.empty() || calls_.size() < listeners_) continue;
      for (const Call* call : calls_)
        if (Clock::now() - call->begun > ownTime) call->hangUp();
    }
  }

  static inline thread_local Call* current_ = nullptr;
  static inline thread_local const Callers* queue_ = nullptr;
  static inline std::mutex mutex_;
  std::condition_variable called_, isBusy_;
  std::deque<std::function<void()>> waiting_;
  std::set<Call*> calls_;
  bool ends_ = false;
  const std::size_t listeners_;
  Limits* const limits_;
  std::vector<std::thread> threads_;
};

}  // namespace

void answerWithThreads(std::size_t threads, httplib::SSLServer& web, Limits* limits) {
  SSL_CTX_set_info_callback(web.ssl_context(), Callers::begin);
  web.new_task_queue = [=] { return new Callers(threads, limits); };
}

Caller currentCaller() { return Callers::current(); }

}  // namespace services
