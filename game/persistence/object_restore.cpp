// DungeonSaving: objects, items and creatures on a restored floor.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/affix.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/monsters/mob.h"
#include "game/net/drop_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/loose_things.h"
#include "game/persistence/object_states.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::texts::isBlank;
using Prefs = FileBasedPrefs;

namespace {

// LoadMob clamps a saved level to the range from 0 to this number, so a damaged record with level
// 2'000'000 gives a creature of level 100'000.
constexpr int highestLevel = 100'000;

// --- Heroes ---

void placeHero(Character& hero, engine::Vec2 position, float angle) {
  // The saved place is set for every load, before it is decided whether the hero's equipment and
  // values must be loaded too.
  hero.object().position(position);
  hero.object().angle(angle);
  hero.FullHP = false;
}

void placeHeroes(const Dung& record, Character& first, const Ref<Character>& second) {
  placeHero(first, record.position, record.rotation.degrees());
  if (first.GetUnlocksProgress().empty()) {  // otherwise, he already has his own
    // The ids are separated by colons: "a:b" makes two calls, and an empty text makes none.
    std::istringstream unlocks(record.unlocksProgress);
    for (std::string id; std::getline(unlocks, id, ':');) first.AddUnlockProgress(id);
  }
  if (!second) return;
  engine::log::info("Second character loading...");
  placeHero(*second, record.posSecChar, record.rotSecChar);
}

// Whether heroes must be restored, although the record expects them to come from another scene.
bool needsFullLoad(const Character& hero) {
  // Without a waiting raid for the leader's class, the record's own fullSaving decides alone. With
  // one, two signs are checked: the program has run for less than 30 seconds, or the hero is bare.
  if (!KeptRaid::of(classOfLeader()).isWaiting()) return false;
  if (engine::time::unscaledNow() < 30) {
    engine::log::info("Forcing full character load on game restart");
    return true;
  }
  // One item in the bag, or anything on the head, the body or in the hand, is enough to show that
  // the hero arrived with his equipment. Loading him again would replace it.
  if (!hero.inventory.empty() || hero.Head || hero.Weapon || hero.Body) return false;
  engine::log::info(
      "Forcing full character load - character has no equipment but should be loaded");
  return true;
}

// Null is accepted, because LoadObjects passes the second hero whether or not there is one.
void gatherCompanions(const Ref<Character>& hero) {
  if (!hero) return;
  hero->checkPet = false;
  hero->get<Controller>()->SetSpawnedMobsPositions(false, true);
}

// --- Objects ---

bool cameWithHeroes(const SavingObject& saving) {
  // True for mercenaries and for any creature of the human faction. Outside camps, clearScene
  // spares these.
  const auto creature = saving.get<Creature>();
  return saving.get<MercenaryController>() || (creature && creature->faction == c::Factions::Human);
}

// Removes objects that the records will restore. In a camp, these are only objects that are saved.
void clearScene(const Dung& record) {
  // Must run before restoreAll, or it would destroy what has just been restored. In a static
  // location, an object goes if its `active` is set; elsewhere, everything goes except those who
  // came with the heroes.
  for (const auto& saving : engine::findAll<SavingObject>())
    if (saving && (record.staticLocation ? saving->active : !cameWithHeroes(*saving)))
      engine::destroy(Ref(&saving->object()));
}

// Other players only see items that are shared.
Ref<SceneObject> shareWithFriends(const Ref<SceneObject>& drop) {
  // The result can be another object than the argument, so callers must go on with what is
  // returned.
  return GameManager::isOnline() ? ItemDrop::Share(drop, drop->position()) : drop;
}

// Builds one piece from the record's path, sets its state, and only then shares it. A record that
// gives no item or no drop is skipped without an error.
void restoreItem(const DungObject& saved) {
  // A copy, because the path comes from the outer record and the count is set separately below.
  DungItem one = saved.dropItem;
  one.path = saved.path;
  one.count = 1;
  const auto items = DungeonSaving::itemsOf(one);
  const auto object = items.empty() ? nullptr : items[0]->CreateDrop();
  if (!object) return;
  object->position(saved.position);
  object->angle(saved.rotation.degrees());
  auto drop = object->get<ItemDrop>();
  drop->item = items[0];
  drop->wasLoaded = true;
  // The count is applied to usable items only, as other kinds stay single. A saved 0 becomes 1,
  // and 5000 becomes 999.
  if (const auto stack = as<SO_ItemUsable>(drop->item))
    stack->count = std::clamp(saved.dropItem.count, 1, 999);
  // For dropped items, uniqueID holds a marker instead of a number: quest, recipe or thrown. At
  // most one of them can apply.
  if (saved.uniqueID == object_states::quest) drop->effect = DropEffect::EVENT;
  // From here on, `drop` belongs to the object that sharing returned. The recipe and thrown marks
  // below must be set on that one, not on the object created above.
  drop = shareWithFriends(object)->get<ItemDrop>();
  if (saved.uniqueID == object_states::recipe) drop->SetAsRecipe();
  drop->isPlayerDrop = saved.uniqueID == object_states::thrown;
  if (drop->isPlayerDrop && drop->NetEntity) drop->NetEntity->SetPlayerDrop();
}

// Returns null if the path has no model, and logs it. Both callers then leave the record out.
Ref<SceneObject> spawnSaved(const DungObject& saved) {
  const auto model = DungeonSaving::ResourcesLoad(saved.path);
  if (model) return engine::spawn(model, {saved.position, saved.rotation.degrees()});
  engine::log::info("<color=red>OBJECT NOT FOUND:</color> " + saved.path);
  return {};
}

// A record marked as a drop is handled by restoreItem alone, so its uniqueID is not read by
// object_states.
void restoreObject(const DungObject& saved) {
  if (saved.drop) return restoreItem(saved);
  const auto object = spawnSaved(saved);
  if (!object) return;
  object_states::restore(*object, saved);
  if (!saved.scenarioObjectId.empty())
    UniqueObjOnScene::EnsureOnRootWithPersistedId(object, saved.scenarioObjectId);
  // Objects whose records are not marked as drops can carry an ItemDrop too. They are shared only
  // after their state is back, so that the restored value is there when others get them.
  if (object->get<ItemDrop>()) shareWithFriends(object);
}

// A markup of -1 means that the record has no stock, and the trader keeps his own. Other values
// are clamped to 0 through 999. The shop may be inactive, so the search includes inactive
// children.
void restock(const Ref<SceneObject>& trader, const DungTrader& saved) {
  const auto shop =
      trader ? trader->getInChildren<UO_Shop>(SceneObject::Inactive::Include) : nullptr;
  if (!shop || saved.priceMarkup == -1) return;
  shop->initialized = true;
  shop->SetInventory(saved.inventory);
  shop->SetMarkup(std::clamp(saved.priceMarkup, 0, 999));
}

// An invalid record does not stop the others from being restored.
void restoreObjects(const std::vector<DungObject>& records) {
  for (const DungObject& saved : records) {
    try {
      restoreObject(saved);
    } catch (const std::exception& e) {
      engine::log::error(std::string("ERROR: loading of drop - ") + e.what());
    }
  }
}

// Runs one step for one creature and logs a failure with its path, so that the next record still
// gets its turn. Trader records are accepted here as well.
void guarded(const DungMob& saved, const auto& restore) {
  try {
    restore();
  } catch (const std::exception& e) {
    engine::log::error("ERROR: loading of mobs - [" + saved.path + "]: " + e.what());
  }
}

void restoreAll(DungeonSaving& from) {
  restoreObjects(from.DO);
  for (const DungMob& saved : from.DO_mob)
    if (from.dung->fullSaving || !saved.mercenary)  // otherwise, mercenaries have come along
      guarded(saved, [&] { from.LoadMob(saved); });
  // LoadMob may return null for a trader without a model, which restock accepts.
  for (const DungTrader& saved : from.DO_traders)
    guarded(saved, [&] { restock(from.LoadMob(saved), saved); });
}

// --- The floor as a whole ---

// Updates the camp script's list of people, because they have been replaced.
void introducePeople() {
  // People who are gone are removed first. Then those in the scene are added if they are not
  // listed yet, so nobody appears twice. Places without a camp script need nothing.
  const auto script = engine::findFirst<ScriptManager>();
  if (!script) return;
  std::erase_if(script->allNPCs, [](const auto& npc) { return !npc; });
  for (const auto& npc : engine::findAll<NPC>())
    if (!contains(script->allNPCs, npc)) script->allNPCs.push_back(npc);
}

// The old links are dropped first, so a blank text leaves none. A text that cannot be read throws,
// and nothing here or in LoadObjects catches it: the exits are then not restored.
void restoreLinks(QuarrydeepMap::ConnectionsData& links) {
  links = {};
  const std::string text = Prefs::GetString(keys::dungData_connections, "");
  if (isBlank(text)) return;
  if (std::string error; !engine::json::load(links, text, &error))
    throw std::invalid_argument("the saved links cannot be read: " + error);
  links.LoadConnections();
}

void restoreExits(DungeonSaving& from) {
  GameManager& run = *from.GM;
  Generation& generator = *from.Gen->GEN;
  // A start of exactly zero counts as not saved, and the generator keeps its own position.
  if (from.dung->start != engine::Vec2{}) generator.charPos = from.dung->start;
  if (const auto friends = DungeonNetworkManager::Instance; friends && engine::net::isHost()) {
    // Sends charPos, so the saved start must already have been applied above.
    friends->SetStartPoint(generator.charPos);
    friends->noteReturn(true, from.dung->wasCleared);
  }
  const auto stairs = engine::findByTag("Stairs");
  if (stairs.empty())
    generator.RestartGeneration();
  else
    generator.stairsOnThisFloor = stairs[0];
  // LoadMob collected these captains while the stairs were not known yet. The exchange empties the
  // list, so a captain is not bound a second time.
  for (const auto& captain : std::exchange(from.pendingCaptainsForStairs, {}))
    if (captain) captain->TryBindCaptainToStairs();
  run.floorWasCleared = from.dung->wasCleared;
  run.PIM->CharacterStats_ShowHeal(from.dung->healingAvailable);
  Offers& second = run.PIM->offers[1];
  // A negative value means that nothing was saved for the second hero, and his offer stays as it
  // is. 0 forbids and any larger number allows; the portal below works the same way.
  if (from.dung->healingAvailable_2 >= 0) second.mayHeal = from.dung->healingAvailable_2 != 0;
  // The portal and the arrow to the exit are only restored on a floor that has stairs.
  if (stairs.empty()) return;
  run.PIM->CharacterStats_ShowPortal(from.dung->teleportAvailable);
  if (from.dung->teleportAvailable_2 >= 0)
    second.mayOpenPortal = from.dung->teleportAvailable_2 != 0;
  if (run.floorWasCleared) run.CreateDirArrow();
}

// --- Monsters ---

void enlist(GameManager& run, Mob& mob, const DungMob& saved) {
  // Most bosses update themselves, and keep the floor from being cleared anyway.
  if (const auto boss = mob.get<BossAI>(); boss && !boss->autoAddToGM) return;
  const bool stepsItself = bool(mob.get<NPC>());
  // Creatures without a master are done here. The rest of this function is for companions and
  // mercenaries.
  if (!saved.mercenary) return run.AddMob(mob.get<AIController>(), !stepsItself);
  const auto second = run.Player_Mine(saved.master);
  const auto leader = second ? second : run.Player_Mine();  // the second player may have gone home
  const auto master = leader ? leader->get<PlayerController>() : nullptr;
  // An animal or other companion is first taken out of the run's monsters and then befriended. A
  // creature with a MercenaryController is hired instead, with its armour raised by its level and
  // its stamina filled.
  if (!mob.get<MercenaryController>()) {
    brain::leaveRun(*mob.get<AIController>());
    befriend(*mob.get<AIController>(), *master);
  } else {
    mob.Armor += mob.lvl;
    mob.ST_cur(mob.ST_max());
    MercenaryController::SetAsMercenary(&mob, master);
  }
  // The order is clamped to the known behaviours, so a damaged number cannot select one that does
  // not exist.
  if (const auto pet = mob.get<MobPet>())
    pet->ChangeBegaviour(PetBehaviours(std::clamp(saved.order, 0, int(PetBehaviours::Angry))),
                         true);
}

// These values depend on the difficulty, chance, and the order of changes, so they cannot be
// calculated again.
void restoreStrength(Mob& mob, const DungMob& saved) {
  // A companion's bonuses depend on its health, which an affix has changed.
  const auto ai = saved.mercenary ? mob.get<AIController>() : nullptr;
  if (const auto master = ai && ai->followTarget ? ai->followTarget->get<Character>() : nullptr)
    master->AddCompanionPassiveSkillBonuses(&mob);
  // The saved maximum includes hpMod and the companion bonus, so both are taken out to find the
  // base. With a saved 250, hpMod 10 and a bonus of 20 on a base of 100, the share is 0.2. The
  // base becomes 240 / 1.2 = 200 and the bonus 40, which together with 10 make 250 again.
  if (saved.hp_max > 0) {  // bonuses from its master's perks are added separately
    const float share = mob.hpMod_companion / mob.hpMax;
    mob.HP_max((saved.hp_max - mob.hpMod) / (1 + share));
    mob.hpMod_companion = mob.hpMax * share;
  }
  if (saved.attackDamage > 0) mob.attackDamage = saved.attackDamage;
  // 0 is a valid amount of experience here, unlike the damage above, where 0 means not saved.
  if (saved.experience >= 0) mob.XP_price = saved.experience;
  // The exchange stores the saved price and returns the former one. If that was 10 and 4 is saved,
  // the creature is worth less, and its loot is rolled again unless it holds saved items.
  const bool isWorthLess =
      saved.price >= 0 && std::exchange(mob.mobPrice, saved.price) > saved.price;
  if (isWorthLess && saved.held.empty()) mob.RegenerateRuntimeDeathLoot();
  // A size of 0 means not saved. Others are kept between a quarter and four times the normal size.
  if (saved.size.x > 0 && mob.autoSetScale)
    mob.object().localScale(std::clamp(saved.size.x, 0.25f, 4.f));
}

}  // namespace

