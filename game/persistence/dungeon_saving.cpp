#include "game/persistence/dungeon_saving.h"
#include "game/dungeon/run/local_hero.h"

#include "engine/core/log.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/loot.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/fading.h"
#include "game/flow/object_memory.h"
#include "game/flow/world_map.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/companion.h"
#include "game/persistence/floor_cells.h"
#include "game/persistence/loose_things.h"
#include "game/persistence/object_states.h"
#include "game/persistence/records.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/result/death_screen.h"

COMPONENT(DungeonSaving, GM, Gen)

using c::TileTypes;
using engine::Ref;
using engine::SceneObject;
using Place = DungeonSaving::Place;
using Prefs = FileBasedPrefs;

DungeonSaving::DungeonSaving() = default;

DungeonSaving::~DungeonSaving() = default;

// --- Arriving ---

namespace {

constexpr const char* failedLoadKey = "savedFloorWasDamaged";

bool hasArrived(const GameManager& run) {
  const auto manager = GenerationManager::Instance;
  return run.IsInitialized() && engine::scenes::active()->name() != Fading::loadingScreenScene &&
         (run.locationType != LocationTypes::generatedDungeon || !manager ||
          manager->WasGenerated());
}

// Keeps the damaged save, but does not offer it again. The camp's stairs lead to a new floor.
void tellOfFailedLoad() {
  Prefs::DeleteKey(failedLoadKey);
  DungeonSaving::dropSavedRun();
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("UI/Saving/DamagedFloor", "UI/Saving/DamagedFloorText");
}

std::pair<int, std::ptrdiff_t> countFinds(GameManager& run) {
  const auto isItem = [](const auto& item) { return bool(item); };
  std::ptrdiff_t items = 0;
  for (const Ref<Character>& hero : run.Player_Local())
    items += std::ranges::count_if(hero->inventory, isItem);
  return {run.coinsCounter, items};
}

// Floors of special places and shared runs are not saved, but items that the heroes find there are.
engine::Routine saveFindsRegularly(Ref<GameManager> run) {
  for (auto kept = countFinds(*run); run;) {
    co_await engine::seconds(2);
    if (run && kept != countFinds(*run)) {
      kept = countFinds(*run);
      DungeonSaving::noteExchange();
    }
  }
}

// A restored floor already has a reserve. New floors get one when they are complete, and so do
// floors to which the heroes return.
engine::Routine saveOnArrival(Ref<DungeonSaving> saving, Ref<GameManager> run) {
  do co_await engine::nextFrame();
  while (!hasArrived(*run));
  if (Fading::isLeaving()) co_return;
  // Only now, because if the program had ended earlier, it would have resumed the floor above.
  if (const auto floor = GenerationManager::Instance;
      floor && !floor->isRestored() && run->locationType == LocationTypes::generatedDungeon &&
      !engine::net::isClient())
    TempSavingManager::forget();
  const bool hasFailed = Prefs::HasKey(failedLoadKey);
  if (hasFailed) tellOfFailedLoad();
  if (hasFailed || !saving->dung || !saving->dung->fullSaving) DungeonSaving::saveReserve(*run);
  if (run->IsConnected() || !WorldManager::ThisLocationCanBeSaved())
    saving->start(saveFindsRegularly(run));
}

}  // namespace

void DungeonSaving::started() { start(saveOnArrival(this, get<GameManager>())); }

void DungeonSaving::lateFrame() {
  if (hasExchanged_) saveReserve(*get<GameManager>());
}

void DungeonSaving::noteFailedLoad() { Prefs::SetInt(failedLoadKey, 1); }

// --- Cells and secrets ---

std::string DungeonSaving::NormalizeRoomName(const std::string& roomName) {
  constexpr std::string_view suffix = "(Clone)";
  std::string_view name = engine::texts::trimmed(roomName);
  if (name.ends_with(suffix)) name.remove_suffix(suffix.size());
  return std::string(engine::texts::trimmed(name));
}

bool DungeonSaving::IsSameManualRoom(Ref<PalaceRoom> a, Ref<PalaceRoom> b) {
  return a && b &&
         (a == b || NormalizeRoomName(a->object().name) == NormalizeRoomName(b->object().name));
}

