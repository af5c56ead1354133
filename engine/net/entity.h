#pragma once

#include "engine/net/state.h"
#include "engine/scene/scene_object.h"

namespace engine::net {

// Makes its object one that all programs of a session share, once it is attached: by spawn() in
// session.h, or by attach(). The program that does so owns it: only there its state is written, and
// the others follow. Everywhere it is attached before the `started` callbacks of a new object.
class Entity : public Component {
 public:
  std::string stateClass;  // "CreatureState"; empty: there is none
  std::string sharedName;  // the template that others copy; empty: its own
  bool outlivesScenes = false;
  bool endsWithSession = false;  // its owner's object too, which else stays as an ordinary one
  bool isGuestsToo = false;      // false: the host alone can share it

  bool isAttached() const { return id_ != 0; }
  bool isOwner() const;  // false: not attached, or another program's
  int owner() const;     // that program's number in the session
  EntityId id() const { return id_; }

  State& state() const;  // throws without an attached entity
  template <class S>
  S& state() const {
    return dynamic_cast<S&>(state());
  }

  void destroyed() override;

 private:
  friend struct Exchange;
  EntityId id_ = 0;
  int ownNumber_ = 0;  // this program's, when it was attached
  std::unique_ptr<State> state_;
  std::vector<Ref<class EntityListener>> listeners_;
};

// A component that belongs to an entity on its object or on one above, and hears of it. All of an
// entity hear all its events, if they can (see event.h).
class EntityListener : public Component {
 public:
  Ref<Entity> entity() const;  // none: the object has none

  virtual void Attached() {}
  virtual void Detached() {}       // also when the session ends and the object stays
  virtual void SimulateOwner() {}  // before each step is sent, in the owner's program
};

// Programs can make every template with an entity in each other's scenes. Those named here, by the
// last part of their paths, travel as numbers: their order must be the same in all programs.
void sharedTemplates(std::vector<std::string> names);
bool isSharedTemplate(const SceneObject& model);

// Shares an object that stands in the scene already. False: offline, or it comes from no template
// that others could copy.
bool attach(const Ref<SceneObject>& object);
Ref<Entity> find(EntityId id);  // none: nobody has it (any more)
// All that are attached, in the order in which this program met them.
std::vector<Ref<Entity>> entities();

}  // namespace engine::net
