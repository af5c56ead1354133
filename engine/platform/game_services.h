#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/types/values.h"

// What a platform keeps for the player who is signed in to it: saved games by name, achievements
// and his best scores. Every request gets one answer, in a later frame.
namespace engine::services {

// None: nobody can sign in, and requests fail. Local: files in the data folder stand in for them.
enum class Provider { None, Local };
void provider(Provider provider);  // every game begins with none
Provider provider();

void activate();  // before that nobody can sign in
void signIn(std::function<void(bool success)> done);
bool isSigningIn();
bool isSignedIn();
// With it our own server could ask the platform who the player is.
void requestServerCode(std::function<void(const std::string& code)> done);

ENUM(Status, Success, AuthenticationError, InternalError)

struct SavedGame {
  std::string name;
};
using Opened = std::function<void(Status, const SavedGame&)>;

// Two devices have written the same saved game: which one stays?
enum class Version { Stored, Unmerged };
using Resolver = std::function<Version(const std::string& stored, const std::string& unmerged)>;

// Without a resolver the version that was played longer stays; of equal ones the stored one.
void open(const std::string& name, Opened done, Resolver resolver = {});
// No bytes: nothing was ever committed.
void read(const SavedGame& game, std::function<void(Status, std::optional<std::string>)> done);
void commit(const SavedGame& game, std::string bytes, std::function<void(Status)> done);

void unlockAchievement(const std::string& id, std::function<void(bool success)> done);
// A list keeps the player's best score.
void reportScore(const std::string& list, int score, std::function<void(bool success)> done);
// The platform's own views. The files that stand in for it have none.
void showScores(const std::string& list = {});  // none: all lists
void showAchievements();

}  // namespace engine::services
