#pragma once

#include <functional>
#include <optional>
#include <string>

#include "tests/visitor.h"

class Partner;

// One of a party (party.h) who has an account and stands before the world map. From there on he
// does everything by input events.
class Friend {
 public:
  static constexpr const char* names[] = {"Adalbert", "Berengaria", "Cunibert", "Dietlinde"};

  Friend(Partner& partner, const std::string& name, int hero, Visitor::With device);
  Friend(Partner& partner, const std::string& name, Visitor::With device);  // comes there himself

  void until(const std::string& what, const std::function<bool()>& happened, double patience = 60);
  void meet(const char* where);
  void pause();

  void use(const std::string& control);
  void press(const std::string& button);
  void write(const std::string& field, const std::string& text);
  void say(const std::string& text);   // in the chat
  void hear(const std::string& text);  // until it stands there

  void enterLobby();
  void openRoom(int places);
  void join();  // the first room that is listed
  void getReady();
  void startRun();  // as the host, once all are ready

 private:
  Partner& partner_;
  std::string name_;
  Visitor::With device_;
  std::optional<Visitor> visitor_;
};

// All of them meet in the first one's room, and he starts the run. Ends on its first floor.
void goDownFromTheMap(Partner& partner, Friend& me, int count);
