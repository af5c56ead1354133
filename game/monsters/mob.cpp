/*
 * Turns a monster template into a monster fit for its floor: settles the level, scales health,
 * damage, experience and loot by it, and makes some monsters captains. Init drives this, and
 * applyLevel works in a fixed order, because affix, stats, size and loot all read the level.
 * Results overwrite the fields that held the base values, so a second pass must first reset them
 * from the template, as reapplyLevel does. A copy set up by another player's game skips all this.
 * Bestiary ranks and rewards are worked out from saved kill counts.
 */
#include "game/monsters/mob.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/difficulty.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/affix.h"
#include "game/monsters/affix_names.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/captain_mark.h"
#include "game/monsters/chosen_level.h"
#include "game/net/creature_net_controller.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(ChosenLevel)
RECORD(Mob::CustomSprite, hpValue, sprite)
COMPONENT(Mob, SeeTargetSound, isBigMonster, customClassIndex, customSprites, customArrowSprite,
          autoSetScale, autoSetLvl, XP_price, fem, Armor, ArmorType, Coins, maxLoot, minLoot,
          _coinsDrop, dropHeals, dropTrash, dropItems, useGuaranteedDeathLootOverride,
          guaranteedDeathLootEntries, guaranteedDeathLootPickMode, guaranteedDeathLootFixedCount,
          dropedGo, uncheckInGM, mobClass, useLevelBonuses, mobPriority, upper, TargetOutline,
          ignoreUpperColor, _cachedName, _shadowPolygon, damageSourceTemp, upperWasUsed, locations,
          mainLocation)

using engine::Ref;

// Previews need no rotation, because figures are drawn upright.
Mob::Mob() { preview_bestiary_rot = preview_bestiaryDet_rot = 0; }

Mob::~Mob() = default;

// --- What a level means ---

namespace {

struct Band {
  int from;  // minimum level
  float factor;
};

// The last band whose minimum is reached wins, so bands must be listed in ascending order. A level
// below the first band gives 0.
float factorAt(int level, std::initializer_list<Band> bands) {
  float factor = 0;
  for (const Band& band : bands)
    if (level >= band.from) factor = band.factor;
  return factor;
}

}  // namespace

// The factor of the reached band applies to the whole level, so stats jump at a band's edge. With
// base health 100, level 24 gives 18 + 172 = 190, but level 25 gives 18.75 + 300 = 318.75. The
// bases are passed by value, which lets applyLevel name the same fields as input and output.
void Mob::ScaleCombatStatsForLevel(float baseHealth, float baseDamage, float baseStamina, int level,
                                   float& health, float& damage, float& stamina) {
  const auto l = static_cast<float>(level);
  health =
      l * 0.75f + (1 + l * factorAt(level, {{0, 0.03f}, {25, 0.08f}, {70, 0.16f}})) * baseHealth;
  damage = (1 + l * factorAt(level, {{0, 0.03f}, {30, 0.08f}, {70, 0.2f}})) * baseDamage;
  stamina = (1 + l * 0.05f) * baseStamina;
}

// Each hundred levels up to 400 is a separate part with its own rate, and each part contains the
// base once more. Base 100 at level 150 gives 600 for the first hundred levels plus 300 for the
// other fifty, 900 in all. A negative level counts as 0 and gives the plain base.
int Mob::ExperienceAtLevel(int base, int level) {
  const auto part = [&](float perLevel, int levels) {
    return engine::toIntTowardZero(float(base) * (1 + perLevel * float(levels)));
  };
  int sum = part(0.05f, std::clamp(level, 0, 100));
  if (level > 100) sum += part(0.04f, std::min(level, 200) - 100);
  if (level > 200) sum += part(0.03f, std::min(level, 300) - 200);
  if (level > 300) sum += part(0.02f, std::min(level, 400) - 300);
  if (level > 400) sum += part(0.004f, level);
  return sum;
}

// --- Set-up ---

