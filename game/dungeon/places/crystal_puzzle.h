#pragma once

#include <array>
#include <map>
#include <vector>

#include "game/dungeon/usables/altars.h"

namespace engine {
class Random;
}
class DoorPuzzle;

// A game of pairs. Each icon belongs to two crystals, and every pair helps to open a door. A
// mistake only counts if both crystals were already known.
class LM_Puzzle_CrystalMatching : public engine::Component {
 public:
  using Crystal = engine::Ref<UO_ActivatedCrystal>;
  using ActivateState = UO_ActivatedCrystal::ActivateState;

  // Shows the icon of a crystal above it.
  struct PuzzlePreview {
    engine::Ref<engine::SceneObject> root;
    engine::Ref<engine::Sprite> sr_preview;
  };

  std::vector<Crystal> crystalsArray;                       // an even number
  std::vector<engine::Ref<engine::Picture>> iconsVariants;  // at least one per pair
  std::array<PuzzlePreview, 2> puzzle_previews;
  engine::Ref<DoorPuzzle> targetDoor;
  engine::Ref<engine::SceneObject> template_particlesOnSuccess, template_particlesOnFailed;
  // If the door locks forever, each remaining crystal releases one of these.
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDoorLocked;
  engine::Ref<engine::SceneObject> template_spawnParticles;
  std::vector<engine::Ref<engine::Sound>> sfx_onSpawn;

  // State
  std::map<Crystal, int> puzzleData;  // the icon's index for each crystal
  Crystal lastActivated;              // the first crystal of a pair that is being tried

  void created() override { Initialize(); }
  void Initialize();
  // Online, each game plays the puzzle itself, from the crystals used. So all need the same pairs.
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
