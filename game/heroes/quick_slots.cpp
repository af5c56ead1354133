// Character: the quick slots, and their number.
#include "game/heroes/quick_slots.h"

#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/potions.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"

namespace {

// Slots 0 to 4 lie at most 4 apart, so a search from a valid slot reaches both ends. Raise this
// together with mostQuickSlots.
constexpr int farthest = 4;  // number of slots searched in each direction

// Each local player has a separate selection.
std::string keyOf(const Character& hero) {
  // Player 1 gets curUsableIndex_1. The text is part of saved data, so changing it would lose
  // stored selections.
  return "curUsableIndex_" + std::to_string(hero.playerID());
}

}  // namespace

int quickSlotsOfFortress() {
  // A stored 7 becomes 5 and a stored -1 becomes 0.
  return std::clamp(FileBasedPrefs::GetInt(keys::bld_pockets), 0, mostQuickSlots);
}

int Character::playerID() const {
  const auto player = engine::as<PlayerController>(ctrl);
  // A hero without a PlayerController counts as player 0.
  return player ? player->playerID() : 0;
}

void Character::refreshQuickSlots() {
  if (const auto input = PIM()) input->UpdateSlots(this);
}

bool Character::isQuickSlotFilled(int slot) const {
  // The bounds come first because a negative slot cast to size_t would index far outside the list.
  // A slot that exists but holds no item is not filled either.
  return slot >= 0 && slot < int(usables.size()) && usables[std::size_t(slot)];
}

void Character::InitUsableSlots() {
  if (usables.empty()) return refreshQuickSlots();
  const int stored = FileBasedPrefs::GetInt(keyOf(*this), 0);
  // A stored 0 goes to the search as well, since it is also the default for a missing key. The
  // search starts at slot 0, so a filled slot 0 is still chosen.
  if (stored > 0 && isQuickSlotFilled(stored)) {
    curUsableIndex = stored;
  } else {
    UsableFoundNeighbour(0);
    SaveCurUsableIndex();
  }
  refreshQuickSlots();
}

int Character::UsableGetNeighbour(int index, bool left, bool right) const {
  // Looking both ways includes the slot itself at distance 0, while one direction starts at the
  // next slot. Right is tested first: from an empty slot 2 with 1 and 3 filled, the result is 3.
  for (int distance = left && right ? 0 : 1; distance <= farthest; ++distance) {
    if (right && isQuickSlotFilled(index + distance)) return index + distance;
    if (left && isQuickSlotFilled(index - distance)) return index - distance;
  }
  return -1;
}

void Character::UseQuickSlot(int index) {
  if (index >= usablesSize || !isQuickSlotFilled(index)) return;
  const auto item = usables[static_cast<std::size_t>(index)];
  if (item->passive) return;
  useUp(*this, item);
  // The slot is tested again because useUp may have emptied it. A selection of -1 is left alone.
  if (!isQuickSlotFilled(index) && curUsableIndex != -1) UsableFoundNeighbour(index);
}

void Character::UsableMoveSelection(bool right) {
  // There is no wrapping: with nothing filled further on, the result is -1 and the selection
  // stays. The change is not stored until SaveCurUsableIndex is called.
  const int next = UsableGetNeighbour(curUsableIndex, !right, right);
  if (next != -1) curUsableIndex = next;
}

void Character::UsableFoundNeighbour(int index) {
  curUsableIndex = UsableGetNeighbour(index, true, true);
}

void Character::UsableFoundNeighbour() { UsableFoundNeighbour(curUsableIndex); }

void Character::SaveCurUsableIndex() { FileBasedPrefs::SetInt(keyOf(*this), curUsableIndex); }