namespace {

void heal(Mob& mob) { mob.HP = mob.HP_max(); }

// Usually raises a lower level to the normal one of its kind. Otherwise, adds that from depth 7 on.
void adjustLevel(Mob& mob) {
  // A level marked as chosen is neither raised to the usual one nor increased by depth. The
  // difficulty modifier still applies to it afterwards.
  if (mob.get<ChosenLevel>()) return;
  // The branches exclude each other. With a normal level of 10, a monster of level 4 becomes 10 in
  // 80% of cases; otherwise it becomes 14 from depth 7 on and stays 4 above that depth.
  if (mob.autoSetLvl && mob.lvl < 1)
    mob.lvl = 1;
  else if (mob.lvl < mob.normalLvl && engine::random().shareChance(0.8f))
    mob.lvl = mob.normalLvl;
  else if (FileBasedPrefs::GetInt(keys::realDeep) >= 7)
    mob.lvl += mob.normalLvl;
}

void applyDifficulty(Mob& mob) {
  const int difficulty = DifficultySettings::GetDifficulty();
  // The level is changed before the stats are scaled, so difficulty acts on health twice: through
  // the level and through its own modifier.
  mob.lvl = engine::toIntTowardZero(float(mob.lvl) *
                                    DifficultySettings::GetEnemyLevelModifier(difficulty));
  mob.hpMax = std::trunc(mob.HP_max() * DifficultySettings::GetEnemyHpModifier(difficulty));
  heal(mob);
}

// Applies a necromancer's perks to undead summons. Returns the factor on special values.
float strengthenSummon(Mob& mob, const AIController& ai) {
  // Only an undead follower of a character gets perks. The others return the neutral factor 1 with
  // their stats untouched.
  const auto master = ai.followTarget ? ai.followTarget->get<Character>() : Ref<Character>();
  if (!master || mob.mobClass != MobClassess::undead) return 1;
  using enum PerkEffectTypes;
  // One variable receives the value of each perk in turn, so each must be used before the next
  // query.
  int value = 0;
  if (master->HasPassiveParam(perk_necr_summonHpMod, value))
    mob.hpMax = mob.HP_max() * (1 + float(value) / 100);
  if (master->HasPassiveParam(perk_necr_summonDmgMod, value))
    mob.attackDamage *= 1 + float(value) / 100;
  return master->HasPassiveParam(perk_necr_summonSpecialChance, value) ? 1 + float(value) / 100 : 1;
}

// Besides returning a chance, this raises the health and damage of a summon through
// strengthenSummon, so it must run just once per set-up. With a special-chance perk of 50, the
// usual 0.085 becomes 0.1275.
float affixChance(Mob& mob, const AIController* ai) {
  const float usual = mob.lvl > 20 * mob.normalLvl ? 0.135f : 0.085f;
  if (mob.faction != c::Factions::Human)
    return TowerMod::isActive(TowerMod::ModTypes::UpgradedMobs) ? usual * 4 : usual;
  return ai ? usual * strengthenSummon(mob, *ai) : usual;
}

void setUpAffix(Mob& mob, const AIController* ai) {
  // Must stay above the early return: for summons this call also applies the master's health and
  // damage perks, which a monster with a used affix would otherwise lose.
  const float share = affixChance(mob, ai);
  if (mob.upperWasUsed) return;
  const bool escapes = ai && ai->HasBehavior(BEHAVIORS::ESCAPE_APPROACHING);
  if (mob.mobPriority == MobPriority::normal && mob.upper == MobUppers::normal && mob.lvl >= 10 &&
      engine::random().shareChance(share) && !escapes) {
    // Followers pass a second roll, which leaves them a tenth of the chance worked out above.
    if (ai && ai->followTarget && !engine::random().shareChance(0.1f)) return;
    // Read before GetUpper, so that a change of size made there can be undone below.
    const auto size = mob.object().localScale();
    mob.GetUpper();
    if (GameManager::isOnPlayersMap() && !mob.autoSetScale)
      mob.object().localScale(size);  // keep the size set by the author
  } else if (mob.upper != MobUppers::normal && mob.upper != MobUppers::HERO_CAPTAIN) {
    mob.UseUppers();
  }
}

void growWithLevel(Mob& mob) {
  // Bosses keep their size, as do monsters with automatic scaling switched off.
  if (mob.mobPriority == MobPriority::boss || !mob.autoSetScale) return;
  const auto [least, most] = mob.lvl < 40    ? std::pair{0.8f, 1.3f}
                             : mob.lvl < 120 ? std::pair{1.f, 1.6f}
                                             : std::pair{1.2f, 2.f};
  // The size is clamped before the random factor, so the result can slightly pass the limit. Scale
  // 1 at level 20 gives 1.34, is cut to 1.3 and ends between about 1.21 and 1.33.
  const float size = mob.object().localScale().x * (1.2f + 0.007f * float(mob.lvl));
  mob.object().localScale(std::clamp(size, least, most) * engine::random().range(0.93f, 1.025f));
}

// --- How much it will leave ---

bool isOfRank(const Mob& mob) { return mob.mobPriority >= MobPriority::hero; }

// Each call multiplies the current price, so raises compound. At level 50 a price of 100 becomes
// 200 with the general 0.02, then 350 with the 0.015 for rank.
void raisePrice(Mob& mob, float perLevel) {
  mob.mobPrice = engine::toIntTowardZero(float(mob.mobPrice) * (1 + perLevel * float(mob.lvl)));
}

enum class Bonus { ByRank, Highest };

void addRankLoot(Mob& mob, Bonus bonus) {
  engine::Random& dice = engine::random();
  if (mob.mobPriority == MobPriority::normal) return;
  // Normal monsters have already left, so even the highest bonus gives them nothing here.
  if (bonus == Bonus::Highest || isOfRank(mob)) {
    mob.minLoot += dice.rangeInclusive(1, 2);
    raisePrice(mob, 0.015f);
  } else if (mob.mobPriority == MobPriority::elite) {
    if (engine::random().shareChance(0.2f)) mob.minLoot += dice.rangeInclusive(0, 2);
    mob.maxLoot += 2;
  } else {
    if (engine::random().shareChance(0.05f)) ++mob.minLoot;
    ++mob.maxLoot;
  }
}

void setUpLoot(Mob& mob, Bonus bonus) {
  engine::Random& dice = engine::random();
  // The starting limits are kept so that the raises can be rolled again below, between the old and
  // the raised value.
  const int least = mob.minLoot, most = mob.maxLoot;
  raisePrice(mob, 0.02f);
  addRankLoot(mob, bonus);
  // The second roll happens only if the first fails. The minimum may drop below zero here; the
  // clamp further down corrects that.
  if (engine::random().shareChance(0.02f))
    ++mob.minLoot;
  else if (engine::random().shareChance(0.2f))
    --mob.minLoot;
  // Whole division: level 34 adds nothing, level 80 adds 2.
  mob.maxLoot += mob.lvl / 35;
  if (mob.minLoot > least) mob.minLoot = dice.range(least, mob.minLoot);
  if (mob.maxLoot > most) mob.maxLoot = dice.range(most, mob.maxLoot);

  // Monsters of hero rank or higher are sure of something: their minimum lies in 1 to 2 and their
  // maximum in 3 to 5. For others both may be 0.
  const int low = isOfRank(mob) ? 1 : 0;
  mob.minLoot = std::clamp(mob.minLoot, low, 2);
  mob.maxLoot = std::clamp(mob.maxLoot, 3 * low, 5);
  // Must follow the clamps, which would cut the minimum of 3 back to 2.
  if (bonus == Bonus::Highest && mob.lvl > 50) {
    mob.minLoot = 3;
    mob.maxLoot = std::max(mob.maxLoot, 4);
  }
  if (GameManager::Instance->location == Locations::tutorial)
    mob.maxLoot = std::clamp(mob.maxLoot, 0, 3);
  // Comes last because the steps above treat the two limits separately and can leave the minimum
  // higher, for example 2 against a maximum of 1.
  mob.maxLoot = std::max(mob.maxLoot, mob.minLoot);
}

void applyLevel(Mob& mob) {
  // Monsters on the human side, such as summons, keep the level they were given, and difficulty
  // does not touch them.
  if (mob.faction != c::Factions::Human && mob.FullHP) {
    adjustLevel(mob);
    applyDifficulty(mob);
  }
  // The controller may not be filled in yet, as Init calls this before Creature::Init.
  if (!mob.ctrl) mob.ctrl = mob.get<Controller>();
  auto* ai = dynamic_cast<AIController*>(mob.ctrl.get());
  setUpAffix(mob, ai);
  Mob::ScaleCombatStatsForLevel(mob.HP_max(), mob.attackDamage, mob.ST_max(), mob.lvl, mob.hpMax,
                                mob.attackDamage, mob.stMax);
  // Two players multiply health by about 1.5 and three by about 2.26. This comes after the level
  // scaling, so it multiplies the scaled value.
  const int players = engine::net::peerCount() + 1;  // even if their heroes have not arrived
  if (Controller::IsConnected() && players >= 2)
    mob.hpMax = mob.HP_max() * (float(players) / 1.33f);
  // The maximum has just changed, so current health is filled again. reapplyLevel relies on
  // restoring its own share afterwards.
  heal(mob);
  setUpLoot(mob, Bonus::ByRank);
  growWithLevel(mob);
  mob.XP_price = Mob::ExperienceAtLevel(mob.XP_price, mob.lvl);
  if (ai && (engine::random().shareChance(0.3f) || ai->HasBehavior(BEHAVIORS::NO_BODY)))
    ai->RemoveBehavior(BEHAVIORS::WALKABLE);
}

// On players' maps, authors choose captains. On other floors, they are chosen with their packs.
void becomeCaptain(Mob& mob) {
  if (mob.upper != MobUppers::HERO_CAPTAIN || mob.upperWasUsed || !GameManager::isOnPlayersMap())
    return;
  // SetHeroCaptain overwrites the colour with its default, so the author's choice is saved first
  // and put back at the end.
  const auto chosen = mob._defColor;
  mob.SetHeroCaptain();
  // Keeps setUpAffix from giving the captain an affix and a later call from promoting it twice.
  mob.upperWasUsed = true;
  heal(mob);
  if (chosen.a == 0 || chosen == engine::Colour32()) return;  // no colour chosen
  mob._defColor = chosen;
  mob.ApplyHeroCaptainColor();
}

// Whether another player's game sets the monster's level and health. Unlike harm::isRemote(), this
// is also true for a guest's copy that is not shared yet: copies are initialised before.
bool isSetUpElsewhere(Mob& mob) {
  if (!Controller::IsConnected()) return false;
  if (!mob.NetEntityCreature())
    engine::log::error("A monster that no other player will see: " + mob.object().name, &mob);
  return !mob.NetConfirm();
}

}  // namespace