Ref<SceneObject> DungeonSaving::ResourcesLoad(const std::string& path) {
  return SavingObject::LoadPrefabFromStoredPath(path);
}

// Returns the object even if it has no Mob, or null if its model is missing. The order matters:
// level and affix, Init, held items, the master, strength, and current health last, because the
// steps before it can change the maximum.
Ref<SceneObject> DungeonSaving::LoadMob(const DungMob& saved) {
  const auto object = spawnSaved(saved);
  if (!object) return {};
  object_states::restore(*object, saved);
  if (const auto mob = object->get<Mob>()) {
    // Switched off before Init, since the level and health come from the record.
    mob->FullHP = mob->autoSetLvl = false;
    // Cleared again below only where a saved affix still has to be applied.
    mob->upperWasUsed = true;
    if (saved.isExtra) {  // creating it has added it to the mobs that must die
      GameManager::Instance->RemoveMob(mob->get<AIController>());
      mob->uncheckInGM = true;
    }
    const int level = std::clamp(saved.lvl, 0, highestLevel);
    const auto boss = object->get<BossAI>();
    const auto affix = MobUppers(saved.mobUpgrade);
    if (boss) {
      // Bosses take level, health and damage in this one call, and skip Init, restoreStrength and
      // SetHP_afterLoad below.
      boss->PrepareFromSave(level, saved.hp_cur, saved.hp_max, saved.attackDamage);
    } else {
      mob->lvl = level;
      if (affix > MobUppers::normal && affix < MobUppers::_endValue) {  // as for a new creature
        mob->upper = affix;
        mob->upperWasUsed = false;
      }
      mob->Init();
      mob->ST_cur(mob->ST_max());
    }
    if (const auto eater = object->get<AI_DropItemFriend>())
      for (const DungItem& thing : saved.held)
        for (const auto& item : itemsOf(thing)) eater->hold(item, true);
    // Must precede restoreStrength, which looks for a companion's master through followTarget.
    enlist(*GameManager::Instance, *mob, saved);
    // A captain is bound to the stairs, which are looked up only after all creatures are restored.
    // Until then he waits in the list that restoreExits empties.
    if (boss && affix == MobUppers::HERO_CAPTAIN) {
      mob->SetHeroCaptain();
      pendingCaptainsForStairs.push_back(mob);
    } else if (affix > MobUppers::normal && mob->upper != affix) {
      mob->upperWasUsed = false;
      mob->upper = affix;
      mob->UseUppers();
    }
    if (!boss) {
      restoreStrength(*mob, saved);
      mob->SetHP_afterLoad(saved.hp_cur);
      mob->OnGetDamage();  // its picture may depend on its health
    }
  }
  if (!saved.scenarioObjectId.empty())
    UniqueObjOnScene::EnsureOnRootWithPersistedId(object, saved.scenarioObjectId);
  return object;
}

