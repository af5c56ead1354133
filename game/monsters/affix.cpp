/*
 * Turns an ordinary monster into a stronger or stranger one by means of a table with one row per
 * affix, and can take the affix away again. Mob::UseUppers leads the way: it looks up the row,
 * lets the row refuse the monster, applies it and finally adds what all affixes share. The flag
 * upperWasUsed stops an affix from being applied on top of another, and loseAffix clears it after
 * copying members back from a second monster. The bestiary's data is filled from the same table.
 */
#include "game/monsters/affix.h"

#include "engine/core/colour32.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/dictionary.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"

RECORD(MobUpperData, EXCEPT_BEHAVIORS, REQUIRED_BEHAVIORS, icon, color, customClass,
       exceptThisClass, onlyBig, sizeMod, HP_value_mod, HP_multiplier_mod, MP_value_mod,
       MP_multiplier_mod, Damage_value_mod, Damage_multiplier_mod, SpeedMove_multiplier_mod,
       SpeedFight_multiplier_mod, XP_multiplier_mod, Armor_value_mod, additionalBehaviors,
       removeBehaviors)
COMPONENT(MobUpgradesData, upgradesDictionary)

engine::Ref<MobUpgradesData> MobUpgradesData::Instance;

using engine::Ref;
using B = BEHAVIORS;
using Class = MobClassess;

