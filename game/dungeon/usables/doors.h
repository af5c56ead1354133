#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/maps/lists/object_commands.h"

// Opens and closes; some want a key, which stays with the hero.
class UO_Door : public IUO, public IScenarioObjectCommandProvider {
 public:
  static constexpr const char* ScenarioCommandDoorOpen = "door.open";
  static constexpr const char* ScenarioCommandDoorClose = "door.close";
  static constexpr const char* ScenarioCommandDoorToggle = "door.toggle";

  bool opened = false;
  bool needKey = false;
  std::string keyID;                          // the item's Name; empty: no key fits
  engine::Ref<engine::Picture> unlockedIcon;  // for whoever can turn it; none: the usual one
  engine::Ref<engine::Sound> sfx_isLocked;
  bool changeLayerAfterUse = false;  // from its first change on, Closed lies on the monsters' layer
  engine::Ref<engine::SceneObject> Opened;
  engine::Ref<engine::SceneObject> Closed;
  engine::Ref<Container> contForSecretTiles;  // its secret shows when the door opens

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  float restLeft() const override;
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
  engine::Ref<Creature> refused_;                        // he has no key, and reads so
  double readUntil_ = 0, turnedAt_ = -engine::infinity;  // game time
};

// What is seen and heard of the door beside it, and its part in the paths of the floor. Unturned,
// a door bars a way from south to north; on a generated floor it turns to fit its gap.
class DoorLeaf : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> planks;  // its children stand in a row, from the hinge on
  float width = 1;                          // cells
  float seconds = 0.4f;                     // of a swing
  engine::Ref<engine::Sound> opening, closing;
  bool onlyInGap = false;  // goes where the floor has no walls for it

  engine::Int2 cell() const;
  void started() override;
  void frame() override;

 private:
  void pose();
  void tellPaths() const;

  engine::Ref<UO_Door> door_;
  engine::Ref<engine::SceneObject> padlock_;
  bool isOpen_ = false;
  float swung_ = 0;  // 0: closed, 1: open
  float angle_ = 0;  // when it was posed
};
