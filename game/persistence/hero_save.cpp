// DungeonSaving: heroes with their equipment and bags.
#include <fmt/format.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/quick_slots.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/monsters/companion.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/grants.h"
#include "game/persistence/records.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::as;
using engine::Ref;
using engine::texts::isBlank;
using Prefs = FileBasedPrefs;
using QuickSlots = decltype(Dung::usableSlots);

namespace {

const char* textOf(bool value) { return value ? "True" : "False"; }

// --- Equipment ---

template <class Kind>
void putOn(Character& hero, Ref<Kind>& slot, const DungItem& saved) {
  if (slot || saved.path.empty()) return;
  const auto item = as<Kind>(Character::ItemCopy(engine::resources::find<Kind>(saved.path)));
  if (!item) return;
  if constexpr (std::is_same_v<Kind, SO_ItemTrash>) {
    item->wasCreatedInFortress = saved.wasCreatedInFortress;
    item->isLocked = saved.isLocked;
    item->uniqueID = saved.uniqueID;
    DungeonSaving::GetCurses(item, saved);
    hero.EquipArtifact(slot = item);
  } else {
    DungeonSaving::GetEffects(item, saved);
    if constexpr (std::is_same_v<Kind, SO_ItemRing>)
      hero.EquipArtifact(slot = item);
    else
      GameManager::Instance->Inventory->EquipItem(item);
  }
}

struct Slot {
  const char* name;
  DungItem Dung::*record;
  Ref<SO_Item> (*worn)(const Character&);
  void (*restore)(Character&, const DungItem&);
};

template <auto field>
constexpr Slot slot(const char* name, DungItem Dung::*record) {
  return {name, record, [](const Character& hero) { return Ref<SO_Item>(hero.*field); },
          [](Character& hero, const DungItem& saved) { putOn(hero, hero.*field, saved); }};
}

// In the order in which the items are put on.
constexpr Slot slots[] = {
    slot<&Character::Head>("Helmet", &Dung::head),
    slot<&Character::Body>("Armor", &Dung::body),
    slot<&Character::Weapon>("Weapons", &Dung::weapon),
    slot<&Character::ShieldWeapon>("Shield weapon", &Dung::shieldWeapon),
    slot<&Character::Shield>("Shield", &Dung::shield),
    slot<&Character::Art1>("Art 1", &Dung::art1),
    slot<&Character::Art2>("Art 2", &Dung::art2),
    slot<&Character::Art3>("Art 3", &Dung::art3),
    slot<&Character::Ring1>("Ring 1", &Dung::ring1),
    slot<&Character::Ring2>("Ring 2", &Dung::ring2),
};

void restoreEquipment(const Dung& record, Character& hero) {
  for (const Slot& slot : slots) {
    try {
      slot.restore(hero, record.*slot.record);
    } catch (const std::exception& e) {
      engine::log::error(fmt::format(
          "<color=red>Items load error;</color> try load <color=yellow>{}</color> has exception: "
          "\n{}",
          slot.name, e.what()));
    }
  }
}

// --- One hero as a record ---

QuickSlots quickSlotsOf(const Character& hero) {
  QuickSlots places{};
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (!hero.isQuickSlotFilled(int(i)))
      places[i] = -1;
    else if (const auto found = std::ranges::find(hero.inventory, Ref<SO_Item>(hero.usables[i]));
             found != hero.inventory.end())
      places[i] = int(found - hero.inventory.begin());
  }
  return places;
}

constexpr SkillType skillSlots[] = {SkillType::SpeedAttack, SkillType::StrengthSkill,
                                    SkillType::SpecialSkill};

bool areSkillsDealt() { return TowerMod::isActive(TowerMod::ModTypes::RandomSkillsEachFloor); }

std::string nameOf(const Ref<CharacterSkill>& skill) {
  return skill ? engine::resources::pathOf(*skill) : "";
}

std::vector<std::string> dealtSkills(const PlayerController& control) {
  std::vector<std::string> names;
  if (!areSkillsDealt()) return names;
  for (const SkillType slot : skillSlots) names.push_back(nameOf(control.GetSkillDefault(slot)));
  return names;
}

