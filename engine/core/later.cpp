/*
 * Keeps delayed calls in two sorted queues, one for game time and one for real time, until
 * runDue() finds them due. cancel() and isWaiting() search both by owner and key, so calls that
 * share a key are cancelled together.
 */
#include "engine/core/later.h"

#include <map>

#include "engine/core/clock.h"
#include "engine/core/time.h"

namespace engine::delayed {

namespace {

struct Call {
  Ref<Object> owner;
  std::string key;
  std::function<void()> function;
};
// By due time, then in the order in which they were added.
using Queue = std::map<std::pair<double, std::uint64_t>, Call>;
Queue game, real;
std::uint64_t made;

void runDue(Queue& queue, double now) {
  // A function that adds itself again without delay thus runs once per frame instead of forever.
  std::uint64_t newest = made;  // calls added from here on wait for the next frame
  for (auto c = queue.begin(); c != queue.end() && c->first.first <= now + roundingError;) {
    if (c->first.second > newest) {
      ++c;
      continue;
    }
    // Taken out before it runs, because the function may add or cancel calls and so invalidate
    // `c`. For the same reason the search then starts over.
    Call call = std::move(c->second);
    queue.erase(c);
    if (Object* owner = call.owner.get()) guarded("delayed call", owner, call.function);
    c = queue.begin();
  }
}

bool matches(const Call& call, const Object& owner, std::string_view key) {
  return call.owner == &owner && call.key == key;
}

}  // namespace

void add(const Ref<Object>& owner, std::string key, double seconds, std::function<void()> function,
         Clock clock) {
  // The counter makes each key unique, so calls due at the same time do not displace each other. A
  // negative delay counts as 0.
  bool isGame = clock == Clock::Game;
  double now = isGame ? time::now() : clockState.unscaledNow;
  (isGame ? game : real)
      .try_emplace({now + std::max(seconds, 0.), ++made},
                   Call{owner, std::move(key), std::move(function)});
}

void cancel(const Object& owner, std::string_view key) {
  for (Queue* queue : {&game, &real})
    std::erase_if(*queue, [&](const auto& c) { return matches(c.second, owner, key); });
}

bool isWaiting(const Object& owner, std::string_view key) {
  for (const Queue* queue : {&game, &real})
    for (const auto& [due, call] : *queue)
      if (matches(call, owner, key)) return true;
  return false;
}

void runDue() {
  if (clockState.scale != 0) runDue(game, clockState.now);
  runDue(real, clockState.unscaledNow);
}

void forgetAll() {
  game.clear();
  real.clear();
}

}  // namespace engine::delayed
