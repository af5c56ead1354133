#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/traps/trap.h"
#include "game/flow/kept_raid.h"
#include "game/flow/places.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/maps/play/death_rules.h"
#include "game/maps/revive.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/character_net_controller.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/settings/settings_manager.h"

RECORD(DeadCharacterData, location, endlessDung, floor, equipment, artifacts)

using engine::as;
using engine::is;
using engine::Ref;
using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

using Kind = Statistics::StatisticTypesChilds;

// --- Cause of death ---

std::optional<Kind> causeOfDeath(const GameManager& run, const Ref<engine::Object>& source) {
  if (const auto killer = as<Controller>(source)) {
    if (is<BossAI>(killer) || (run.BossArena && BossAI::InstanceOnFloor))
      return Kind::heroesDied_bosses;
    return is<Mob>(killer->_creature) ? std::optional(Kind::heroesDied_monster) : std::nullopt;
  }
  if (is<TrapObject>(source)) return Kind::heroesDied_traps;
  if (is<Debuff>(source)) return Kind::heroesDied_effects;
  return std::nullopt;
}

struct Killer {
  std::string name;
  int level = 0;
};

Killer killerOf(const Ref<engine::Object>& source) {
  const auto controller = as<Controller>(source);
  if (controller && controller->_creature)
    return {controller->_creature->creatureID, controller->_creature->lvl};
  if (const auto trap = as<TrapObject>(source)) return {trap->TrapID};
  if (const auto debuff = as<Debuff>(source)) return {engine::enumName(debuff->debuffType)};
  return {};
}

void reportDeath(const GameManager& run, const Character& hero) {
  const Killer killer = killerOf(hero.DamageSource);
  const auto inRaid = [](Statistics::StatisticTypes type) {
    return Statistics::GetValue_CurrentRaid(type);
  };
  AnalyticsManager::OnPlayerDied(engine::enumName(run.location), Prefs::GetInt(keys::curDeep, 0),
                                 killer.name, killer.level, hero.realLvl,
                                 inRaid(Statistics::StatisticTypes::floorsCleared),
                                 inRaid(Statistics::StatisticTypes::timeInGame));
}

// --- Monsters and devices react ---

void calmMonstersAround(Character& hero) {
  constexpr float radius = 5;
  if (!hero.ctrl) return;
  for (const auto& found :
       engine::physics::inCircle(hero.object().position(), radius, hero.ctrl->targets))
    if (const auto ai = found->get<AIController>(); ai && ai->_target == &hero.object())
      ai->_target = {};
}

void shakeDevices(int player) {
  if (!SettingsManager::NeedVibration(false)) return;
  engine::input::phoneVibration(0.8f, player);
  KeyBinding::Vibrate(0.8f, 0.5f, false, player);
}

void closeRunOf(const Character& hero) {
  const int heroClass = static_cast<int>(hero.charClass);
  if (KeptRaid::of(heroClass).isSetAside()) return;
  GameManager::RemoveCurrentRaidData(false, heroClass);
}

}  // namespace

// --- Death ---

void GameManager::CharacterDeath(Ref<Character> character) {
  if (deathOnce || DeathScreenNew::isOpen()) return;  // a run only ends once
  if (SettingsManager::Instance && SettingsManager::NeedVibration(false))
    engine::input::phoneVibration(0.4f, character->playerID());
  for (int i = 0; i < 2; ++i) character->CreateBlood(true, character->object().position());
  calmMonstersAround(*character);
  if (TryConsumeLifeCrossAndRevive(character)) return;

  deathOnce = true;
  engine::time::scale(_isConnected ? 1 : 0);
  using MapRules = QD_CustomMapRulesDeathHandler;
  if (MapRules::TryHandleBeforeDefeat(character) == MapRules::HandleResult::RespawnStarted) return;
  const auto fallen = Player_Local();  // includes heroes who died earlier and waited as ghosts
  run_end::leaveGear(*this);
  if (AchievementsManager::IsSignedIn()) AchievementsManager::SendAchievement("hero_died");
  shakeDevices(character->playerID());

  if (const auto cause = causeOfDeath(*this, character->DamageSource))
    Statistics::AddValue_All_Simple(*cause, false);
  if (!_isConnected)
    for (const Ref<Character>& hero : playerList) display::show(hero, false);
  run_end::report(*this, ProgressionStatus::Fail);
  SendAnalytics();
  using Outcome = DeathScreenNew::GameOverType;
  run_end::showResult(*this, _isConnected ? Outcome::RaidDeath : Outcome::Death);
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::heroesDied, false);
  SaveTimer();
  for (const Ref<Character>& hero : fallen) closeRunOf(*hero);
  reportDeath(*this, *character);
}

// --- What fallen heroes leave ---

