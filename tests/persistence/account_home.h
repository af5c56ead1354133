#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>

#include "engine/scene/game.h"
#include "game/persistence/backend_login.h"
#include "services/database.h"
#include "services/server.h"
#include "tests/scratch.h"

// The server of all players of a test, and a folder for each of their devices.
struct World {
  const std::string folder = newScratchFolder();
  services::Server server{{.database = folder + "/server.db", .port = 0, .onlyThisMachine = true}};
  services::Database books{folder + "/server.db"};  // as its operator sees them

  ~World() { std::filesystem::remove_all(folder); }

  std::string device(const std::string& name) const { return folder + "/" + name; }
  // For the only account.
  void grant(const std::string& items, int revision);
  std::string stored(const std::string& kind, const std::string& name);
};

// A device from the start of the game to its end. It begins in the fortress.
struct Home {
  engine::Game game;

  Home(World& world, const std::string& device);
  ~Home();

  static BackendLogin& account() { return *BackendLogin::Instance; }
  // Lets the game run until then; fails when it does not come.
  void wait(const char* what, const std::function<bool()>& happened);
  // Both end in the fortress again.
  void signIn(const std::string& name);
  void join(const std::string& name);  // as a new player
  void signOut();
  void enter(const std::string& name);  // asks the server, wherever he is

 private:
  void arrive(const std::function<void()>& signIn);
};