void Mob::Init() {
  if (!GameManager::Instance) return;
  // Level, stats and loot are not rolled here, or this copy would differ from the one in the
  // deciding game.
  if (isSetUpElsewhere(*this)) {
    Creature::Init();
    return ApplyHeroCaptainColor();
  }
  if (autoSetLvl) lvl = Generation::GetRandomMobLvl(faction != c::Factions::Human);
  // Comes before the level bonuses, because the captain's rank affects loot and its extra health
  // is scaled with the level.
  if (!initialed) becomeCaptain(*this);
  // The bonuses multiply stored values, so they must not run again on an initialised monster.
  // Bosses get only loot and experience here, without scaled health or damage.
  if (useLevelBonuses && !initialed)
    get<BossAI>() ? ApplyBossLootLevelBonuses() : applyLevel(*this);
  RefreshStatusResistLevelBonuses();
  _shadowPolygon = object().getInChildren<engine::ShadowCaster>();
  Creature::Init();
  ApplyHeroCaptainColor();
  const auto ai = as<AIController>(ctrl);
  if (ai) ai->FitAgent();
  if (ai && ai->anim && ai->anim_directionalMove && customClassIndex != CharacterClasses::WARRIOR)
    ai->anim->set("ClassIndex", static_cast<int>(customClassIndex));
  // The fixed list replaces the rolled loot entirely. Without it, a price below 1 means no loot is
  // generated.
  if (useGuaranteedDeathLootOverride)
    GenerateGuaranteedDeathLootOnly();
  else if (mobPrice >= 1)
    GenerateLoot();
  // Sent after level, health and loot are settled, so that the other games receive final values.
  if (Controller::IsConnected() && NetEntityCreature()) NetEntityCreature()->SendEvent_MobStats();
  if (SettingsManager::Instance) EnableShadows(SettingsManager::vid_shadows());
}

