#pragma once

#include "engine/net/state.h"
#include "engine/scene/scene_object.h"

namespace engine::net {

// Lets the games of a session share its object, starting with spawn() (session.h) or attach(). The
// game that calls these owns the object: only its changes to the state are sent, and the other
// games have copies that follow. Attaching happens before the `started` callbacks of a new object.
class Entity : public Component {
 public:
  std::string stateClass;  // "CreatureState"; empty: no state
  std::string sharedName;  // template for the copies; empty: its own
  bool outlivesScenes = false;
  // Also destroys the owner's object, which otherwise becomes an ordinary one.
  bool endsWithSession = false;
  bool isGuestsToo = false;  // false: only the host can share it

  bool isAttached() const { return id_ != 0; }
  bool isOwner() const;  // false: not attached, or owned by another game
  int owner() const;     // number of the owner's game in the session
  EntityId id() const { return id_; }

  State& state() const;  // throws if not attached
  template <class S>
  S& state() const {
    return dynamic_cast<S&>(state());
  }

  void destroyed() override;

 private:
  friend struct Exchange;
  EntityId id_ = 0;
  int ownNumber_ = 0;  // this game's, when it was attached
  std::unique_ptr<State> state_;
  std::vector<Ref<class EntityListener>> listeners_;
};

// A component that belongs to the entity on its object or above, and is notified by it. It also
// gets the entity's events if it derives from Hears (event.h).
class EntityListener : public Component {
 public:
  Ref<Entity> entity() const;  // empty: there is none

  virtual void Attached() {}
  virtual void Detached() {}       // also at the end of a session, when the object may stay
  virtual void SimulateOwner() {}  // before each update is sent, in the owner's game
};

// Other games can only create templates that have an entity. Those listed here, by the last part of
// their paths, are sent as numbers, so all games need the same list.
void sharedTemplates(std::vector<std::string> names);
bool isSharedTemplate(const SceneObject& model);

// Shares an object that is already in the scene. Returns false if offline, or if it has no template
// from which others could create a copy.
bool attach(const Ref<SceneObject>& object);
Ref<Entity> find(EntityId id);  // empty: unknown or destroyed
// All attached entities, in the order in which this game got them.
std::vector<Ref<Entity>> entities();

}  // namespace engine::net
