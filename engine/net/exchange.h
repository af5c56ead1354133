#pragma once

#include "engine/net/entity.h"
#include "engine/net/event.h"

namespace engine::net {

constexpr float stepSeconds = 1 / 30.f;  // seconds of real time between two updates of the states

// Sends and receives entities, events and scene changes. Internal to this folder.
struct Exchange {
  static void begin(int ownNumber);      // starts sharing
  static void end();                     // removes copies, but keeps own objects
  static void playerJoined(int number);  // sends a new game everything it needs
  static void playerLeft(int number);    // removes what that game owned

  static void receive(int from, std::string message);  // keeps it for deliver()
  static void deliver();                  // handles what has arrived, unless a scene is loading
  static void beginFrame(float seconds);  // calls deliver(), and moves the copies
  static void endFrame(float seconds);    // sends the changes

  static int ownerOf(EntityId id);
  static bool attach(Entity& entity);
  static void detach(Entity& entity);  // when its object is destroyed
  static void send(const Event& event);
  static void loadScene(const std::string& name);

 private:
  static void attach(Entity& entity, EntityId id, std::unique_ptr<State> state);
  static void markDetached(Entity& entity);
  static void sendNewEntities();
  static Packet creationMessage(Entity& entity);
  static void update(Entity& entity);

  static void handle(int from, const std::string& message);
  static void create(int from, Packet& packet);         // a new object
  static void receiveUpdate(int from, Packet& packet);  // changed states
  static void receiveEvent(int from, Packet& packet);   // an event
  static bool isSceneReady();
};

}  // namespace engine::net
