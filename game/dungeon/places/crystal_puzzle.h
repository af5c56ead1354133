#pragma once

#include <array>
#include <map>
#include <vector>

#include "game/dungeon/usables/altars.h"

namespace engine {
class Random;
}
class DoorPuzzle;

// A game of pairs. Each icon belongs to two crystals; every pair that is found helps to open a
// door. Mistakes count only where both crystals were known.
class LM_Puzzle_CrystalMatching : public engine::Component {
 public:
  using Crystal = engine::Ref<UO_ActivatedCrystal>;
  using ActivateState = UO_ActivatedCrystal::ActivateState;

  // Shows above a crystal what belongs to it.
  struct PuzzlePreview {
    engine::Ref<engine::SceneObject> root;
    engine::Ref<engine::Sprite> sr_preview;
  };

  std::vector<Crystal> crystalsArray;                       // an even number
  std::vector<engine::Ref<engine::Picture>> iconsVariants;  // one for each pair, or more
  std::array<PuzzlePreview, 2> puzzle_previews;
  engine::Ref<DoorPuzzle> targetDoor;
  engine::Ref<engine::SceneObject> template_particlesOnSuccess, template_particlesOnFailed;
  // When the door has locked, every crystal that is left lets one of them out.
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDoorLocked;
  engine::Ref<engine::SceneObject> template_spawnParticles;
  std::vector<engine::Ref<engine::Sound>> sfx_onSpawn;

  // State
  std::map<Crystal, int> puzzleData;  // the icon of each
  Crystal lastActivated;              // the first of an open pair

  void created() override { Initialize(); }
  void Initialize();
  // Each game of a shared run plays it by the uses that all hear of, so all need the same pairs.
  void share();
  ActivateState OnActivateCrystal(Crystal crystal);
  engine::Routine DoorWasLocked(int firstIndex);

 private:
  void deal(engine::Random& dice);
  ActivateState match(const Crystal& crystal);
  ActivateState mismatch(const Crystal& crystal);
  void place(const PuzzlePreview& preview, const Crystal& crystal);
  void sendToDoor(const engine::Ref<engine::SceneObject>& particles);
  void letOut(const UO_ActivatedCrystal& crystal);

  bool isShared_ = false;
};