namespace {

// Returns the number of the room, from 1, or 0 if it is not in the list.
int numberIn(const std::vector<ManualRoomChances>& list, const Ref<PalaceRoom>& room) {
  const auto found = std::ranges::find_if(list, [&](const ManualRoomChances& entry) {
    return DungeonSaving::IsSameManualRoom(entry.ManualRoom, room);
  });
  return found == list.end() ? 0 : int(found - list.begin()) + 1;
}

DungSecretZone recordOf(const Generation& generator, const GenerationRoomSecret& secret) {
  const auto opensTo = [&](RoomSides side) {
    return std::ranges::count(secret.neighbourDirections, side) > 0;
  };
  const int number = numberIn(generator.SecretRooms, secret.manualRoom);
  return {
      .manualRoomIndex = number ? number : -numberIn(generator.AllManualRooms, secret.manualRoom),
      .rootPos = secret.contentRoot ? engine::Vec2(secret.contentRoot->position()) : engine::Vec2{},
      .tiles_secret = secret.secretTiles,
      .tiles_destr = secret.secretTilesCorridor,
      .n = opensTo(RoomSides::n),
      .e = opensTo(RoomSides::e),
      .s = opensTo(RoomSides::s),
      .w = opensTo(RoomSides::w)};
}

void saveLayout(const Generation& generator, Dung& record) {
  const Floor& floor = *generator.floor;
  record.floorSize = {generator.sizeX, generator.sizeY};
  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y)
      if (floor.map(x, y) == TileTypes::floor) record.floor.push_back({x, y});
  record.customTilesList = floor.customTilesList;
  saveCells(generator, record);
  record.cornerLights = CornerLight::places();
  for (const auto& secret : generator.secretRoomsArray)
    if (secret->isSecret) record.hiddenZones.push_back(recordOf(generator, *secret));
}

// --- Objects and creatures ---

Ref<UO_Shop> shopOf(const SceneObject& person) {
  return person.get<NPC>() ? person.getInChildren<UO_Shop>(SceneObject::Inactive::Include)
                           : nullptr;
}

void logPeople() {
  for (const auto& person : engine::findAll<NPC>()) {
    const auto saving = person->get<SavingObject>();
    if (!saving || !saving->active || !person->alive) continue;
    const auto shop = shopOf(person->object());
    engine::log::info("Try add NPC: " + person->object().name +
                      " (shop: " + (shop ? shop->object().name : "") + ")");
  }
}

// Whether the creature is a mercenary or tame, and follows the heroes.
bool followsHeroes(const SceneObject& creature) {
  const auto pet = creature.get<MobPet>();
  return creature.get<MercenaryController>() ||
         (pet && pet->companionType == MobPet::companionTypes::temp);
}

void saveService(const SceneObject& companion, DungMob& record) {
  const auto leader = companion.get<AIController>()->followTarget;
  if (const auto master = leader ? leader->get<PlayerController>() : nullptr)
    record.master = master->playerID();
  if (const auto pet = companion.get<MobPet>()) record.order = int(pet->petBehaviour);
}

// These functions return the record that they have added, or null if the object is not saved.
DungObject* saveCreature(DungeonSaving& into, Creature& creature, const std::string& path) {
  if (!creature.alive) return nullptr;  // its loot has already been dropped
  const SceneObject& object = creature.object();
  const auto mob = object.get<Mob>();
  const auto shop = shopOf(object);
  DungTrader record(object, path, creature.lvl, creature.HP_cur(), followsHeroes(object),
                    mob ? int(mob->upper) : 0, creature.HP_max(), creature.attackDamage);
  object_states::save(object, record);
  if (record.mercenary) saveService(object, record);
  record.isExtra = mob && mob->uncheckInGM;
  if (mob && mob->lvl > 0) {  // 0: a mercenary who is not prepared yet
    record.experience = mob->XP_price;
    record.price = mob->mobPrice;
  }
  if (const auto eater = object.get<AI_DropItemFriend>())
    for (const auto& thing : eater->held)
      if (const auto drop = thing ? thing->get<ItemDrop>() : nullptr)
        record.held.push_back(DungeonSaving::bagRecord(drop->item));
  if (!shop) return &into.DO_mob.emplace_back(std::move(record));
  record.priceMarkup = shop->initialized ? shop->GetPriceMarkup() : -1;
  if (shop->initialized) record.inventory = shop->GetInventory();
  return &into.DO_traders.emplace_back(std::move(record));
}