std::vector<std::string> chosenSkills(const PlayerController& control) {
  std::vector<std::string> names;
  for (const auto& [skill, insteadOf] : control.skillChoices)
    names.insert(names.end(), {nameOf(skill), nameOf(insteadOf)});
  return names;
}

Ref<MobPet> ownCompanion(const PlayerController& control) {
  for (const auto& companion : control.Pets)
    if (const auto pet = companion ? companion->get<MobPet>() : nullptr;
        pet && pet->companionType == MobPet::companionTypes::constantPet)
      return pet;
  return {};
}

// Fallen companions are up again when the run is resumed, with the health they would have got.
float healthToKeep(const MobPet& pet) {
  const float now = pet.HP_cur() / pet.HP_max();
  const auto skills = pet.alive ? nullptr : pet.PetSkills();
  if (!skills) return now;
  return std::max(now, float(skills->GetValue(PetBonusTypes::Immortal_HpMaxRegPercent)) / 100);
}

void saveHero(Dung& record, const Ref<Character>& hero) {
  using engine::toIntTowardZero;
  const auto control = hero->get<PlayerController>();
  record.hp_cur = hero->alive ? std::max(toIntTowardZero(hero->HP_cur()), 1) : -1;
  record.mp_cur = toIntTowardZero(hero->ST_cur());
  // The parts may add up to slightly less than a whole number.
  record.xp_cur = toIntTowardZero(hero->xp_cur + hero->xp_localCounter + 0.01f);
  record.position = hero->object().position();
  record.rotation = SavedRotation::aboutZ(hero->object().angle());
  record.petAlive = control->HasOwnPet();
  record.petResCounter = control->GetPetResCount();
  if (const auto pet = ownCompanion(*control)) record.petHealth = healthToKeep(*pet);
  record.bonusChestActive = hero->bonusChestActive;
  record.killedMobs = hero->killedMobs_normal;
  record.killedMobs_upper = hero->killedMobs_upper;
  record.killedMobs_elite = hero->killedMobs_elite;
  record.killedMobs_champions = hero->killedMobs_champions;
  record.killedMobs_bosses = hero->killedMobs_bosses;
  record.deepCleared = control->GetClearedFloorsCount();
  record.score = control->GetScore();
  record.usableSlots = quickSlotsOf(*hero);
  record.skills = dealtSkills(*control);
  record.chosenSkills = chosenSkills(*control);
  DungeonSaving::SaveCharacter_Perks(record, hero);
  DungeonSaving::SetCharacterData(record, hero);
}

void saveBag(std::vector<DungItem>& records, const Character& hero) {
  for (const auto& item : CraftingForgeUI::inventoryWithSlots(hero))
    if (DungItem record = DungeonSaving::bagRecord(item); !record.path.empty())
      records.push_back(std::move(record));
}

// --- And back ---

constexpr int mostCounted = 100'000'000;  // so that sums cannot overflow

int clampedCount(int value) { return std::clamp(value, 0, mostCounted); }

void restoreStrength(const Dung& record, Character& hero) {
  hero.HP_cur(float(record.hp_cur));
  hero.ST_cur(float(record.mp_cur));
}

// Otherwise, a player could reload until he likes the skills.
void restoreDealtSkills(const Dung& record, PlayerController& control) {
  if (!areSkillsDealt() || record.skills.size() != std::size(skillSlots)) return;
  Ref<CharacterSkill>* const own[] = {&control.def_skillsCached_spd, &control.def_skillsCached_str,
                                      &control.def_skillsCached_spec};
  for (std::size_t i = 0; i < std::size(own); ++i)
    if (const auto skill = engine::resources::find<CharacterSkill>(record.skills[i]))
      *own[i] = skill;
}

void restoreSkills(const Dung& record, PlayerController& control) {
  restoreDealtSkills(record, control);
  const auto& chosen = record.chosenSkills;
  if (chosen.size() == 2 * control.skillChoices.size())  // missing in older saves
    for (std::size_t i = 0; i < control.skillChoices.size(); ++i)
      control.skillChoices[i] = {engine::resources::find<CharacterSkill>(chosen[2 * i]),
                                 engine::resources::find<CharacterSkill>(chosen[2 * i + 1])};
  control.LoadDefault(false);
}