namespace {

c::MapTypes landOfRun(const GameManager& run) {
  if (run.locationType == LocationTypes::generatedDungeon)
    return WorldManager::ConvertFromLocation(run.location);
  return AutoLocationTilemap::GetLocationWithBossID(GameManager::isEndless());
}

// Returns -1 for a boss's floor. The story only has five floors.
int floorOf(const DeadCharacterData& dead, int floor) {
  if (dead.location == c::MapTypes::OBSIDIAN_TOWER) return floor;
  if (WorldPlace::ofHall(WorldManager::ConvertToLocation(dead.location))) floor = -1;
  return dead.endlessDung ? floor : std::clamp(floor, 0, 5);
}

std::vector<std::string> equipmentOf(const Dung& worn) {
  const auto isThere = [](const DungItem& item) { return !engine::texts::isBlank(item.path); };
  const DungItem& shield = isThere(worn.shieldWeapon) ? worn.shieldWeapon : worn.shield;
  std::vector<std::string> texts;
  for (const DungItem& item : {worn.head, worn.body, shield, worn.weapon, worn.ring1, worn.ring2})
    if (isThere(item)) texts.push_back(engine::json::save(item));
  return texts;
}

}  // namespace

void run_end::leaveGear(GameManager& run) {
  if (!QD_CustomMapDeathPersistencePolicy::ShouldSaveDeadCharacterItems(run.location)) return;
  const std::string cost = DeadCharacterData::earlierGearWarning(KeyBinding::localPlayerCount());
  if (const auto result = DeathScreenNew::Instance; result && !cost.empty())
    result->note("<color=#FFE08A>" + cost + "</color>");
  for (const Ref<Character>& hero : run.Player_Local()) run.SaveDeadCharacterItems(hero);
}

void GameManager::SaveDeadCharacterItems(Ref<Character> character) {
  engine::log::info("<color=red>CHAR DIED!</color> SaveDeadCharacterItems: " +
                    engine::enumName(character->charClass));
  run_end::takeBackItemsInWork();
  DungeonSaving::dropSavedRun();  // otherwise, a saved floor would give back the same equipment
  Dung gear;
  DungeonSaving::SetCharacterData(gear, character);
  DeadCharacterData::storeBody(int(character->charClass), gear, landOfRun(*this), curDungLvl);
}

void DeadCharacterData::storeBody(int heroClass, const Dung& gear, c::MapTypes place, int floor) {
  DeadCharacterData dead{.location = GameManager::isTower() ? c::MapTypes::OBSIDIAN_TOWER : place,
                         .endlessDung = GameManager::isEndless(),
                         .equipment = equipmentOf(gear)};
  dead.floor = floorOf(dead, floor);
  const std::string key = keys::DeadCharacterData_ + std::to_string(heroClass);
  const std::string text = engine::json::save(dead);
  Prefs::SetString(key, text);
  engine::log::info(key + ":\n" + text);
}

namespace {

DeadCharacterData bodyOf(int heroClass) {
  DeadCharacterData dead;
  const std::string key = keys::DeadCharacterData_ + std::to_string(heroClass);
  return engine::json::load(dead, Prefs::GetString(key, "")) ? dead : DeadCharacterData();
}

}  // namespace

bool DeadCharacterData::hasLostGear() const {
  return std::ranges::any_of(equipment, [](const std::string& text) {
    DungItem item;
    return engine::json::load(item, text) && !item.wasCreatedInFortress;
  });
}

std::string DeadCharacterData::placeOf(int heroClass) {
  const DeadCharacterData dead = bodyOf(heroClass);
  if (!dead.hasLostGear()) return "";
  const std::string name = engine::enumName(WorldManager::ConvertToLocation(dead.location));
  const std::string place = dead.endlessDung ? WorldPlace::endlessTitle(name)
                                             : engine::texts::translate("Locations/Titles/" + name);
  if (dead.floor < 1) return place;
  return place + "\u00A0" + nounInside(engine::texts::translate("UI/Words/LvlShort")) +
         std::to_string(dead.floor);
}

std::string DeadCharacterData::earlierGearWarning(int players) {
  using engine::texts::format, engine::texts::translate;
  std::string places;
  for (int player = 0; player < players; ++player)
    if (const std::string place = placeOf(classOfPlayer(player)); !place.empty())
      places += (places.empty() ? "" : ", ") + place;
  return places.empty() ? "" : format(translate("UI/Pause/CostsEarlierGear"), {places});
}

// --- Revival ---

namespace {

Ref<SO_ItemUsable> lifeCrossOf(const Character& hero) {
  for (const Ref<SO_Item>& item : hero.inventory) {
    const auto usable = as<SO_ItemUsable>(item);
    if (usable && usable->effect && usable->effect->buffType == BuffTypes::Ressurection)
      return usable;
  }
  return {};
}

}  // namespace

bool GameManager::CarriesLifeCross(const Character& hero) { return bool(lifeCrossOf(hero)); }

