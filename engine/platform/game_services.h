#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/types/values.h"

// Services of the platform for a player who is signed in there: saved games, achievements and high
// scores. Every request gets exactly one answer, in a later frame.
namespace engine::services {

// None: signing in and all requests fail. Local: files in the data folder replace the services.
enum class Provider { None, Local };
void provider(Provider provider);  // every game starts with None
Provider provider();

void activate();  // required before signing in
void signIn(std::function<void(bool success)> done);
bool isSigningIn();
bool isSignedIn();
// Requests a code by which our own server could ask the platform who the player is.
void requestServerCode(std::function<void(const std::string& code)> done);

ENUM(Status, Success, AuthenticationError, InternalError)

struct SavedGame {
  std::string name;
};
using Opened = std::function<void(Status, const SavedGame&)>;

// Chooses a version if two devices have written the same saved game.
enum class Version { Stored, Unmerged };
using Resolver = std::function<Version(const std::string& stored, const std::string& unmerged)>;

// Without a resolver, the version with more play time is kept or, if equal, the stored one.
void open(const std::string& name, Opened done, Resolver resolver = {});
// The result is empty if nothing was ever saved.
void read(const SavedGame& game, std::function<void(Status, std::optional<std::string>)> done);
void commit(const SavedGame& game, std::string bytes, std::function<void(Status)> done);

void unlockAchievement(const std::string& id, std::function<void(bool success)> done);
// Each list keeps the player's best score.
void reportScore(const std::string& list, int score, std::function<void(bool success)> done);
// Open the platform's own pages. The local provider has none.
void showScores(const std::string& list = {});  // empty: all lists
void showAchievements();

}  // namespace engine::services