// The companion appears shortly after its hero, with full health.
engine::Routine woundCompanion(Ref<PlayerController> master, float health) {
  for (int frame = 0; frame < 60 && master && !ownCompanion(*master); ++frame)
    co_await engine::nextFrame();
  co_await engine::nextFrame();
  if (const auto pet = master ? ownCompanion(*master) : nullptr)
    pet->HP_cur(std::clamp(health, 0.01f, 1.f) * pet->HP_max());
}

void restoreKills(const Dung& record, Character& hero) {
  hero.killedMobs_normal = clampedCount(record.killedMobs);
  hero.killedMobs_upper = clampedCount(record.killedMobs_upper);
  hero.killedMobs_elite = clampedCount(record.killedMobs_elite);
  hero.killedMobs_champions = clampedCount(record.killedMobs_champions);
  hero.killedMobs_bosses = clampedCount(record.killedMobs_bosses);
}

// Equipment goes directly to the bag, because AddItem would equip it.
void putInBag(Character& hero, const DungItem& saved) {
  for (const auto& item : DungeonSaving::itemsOf(saved)) {
    if (engine::is<SO_ItemUsable>(item) || !hero.IsInventoryHasPlace() ||
        !hero.CheckUniqueItem(item))
      hero.AddItem(item, {}, false, false);
    else
      hero.inventory.push_back(item);
  }
}

// `begin` is the index of the hero's first item. Incomplete stacks may have been merged, so the
// index of an item can differ.
void restoreQuickSlots(Character& hero, const QuickSlots& places, const std::vector<DungItem>& bags,
                       int begin) {
  if (places[0] == 0 || places[1] == 0) return;  // the record was never filled in
  std::ranges::fill(hero.usables, nullptr);
  for (std::size_t i = 0; i < std::min(places.size(), hero.usables.size()); ++i) {
    if (places[i] < 0) continue;
    const std::string& path = bags.at(std::size_t(begin + places[i])).path;
    const auto found = std::ranges::find_if(hero.inventory, [&](const Ref<SO_Item>& item) {
      const auto usable = as<SO_ItemUsable>(item);
      return usable && usable->savingObjectPath == path && !contains(hero.usables, usable);
    });
    if (found != hero.inventory.end()) hero.usables[i] = as<SO_ItemUsable>(*found);
  }
}

}  // namespace

// --- Saving ---

void DungeonSaving::SetCharacterData(Dung& record, Ref<Character> hero) {
  for (const Slot& slot : slots) record.*slot.record = wornRecord(slot.worn(*hero));
}

void DungeonSaving::SavingProcess_Character(Dung& record, int playerPosID) {
  if (!GM) GM = GameManager::Instance;
  const Ref<Character> first = GM->Player_Mine(0);
  const Ref<Character> second = GM->Player_Mine(1) != first ? GM->Player_Mine(1) : nullptr;
  const Ref<Character> leader = playerPosID < 0 ? nullptr : GM->Player_Mine(playerPosID);
  saveHero(record, first);
  if (leader) record.position = leader->object().position();
  inv.clear();
  saveBag(inv, *first);
  ItemsGrantApplier::heroesSaved();
  if (!second) return;

  Dung own;
  saveHero(own, second);
  if (leader) own.position = record.position;
  record.keepSecondCharacter(own);
  record.firstCharInvSize = int(inv.size());
  saveBag(inv, *second);
}

void DungeonSaving::notePointsOf(const Character& hero, bool isNewLevel) {
  noteExchange();
  if (!GameManager::Instance) return;
  if (isNewLevel) KeptRaid::of(int(hero.charClass)).spendExperience();
  if (WorldManager::ThisLocationCanBeSaved() || !WaitingFloor::has(WaitingFloor::Save::Reserve))
    return;
  const bool isSecond = GameManager::localHero(1) == &hero;
  for (const std::string prefix : {"", keys::reserve_})
    for (const char* place : {keys::dungData_data, keys::staticData_data}) {
      Dung record;
      if (!engine::json::load(record, Prefs::GetString(prefix + place, ""))) continue;
      int& experience = isSecond ? record.xp_curSecChar : record.xp_cur;
      // The current experience may be lower, but a hero who has died here gets the saved one back.
      experience = isNewLevel ? 0 : int(keptExperience(float(experience), hero.lvl));
      Prefs::SetString(prefix + place, engine::json::save(record));
    }
}

