#pragma once

#include "engine/core/component.h"
#include "engine/net/session.h"

namespace engine::net {

// Gets news of the session, and events without an entity (event.h), while it is active and enabled.
class GlobalListener : public Component {
 public:
  // Starting and stopping
  virtual void NetworkStartBegin() {}
  virtual void NetworkStartDone() {}
  virtual void NetworkStartFailed(const std::string& /*reason*/) {}
  // Messages sent in this callback are still delivered. Functions passed to `whenDone` are called
  // after the shutdown, unless this listener is destroyed first.
  using WhenDone = std::function<void(std::function<void()>)>;
  virtual void NetworkShutdownBegin(const WhenDone& /*whenDone*/, const std::string& /*reason*/) {}

  // Sessions
  virtual void SessionListUpdated(const std::vector<Session>&) {}  // only after changes
  // Called at the host when its session has been opened or changed, and at guests when its token
  // has changed.
  virtual void SessionCreatedOrUpdated(const Session&) {}
  virtual void SessionCreationFailed() {}
  virtual void SessionConnected(const Session&) {}      // joined
  virtual void SessionConnectFailed(const Session&) {}  // it no longer exists

  // Connections, by number of the other game
  virtual void ConnectRequest(int /*request*/, const std::shared_ptr<Token>&) {}  // at the host
  virtual void ConnectRefused(const std::shared_ptr<Token>&) {}  // full, or refused by the host
  virtual void ConnectFailed() {}                                // the relay cannot be reached
  virtual void Connected(int /*connection*/) {}
  virtual void Disconnected(int /*connection*/) {}

  // After the host has called loadScene.
  virtual void SceneLoadLocalDone(const std::string& /*scene*/) {}
  virtual void SceneLoadRemoteDone(int /*connection*/) {}  // at the host
};

}  // namespace engine::net
