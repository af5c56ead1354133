#pragma once

#include <functional>
#include <optional>
#include <string>

#include "tests/visitor.h"

class Partner;

// A player of a party (party.h) who has an account and starts at the world map. From there on,
// everything is done by input events.
class Friend {
 public:
  static constexpr const char* names[] = {"Adalbert", "Berengaria", "Cunibert", "Dietlinde"};

  Friend(Partner& partner, const std::string& name, int hero, Visitor::With device);
  // Must get to the world map first.
  Friend(Partner& partner, const std::string& name, Visitor::With device);

  void until(const std::string& what, const std::function<bool()>& happened, double patience = 60);
  void meet(const char* where);
  void pause();

  void use(const std::string& control);
  void press(const std::string& button);
  void write(const std::string& field, const std::string& text);
  void say(const std::string& text);   // in the chat
  void hear(const std::string& text);  // waits until this text is in the chat

  void enterLobby();
  void openRoom(int places);
  void join();  // enters the first room in the list
  void getReady();
  void startRun();  // as the host, once all are ready

 private:
  Partner& partner_;
  std::string name_;
  Visitor::With device_;
  std::optional<Visitor> visitor_;
};

// All players meet in the first player's room and start a run. Returns on its first floor.
void goDownFromTheMap(Partner& partner, Friend& me, int count);
