/*
 * Queues each request that takes a callback as a closure in one shared state;
 * steps::answerServices runs them, so no callback runs inside the call that made the request. The
 * local provider keeps saved games, scores and achievements as files under "services/". Whether
 * the player is signed in is checked when the answer runs, not when the request is made, so a
 * sign-in queued first already counts for an open queued right behind it.
 */
#include "engine/platform/game_services.h"

#include <map>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/scene/frame_steps.h"
#include "engine/storage/files.h"

namespace engine {

namespace services {

namespace {

struct State {
  Provider provider = Provider::None;
  bool active = false, signedIn = false;
  int signIns = 0;  // requests still unanswered
  std::vector<std::function<void()>> answers;
} state;

std::string fileOf(const std::string& name) { return "services/" + name + ".save"; }

// Success needs both a sign-in and the local provider. Changing the provider does not clear
// signedIn, so requests after such a change end with InternalError.
Status connection() {
  if (!state.signedIn) return Status::AuthenticationError;
  return state.provider == Provider::Local ? Status::Success : Status::InternalError;
}

// Locally, the other device's version is a file beside the stored one. Play times are unknown.
bool settleConflict(const std::string& name, const Resolver& resolver) {
  const std::string file = fileOf(name), other = file + ".unmerged";
  const auto unmerged = files::read(other);
  if (!unmerged) return true;
  const bool takesOther =
      resolver && resolver(files::read(file).value_or(""), *unmerged) == Version::Unmerged;
  // The stored file is written before the other one is removed: if writing fails, the unmerged
  // version is still there and the next open asks the resolver again.
  return (!takesOther || files::write(file, *unmerged)) && files::remove(other);
}

}  // namespace

void provider(Provider provider) { state.provider = provider; }
Provider provider() { return state.provider; }

void activate() { state.active = true; }

void signIn(std::function<void(bool)> done) {
  ++state.signIns;
  state.answers.push_back([done = std::move(done)] {
    // Counted down before the callback runs, so isSigningIn is already false in there unless other
    // sign-ins are waiting.
    --state.signIns;
    if (state.active && state.provider == Provider::Local) state.signedIn = true;
    done(state.signedIn);
  });
}

bool isSigningIn() { return state.signIns > 0; }

bool isSignedIn() { return state.signedIn; }

void open(const std::string& name, Opened done, Resolver resolver) {
  state.answers.push_back([name, done = std::move(done), resolver = std::move(resolver)] {
    Status status = connection();
    if (status == Status::Success && !settleConflict(name, resolver))
      status = Status::InternalError;
    done(status, {name});
  });
}

void read(const SavedGame& game, std::function<void(Status, std::optional<std::string>)> done) {
  state.answers.push_back([file = fileOf(game.name), done = std::move(done)] {
    if (connection() != Status::Success) return done(connection(), {});
    auto bytes = files::read(file);
    // A missing file is a success without bytes; a file that exists but cannot be read must not
    // look like a player who never saved.
    const bool failed = !bytes && files::exists(file);
    done(failed ? Status::InternalError : Status::Success, std::move(bytes));
  });
}

void commit(const SavedGame& game, std::string bytes, std::function<void(Status)> done) {
  state.answers.push_back(
      [file = fileOf(game.name), bytes = std::move(bytes), done = std::move(done)] {
        if (connection() != Status::Success) return done(connection());
        done(files::write(file, bytes) ? Status::Success : Status::InternalError);
      });
}

void requestServerCode(std::function<void(const std::string&)> done) {
  state.answers.push_back([done = std::move(done)] { done(""); });  // there is no platform to ask
}

namespace {

using Lines = std::map<std::string, int>;

Lines linesIn(const std::string& file) {
  Lines lines;
  std::istringstream text(files::read(file).value_or(""));
  int number = 0;
  // Reads lines such as "12 some name": std::ws drops the space after the number, and the rest of
  // the line is the name, spaces included. Reading stops at the first line without a leading
  // number.
  for (std::string name; text >> number && std::getline(text >> std::ws, name);)
    lines[name] = number;
  return lines;
}

// Stores the number unless the name already has a higher one.
void note(const char* kind, const std::string& name, int number, std::function<void(bool)> done) {
  const std::string file = std::string("services/") + kind + ".txt";
  state.answers.push_back([=, done = std::move(done)] {
    if (connection() != Status::Success) return done(false);
    Lines lines = linesIn(file);
    // emplace leaves an existing entry alone, so the old number can be compared. With 50 stored,
    // 40 returns true without writing, while 60 replaces it and rewrites the whole file.
    const auto [line, isNew] = lines.emplace(name, number);
    if (!isNew && line->second >= number) return done(true);
    line->second = number;
    std::string text;
    for (const auto& [known, value] : lines) text += std::to_string(value) + " " + known + "\n";
    done(files::write(file, text));
  });
}

}  // namespace

void unlockAchievement(const std::string& id, std::function<void(bool)> done) {
  note("achievements", id, 1, std::move(done));
}

void reportScore(const std::string& list, int score, std::function<void(bool)> done) {
  note("scores", list, score, std::move(done));
}

void showScores(const std::string& list) { log::info("No platform shows the list " + list); }

void showAchievements() { log::info("No platform shows achievements"); }

}  // namespace services

void steps::answerServices() {
  // The list is swapped for an empty one first. Requests made by a callback land in the new list
  // and wait for the next call, instead of changing the vector that this loop walks through.
  for (const auto& answer : std::exchange(services::state.answers, {}))
    guarded("answer of the game services", nullptr, answer);
}

// Drops waiting requests without running their callbacks.
void steps::forgetServices() { services::state = {}; }

}  // namespace engine