namespace {

void add(AIController& ai, std::initializer_list<B> behaviours) {
  for (const B b : behaviours) ai.AddBehavior(b);
}

bool fightsHandToHand(const AIController& ai) {
  return ai.HasBehavior(B::COMBAT_MELEE) || ai.HasBehavior(B::COMBAT_PIKEMAN);
}

bool isTame(const Mob& mob) { return mob.faction == c::Factions::Human; }

// Sets regeneration to 4% of maximum health, between `least` and 8. With a least of 0.6, a maximum
// of 10 gives 0.6 instead of 0.4, 100 gives 4, and 500 gives 8 instead of 20.
void regenerate(Mob& mob, float least) { mob.HP_reg(std::clamp(mob.HP_max() * 0.04f, least, 8.f)); }

// --- What only some affixes do ---

void becomeGhost(Mob& mob, AIController& ai) {
  // The layer, the emptied obstacle mask and the disabled `_ai` belong together. loseAffix
  // reverses them, so a further change made here needs its counterpart there.
  mob.object().layer = engine::layers::number("MonNoBody");
  ai.obstaclesLayer = {};
  if (ai._ai) ai._ai->setEnabled(false);
  add(ai, {B::NO_BODY});
  ai.RemoveBehavior(B::RUN_ATTACK);
  ai.RemoveBehavior(B::SPAWN_SELF_ON_DIE);
}

void strikeHard(Mob&, AIController& ai) {
  add(ai, {B::STRENGTH_ATTACK});
  if (ai.HasBehavior(B::COMBAT_DISTANCE)) add(ai, {B::STRENGTH_DISTANCE});
}

void stun(Mob& mob, AIController& ai) {
  strikeHard(mob, ai);
  add(ai, {B::MELEE_ATTACK_DEBUFF});
  ai.AttackDebuff = mob.stuning;
}

void poison(Mob&, AIController& ai) { add(ai, {B::POISON_ATTACK}); }

void infect(Mob& mob, AIController& ai) {
  add(ai, {B::POISON_ATTACK});
  // The row for this affix sets no new class, so the monster's own class is tested. Other classes
  // get the poison but do not split.
  if (mob.mobClass != Class::mutant && mob.mobClass != Class::animal) return;
  add(ai, {B::SPAWN_SELF_ON_DIE});
  // A slime then releases whole slimes instead of small ones. This soon ends, because their level
  // is halved and few have an affix. The template is loaded from its path, because a clone of the
  // dying monster would be dead as well.
  const auto saving = mob.get<SavingObject>();
  if (saving) ai.spawnedGo = SavingObject::LoadPrefabFromStoredPath(saving->path);
}

void curse(Mob&, AIController& ai) {
  add(ai, {B::MELEE_ATTACK_DEBUFF});
  const auto assets = AssetsContainerManager::Instance();
  if (!assets) return;
  // The monster's present magic debuffs and particles are kept if AddBehavior returns false. The
  // debuff for attacks is drawn separately below, so the two may differ.
  if (ai.AddBehavior(B::USE_MAGIC_DEBUFF)) {
    ai.MagicDebuffsList = {assets->GetRandomDebuff()};
    ai.healParticles = assets->template_eff_curseMagic;
  }
  ai.AttackDebuff = assets->GetRandomDebuff();
}

void becomeBomb(Mob& mob, AIController& ai) {
  regenerate(mob, 0.4f);
  mob.ST_reg(mob.ST_reg() * 1.5f);
  add(ai, {B::EXPLORATION_ON_DIE});
  ai.explorateAll = true;
  ai.explorateRange = 1.5f;
  if (const auto assets = AssetsContainerManager::Instance()) {
    ai.explorationGo = assets->template_eff_explosion;
    mob.ExplosionSound = assets->sfx_explosion;
  }
}

// Constants of their own, as shrink() applies limits that the plain sums and factors of a row
// cannot express. The bestiary reads them too.
constexpr int armourOfSmall = -100;
constexpr float sizeOfSmall = 0.34f;

void shrink(Mob& mob, AIController& ai) {
  // Armour stops at 0 and the scale at 0.5. Armour of 60 becomes 0 and not -40; a scale of 2
  // becomes 0.68, but 1.2 becomes 0.5 and not 0.408.
  mob.Armor = std::max(mob.Armor + armourOfSmall, 0);
  ai.speed_rotate *= 2.5f;
  mob.object().localScale(std::max(mob.object().localScale().x * sizeOfSmall, 0.5f));
}

// --- The table ---

struct Change {
  // The factor comes first, then the sum: {1.2f, 5} turns 50 into 65.
  float factor = 1, plus = 0;
  float operator()(float value) const { return value * factor + plus; }
};

// One row of the table. Apart from experience, the defaults change nothing, so a row names only
// what differs.
struct Affix {
  Change health, stamina, damage;
  float move = 1, animation = 1;
  int armour = 0;
  float experience = 1.5f;
  engine::Colour tint{0, 0, 0, 0};  // transparent: unchanged
  float size = 1;
  std::optional<Class> becomes = {};
  // Asked before anything is changed, so it sees the monster's class and behaviours as they were
  // without the affix.
  bool (*refuses)(const Mob&, const AIController&) = nullptr;
  void (*special)(Mob&, AIController&) = nullptr;  // called after the numbers are set
};

constexpr Affix normalAffix;

// Indexed by the value of MobUppers, so the rows must be in the order of the enum. Rows in the
// wrong order would still compile, as only their number is checked.
const Affix affixes[] = {
    normalAffix,
    {.health = {1.25f},
     .stamina = {1.2f, 4},
     .move = 0.8f,
     .animation = 0.82f,
     .tint = {1, 1, 1, 0.32f},
     .size = 1.2f,
     .becomes = Class::undead,
     .refuses =
         [](const Mob& m, const AIController& ai) {
           return isTame(m) || ai.HasBehavior(B::NO_BODY) || !fightsHandToHand(ai);
         },
     .special = becomeGhost},
    {.health = {1.2f, 5},
     .damage = {1.15f, 2.3f},
     .move = 0.9f,
     .animation = 0.85f,
     .armour = 40,
     .size = 1.45f,
     .special = strikeHard},
    {.health = {0.8f},
     .move = 0.9f,
     .animation = 0.8f,
     .tint = {0.6f, 1, 0.75f, 1},
     .size = 1.12f,
     .becomes = Class::mutant,
     .refuses =
         [](const Mob&, const AIController& ai) {
           // A monster that already poisons would gain nothing from `special`. The rows for infect
           // and VAMPIRE refuse on the same principle.
           return ai.HasBehavior(B::POISON_ATTACK) || !fightsHandToHand(ai);
         },
     .special = poison},
    {.health = {0.7f},
     .stamina = {1.1f},
     .damage = {1.15f},
     .move = 1.1f,
     .animation = 0.9f,
     .armour = -50,
     .tint = {0.45f, 1, 0.55f, 1},
     .size = 1.2f,
     .refuses =
         [](const Mob& m, const AIController& ai) {
           return isTame(m) || ai.HasBehavior(B::POISON_ATTACK) || !fightsHandToHand(ai);
         },
     .special = infect},
    {.health = {0.7f},
     .stamina = {1.4f, 6},
     .damage = {1.3f, 1},
     .move = 1.4f,
     .animation = 1.25f,
     .armour = -100,
     .tint = {1, 0.7f, 0.75f, 1},
     .size = 1.25f},
    {.health = {0.8f},
     .stamina = {1.1f, 5},
     .damage = {1.1f, 1},
     .move = 1.3f,
     .animation = 1.2f,
     .tint = {1, 0.4f, 0.5f, 0.9f},
     .size = 1.15f,
     .refuses =
         [](const Mob&, const AIController& ai) {
           return ai.HasBehavior(B::VAMPIRE) || !fightsHandToHand(ai);
         },
     .special = [](Mob&, AIController& ai) { add(ai, {B::VAMPIRE}); }},
    {.health = {1.2f},
     .damage = {1.25f},
     .move = 0.8f,
     .animation = 0.85f,
     .armour = 85,
     .size = 1.4f,
     .special = stun},
    {.health = {1.1f, 6},
     .damage = {1, 1},
     .move = 1.1f,
     .animation = 1.1f,
     .armour = 50,
     .tint = {0.85f, 0.25f, 0.15f, 1},
     .size = 1.05f,
     .becomes = Class::demon,
     .refuses = [](const Mob& m, const AIController&) { return m.mobClass == Class::demon; }},
    {.health = {1.4f},
     .stamina = {0.6f, 10},
     .damage = {1.35f, 3},
     .move = 0.7f,
     .animation = 0.75f,
     .armour = 160,
     .tint = {0.65f, 0.45f, 0.25f, 1},
     .size = 1.15f},
    {.health = {0.8f},
     .stamina = {1.45f},
     .damage = {1.4f, 2},
     .move = 0.8f,
     .tint = {0.9f, 0.4f, 1, 1},
     .refuses = [](const Mob&, const AIController& ai) { return !ai.HasBehavior(B::COMBAT_MELEE); },
     .special = curse},
    {.health = {1.4f},
     .damage = {1.2f, 5},
     .move = 0.6f,
     .animation = 0.77f,
     .tint = {0.45f, 0.55f, 0.6f, 1},
     .becomes = Class::undead,
     .refuses = [](const Mob& m, const AIController&) { return m.mobClass == Class::undead; },
     .special = [](Mob& m, AIController&) { regenerate(m, 0.6f); }},
    {.health = {0.8f},
     .stamina = {1.4f},
     .damage = {1.2f, 1},
     .move = 0.6f,
     .animation = 0.68f,
     .tint = {1, 0.5f, 0, 1},
     .refuses = [](const Mob& m, const AIController&) { return isTame(m); },
     .special = becomeBomb},
    {.health = {0.7f},
     .stamina = {1.45f},
     .damage = {0.7f, 3},
     .move = 1.7f,
     .animation = 1.85f,
     .experience = 1.25f,
     .tint = {0.7f, 0.7f, 0.5f, 1},
     .refuses = [](const Mob& m, const AIController&) { return !m.isBigMonster; },
     .special = shrink},
};
// Stops the build if a value is added to the enum without a row here.
static_assert(std::size(affixes) == std::size_t(MobUppers::_endValue));

// Demonic monsters get stronger from depth 10 on.
Affix affixOf(MobUppers upper) {
  const auto index = static_cast<std::size_t>(upper);
  // A value outside the table gets the neutral row. This covers negative values too, as the cast
  // makes them very large.
  Affix affix = index < std::size(affixes) ? affixes[index] : normalAffix;
  // Only numbers are replaced below; class, tint, size and refusal still come from the row. A
  // maximum health of 100 becomes 116 before depth 10 and 135 from there on. The bestiary reads
  // the table directly and therefore shows the first set.
  if (upper != MobUppers::demonic || FileBasedPrefs::GetInt(keys::realDeep) < 10) return affix;
  affix.health = {1.2f, 15};
  affix.stamina = {1.5f, 5};
  affix.damage = {1, 2};
  affix.move = affix.animation = 1.2f;
  affix.armour = 70;
  return affix;
}

void tint(Mob& mob, engine::Colour colour) {
  if (colour.a == 0 || mob.ignoreUpperColor) return;
  mob._defColor = engine::toEvenColour32(colour);
  // While the monster is losing health over time, its sprites keep their present colour and only
  // the stored default changes.
  if (mob.hpDamagePerSecond != 0) return;
  for (const Ref<engine::Sprite>& sprite : mob.customBodySprites)
    if (sprite) sprite->colour = mob._defColor;
}

void apply(Mob& mob, AIController& ai, const Affix& affix) {
  // Done first, because riseInRank later picks the type of blood by class: a monster turned into a
  // mutant here gets poison.
  if (affix.becomes) mob.mobClass = *affix.becomes;
  mob.hpMax = affix.health(mob.HP_max());
  // Filled up to the new maximum, so an affix also heals a wounded monster.
  mob.HP = mob.HP_max();
  mob.stMax = affix.stamina(mob.ST_max());
  mob.attackDamage = affix.damage(mob.attackDamage);
  mob.Armor += affix.armour;
  ai.speed_move *= affix.move;
  ai.setAnimationSpeed(ai.animSpeed * affix.animation);
  // Must follow the numbers, as regenerate() reads the new maximum. With a factor of 1.4, health
  // of 100 becomes 140 and regeneration 5.6.
  if (affix.special) affix.special(mob, ai);
  tint(mob, affix.tint);
  // The row with shrink() leaves the size at 1 and so is not scaled a second time here.
  if (affix.size != 1) mob.object().localScale(mob.object().localScale().x * affix.size);
}

// --- What all of them share ---

constexpr const char* effectName = "affix";

void showEffect(Mob& mob) {
  const auto assets = AssetsContainerManager::Instance();
  const auto body = mob.heroSpriteTransform();
  const auto* effect = assets ? assets->mobUpperEffects.find(mob.upper) : nullptr;
  // The name is how loseAffix finds the effect among the children of the body.
  if (body && effect && *effect) engine::spawn(*effect, body)->name = effectName;
}

void riseInRank(Mob& mob, float experience) {
  showEffect(mob);
  const int depth = FileBasedPrefs::GetInt(keys::realDeep);
  // Added after the affix has been applied, so the factor does not multiply it: health of 100 with
  // a factor of 1.25 at depth 10 gives 125 + 20 = 145.
  mob.hpMax = mob.HP_max() + 2 * float(depth);
  mob.HP = mob.HP_max();
  // A third of the depth, up to 10: depth 6 adds 2, and from depth 30 on the bonus no longer
  // grows.
  if (depth >= 4) mob.attackDamage += std::clamp(float(depth) / 3, 0.5f, 10.f);
  // Fractions are dropped, so a price of 7 becomes 9 and not 9.8.
  mob.mobPrice = engine::toIntTowardZero(float(mob.mobPrice) * 1.4f);
  mob.XP_price = engine::toIntTowardZero(float(mob.XP_price) * experience);
  mob.mobPriority = MobPriority::upper;
  if (mob.mobClass == Class::elemental) mob.bloodType = BloodType::plasma;
  if (mob.mobClass == Class::mutant) mob.bloodType = BloodType::poison;
}

}  // namespace