// Restores only the companions from the stored list, each guarded separately, and then gathers
// them around the local heroes.
void DungeonSaving::loadCompanions() {
  JsonHelper::Wrapper<DungMob> mobs;  // if the list is damaged, heroes come without companions
  engine::json::load(mobs, Prefs::GetString(keys::dungData_mobsData, ""));
  for (const DungMob& saved : mobs.Items)
    if (saved.mercenary) guarded(saved, [&] { LoadMob(saved); });
  for (const auto& hero : GM->Player_Local()) hero->ctrl->SetSpawnedMobsPositions(false, true);
}

void loose_things::putBack(const std::string& saved) {
  // The text is read before anything is destroyed, so if reading throws, the items in the place
  // stay.
  const auto records = JsonHelper::FromJson<DungObject>(saved);
  for (const auto& drop : engine::findAll<ItemDrop>()) engine::destroy(Ref(&drop->object()));
  restoreObjects(records);
}

// Restores a whole floor. Heroes come first, because companions need a master; then the old
// objects make way for the saved ones; exits come last, because they need the restored stairs and
// captains.
void DungeonSaving::LoadObjects() {
  if (!GM) GM = GameManager::Instance;
  if (!GM->Player_Mine(0)) GM->CheckNewPlayers();
  const Ref<Character> first = GM->Player_Mine(0);
  // Asking for the second hero can give the first one again, which counts as having no second.
  const Ref<Character> second = GM->Player_Mine(1) != first ? GM->Player_Mine(1) : nullptr;
  engine::log::info("LoadObjects starting...");
  pendingCaptainsForStairs.clear();
  placeHeroes(*dung, *first, second);
  // The request is used up by reading it, so it holds for one load. It is written into the record
  // because restoreAll reads fullSaving as well, to decide about mercenaries.
  if (std::exchange(forcedFullLoadOnce, false)) dung->fullSaving = true;
  const bool isFull = dung->fullSaving || needsFullLoad(*first);
  if (isFull) {
    LoadPlayer(*dung, first, true);
    if (second) LoadPlayer(Dung::CreateDungForSecondCharacter(*dung), second, true);
  } else {
    Gen->useCustomCP = true;
    Gen->customCharacterPosition = dung->position;
    for (const auto& hero : {first, second}) gatherCompanions(hero);
  }

  clearScene(*dung);
  restoreAll(*this);
  introducePeople();
  // Adding creatures may have changed the count, so the saved one is set after restoreAll. 0 or
  // less keeps the current count.
  if (dung->maxMobs > 0) GM->mobsCount = dung->maxMobs;
  // On a floor without monsters to kill, living heroes get full health. This must follow the line
  // above, which can still change the count.
  for (const auto& hero : {first, second})
    if (hero && hero->alive && GM->mobsCount == 0) hero->HP_cur(hero->HP_max());
  if (GM->Inventory) GM->Inventory->SetCharacter(first);
  if (isFull) ApplyInventoryFromDung(first, second);
  restoreLinks(connectionsData);
  restoreExits(*this);
  // Restored monsters see as far as usual. Only this mode changes it.
  if (TowerMod::isActive(TowerMod::ModTypes::Rush)) GM->Recalculate_AI_Range();
  // Started as a separate routine, so the log line below does not mean that the perks have been
  // chosen.
  if (isFull) GM->start(offerMissedPerks(GM));
  engine::log::info("LoadObjects finished");
}
