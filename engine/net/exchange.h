#pragma once

#include "engine/net/entity.h"
#include "engine/net/event.h"

namespace engine::net {

constexpr float stepSeconds = 1 / 30.f;  // of real time, between two updates of the states

// How entities, events and scenes travel between the programs of a session. For this folder.
struct Exchange {
  static void begin(int ownNumber);  // from now on things can be shared
  static void end();                 // copies go, own objects stay
  static void welcome(int number);   // another program, which knows nothing yet
  static void farewell(int number);  // what it owned goes with it

  static void receive(int from, std::string message);
  static void deliver();                   // what has arrived, unless a scene is being loaded
  static void frameBegins(float seconds);  // the same, and copies move
  static void frameEnds(float seconds);    // tells what has changed

  static int ownerOf(EntityId id);
  static bool attach(Entity& entity);
  static void detach(Entity& entity);  // its object ends
  static void send(const Event& event);
  static void loadScene(const std::string& name);

 private:
  static void attach(Entity& entity, EntityId id, std::unique_ptr<State> state);
  static void loosen(Entity& entity);
  static void announce();
  static Packet introduction(Entity& entity);
  static void update(Entity& entity);

  static void handle(int from, const std::string& message);
  static void create(int from, Packet& packet);
  static void follow(int from, Packet& packet);
  static void hear(int from, Packet& packet);
  static bool sceneIsReady();
};

}  // namespace engine::net