DungObject* saveItem(DungeonSaving& into, const ItemDrop& drop) {
  const engine::Vec2 at = drop.object().position();
  if (std::abs(at.x) < 0.01f && std::abs(at.y) < 0.01f) return nullptr;  // not placed yet
  DungObject& record =
      into.DO.emplace_back(drop.object(), DungeonSaving::bagRecord(drop.item), true);
  if (drop.recipe)
    record.SetUniqueID(object_states::recipe);
  else if (drop.effect == DropEffect::EVENT)
    record.SetUniqueID(object_states::quest);
  else if (drop.isPlayerDrop)
    record.SetUniqueID(object_states::thrown);
  return &record;
}

DungObject* saveObject(DungeonSaving& into, const SavingObject& saving, Place place) {
  const SceneObject& object = saving.object();
  if (const auto creature = object.get<Creature>())
    return saveCreature(into, *creature, saving.path);
  if (const auto drop = object.get<ItemDrop>(); drop && drop->item) return saveItem(into, *drop);
  DungObject& record = into.DO.emplace_back(object, saving.path);
  object_states::save(object, record);
  if (place == Place::Camp && object.get<UO_TablePainting>())
    engine::log::info("saved index: " + record.uniqueID);
  return &record;
}

// Each player who leaves a shared run keeps the floor, but its items only exist once. The contents
// of monsters and chests are rolled again when it is loaded.
bool belongsToOthers(const SavingObject& thing) {
  return thing.get<ItemDrop>() && engine::net::isShared(thing.object()) && !engine::net::isHost();
}

void saveObjects(DungeonSaving& into, Place place) {
  into.DO.clear();
  into.DO_mob.clear();
  into.DO_traders.clear();
  dropWaitingLoot();
  for (const auto& saving : engine::findAll<SavingObject>()) {
    if (into.dung->fullSaving && belongsToOthers(*saving)) continue;
    DungObject* record = saving->active ? saveObject(into, *saving, place) : nullptr;
    const auto id = saving->get<UniqueObjOnScene>();
    if (!record || !id || place == Place::Camp) continue;
    if (id->GetID().empty()) id->GenerateID();
    record->SetScenarioObjectId(id->GetID());
  }
}

// --- The run ---

Dung& beginRecord(DungeonSaving& saving) {
  if (!saving.GM) saving.GM = GameManager::Instance;
  if (!saving.Gen) saving.Gen = GenerationManager::Instance;
  if (const auto control = engine::findFirst<PlayerController>(); control && !hasHero())
    saving.GM->Player_Add(control->get<Character>());
  saving.dung = std::make_shared<Dung>();
  saving.dung->location = int(saving.GM->location);
  if (saving.Gen) saving.dung->locationGen = int(saving.Gen->mapType);
  if (saving.Gen && saving.Gen->GEN) saving.dung->start = saving.Gen->GEN->charPos;
  return *saving.dung;
}

void saveProgress(const GameManager& run, Dung& record) {
  record.wasCleared = run.floorWasCleared;
  record.maxMobs = run.mobsCount;
  if (!run.PIM) return;
  const auto& [first, second] = run.PIM->offers;
  record.healingAvailable = first.mayHeal;
  record.teleportAvailable = first.mayOpenPortal;
  record.healingAvailable_2 = second.mayHeal;
  record.teleportAvailable_2 = second.mayOpenPortal;
}

void saveUnlocks(GameManager& run, Dung& record) {
  record.unlocksProgress.clear();
  for (const Ref<Character>& hero : run.Player_Local())
    for (const std::string& id : hero->GetUnlocksProgress()) record.unlocksProgress += id + ":";
}

}  // namespace

void DungeonSaving::SaveFloor(bool fullSaving, int playerPosID, const std::string& pathPrefix) {
  Dung& record = beginRecord(*this);
  record.locationName = engine::enumName(GM->location);
  record.sceneName = engine::scenes::active()->name();
  record.endlessDung = Prefs::GetInt(keys::Endless, 1) == 1;
  record.fullSaving = fullSaving;
  record.deep = GM->curDungLvl;  // on the stairs, the store already has the depth of the next floor
  SavingProcess_Character(record, playerPosID);
  saveProgress(*GM, record);
  if (fullSaving) saveUnlocks(*GM, record);
  if (Gen && !Gen->GEN) Gen->GEN = Gen->get<Generation>();
  if (Gen && Gen->GEN && Gen->GEN->floor) {
    saveLayout(*Gen->GEN, record);
    // Only the host knows where keys are. A guest who continues alone finds them elsewhere.
    if (fullSaving && GM->IsConnected() && !GM->IsServer()) hideKeys(*Gen->GEN);
  }
  saveObjects(*this, Place::Floor);
  connectionsData.PrepareToSave();

  Prefs::SetString(pathPrefix + keys::dungData_objData, JsonHelper::ToJson(DO));
  Prefs::SetString(pathPrefix + keys::dungData_mobsData, JsonHelper::ToJson(DO_mob));
  Prefs::SetString(pathPrefix + keys::dungData_tradersData, JsonHelper::ToJson(DO_traders));
  Prefs::SetString(pathPrefix + keys::dungData_invData, JsonHelper::ToJson(inv));
  Prefs::SetString(pathPrefix + keys::dungData_data, engine::json::save(record));
  Prefs::SetString(pathPrefix + keys::dungData_connections, engine::json::save(connectionsData));
  if (pathPrefix.empty() && MinimapFowController::Instance &&
      GM->locationType == LocationTypes::generatedDungeon)
    MinimapFowController::Instance->SaveMinimap();
}

