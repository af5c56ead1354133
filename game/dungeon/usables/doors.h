#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/maps/lists/object_commands.h"

// A door. If it needs a key, the hero keeps it after use.
class UO_Door : public IUO, public IScenarioObjectCommandProvider {
 public:
  static constexpr const char* ScenarioCommandDoorOpen = "door.open";
  static constexpr const char* ScenarioCommandDoorClose = "door.close";
  static constexpr const char* ScenarioCommandDoorToggle = "door.toggle";

  bool opened = false;
  bool needKey = false;
  std::string keyID;  // the item's Name; empty: cannot be unlocked with a key
  engine::Ref<engine::Picture> unlockedIcon;  // for heroes who can open it; empty: the usual icon
  engine::Ref<engine::Sound> sfx_isLocked;
  bool changeLayerAfterUse = false;  // the first change moves `Closed` to the monsters' layer
  engine::Ref<engine::SceneObject> Opened;
  engine::Ref<engine::SceneObject> Closed;
  engine::Ref<Container> contForSecretTiles;  // opening the door reveals its secret room

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  float cooldownLeft() const override;
  engine::Ref<engine::Picture> icon(engine::Ref<Creature> hero) const override;
  void OnUse() override { OnUseRPC(); }
  void OnUseRPC();
  void UpdateDoor();
  bool IsOpened() const { return opened; }
  bool PlayerHasItem(engine::Ref<Creature> hero) const;
  bool isLockedFor(engine::Ref<Creature> hero) const { return needKey && !PlayerHasItem(hero); }
  void ChangeNeedKeyState(bool need);
  bool sharedFlag() const override { return needKey; }
  void sharedFlag(bool isLocked) override { needKey = isLocked; }

  // Scenarios need no key.
  void ScenarioSetOpened(bool open);
  void AppendScenarioCommands(std::vector<QD_ScenarioObjectCommandDescriptor>& list) override;
  bool TryExecuteScenarioCommand(const std::string& commandId,
                                 const QD_ScenarioCommandArgs& args) override;

 private:
  engine::Ref<Creature> refused_;  // the hero without a key who is reading the message
  double readUntil_ = 0, turnedAt_ = -engine::infinity;  // game time
};

// Shows the door next to it, plays its sounds, and blocks paths. At angle 0, it closes a way from
// south to north. On generated floors, it turns to fit its gap.
class DoorLeaf : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> planks;  // its children stand in a row, starting at the hinge
  float width = 1;                          // in cells
  float seconds = 0.4f;                     // duration of opening or closing
  engine::Ref<engine::Sound> opening, closing;
  bool onlyInGap = false;  // removes itself if there are no walls beside it

  engine::Int2 cell() const;
  void started() override;
  void frame() override;

 private:
  void pose();
  void rescanPaths() const;

  engine::Ref<UO_Door> door_;
  engine::Ref<engine::SceneObject> padlock_;
  bool isOpen_ = false;
  float swung_ = 0;  // 0: closed, 1: open
  float angle_ = 0;  // at the last `pose`
};
