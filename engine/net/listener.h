#pragma once

#include "engine/core/component.h"
#include "engine/net/session.h"

namespace engine::net {

// Hears of the session, and of the events that belong to no entity (event.h), while it is active
// and enabled.
class GlobalListener : public Component {
 public:
  // Starting and stopping
  virtual void NetworkStartBegin() {}
  virtual void NetworkStartDone() {}
  virtual void NetworkStartFailed(const std::string& /*reason*/) {}
  // What is sent in here still goes out. Functions given to `whenDone` run when all is over,
  // unless this listener is gone by then.
  using WhenDone = std::function<void(std::function<void()>)>;
  virtual void NetworkShutdownBegin(const WhenDone& /*whenDone*/, const std::string& /*reason*/) {}

  // Sessions
  virtual void SessionListUpdated(const std::vector<Session>&) {}  // only when it has changed
  // The host's own; for its guests, when its token has changed.
  virtual void SessionCreatedOrUpdated(const Session&) {}
  virtual void SessionCreationFailed() {}
  virtual void SessionConnected(const Session&) {}      // joined
  virtual void SessionConnectFailed(const Session&) {}  // it is gone

  // Connections, by the other program's number
  virtual void ConnectRequest(int /*request*/, const std::shared_ptr<Token>&) {}  // at the host
  virtual void ConnectRefused(const std::shared_ptr<Token>&) {}  // full, or not let in
  virtual void ConnectFailed() {}                                // no way to the relay
  virtual void Connected(int /*connection*/) {}
  virtual void Disconnected(int /*connection*/) {}

  // The host has called loadScene.
  virtual void SceneLoadLocalDone(const std::string& /*scene*/) {}
  virtual void SceneLoadRemoteDone(int /*connection*/) {}  // at the host
};

}  // namespace engine::net