void Mob::UseUppers() {
  // A second pass would multiply the already changed numbers again.
  if (upperWasUsed) return;
  GetCustomBodySprites();
  const auto ai = get<AIController>();
  const Affix affix = affixOf(upper);
  // A refused monster becomes an ordinary one without rising in rank. The flag stays false, so a
  // later call with another affix can still succeed.
  if (ai && affix.refuses && affix.refuses(*this, *ai)) {
    upper = MobUppers::normal;
    return;
  }
  upperWasUsed = upper != MobUppers::normal;
  if (ai && upperWasUsed && upper < MobUppers::_endValue) apply(*this, *ai, affix);
  riseInRank(*this, affix.experience);
}

void Mob::GetUpper() {
  // Starts at 1 to leave out the neutral row. A refusal is not followed by another draw, so the
  // monster may stay ordinary.
  upper = MobUppers(engine::random().range(1, static_cast<int>(MobUppers::_endValue)));
  UseUppers();
}

// Takes an affix away, with `born` as the model of the monster without it. Both need an
// AIController, which is used here without a test.
void loseAffix(Mob& mob, const Mob& born) {
  const auto ai = mob.get<AIController>(), usual = born.get<AIController>();
  const auto body = mob.heroSpriteTransform();
  if (const auto effect = body ? body->child(effectName) : nullptr) destroy(effect);
  // Has to come before the behaviours are copied back, because NO_BODY is what marks the change. A
  // monster whose model has no body either keeps its layer.
  if (ai->HasBehavior(B::NO_BODY) && !usual->HasBehavior(B::NO_BODY)) {
    mob.object().layer = engine::layers::number("Mobs");
    if (ai->_ai) ai->_ai->setEnabled(true);
  }
  // Copies the listed members one after another from the model. A member that a new `special`
  // overwrites has to be added to the lists below, or it would keep the value of the affix.
  const auto takeBack = [](auto& own, const auto& from, auto... members) {
    ((own.*members = from.*members), ...);
  };
  takeBack(mob, born, &Mob::mobClass, &Mob::bloodType, &Mob::ExplosionSound, &Mob::hp_reg,
           &Mob::st_reg);
  using AI = AIController;
  takeBack(*ai, *usual, &AI::behaviorsList, &AI::obstaclesLayer, &AI::speed_move, &AI::speed_rotate,
           &AI::AttackDebuff, &AI::MagicDebuffsList, &AI::healParticles, &AI::spawnedGo,
           &AI::explorateAll, &AI::explorateRange, &AI::explorationGo);
  ai->setAnimationSpeed(usual->animSpeed);
  // The list of behaviours was replaced as a whole, without AddBehavior or RemoveBehavior, so the
  // masks have to be built anew from it.
  ai->RebuildBehaviorMasks();
  mob.upperWasUsed = false;
}