void DungeonSaving::SaveStaticLocation(const std::string& pathPrefix) {
  Dung& record = beginRecord(*this);
  Prefs::SetString(keys::loc, engine::scenes::active()->name());
  record.locationName = Prefs::GetString(keys::prevLocation, "");
  record.fullSaving = record.staticLocation = true;
  record.deep = Prefs::GetInt(keys::curDeep, 1);
  SavingProcess_Character(record, -1);
  saveProgress(*GM, record);
  saveUnlocks(*GM, record);
  WaitingFloor::noteBags(DeathScreenNew::worthOfBag());
  saveObjects(*this, Place::Camp);
  if (pathPrefix.empty()) logPeople();  // not for a reserve, which is written with every trade

  Prefs::SetString(pathPrefix + keys::staticData_objData, JsonHelper::ToJson(DO));
  Prefs::SetString(pathPrefix + keys::staticData_mobsData, JsonHelper::ToJson(DO_mob));
  Prefs::SetString(pathPrefix + keys::staticData_tradersData, JsonHelper::ToJson(DO_traders));
  Prefs::SetString(pathPrefix + keys::staticData_invData, JsonHelper::ToJson(inv));
  Prefs::SetString(pathPrefix + keys::staticData_data, engine::json::save(record));
}

std::string loose_things::save(const std::vector<Ref<SceneObject>>& chests) {
  DungeonSaving& records = *GameManager::Instance->get<DungeonSaving>();
  records.DO.clear();
  dropWaitingLoot();
  for (const auto& saving : engine::findAll<SavingObject>())
    if (saving->active && (saving->get<ItemDrop>() || contains(chests, Ref(&saving->object()))))
      saveObject(records, *saving, Place::Floor);
  return JsonHelper::ToJson(records.DO);
}

// Replaces companions in a saved floor, to which the heroes return.
static void replaceCompanions(const std::string& key, const std::vector<DungMob>& companions,
                              engine::Vec2 place) {
  JsonHelper::Wrapper<DungMob> mobs;
  if (!engine::json::load(mobs, Prefs::GetString(key, ""))) return;
  std::erase_if(mobs.Items, [](const DungMob& mob) { return mob.mercenary; });
  for (DungMob companion : companions) {
    companion.position = place;
    mobs.Items.push_back(std::move(companion));
  }
  Prefs::SetString(key, JsonHelper::ToJson(mobs.Items));
}

bool DungeonSaving::saveHeroesAlone() {
  bool isKept = false;
  DO_mob.clear();
  for (const auto& saving : engine::findAll<SavingObject>())
    if (const auto creature = saving->get<Creature>();
        saving->active && creature && followsHeroes(saving->object()))
      saveCreature(*this, *creature, saving->path);
  for (const std::string prefix : {"", keys::reserve_}) {
    Dung record;
    if (!engine::json::load(record, Prefs::GetString(prefix + keys::dungData_data, ""))) continue;
    const Dung floor = record;
    SavingProcess_Character(record, -1);
    saveUnlocks(*GM, record);
    record.position = floor.position;
    record.rotation = floor.rotation;
    record.posSecChar = floor.posSecChar;
    record.rotSecChar = floor.rotSecChar;
    replaceCompanions(prefix + keys::dungData_mobsData, DO_mob, floor.position);
    Prefs::SetString(prefix + keys::dungData_invData, JsonHelper::ToJson(inv));
    Prefs::SetString(prefix + keys::dungData_data, engine::json::save(record));
    isKept = true;
  }
  return isKept;
}
