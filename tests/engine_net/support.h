#pragma once

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/net/entity.h"
#include "engine/net/event.h"
#include "engine/net/link.h"
#include "engine/net/listener.h"
#include "engine/net/server.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

namespace net = engine::net;

class CrateState : public net::State {
 public:
  net::Transform place{
      *this, "place", {{-64, 64, 0.05f}, {-64, 64, 0.05f}, {}}, {.snap = 1, .returns = true}};
  net::Text label{*this, "label"};
  net::Array<net::Text> contents{*this, "contents", 40};
  net::Trigger opened{*this, "opened"};
  net::Float wobble{*this, "wobble", {0, 3.1f, 0.1f}, {.animated = true}};
  net::Trigger hop{*this, "hop", {.animated = true}};
};

class Knock : public net::EventOf<Knock> {
 public:
  using EventOf::EventOf;
  net::Int times{*this, "times", {0, 9}};
  net::EntityLink with{*this, "with"};
};

// A crate with a shared state. Counts the events that it receives.
class Crate : public net::EntityListener, public net::Hears<Knock> {
 public:
  static inline int all, opened, knocks;
  static inline std::size_t found;  // number of letters in its contents when it was opened
  static inline std::string told;

  engine::Ref<engine::Animator> animator;
  int hops = 0;  // number of triggers set in the animator

  CrateState& state() const { return entity()->state<CrateState>(); }
  void Attached() override;
  void OnEvent(Knock& event) override;
};

std::string valueIn(const std::string& json, const std::string& name);
// Connects without a game, so that tests can break the rules. Needs an answer with a ticket.
net::Link linkBy(const net::server::Answer& answer, const std::string& forHost = "");

// Accepts everybody.
class OpenDoor : public net::GlobalListener {
 public:
  int rooms = 0, lists = 0, failures = 0, refusals = 0, guests = 0, closedDoors = 0;

  void SessionCreatedOrUpdated(const net::Session&) override { ++rooms; }
  void SessionListUpdated(const std::vector<net::Session>&) override { ++lists; }
  void NetworkStartFailed(const std::string&) override { ++failures; }
  void SessionCreationFailed() override { ++refusals; }
  void ConnectRequest(int request, const std::shared_ptr<net::Token>&) override {
    net::accept(request);
  }
  void Connected(int) override { ++guests; }
  void ConnectRefused(const std::shared_ptr<net::Token>&) override { ++closedDoors; }
};

// A folder with the scene "cave" and the templates "crate", "stone" (without a state) and "riddle"
// (with an unknown state).
struct Content {
  std::string path;

  Content();
  ~Content();
};

// A game with a server inside. Tests can start another one.
class Online : public testing::Test {
 protected:
  Content content;
  engine::Game game{{.content = content.path, .headless = true}};
  OpenDoor& door = engine::createObject("door")->add<OpenDoor>();

  bool until(const std::function<bool()>& happened);  // false: timed out
  net::server::Answer ask(const std::string& path, const std::string& json);
};
