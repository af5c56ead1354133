#pragma once

#include <map>
#include <vector>

#include "game/dungeon/usables/usable_object.h"

// One end of a fixed connection through the dark, such as a ladder.
class UO_ManualTeleport : public IUO {
 public:
  engine::Ref<UO_ManualTeleport> targetTeleport;
  float forwardOffset = 0;  // distance in front of the other end where the hero appears, in cells
  bool teleportCamera = true;

  bool Condition(engine::Ref<Creature> hero) override { return targetTeleport && !carrying_; }
  void OnUse() override;

 private:
  engine::RoutineHandle carrying_;
};

// Leads to another portal of its kind. All are visited before one is repeated. Its object needs the
// tag "Portals".
class UO_RandomTeleport : public IUO {
 public:
  NESTED_ENUM(portalIndexes, Misc = 0, Tube = 1, TeleportRune = 2, Portal_Blue = 3, Portal_Red = 4,
              Portal_Green = 5, Tube_2 = 6)
  using Portals = std::vector<engine::Ref<UO_RandomTeleport>>;
  // By kind. These lists are kept between floors; portals that no longer exist are skipped.
  static std::map<portalIndexes, Portals> s_remainingInCycle;
  static std::map<portalIndexes, engine::Ref<UO_RandomTeleport>> s_lastDestination;

  portalIndexes portalIndex = portalIndexes::Misc;
  engine::Ref<engine::SceneObject> particles;  // shown where the hero arrives
  float forwardOffset = 0;                     // cells in front of the other portal
  bool useAlpha = false;                       // fades after a use, and must recharge
  engine::Ref<engine::Sprite> SR;
  bool canUse = false;
  bool DestroyIfAlone = true;
  bool teleportArrows = false;
  bool autoTeleportCompanions = true;

  // Caches
  Portals teleports;  // all others of its kind

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override { return canUse && !teleports.empty(); }
  void OnUse() override;
  void OnEnter(engine::Ref<engine::SceneObject> thing) override;
  void ResetTeleport();
  bool leadsBack() const;  // from the stairs of a cleared floor to the hero who opened the portal
  bool standsBetweenStairsAnd(const Creature& hero) const;
  Portals& GetRemainingQueue() const { return s_remainingInCycle[portalIndex]; }
  void RefillCycleQueue();
  engine::Ref<UO_RandomTeleport> GetNextDestinationFromQueue();  // null: there is no other
  engine::Routine Activation();
  static engine::Routine TeleportArrowDelay(engine::Ref<ArrowController> projectile);

 private:
  void noteColour();

  engine::Colour charged_{0, 0, 0, 0};  // its full colour
  engine::Colour shown_{0, 0, 0, 0};    // last colour set by this class
};