Dung DungeonSaving::GetCharacterData(int playerIndex, std::string& inventory) {
  inventory.clear();
  const auto hero = GameManager::localHero(playerIndex);
  if (!hero) {
    engine::log::error(
        fmt::format("GetCharacterData: character is null for playerID {}", playerIndex));
    return {};
  }
  Dung record;
  saveHero(record, hero);
  record.endlessDung = GameManager::isEndless();
  record.deep = Prefs::GetInt(keys::curDeep, 1);
  record.location = int(GameManager::Instance->location);
  if (GenerationManager::Instance) record.locationGen = int(GenerationManager::Instance->mapType);
  record.locationName = Prefs::GetString(keys::prevLocation, "");
  inventory = GetInventoryString(CraftingForgeUI::inventoryWithSlots(*hero));
  ItemsGrantApplier::heroesSaved();
  engine::log::info("inventoryData: " + inventory);
  return record;
}

// --- Restoring ---

void DungeonSaving::LoadPlayer(const Dung& record, Ref<Character> hero, bool addClearsAndScore) {
  if (!GM) GM = GameManager::Instance;
  if (hero->Head || hero->Body || hero->Weapon || hero->ShieldWeapon || hero->Shield)
    engine::log::warning(fmt::format(
        "LoadPlayer: у персонажа уже есть экип ДО загрузки сейва (dung.fullSaving={}). Уже занятые "
        "слоты будут пропущены, чтобы не задублировать - если тут ожидалась полная загрузка с "
        "нуля, "
        "это повод перепроверить.",
        textOf(record.fullSaving)));
  const auto control = hero->get<PlayerController>();
  hero->checkPet = record.petAlive;
  hero->checkPetTempResCounter = clampedCount(record.petResCounter);
  restoreStrength(record, *hero);
  hero->xp_cur = float(clampedCount(record.xp_cur));
  if (addClearsAndScore) {
    control->ClearedFloorsSet(clampedCount(record.deepCleared));
    control->AddScore(clampedCount(record.score) * 10);
  }
  restoreKills(record, *hero);
  // A ghost could never leave the dungeon if nobody is there to revive him.
  const bool isAlone = std::ranges::none_of(
      GM->playerList, [&](const auto& other) { return other && other != hero && other->alive; });
  if (record.hp_cur < 0 && !isAlone) {
    hero->alive = false;
    hero->SetGhostState();
  }
  try {
    LoadCharacter_Perks(record, hero);
  } catch (const std::exception& e) {
    engine::log::error(std::string("<color=red>LoadCharacter_Perks error;</color> \n") + e.what());
  }
  if (record.bonusChestActive && GM->BonusChestBuff)
    hero->AddEffect(GM->BonusChestBuff, {.pop = true});
  GM->Inventory->SetCharacter(hero);
  restoreEquipment(record, *hero);
  restoreStrength(record, *hero);  // last, because perks and equipment raise the limits
  restoreSkills(record, *control);
  if (record.petHealth > 0) start(woundCompanion(control, record.petHealth));
  if (record.hp_cur < 0 && isAlone) hero->HP_cur(hero->HP_max() / 2);
  hero->EquipCheckDefaults();
  control->SetSpawnedMobsPositions(false, true);
}

namespace {

// The second player's gamepad is off, so his run is kept at home until he plays again.
void keepSecondRaid(const Dung& both, std::vector<DungItem>& bags) {
  const auto bag =
      bags.begin() + std::clamp<std::ptrdiff_t>(both.firstCharInvSize, 0, std::ssize(bags));
  KeptRaid::keepSaved(both, 1, JsonHelper::ToJson(std::vector(bag, bags.end())));
  bags.erase(bag, bags.end());
}

}  // namespace

