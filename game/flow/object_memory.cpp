/*
 * Stores in the preferences which objects of a place are gone when the heroes leave, and applies
 * this when they come back. On a fresh visit created resets the stored facts; on a return it
 * removes what was gone and reads whether the floor was won and its coins collected. started then
 * launches routines that put back loose things and take out the gold in later frames.
 * OnDestroyFunction writes the state on leaving, and forget resets it through the list of keys
 * from created. On a network client, created just hides the objects and nothing is noted.
 */
#include "game/flow/object_memory.h"

#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/split.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/torch.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/items/drop.h"
#include "game/monsters/saveable.h"
#include "game/persistence/loose_things.h"
#include "game/persistence/waiting_floor.h"

RECORD(TempSavingObject, key, go, useDelayForUO)
COMPONENT(TempSavingManager, objects, disableOnLoadList)

using engine::SceneObject;
using Prefs = FileBasedPrefs;

namespace {

// Marks a fact as gone; 0 means still there, which is also what a missing key reads as.
constexpr int gone = -1;

bool isReturn() {
  return Prefs::GetInt(keys::helloFromGates, 0) == 1 || WaitingFloor::has(WaitingFloor::Save::Left);
}

// The victory and other facts are stored like objects.
std::string victoryKey(const GameManager& run) { return engine::enumName(run.location) + "_unwon"; }

std::string pursesKey(const GameManager& run) { return engine::enumName(run.location) + "_coins"; }

// Holds the text from loose_things::save, where the other two facts hold 0 or gone.
std::string groundKey(const GameManager& run) { return engine::enumName(run.location) + "_ground"; }

// The secret chest is hidden until it is earned, so it doesn't count as gone.
bool isSecret(const engine::Ref<SceneObject>& object) {
  const auto run = GameManager::Instance;
  return run && run->locationManager && run->locationManager->secretChest == object;
}

void restore(const TempSavingObject& entry) {
  // Comes before the check for gone, so torches that are still there get the flag too.
  if (const auto torch = entry.go->getInParents<UO_Torch>()) torch->manualLoaded = true;
  if (Prefs::GetInt(keys::tso_ + entry.key, 0) != gone) return;
  if (!entry.useDelayForUO) return engine::destroy(entry.go);
  if (const auto usable = entry.go->getInParents<IUO>()) usable->DisableIUO();
  // The reference is tested again, as the object may no longer exist after DisableIUO.
  if (entry.go) entry.go->setActive(false);
}

void release(SceneObject& object) {
  if (const auto rule = object.get<ObjectFloorRequired>()) object.remove(*rule);
  // Inactive containers are included, or a container that is still hidden would keep its Master
  // and its SavingObject.
  for (const auto& container : object.getAllInChildren<Container>(SceneObject::Inactive::Include)) {
    container->Master = {};
    if (const auto saving = container->get<SavingObject>()) container->object().remove(*saving);
  }
}

}  // namespace

void TempSavingManager::created() {
  if (engine::net::isClient()) {  // replaced by the host's objects
    for (const TempSavingObject& entry : objects)
      if (entry.go) entry.go->setActive(false);
    return;
  }
  const auto run = GameManager::Instance;
  if (!isReturn()) {
    for (const TempSavingObject& entry : objects) Prefs::SetInt(keys::tso_ + entry.key, 0);
    if (run)
      for (const std::string& key : {victoryKey(*run), pursesKey(*run), groundKey(*run)})
        Prefs::SetInt(keys::tso_ + key, 0);
    return;
  }
  std::string list;
  for (const TempSavingObject& entry : objects) {
    // The key is listed even if its object is missing, so that forget can reset it.
    list += entry.key + ":";
    if (entry.go) restore(entry);
  }
  for (const auto& object : disableOnLoadList)
    if (object) release(*object);
  if (run) {
    list += victoryKey(*run) + ":" + pursesKey(*run) + ":" + groundKey(*run) + ":";
    wasPaid = Prefs::GetInt(keys::tso_ + pursesKey(*run), 0) == gone;
    // Passing the victory on to the run also lets OnDestroyFunction note it again at the next
    // departure.
    run->floorWasCleared = wasWon = Prefs::GetInt(keys::tso_ + victoryKey(*run), 0) == gone;
  }
  Prefs::SetString(keys::tso__LIST, list);
}

void TempSavingManager::started() {
  if (wasPaid) start(emptyPurses());
  const auto run = GameManager::Instance;
  if (!run || engine::net::isClient()) return;
  left_ = Prefs::GetString(keys::tso_ + groundKey(*run), "");
  if (!left_.empty()) start(putBack());
}

// Waits for the loading screen to end, which would otherwise take the objects with it.
engine::Routine TempSavingManager::putBack() {
  while (engine::scenes::active() != object().scene()) co_await engine::nextFrame();
  // Taken before anything is put back: containers found afterwards but not in this list are the
  // returned chests, which go into rewards to be saved again on leaving.
  const auto own = engine::findAll<Container>();
  loose_things::putBack(std::exchange(left_, {}));
  for (const auto& chest : engine::findAll<Container>())
    if (!contains(own, chest)) rewards.push_back(&chest->object());
  // The pass from started may have run before these chests existed, so their gold needs a second
  // one.
  if (wasPaid && !rewards.empty()) start(emptyPurses());
}

engine::Routine TempSavingManager::emptyPurses() {
  co_await engine::nextFrame();  // all containers are filled by then
  for (const auto& container : engine::findAll<Container>())
    std::erase_if(container->droped, [](const engine::Ref<SceneObject>& object) {
      const auto drop = object ? object->get<ItemDrop>() : nullptr;
      // Empty references and other items stay in the container.
      if (!drop || drop->effect != DropEffect::ADD_GOLD) return false;
      engine::destroy(object);
      return true;
    });
}

void TempSavingManager::forget() {
  // Works on the stored list alone, so the place needn't be loaded. Its last colon can leave an
  // empty piece, which is skipped.
  for (const std::string& key : engine::texts::split(Prefs::GetString(keys::tso__LIST, ""), ':'))
    if (!key.empty()) Prefs::SetInt(keys::tso_ + key, 0);
  Prefs::DeleteKey(keys::tso__LIST);
}

void TempSavingManager::notePayment() {
  const auto run = GameManager::Instance;
  if (!run || engine::net::isClient()) return;
  // OnDestroyFunction doesn't write this key, so the mark outlasts it.
  Prefs::SetInt(keys::tso_ + pursesKey(*run), gone);
  OnDestroyFunction();  // stores what is left after the collection
}

void TempSavingManager::OnDestroyFunction() {
  if (engine::net::isClient()) return;
  const auto note = [](const std::string& key, bool isThere) {
    // Gone is written only if a return is already announced at this moment; otherwise the fact is
    // reset to 0.
    Prefs::SetInt(keys::tso_ + key, isThere || !isReturn() ? 0 : gone);
  };
  for (const TempSavingObject& entry : objects)
    note(entry.key, entry.go && (entry.go->isActiveInHierarchy() || isSecret(entry.go)));
  const auto run = GameManager::Instance;
  if (!run) return;
  // A won floor counts as a missing "_unwon" object, so victory is stored as gone.
  note(victoryKey(*run), !run->floorWasCleared);
  // While left_ still has text, the old things are not back on the ground, and saving now would
  // replace them with an incomplete list.
  if (left_.empty() && isReturn() && run->locationType == LocationTypes::generatedSublocation)
    Prefs::SetString(keys::tso_ + groundKey(*run), loose_things::save(rewards));
}