void Mob::ApplyBossLootLevelBonuses() {
  setUpLoot(*this, Bonus::Highest);
  XP_price = ExperienceAtLevel(XP_price, lvl);
}

// --- On players' maps ---

void ChosenLevel::keep(Mob& mob) {
  mob.autoSetLvl = false;  // otherwise, the level would be rolled
  if (!mob.get<ChosenLevel>()) mob.object().add<ChosenLevel>();
}

// Gives a placed monster without a level its normal one, at least 1, and marks it as chosen so
// that adjustLevel leaves it alone.
void ChosenLevel::takeUsual(Mob& mob) {
  if (mob.lvl > 0 || mob.autoSetLvl || mob.get<BossAI>()) return;
  mob.lvl = std::max(1, mob.normalLvl);
  keep(mob);
}

// Rebuilds the monster from its stored template for its current level, since the live fields hold
// scaled values and scaling them again would compound. The level itself is not taken from the
// template.
void reapplyLevel(Mob& mob) {
  const auto saved = mob.get<SavingObject>();
  const auto model = saved ? SavingObject::LoadPrefabFromStoredPath(saved->path) : nullptr;
  const auto ai = mob.get<AIController>();
  if (!mob.initialed || !mob.useLevelBonuses || !model || !ai || mob.get<BossAI>()) return;
  const Mob& born = *model->get<Mob>();
  // The share of health is carried over because applyLevel heals fully. At 60 of 200 the share is
  // 0.3, so a new maximum of 400 leaves 120.
  const float health = mob.HP / mob.HP_max();
  if (mob.upperWasUsed) loseAffix(mob, born);
  // The cached name was built with the old affix.
  mob._cachedName.clear();
  for (const auto value : {&Mob::hpMax, &Mob::stMax, &Mob::attackDamage}) mob.*value = born.*value;
  for (const auto value : {&Mob::Armor, &Mob::XP_price, &Mob::minLoot, &Mob::maxLoot})
    mob.*value = born.*value;
  mob.mobPrice = born.mobPrice;
  // growWithLevel multiplies the present scale, so it has to start from the template's.
  mob.object().localScale(model->localScale());
  becomeCaptain(mob);
  applyLevel(mob);
  mob.HP = health * mob.HP_max();
  mob.RefreshStatusResistLevelBonuses();
  ai->FitAgent();
}