void DungeonSaving::ApplyInventoryFromDung(Ref<Character> hero1, Ref<Character> hero2) {
  if (!hero1 || !dung) return;
  if (!hero2 && dung->posSecChar != engine::Vec2{}) keepSecondRaid(*dung, inv);
  for (int i = 0; i < std::ssize(inv); ++i)
    putInBag(hero2 && i >= dung->firstCharInvSize ? *hero2 : *hero1, inv[std::size_t(i)]);
  try {
    if (hero1->usables.empty())
      for (const auto& hero : {hero1, hero2})
        if (hero) hero->usables.assign(std::size_t(quickSlotsOfFortress()), {});
    restoreQuickSlots(*hero1, dung->usableSlots, inv, 0);
    if (hero2) restoreQuickSlots(*hero2, dung->usableSlotsSecChar, inv, dung->firstCharInvSize);
  } catch (const std::exception& e) {
    engine::log::warning(std::string("EXCEPTION ON LOAD [load usable items]: ") + e.what());
  }
  for (const auto& hero : {hero1, hero2})
    if (hero) hero->InitUsableSlots();
}

void DungeonSaving::welcomeSecondPlayer(const Dung& record) {
  if (record.posSecChar == engine::Vec2{} || !KeyBinding::Instance) return;
  // The floor may still contain a second hero who was sent home from the camp.
  if (GenerationManager::HasExistingLocalPlayer(0) && !GenerationManager::HasExistingLocalPlayer(1))
    return;
  if (!GenerationManager::HasExistingLocalPlayer(1)) KeyBinding::Instance->CheckSecondPlayer();
  if (!KeyBinding::isSplitScreen()) KeyBinding::Instance->AutoAddSecondPlayer();
  KeyBinding::Instance->ActivatePlayersAll(true);
  if (SettingsManager::Instance) SettingsManager::Instance->Inp_GamepadUI_min(0);
}

// --- A hero who had returned to the fortress ---

namespace {

std::optional<Dung> parseHero(const std::string& text, int player, int heroClass) {
  const std::string who = fmt::format("for playerID {}, curChar {}", player, heroClass);
  Dung record;
  std::string error;
  if (isBlank(text)) {
    engine::log::error("LoadCharacterFromString: data is null or empty " + who);
  } else if (!engine::json::load(record, text, &error)) {
    engine::log::error(error.empty() ? "LoadCharacterFromString: failed to parse Dung data " + who
                                     : "LoadCharacterFromString: exception parsing data " + who +
                                           ": " + error);
  } else {
    engine::log::info(fmt::format(
        "LoadCharacterFromString: parsed Dung data - HP={}, MP={}, XP={}, fullSaving={}",
        record.hp_cur, record.mp_cur, record.xp_cur, textOf(record.fullSaving)));
    return record;
  }
  return {};
}

}  // namespace

void DungeonSaving::LoadCharacterFromString(const std::string& data, int playerIndex,
                                            int classIndex) {
  engine::log::info(fmt::format("LoadCharacterFromString called: playerID={}, curChar={}",
                                playerIndex, classIndex));
  auto record = parseHero(data, playerIndex, classIndex);
  if (!record) return;
  if (!GM) GM = GameManager::Instance;
  if (!GM->Player_Mine(playerIndex)) GM->CheckNewPlayers();
  const auto hero = GM->Player_Mine(playerIndex);
  hero->FullHP = false;
  record->petAlive = true;
  record->petHealth = 0;
  record->skills.clear();                        // the new floor has chosen other skills
  record->hp_cur = std::max(record->hp_cur, 1);  // ghosts are revived at home
  LoadPlayer(*record, hero, false);
  hero->HP_cur(hero->HP_max());
  hero->xp_cur = keptExperience(hero->xp_cur, hero->lvl);  // he may have spent points at home

  const KeptRaid raid = KeptRaid::of(classIndex);
  hero->get<PlayerController>()->ClearedFloorsSet(raid.clearedFloors);
  Prefs::SetInt(playerIndex == 1 ? keys::towerScoreOnStart_2 : keys::towerScoreOnStart, raid.score);
  GM->curDungLvl = Prefs::GetInt(keys::curDeep, 1);
  if (isBlank(raid.bag)) return;
  try {
    inv = JsonHelper::FromJson<DungItem>(raid.bag);
    GM->Inventory->SetCharacter(hero);
    for (const DungItem& saved : inv) putInBag(*hero, saved);
  } catch (const std::exception&) {
    inv.clear();
  }
}