// --- What the bestiary tells ---

namespace {

void describe(const Affix& affix, MobUpperData& data) {
  // OTHER stands for an affix that does not change the class.
  data.customClass = affix.becomes.value_or(Class::OTHER);
  data.sizeMod = affix.size;
  data.HP_multiplier_mod = affix.health.factor;
  data.HP_value_mod = engine::toIntNearest(affix.health.plus);
  data.MP_multiplier_mod = affix.stamina.factor;
  data.MP_value_mod = engine::toIntNearest(affix.stamina.plus);
  data.Damage_multiplier_mod = affix.damage.factor;
  data.Damage_value_mod = affix.damage.plus;
  data.SpeedMove_multiplier_mod = affix.move;
  data.SpeedFight_multiplier_mod = affix.animation;
  data.XP_multiplier_mod = affix.experience;
  data.Armor_value_mod = affix.armour;
  // shrink() handles size and armour itself, so its row holds only the neutral 1 and 0. The real
  // values are put in here, without the limits that apply in play.
  if (affix.special != shrink) return;
  data.sizeMod = sizeOfSmall;
  data.Armor_value_mod = armourOfSmall;
}

}  // namespace

void MobUpgradesData::created() {
  Instance = this;
  // Skips the neutral row. Affixes for which the dictionary has no entry are passed over, not
  // added.
  for (std::size_t upper = 1; upper < std::size(affixes); ++upper)
    if (MobUpperData* data = upgradesDictionary.find(MobUppers(upper)))
      describe(affixes[upper], *data);
}

