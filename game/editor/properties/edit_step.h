#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/editor/drawing/command.h"

// Stores everything that the property windows can change in things on the map.
class PlacedProperties {
 public:
  using Things = std::vector<engine::Ref<engine::SceneObject>>;

  explicit PlacedProperties(const Things& things);
  void putBack(const PlacedProperties& present) const;

 private:
  template <class Part, class Value>
  void keep(const engine::Ref<Part>& part, Value Part::*field);
  void keepId(const engine::Ref<engine::SceneObject>& thing);
  void keepObject(const engine::Ref<engine::SceneObject>& thing);
  void keepTrap(const engine::Ref<engine::SceneObject>& thing);
  void keepLooks(const engine::Ref<engine::SceneObject>& thing);
  void keepCreature(const engine::Ref<engine::SceneObject>& thing);

  std::vector<std::function<void()>> values_;
  std::map<engine::Ref<engine::SceneObject>, std::optional<std::string>> ids_;
};

// The time during which a property window shows the same things. All changes made meanwhile are one
// step of the history.
class PropertiesVisit {
 public:
  using Things = PlacedProperties::Things;

  // To be called before each showing, even of the same things.
  void show(const Things& things);
  void changed();       // to be called after each change
  bool isOver() const;  // true if one of the things is no longer on the map
  void end() { things_.clear(); }

 private:
  Things things_;
  int number_ = 0;  // unique number of this visit
  std::shared_ptr<const PlacedProperties> known_;
};

class Command_EditProperties : public ICommand {
 public:
  using Things = PlacedProperties::Things;
  using State = std::shared_ptr<const PlacedProperties>;

  Command_EditProperties(int visit, Things things, State before, State after);

  int visit() const { return visit_; }
  void after(State state) { after_ = std::move(state); }
  void Execute() override { isDone(true); }  // already applied by the window
  void Redo() override { apply(after_, true); }
  void Undo() override { apply(before_, false); }
  std::string label() const override;

 private:
  void apply(const State& state, bool done);

  int visit_;
  Things things_;
  State before_, after_;
};
