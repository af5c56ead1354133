// Part of Generation: the bodies of heroes who fell here, or the boss who took their things.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/dead_body.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/popups/notifications_manager.h"

using c::MapTypes;
using engine::Ref;
using engine::Vec2;
using engine::texts::translate;

namespace {

constexpr int heroClasses = 6;

// Reads the record stored for one slot. A failed load returns nothing, and is logged only if the
// loader gave an error text.
std::optional<DeadCharacterData> recordOf(int slot) {
  const std::string text =
      FileBasedPrefs::GetString(keys::DeadCharacterData_ + std::to_string(slot), "");
  DeadCharacterData record;
  std::string error;
  if (engine::json::load(record, text, &error)) return record;
  if (!error.empty())
    engine::log::warning("TryBuildCharacterDeadBody slot " + std::to_string(slot) + ": " + error);
  return {};
}

// Gives the place that a record's location must equal. The tower test wins over the map type, and
// a boss map is swapped for the location looked up by boss ID.
MapTypes placeOf(const Generation& floor) {
  if (GameManager::isTower()) return MapTypes::OBSIDIAN_TOWER;
  const MapTypes own = floor.get<GenerationManager>()->mapType;
  return own == MapTypes::BOSS
             ? AutoLocationTilemap::GetLocationWithBossID(GameManager::isEndless())
             : own;
}

// Returns a place at a wall of a generated room, except the first room; else at any free wall.
std::optional<Generation::WallPoint> findPlace(Generation& floor) {
  constexpr float offWall = 0.3f;
  const int rooms = int(floor.rooms.size());
  // At most 25 random rooms are tried. Draws start at 1 to leave out rooms[0], a manual room uses
  // up a try, and a floor with fewer than two rooms goes straight to the fallback.
  for (int draw = 0; draw < 25 && rooms > 1; ++draw) {
    const GenerationRoom& room = *floor.rooms[std::size_t(placing::dice().range(1, rooms))];
    Generation::WallPoint point;
    if (!room.manualRoom) floor.GetGoodWall(room, point.position, point.angle, -offWall);
    // A position equal to Vec2{} counts as no wall found.
    if (point.position != Vec2{}) return point;
  }
  auto point = placing::pickFrom(placing::freeWalls(floor));
  if (point) point->position += Vec2::fromAngle(point->angle) * offWall;
  return point;
}

bool placeBody(Generation& floor, int slot) {
  // Templates are indexed by slot, so a slot past the end of the list gets no body.
  if (slot >= int(floor.deadBodyTemplates.size())) return false;
  const auto point = findPlace(floor);
  if (!point) return false;
  CustomNetwork::Instantiate(floor.deadBodyTemplates[std::size_t(slot)], point->position,
                             point->angle);
  placing::occupyAround(floor, point->position);
  return true;
}

// Runs when the boss dies, and only then are the slots noted as found. A single slot puts its
// class into the message; several share a general text.
void giveBack(const std::vector<int>& slots) {
  if (slots.empty()) return;
  std::ranges::for_each(slots, DungeonSaving::noteFoundHero);
  SavingObject_CharacterDeadBody::announce(
      slots.size() > 1 ? translate("Tips/PopupMessages/DeadChar_lootBossAll")
                       : replaceAll(translate("Tips/PopupMessages/DeadChar_lootBoss"),
                                    "{[CHARACTER]}", GameManager::charClass(slots[0])));
}

}  // namespace

void Generation::TryBuildCharacterDeadBody() {
  const auto run = GameManager::Instance;
  if (!run || GameManager::isOnline() || run->locationType == LocationTypes::generatedSublocation)
    return;
  std::vector<Ref<SO_Item>> items;
  std::vector<int> slots;
  bool fellHere = false;
  // A floor has one body, and the next one lies on the floor below. Bosses and the story's last
  // floor have the things of all fallen heroes.
  const bool isLast = !GameManager::isEndless() && run->curDungLvl >= 5;
  // Stops at the first slot with gear, unless the floor has no rooms or is the last. If slots 1
  // and 4 both qualify on floor 3, slot 1 is taken and slot 4 is left; on floor 5 of the story
  // both are taken.
  for (int slot = 0; slot < heroClasses && (slots.empty() || rooms.empty() || isLast); ++slot) {
    const auto record = recordOf(slot);
    // On floor 3, records from floors 1 to 3 count, while one from floor 4 has to wait.
    if (!record || record->location != placeOf(*this) || record->floor > run->curDungLvl) continue;
    const auto gear = DungeonSaving::GetDeadCharacterDropsList(*record);
    if (gear.empty()) continue;
    fellHere = fellHere || record->floor == run->curDungLvl;
    items.insert(items.end(), gear.begin(), gear.end());
    slots.push_back(slot);
  }
  if (items.empty()) return;
  // Used with count_if, which visits each slot; any_of would stop at the first body placed. The
  // count also stands before fellHere in the condition, so bodies appear even when no message is
  // due.
  const auto place = [this](int slot) { return placeBody(*this, slot); };
  if (rooms.empty())
    start(WaitBossInitialize(std::move(items), std::move(slots)));
  else if (std::ranges::count_if(slots, place) > 0 && fellHere)
    start(ShowDeadBodyMessage(slots[0]));
}

engine::Routine Generation::ShowDeadBodyMessage(int) {
  co_await engine::seconds(2);
  if (const auto messages = NotificationsManager::Instance;
      messages && messages->object().isActiveInHierarchy())
    messages->ShowMessage(NotificationsManager::PenMessages::other,
                          translate("Tips/PopupMessages/DeadChar_spawn"), 3);
}

// Takes the vectors by value, because the routine is still waiting after its caller has returned,
// and references to the caller's locals would dangle.
engine::Routine Generation::WaitBossInitialize(std::vector<Ref<SO_Item>> items,
                                               std::vector<int> charIndexes) {
  do co_await engine::seconds(0.1);
  while (!BossAI::InstanceOnFloor);
  const auto boss = BossAI::InstanceOnFloor->get<Mob>();
  for (const Ref<SO_Item>& item : items) {
    const auto drop = item->CreateDrop();
    if (!drop) continue;
    drop->get<ItemDrop>()->isPlayerDrop = true;
    drop->get<ItemDrop>()->DefInit(false);
    // The drop stays inactive while the boss's list holds it.
    drop->setActive(false);
    boss->dropedGo.push_back(drop);
  }
  // The handler needs its own copy of charIndexes, as the routine has ended by the time it runs.
  boss->OnDieEvent.add(this, [charIndexes] { giveBack(charIndexes); });
}