namespace {

using Types = MobUpperData::Types;

// Green wins over red: a sum of at least `least` or a factor above 1 is enough, even if the other
// one lowers the value. A factor of 0.6 with a sum of 10 is green, 0.8 with 0 is red, and 1 with 0
// gives the default.
template <class Value>
Types colourOfChange(Value value, Value least, float factor) {
  if (value >= least || factor > 1) return Types::grn;
  return value < 0 || factor < 1 ? Types::red : Types::def;
}

}  // namespace

Types MobUpperData::defaultHP() const { return colourOfChange(HP_value_mod, 1, HP_multiplier_mod); }

Types MobUpperData::defaultMP() const { return colourOfChange(MP_value_mod, 1, MP_multiplier_mod); }

Types MobUpperData::defaultDamage() const {
  // Damage has fractions, so the limit is the smallest normal positive float instead of 1. A sum
  // of 0.3 is already green, while 0 is not.
  return colourOfChange(Damage_value_mod, std::numeric_limits<float>::min(), Damage_multiplier_mod);
}

Types MobUpperData::defaultSpeedMove() const {
  // Speed has no sum, so 0 is passed and the factor alone decides.
  return colourOfChange(0, 1, SpeedMove_multiplier_mod);
}

Types MobUpperData::defaultSpeedFight() const {
  return colourOfChange(0, 1, SpeedFight_multiplier_mod);
}

Types MobUpperData::defaultXp() const { return colourOfChange(0, 1, XP_multiplier_mod); }

// Armour has no factor, and the neutral 1 leaves the decision to the sum: 40 is green, -50 red and
// 0 the default.
Types MobUpperData::defaultArmor() const { return colourOfChange(Armor_value_mod, 1, 1); }