bool run_end::isLost(GameManager& run) {
  if (run.isCrossReviving || !run.Players_Alived().empty()) return false;
  // Only the owner's game knows a bag, and two players with a cross must not wait for each other.
  const auto mine = run.Player_Mine();
  if (mine && GameManager::CarriesLifeCross(*mine)) return true;
  return std::ranges::none_of(run.Players_Other(), [](const Ref<Character>& other) {
    const auto entity = other->NetEntityCharacter();
    return entity && entity->CarriesCross();
  });
}

bool GameManager::TryConsumeLifeCrossAndRevive(Ref<Character> deadCharacter) {
  Ref<Character> owner = deadCharacter;
  Ref<SO_ItemUsable> cross = lifeCrossOf(*owner);
  for (const Ref<Character>& hero : playerList) {
    if (cross) break;
    if (hero && (cross = lifeCrossOf(*hero))) owner = hero;
  }
  if (!cross) return false;

  deathOnce = true;
  owner->RemoveEffect(cross->effect, cross->effect->value());
  owner->RemoveItem(cross, 1);
  show::text(owner->object().position(), cross->InGameTitle(), {1, 0.85f, 0.4f, 1});
  show::menuSound(cross->useSound);
  if (owner == deadCharacter)
    deadCharacter->UseAnitdote();
  else
    deadCharacter->SetGhostState();  // another hero is revived instead
  if (!_isConnected) engine::time::scale(0);
  isCrossReviving = true;
  start(RessurectionCoroutine(owner));
  return true;
}

engine::Routine GameManager::RessurectionCoroutine(Ref<Character> character) {
  isCrossReviving = true;
  const engine::OnExit finish([this, character] {
    isCrossReviving = false;
    if (!deathOnce || !character || character->alive) return;
    engine::log::warning(
        "[Life Cross] Revive coroutine ended without restoring player state. Applying emergency "
        "recovery.");
    QD_CharacterReviveUtility::CompleteReviveState(this, character,
                                                   character->get<engine::Animator>(), true);
  });
  co_await QD_CharacterReviveUtility::ReviveCoroutine(this, character, true, true);
}

void GameManager::Ressurect() {
  const auto mine = Player_Mine();  // for a single player; two on a screen revive each other
  if (!mine) return;
  display::show(mine, true);
  Player_Add(engine::findFirst<Character>());
  if (const auto trail = object().child("AttackTrail"))
    if (const auto sprite = trail->get<engine::Sprite>()) sprite->colour = {0, 0, 0, 0};
  ChangeState(ScreenStates::GAME);
  if (ButLeave) display::show(ButLeave->object().parent(), false);
  mine->HP = mine->HP_max();
  engine::time::scale(1);
  mine->start(mine->ImmortalCoroutine());
}

void GameManager::ResurrectPlayer() {
  constexpr engine::Colour magenta{1, 0, 1, 1};
  constexpr const char* term = "Network/UI/CharacterLively";
  const auto mine = _isConnected ? soleHero() : nullptr;
  if (!mine || mine->alive) return;
  show::text(mine->object().position(), engine::texts::translate(term), magenta);
  show::textForPeers(mine->object().position(), term, magenta);
  mine->HP_cur(std::max(mine->HP, mine->HP_max() / 2));  // a heart may have healed the ghost
  if (const auto entity = mine->NetEntityCharacter()) entity->ChangeDiedState(false);
}

void GameManager::ButtonResurrect() { display::clickSound(*this); }

std::string GameManager::charClass(int index) {
  constexpr const char* names[] = {"Warrior", "Archer",    "Wizard",
                                   "Hunter",  "Berserker", "Necromancer"};
  if (index < 0 || index >= std::ssize(names)) return "???";
  return engine::texts::translate(std::string("Characters/Classes/") + names[index]);
}

// --- Healing ---

void GameManager::HealMe(Ref<Character> character) {
  const auto hero = character ? character : heroWhoPressed();
  if (!hero || !hero->alive) return;  // ghosts must be revived first
  effects::endHealingBlocks(*hero);
  hero->AddHP(hero->HP_max() - static_cast<float>(engine::toIntTowardZero(hero->HP)));
  hero->ST = hero->ST_max();
  hero->Creature::RemoveEffect(DebuffTypes::Poison);
  if (hero->ctrl) hero->ctrl->HealPets();
}

void GameManager::HealMe(int value) {
  if (const auto hero = heroWhoPressed()) hero->Creature::AddHP(static_cast<float>(value));
}

void GameManager::HealIfCan() {
  for (const auto& hero : Player_Local()) {
    if (PIM && PIM->offers.at(std::size_t(hero->playerID())).mayHeal) HealMe(hero);
  }
}

void GameManager::HealMeMana(int value) {
  const auto hero = heroWhoPressed();
  if (!hero) return;
  hero->ST = std::min(hero->ST + static_cast<float>(value), hero->ST_max());
  show::text(hero->object().position(), engine::texts::number(value, "F1"), {0, 0, 1, 1});
}
