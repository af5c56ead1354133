/*
 * Looks over a finished floor and gathers a line of text for each thing in a wrong spot. The
 * constructor runs frames until the shadows are updated, and faults() then goes through the saved
 * objects and three kinds of lights. The checks write through report(), so an empty result means
 * that nothing was found. The lines pile up in the object, so a second call of faults() would
 * repeat them.
 */
#pragma once

#include "game/dungeon/traps/trap.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/dungeon/usables/stairs.h"
#include "game/monsters/saveable.h"
#include "tests/floors/inspect.h"

// Checks that everything on a finished floor is in a sensible place. Litter may be anywhere.
class ThingsInPlace {
 public:
  // Copies the arrival point before the frames run, and keeps only a reference to the visit, which
  // must outlive this object.
  explicit ThingsInPlace(FloorVisit& visit) : visit_(visit), heroes_(visit.generator().charPos) {
    while (!visit.generator().wasUpdateShadow) visit.game.frame();
  }

  // One line per fault.
  std::string faults() {
    for (const auto& saved : engine::findAll<SavingObject>())
      if (!saved->get<Creature>() && !saved->path.starts_with("Decor/")) look(*saved);
    const Generation& floor = visit_.generator();
    // A torch belongs on a floor cell with no floor one cell up: at 4, 7 it needs floor there and
    // none at 4, 8.
    for (const auto* torch : placedLights(floor.wallLight))
      if (!isOpen(cellOf(*torch)) || isOpen(cellOf(*torch) + engine::Int2{0, 1}))
        report(*torch, "hangs on no wall");
    for (const auto* brazier : placedLights(floor.pillarLight))
      if (isOpen(cellOf(*brazier))) report(*brazier, "stands on no pillar");
    for (const auto* candles : placedLights(floor.cornerLight))
      if (!isOpen(cellOf(*candles))) report(*candles, "stand in a wall");
    return faults_;
  }

 private:
  static engine::Int2 nearest(engine::Vec2 point) {
    return {engine::toIntNearest(point.x), engine::toIntNearest(point.y)};
  }
  bool isOpen(engine::Int2 cell) const {
    return visit_.floor().TileEquals(cell.x, cell.y, c::TileTypes::floor);
  }
  // The lights of this kind that the generator has placed.
  std::vector<engine::SceneObject*> placedLights(
      const engine::Ref<engine::SceneObject>& model) const {
    std::vector<engine::SceneObject*> lights;
    for (auto* child : visit_.generator().object().children())
      if (model && child->templateName() == model->templateName()) lights.push_back(child);
    return lights;
  }

  // Objects for walls are drawn on one side of their centre only.
  static bool belongsToWall(const SavingObject& thing) {
    // Both start at 0, so parts on the positive side alone do not make a wall object. Parts at
    // -0.3 and 0.05 do; with parts at -0.3 and 0.3 the thing stands free.
    float least = 0, most = 0;
    const auto model = engine::resources::find<engine::SceneObject>(thing.path);
    for (const auto* part : model->children()) {
      least = std::min(least, part->localPosition().x);
      most = std::max(most, part->localPosition().x);
    }
    return thing.path.find("OnWall") != std::string::npos || (least <= -0.1f && most < 0.1f);
  }

  void look(const SavingObject& thing) {
    const engine::SceneObject& object = thing.object();
    const engine::Vec2 at = object.position();
    const engine::Int2 cell = cellOf(object);
    if (!isOpen(cell)) return report(object, "stands in a wall");
    if (const auto leaf = object.getInChildren<DoorLeaf>()) {
      // A narrow leaf has its forward axis along the wall, so the cells at both ends must be
      // closed: at 4, 2 with forward 1, 0 these are 5, 2 and 3, 2.
      for (const engine::Vec2 side : {object.forward(), -object.forward()})
        if (leaf->width <= 1 && isOpen(nearest(engine::Vec2(cell) + side)))
          report(object, "bars no way");
    } else if (belongsToWall(thing)) {
      if (isOpen(nearest(engine::Vec2(cell) - object.forward())))
        report(object, "has no wall behind it");
      if (distance(at, cell) > 0.3f) report(object, "is not at its wall");
    }
    if (object.get<UO_Move_to_Location>() && isBehindTorch(object))
      report(object, "is behind a torch");
    if (const auto launcher = object.get<TrapArrow>()) lookAlongLanes(object, *launcher);
    const bool isTrap = object.getInChildren<TrapObject>() || object.get<TrapArrow>();
    const bool isPlate = isTrap && thing.path.find("Rune") == std::string::npos;  // runes may turn
    if (isPlate && std::fmod(object.angle(), 90) != 0) report(object, "lies crooked on the paving");
    // Traps keep 2 cells away from the arrival point and containers 0.8. For the rest the limit is
    // 0, which no distance can undercut.
    if (distance(at, heroes_) < (isTrap ? 2 : object.get<Container>() ? 0.8f : 0))
      report(object, "stands where heroes arrive");
  }

  bool isBehindTorch(const engine::SceneObject& gate) const {
    return std::ranges::any_of(placedLights(visit_.generator().wallLight), [&](const auto* torch) {
      return distance(torch->position(), gate.position()) < 0.7f;
    });
  }

  void lookAlongLanes(const engine::SceneObject& object, const TrapArrow& launcher) {
    for (const auto& muzzle : launcher.arrowPositions) {
      // Counts the open cells from the muzzle on, its own included. From x = 2 with a wall at 5
      // these are 2, 3 and 4, just enough; with a wall at 4 the lane is too short.
      int length = 0;
      for (engine::Vec2 at = muzzle->position(); isOpen(nearest(at)); at += muzzle->forward()) {
        if (distance(at, heroes_) < 1.6f) return report(object, "shoots at arriving heroes");
        ++length;
      }
      if (length < 3) return report(object, "shoots at a wall");
    }
  }

  void report(const engine::SceneObject& thing, const char* fault) {
    const engine::Int2 cell = cellOf(thing);
    faults_ += fmt::format("{} {} at {}, {}, turned by {}", thing.templateName(), fault, cell.x,
                           cell.y, thing.angle());
    for (const auto& room : visit_.generator().rooms)
      if (room->manualRoom && room->contains(cell))
        faults_ += ", in " + room->manualRoom->object().templateName();
    faults_ += '\n';
  }

  FloorVisit& visit_;
  const engine::Vec2 heroes_;
  std::string faults_;
};