// --- A start in the camp, which has no save of its own ---

bool DungeonSaving::TryBeginColdCampCharacterRecoveryFromDungeonSave() {
  const auto record = std::make_shared<Dung>();
  if (!HasSavePrefs(false) ||
      !engine::json::load(*record, Prefs::GetString(keys::dungData_data, "")))
    return false;
  dung = record;
  JsonHelper::Wrapper<DungItem> bag;  // the heroes are restored even if it is damaged
  engine::json::load(bag, Prefs::GetString(keys::dungData_invData, ""));
  inv = std::move(bag.Items);
  const std::string& floor = isBlank(dung->sceneName) ? dung->locationName : dung->sceneName;
  if (isBlank(Prefs::GetString(keys::prevLocation, "")) && !isBlank(floor))
    for (const char* key : {keys::prevLocation, keys::prevLoc_temp}) Prefs::SetString(key, floor);
  welcomeSecondPlayer(*dung);
  return true;
}

void DungeonSaving::FinishColdCampCharacterRecoveryFromDungeonSave() {
  if (!dung) return;
  const Ref<Character> first = GameManager::localHero(0), second = GameManager::localHero(1);
  if (!first)
    return engine::log::warning("FinishColdCampCharacterRecoveryFromDungeonSave: no player 0");
  forcedFullLoadOnce = false;
  first->FullHP = false;
  if (second) second->FullHP = false;
  LoadPlayer(*dung, first, true);
  if (second) LoadPlayer(Dung::CreateDungForSecondCharacter(*dung), second, true);
  GM->Inventory->SetCharacter(first);
  ApplyInventoryFromDung(first, second);
  loadCompanions();
}

// --- For developers ---

namespace {

std::optional<Dung> describeKeptHero(int heroClass) {
  const KeptRaid raid = KeptRaid::of(heroClass);
  engine::log::info(fmt::format("hero text: {}, inventory text: {}", textOf(!raid.hero.empty()),
                                textOf(!raid.bag.empty())));
  std::string error;
  if (JsonHelper::Wrapper<DungItem> bag; engine::json::load(bag, raid.bag, &error))
    engine::log::info(fmt::format("carried records: {}", bag.Items.size()));
  Dung record;
  const bool isRead = engine::json::load(record, raid.hero, &error);
  if (!error.empty()) engine::log::error("cannot be parsed: " + error);
  if (!isRead) return {};
  engine::log::info(
      fmt::format("HP={}, MP={}, XP={}, alive={}, perks={}, head={}, weapon={}, body={}",
                  record.hp_cur, record.mp_cur, record.xp_cur, textOf(record.hp_cur >= 0),
                  record.perksCounter, textOf(!record.head.path.empty()),
                  textOf(!record.weapon.path.empty()), textOf(!record.body.path.empty())));
  return record;
}

}  // namespace

void DungeonSaving::DiagnoseCharacterData(int classIndex) {
  engine::log::info(fmt::format("=== DIAGNOSE CHARACTER {} ===", classIndex));
  describeKeptHero(classIndex);
  engine::log::info("=== END DIAGNOSE ===");
}

void DungeonSaving::TestCharacterLoadingLogic(int classIndex) {
  engine::log::info("=== TESTING CHARACTER LOADING LOGIC ===");
  if (const auto record = describeKeptHero(classIndex))
    engine::log::info(fmt::format("a full load would be forced: {}", textOf(!record->fullSaving)));
  engine::log::info("=== END TESTING ===");
}

void DungeonSaving::TestCharacterLoading() {
  engine::log::info("=== TESTING CHARACTER LOADING ===");
  describeKeptHero(classOfLeader());
  engine::log::info("=== END TEST ===");
}
