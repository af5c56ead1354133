#include "tests/party.h"

#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <thread>

#include "engine/net/session_state.h"
#include "tests/homes.h"

namespace {

// Messages between the partners and the process that counts frames. `Says` has a place and a text.
enum News : char { Frame = 'f', Says = 's', Gone = 'g', Fails = 'x', KillsServer = 'k' };

struct Message {
  int from;
  char what;
  std::string where, text;

  std::string packed() const { return std::string{char(from), what} + where + '\0' + text; }
  static Message unpack(const std::string& bytes) {
    const auto end = bytes.find('\0', 2);
    return {bytes[0], bytes[1], bytes.substr(2, end - 2), bytes.substr(end + 1)};
  }
};

void send(int line, const Message& message) {
  const std::string bytes = message.packed();
  // Sending to a partner that has left fails, which is fine.
  if (::send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL) < 0 && errno == EMSGSIZE)
    throw std::length_error("too much is said at once");
}

// Returns `Gone` if the partner's process has ended.
Message receive(int line, int from) {
  static std::array<char, 1 << 18> bytes;  // static, because this runs for each partner and frame
  const ssize_t length = recv(line, bytes.data(), bytes.size(), 0);
  if (length <= 0) return {from, Gone, "", ""};
  return Message::unpack({bytes.data(), std::size_t(length)});
}

// Starts the next frame when all remaining partners have finished the last one.
void countFrames(std::map<int, int> lines, const std::function<void()>& killServer) {
  while (!lines.empty()) {
    std::vector<Message> news;
    for (const auto& [partner, line] : std::map(lines)) {
      Message message;
      do {
        message = receive(line, partner);
        if (message.what == KillsServer) killServer();
        if (message.what != Frame) news.push_back(message);
      } while (message.what == Says || message.what == KillsServer);
      if (message.what == Frame) continue;
      close(line);
      lines.erase(partner);
    }
    for (const auto& [partner, line] : lines) {
      for (const Message& message : news) send(line, message);
      send(line, {partner, Frame, "", ""});
    }
  }
}

}  // namespace

void Partner::tell(char what, const std::string& where, const std::string& text) {
  send(line_, {number, what, where, text});
}

void Partner::frame() {
  const auto begun = std::chrono::steady_clock::now();
  game_.frame();
  if (afterFrame) afterFrame();
  endFrame(begun);
}

void Partner::stall(double seconds) {
  for (int frames = int(seconds / game_.options().frameSeconds + 0.5); frames > 0; --frames)
    endFrame(std::chrono::steady_clock::now(), true);
}

void Partner::stallUntil(int partner, const std::string& where) {
  while (!isGone(partner) && !said_[where].contains(partner)) stall(game_.options().frameSeconds);
}

void Partner::stallUntil(const std::string& where) {
  tell(Says, where);
  while (!haveAllSaid(where)) endFrame(std::chrono::steady_clock::now(), true);
  said_.erase(where);
}

// On a busy machine, the server may run late, which would look like a slow network. So the game
// waits for its receipts, but only once if the server is gone.
void Partner::waitForServer() {
  constexpr int mostAhead = 4;  // frames
  constexpr std::chrono::seconds patience(1);
  engine::net::Link* link = isNear_ ? engine::net::link() : nullptr;
  if (!link) return void(asked_ = 0);
  if (asked_ == 0) link->askForReceipt();
  const bool isLate = ++asked_ == mostAhead;
  for (const auto begun = std::chrono::steady_clock::now(); !link->hasReceipt();) {
    if (!isLate || std::chrono::steady_clock::now() > begun + patience) return;
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  asked_ = 0;
}

void Partner::endFrame(std::chrono::steady_clock::time_point begun, bool hangs) {
  std::this_thread::sleep_until(begun + std::chrono::duration<double, std::milli>(pause));
  if (!hangs) waitForServer();  // a hanging game must not answer
  tell(Frame);
  for (Message message; (message = receive(line_, number)).what != Frame;) {
    if (message.what == Says) said_[message.where][message.from] = message.text;
    if (message.what == Gone) gone_.insert(message.from);
    if (message.what == Fails) throw std::runtime_error("did not go on without the one who failed");
  }
}

void Partner::run(double seconds) {
  for (int frames = int(seconds / game_.options().frameSeconds + 0.5); frames > 0; --frames)
    frame();
}

void Partner::until(const std::string& what, const std::function<bool()>& happened,
                    double patience) {
  for (double waited = 0; !happened(); waited += game_.options().frameSeconds) {
    if (waited > patience) throw std::runtime_error("never: " + what);
    frame();
  }
}

bool Partner::haveAllSaid(const std::string& where) {
  for (int other = 0; other < count_; ++other)
    if (!isGone(other) && !said_[where].contains(other)) return false;
  return true;
}

std::map<int, std::string> Partner::exchange(const std::string& where, const std::string& text,
                                             double patience) {
  tell(Says, where, text);
  until(
      "all meet: " + where, [&] { return haveAllSaid(where); }, patience);
  return std::exchange(said_[where], {});
}

void Partner::meet(const std::string& where, const std::string& text) {
  for (const auto& [other, said] : exchange(where, text))
    if (said != text)
      throw std::runtime_error(where + ": he says \"" + text + "\", and player " +
                               std::to_string(other + 1) + " \"" + said + "\"");
}

void Partner::die() {
  raise(SIGKILL);
  std::abort();
}

void Partner::killServer() { tell(KillsServer); }

std::string playInStep(const engine::GameOptions& options,
                       const std::vector<std::function<void(Partner&)>>& parts,
                       const Distance& distance) {
  const int count = int(parts.size());
  std::map<int, int> lines;  // this process's ends
  std::vector<int> ends;     // the partners' ends
  for (int i = 0; i < count; ++i) {
    int both[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, both) != 0) std::abort();
    lines[i] = both[0];
    ends.push_back(both[1]);
  }
  std::vector<std::function<void(engine::Game&)>> games;
  for (int i = 0; i < count; ++i)
    games.push_back([&, i](engine::Game& game) {
      for (int other = 0; other < count; ++other) {
        close(lines[other]);
        if (other != i) close(ends[std::size_t(other)]);
      }
      game.draws = false;
      Partner partner(game, i, count, ends[std::size_t(i)], distance.delay == 0);
      Partner::present = &partner;
      try {
        parts[std::size_t(i)](partner);
      } catch (const std::exception&) {
        partner.tell(Fails);
        throw;
      }
      close(ends[std::size_t(i)]);
    });
  return playAtHomes(options, games, distance, [&](const std::function<void()>& killServer) {
    for (const int end : ends) close(end);
    countFrames(lines, killServer);
  });
}