// --- Captains ---

void Mob::SetHeroCaptain() {
  mobPriority = MobPriority::hero;
  upper = MobUppers::HERO_CAPTAIN;
  // Armor 100 becomes 100 + 20 + 100 = 220, and 400 is the ceiling.
  Armor = std::min(Armor + engine::toIntTowardZero(float(Armor) * 0.2f) + 100, 400);
  const auto controller = ctrl ? ctrl : get<Controller>();
  if (const auto boss = as<BossAI>(controller)) boss->lvlMod += 10;
  if (controller) controller->speed_move *= 1.3f;
  if (const auto ai = as<AIController>(controller)) ai->setAnimationSpeed(1.3f);
  if (const auto animator = get<engine::Animator>()) animator->set("attackSpeed", 1.3f);
  // Depth 12 adds 120 health. Current health is not filled here; becomeCaptain does that.
  hpMax = HP_max() + 10 * float(FileBasedPrefs::GetInt(keys::curDeep, 0));
  object().localScale(object().localScale() * 1.15f);
  _defColor = {178, 51, 255, 255};
  ApplyHeroCaptainColor();
  TryBindCaptainToStairs();
}

void Mob::ApplyHeroCaptainColor() {
  // Does nothing for other monsters, so Init can call it for all. While damage over time is
  // running, the colour is left alone.
  if (upper != MobUppers::HERO_CAPTAIN || hpDamagePerSecond != 0) return;
  GetCustomBodySprites();
  for (const Ref<engine::Sprite>& sprite : customBodySprites)
    if (sprite) sprite->colour = _defColor;
  if (const auto mark = get<CaptainMark>()) mark->show();
}

void Mob::TryBindCaptainToStairs() {
  const auto floor = Generation::Instance;
  // A floor may have no stairs. If several captains are bound, the last one replaces the earlier
  // ones.
  if (upper != MobUppers::HERO_CAPTAIN || !floor || !floor->stairsOnThisFloor) return;
  if (const auto stairs = floor->stairsOnThisFloor->get<UO_Stairs>()) stairs->mustBeKilled = this;
}

// --- Who it is ---

std::string Mob::CreatureNameFull(bool showLvl) {
  using engine::texts::translate;
  // The name is built once and kept until the cache is cleared. The level is appended outside the
  // cache, so a change of level shows at once.
  if (_cachedName.empty()) _cachedName = fullName(upper, *this);
  if (!showLvl) return _cachedName;
  return _cachedName + " " + nounInside(translate("UI/Words/LvlShort")) + " " + std::to_string(lvl);
}

bool Mob::IsFemale() const {
  // A negative setting turns into a huge unsigned number, so it fails the bounds check like any
  // unknown language and gives false.
  const auto language = static_cast<std::size_t>(FileBasedPrefs::GetInt(keys::lang, 0));
  return language < fem.size() && fem[language];
}

void Mob::InitializeSpawnedMob(float time) {
  // Init reads the first flag and Death the second, so this has to be called before the monster is
  // initialised.
  autoSetLvl = uncheckInGM = true;
  if (const auto ai = get<AIController>()) ai->autoAddToGM = true;
  start(KillDelay(time));
}

