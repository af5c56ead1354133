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

// The server for all players of a test, and a folder for each device.
struct World {
  const std::string folder = newScratchFolder();
  services::Server server{{.database = folder + "/server.db", .port = 0, .onlyThisMachine = true}};
  services::Database books{folder + "/server.db"};  // the server's own data

  ~World() { std::filesystem::remove_all(folder); }

  std::string device(const std::string& name) const { return folder + "/" + name; }
  // Both are for the only account.
  void grant(const std::string& items, int revision);
  std::string stored(const std::string& kind, const std::string& name);
};

// One start of the game on a device, beginning in the fortress.
struct Home {
  engine::Game game;

  Home(World& world, const std::string& device);
  ~Home();

  static BackendLogin& account() { return *BackendLogin::Instance; }
  // Runs the game until this happens. Fails the test after too long a wait.
  void wait(const char* what, const std::function<bool()>& happened);
  // Both return when the fortress is open again.
  void signIn(const std::string& name);
  void join(const std::string& name);  // creates an account
  void signOut();
  void enter(const std::string& name);  // signs in, without waiting for the answer

 private:
  void arrive(const std::function<void()>& signIn);
};