void Mob::UpdateTargetProperties(bool selected, int torch) {
  if (!selected)
    regenSuppressPercent = 0;
  else if (torch > 0 && CanReceiveTorchSuppress(this))
    regenSuppressPercent = std::min(torch, 100);
}

void Mob::EnableShadows(bool active) {
  // Copies set up elsewhere leave Init before its own search, so the caster is looked up here when
  // needed.
  if (!_shadowPolygon) _shadowPolygon = object().getInChildren<engine::ShadowCaster>();
  if (_shadowPolygon) _shadowPolygon->setEnabled(active);
  if (const auto blob = object().child("_shadow")) blob->setActive(active);
}

// For authors: finds the floors of the open scene on which this template can appear.
void Mob::FindOnThisLocation() {
  const auto run = engine::findFirst<GameManager>();
  const auto floor = run ? run->object().getInChildren<Generation>() : Ref<Generation>();
  if (!floor) return;
  // Removes the old entry for this location, so running the search again replaces it.
  std::erase_if(locations, [&](const LocationData& l) { return l.location == run->location; });
  const auto isIn = [this](const LevelLists& list) {
    return std::find(list.mobsList.begin(), list.mobsList.end(), &object()) != list.mobsList.end();
  };
  // Floors count from 1, and a minimum of 0 means not found. Presence in the second and third of
  // five lists gives 2 to 3; gaps between lists are not recorded.
  LocationData found{run->location, 0, 0};
  const auto& levels = floor->monstersLevelLists;
  for (int i = 0; i < int(levels.size()); ++i)
    if (isIn(levels[std::size_t(i)])) {
      if (found.minFloor == 0) found.minFloor = i + 1;
      found.maxFloor = i + 1;
    }
  // Presence in the last list, or in the list for any floor, leaves the range open upwards, with
  // 99 as its end.
  if (isIn(floor->GenerateOnAnyFloor) || found.maxFloor == int(levels.size())) found.maxFloor = 99;
  if (isIn(floor->GenerateOnAnyFloor) && found.minFloor == 0) found.minFloor = 1;
  if (found.minFloor > 0) locations.push_back(found);
  std::stable_sort(
      locations.begin(), locations.end(),
      [](const LocationData& a, const LocationData& b) { return a.location < b.location; });
}

// --- What the bestiary pays for ---

int Mob::Score() const { return FileBasedPrefs::GetInt(keys::besty_count_ + creatureID, 0); }

// Counts the thresholds reached: 0 kills give rank 0, 49 give 1, 50 give 2 and 500 give 5.
int Mob::Rank() const {
  constexpr int kills[] = {1, 50, 200, 350, 500};
  return int(std::upper_bound(std::begin(kills), std::end(kills), Score()) - std::begin(kills));
}

static int paidRank(const Mob& mob) {
  return FileBasedPrefs::GetInt(keys::besty_rankReward_ + mob.creatureID, 0);
}

// Returns -1 while the rank is too low for rewards, 0 when all is paid, and otherwise the rank to
// claim.
int Mob::RankReward() const {
  const int rank = Rank();
  return rank < 2 ? -1 : paidRank(*this) < rank ? rank : 0;
}

// The sum is cumulative: rank 3 gives 1 + 2 = 3 and rank 5 gives 10. Ranks below 2 give 0, and
// higher ones count as 5.
static float SumBestiaryRankWeightsThrough(int rank) {
  constexpr float s_bestiaryRankRewardWeights[] = {1, 2, 3, 4};  // from rank 2
  float sum = 0;
  for (int i = 2; i <= std::min(rank, 5); ++i) sum += s_bestiaryRankRewardWeights[i - 2];
  return sum;
}

// Total for all ranks up to this one, rounded to the nearest 50. With a worth of 330, rank 3 gives
// 990, which becomes 1000.
int Mob::GetRankRewardValue(int rank) const {
  const int worth = (12 * static_cast<int>(mobPriority) + 30) * mobPrice;
  return 50 * engine::toIntNearest(SumBestiaryRankWeightsThrough(rank) * float(worth) / 50);
}

int Mob::GetRankRewardPayout() const {
  const int rank = Rank(), paid = paidRank(*this);
  if (rank < 2 || paid >= rank) return 0;
  // Subtracting rounded totals makes separate claims add up to one joint claim: with a worth of
  // 330, 350 for rank 2 and then 650 for rank 3 make 1000.
  return GetRankRewardValue(rank) - GetRankRewardValue(std::max(paid, 1));
}
