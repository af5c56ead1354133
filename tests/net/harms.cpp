#include "tests/net/harms.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <fstream>
#include <functional>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/loaded_dice.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/dungeon/traps/zones.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/bosses/boss_ghost.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/bosses/boss_slime.h"
#include "game/monsters/champions/boss_worm.h"
#include "game/monsters/masters/boss_pumpkin.h"
#include "game/monsters/masters/boss_spider.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/mob.h"
#include "game/net/blood_net_controller.h"
#include "game/net/custom_network.h"
#include "tests/meeting.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// Lets a boss finish its current move, but keeps it from starting another.
class Busy : public AI_Tag {
 public:
  bool leadsPastEnemies() override { return get<AIController>()->staing != 0; }
};

COMPONENT(Busy)

namespace {

enum Who { Host, Guest, Alone };

constexpr const char* yard = "_miniBoss_SUN_MONK";  // large and empty once its boss is gone
constexpr int depth = 5;
constexpr float health = 1000;  // of all creatures; above 2048, only a percentage would be sent

Character& mine() { return *GameManager::localHero(); }

// The places of the host and the guest. A single player stands in the host's. They are so far apart
// that nothing reaches both, and are swapped now and then, because walls affect monsters
// differently there.
Vec2 places[] = {{14, 11}, {22, 11}};

// --- Preparing the players ---

void goAlone(Partner& partner) {
  for (const char* where : {"the room is open", "all are in the room"}) partner.meet(where);
  FileBasedPrefs::SetInt(keys::curChar, int(CharacterClasses::WARRIOR));
  FileBasedPrefs::SetInt(keys::Endless, 1);
  for (const char* key : {keys::oldCurDeep, keys::curDeep}) FileBasedPrefs::SetInt(key, depth);
  engine::scenes::load(yard);
  const std::string arrival = std::string("they arrive at ") + yard;
  partner.until(arrival, [] { return GameManager::Instance && Fading::GameStarted(); });
  partner.meet(arrival);
}

// Each game places puddles at random on its own.
void dryPuddles() {
  for (const Ref<SceneObject>& puddle : BloodManager::Instance->bloodsPool)
    if (puddle) puddle->get<BloodNetController>()->DisableAfter(0);
}

void sweep() {
  static const std::set<std::string> lasting{"DungeonManager", "PlayerInfo", "Puddle"};
  dryPuddles();
  const auto roots = engine::scenes::active()->roots();
  std::vector<Ref<SceneObject>> all(roots.begin(), roots.end());
  for (const auto& mob : engine::findAll<Mob>())
    all.emplace_back(&mob->object());  // also companions
  for (const Ref<SceneObject>& root : all) {
    const auto entity = root ? root->get<engine::net::Entity>() : nullptr;
    if (entity && !root->get<Character>() && !lasting.contains(root->templateName()) &&
        engine::net::decides(*root))
      engine::net::destroy(root);
  }
}

// Removes all but the heroes and the run's own objects. Twice, because some leave others behind.
void clear(Partner& partner) {
  for (const int frames : {1, 2}) {
    sweep();
    partner.run(frames * harms::frame);
  }
}

// One entry for each hit, because there may be several in a frame.
std::vector<float> wounds, answers;

void listen(Creature& victim, std::vector<float>& hits) {
  victim.OnDamageWithParamsEvent.add(&victim,
                                     [&](DamageStruct damage) { hits.push_back(float(damage)); });
}

void enter(Partner& partner) {
  if (partner.number == Alone) {
    goAlone(partner);
  } else {
    meetInRoom(partner, 2);
    goDownTogether(partner, yard, depth);
  }
  partner.pause = 1;
  partner.run(0.5);
  clear(partner);
  mine().hp_reg = mine().hp_reg_maxPercent = 0;
  listen(mine(), wounds);
}

// --- Results of an attack ---

// Amounts by kind of harm; 0 if missing.
using Harm = std::map<std::string, float>;

std::string toText(const Harm& harm) {
  std::string all;
  for (const auto& [what, amount] : harm) all += fmt::format("{:.2f} {}\n", amount, what);
  return all;
}

Harm toHarm(const std::string& text) {
  Harm harm;
  std::istringstream lines(text);
  float amount;
  for (std::string what; lines >> amount >> std::ws && std::getline(lines, what);)
    harm[what] = amount;
  return harm;
}

class Watch {
 public:
  explicit Watch(Creature& hero) : hero_(hero), place_(hero.object().position()) {
    wounds.clear();
    answers.clear();
  }

  void look() {
    for (const float wound : wounds) note("his worst wound", wound);
    note("times wounded", float(wounds.size()));
    for (const float answer : answers) note("his thorns gave back", answer);
    note("thrown", distance(place_, Vec2(hero_.object().position())));
    note("poison in him", hero_.pois);
    note("stone in him", hero_.pert);
    note("bleeding", hero_.bleed);
    note("slowed by", 1 - hero_.ctrl->speed_modSlowly);
    note("slowed by the ground", 1 - hero_.ctrl->speed_modFloor);
    // Only counted at the end, because some monsters leave others behind when they die, and guests
    // get both messages one after the other. Without bosses, because some leap away.
    harm_["monsters beside him"] =
        float(std::ranges::count_if(engine::findAll<Mob>(), [&](const Ref<Mob>& mob) {
          return mob->alive && !mob->get<BossAI>() &&
                 distance(place_, Vec2(mob->object().position())) < 4;
        }));
    for (const auto& effect : hero_.buffsList)
      if (const auto bad = engine::as<Debuff>(effect)) {
        const std::string kind = engine::enumName(bad->debuffType);
        note(kind, std::max(bad->time(), 1.f));
        if (std::ranges::count(seen_, effect) == 0) {
          seen_.push_back(effect);
          note("times " + kind, float(++times_[kind]));
        }
      }
  }
  const Harm& harm() const { return harm_; }

 private:
  void note(const std::string& what, float amount) {
    if (amount > 0.01f) harm_[what] = std::max(harm_[what], amount);
  }

  Creature& hero_;
  Vec2 place_;
  std::vector<Ref<IEffect>> seen_;
  std::map<std::string, int> times_;
  Harm harm_;
};

// Returns what differs between the games by more than a physics step or rounded values can cause.
// `hasRhythm`: the harm repeats in a rhythm of each game's own, so one more hit is allowed.
std::string differences(std::map<int, Harm>& harms, bool hasRhythm) {
  std::set<std::string> kinds;
  for (const auto& [who, harm] : harms)
    for (const auto& [what, amount] : harm) kinds.insert(what);
  std::string all;
  for (const std::string& what : kinds) {
    const float alone = harms[Alone][what], host = harms[Host][what], guest = harms[Guest][what];
    const auto [least, most] = std::minmax({alone, host, guest});
    if (most - least > 0.2f * most + (hasRhythm && what.starts_with("times ") ? 1 : 0.3f))
      all += fmt::format("{}: alone {:.1f}, host {:.1f}, guest {:.1f}; ", what, alone, host, guest);
  }
  return all;
}

// --- The hero's reaction ---

struct Stance {
  const char* name;
  int dodge = 0;  // percent
  bool guards = false;
};
constexpr Stance met{"met"}, dodged{"dodged", 100}, blocked{"blocked", 0, true};

void recover(Character& hero) {
  for (const Ref<IEffect>& effect : std::vector(hero.buffsList))
    if (effect->time() > 0 || engine::is<Debuff>(effect)) hero.RemoveEffect(effect);
  for (auto* routine : {&hero.tempFireCoroutine, &hero.DefenceAfterDamage}) hero.stop(*routine);
  hero._defenceAfterDamage = false;
  hero.pois = hero.pert = hero.bleed = 0;
  hero.hpMax += health - hero.HP_max();
  hero.HP = hero.HP_max();
}

// The hero stands still and looks up, towards his enemy. Returns the harm that he takes.
Harm measureHarm(Partner& partner, const Stance& stance, double seconds,
                 const std::function<void()>& meanwhile) {
  Character& hero = mine();
  const auto defend = [&](int sign) {
    using enum PerkEffectTypes;
    hero.PassiveSkills().AddParams(stats_dodgeChance, sign * stance.dodge);
    for (const auto type :
         {stats_blockShieldPhysDmg, stats_blockShieldMagicDmg, stats_blockShieldElemDmg})
      hero.PassiveSkills().AddParams(type, sign * (stance.guards ? 50 : 0));
  };
  recover(hero);
  defend(1);
  Watch watch(hero);
  for (double time = 0; time < seconds; time += harms::frame) {
    hero.object().angle(90);
    hero.ST = hero.ST_max();
    if (stance.guards) hero.ctrl->anim->set("Block", true);
    meanwhile();
    partner.frame();
    watch.look();
  }
  defend(-1);
  if (stance.guards) hero.ctrl->anim->set("Block", false);
  return watch.harm();
}

// --- Comparing the players ---

class Table {
 public:
  explicit Table(Partner& partner) : partner_(partner) {
    enter(partner);
    mine().PassiveSkills().AddParams(PerkEffectTypes::stats_MirrorDamage, 50);
  }

  // Compares each player's worst harm over several tries. Returns whether anybody was wounded.
  bool compare(const std::string& row, const std::function<Harm()>& play, bool hasRhythm = false) {
    std::map<int, Harm> worst;
    std::string wrong;
    const engine::LoadedDice dice;
    constexpr int enough = 6;
    for (int tries = 0; tries < 2 * enough; ++tries) {
      if (tries == enough) worst.clear();  // because a hit from behind may have changed the result
      for (const auto& [who, text] : partner_.exchange(row, toText(play())))
        for (const auto& [what, amount] : toHarm(text))
          worst[who][what] = std::max(worst[who][what], amount);
      wrong = differences(worst, hasRhythm);
      if (wrong.empty()) return worst[Alone].contains("times wounded");
      std::swap(places[Host], places[Guest]);
    }
    note(row + ": " + wrong);
    return true;
  }

  void note(const std::string& fault) { faults_ += fault + "\n"; }

  void end() const {
    if (partner_.number == Host && !faults_.empty())
      throw std::runtime_error("they are not harmed alike:\n" + faults_);
  }

 private:
  Partner& partner_;
  std::string faults_;
};

// --- Attacks ---

// One enemy in each place.
using Foes = std::array<Ref<SceneObject>, 2>;

int placeOf(const Partner& partner) { return partner.number == Guest ? Guest : Host; }

// Returns null if nobody is there.
Ref<Character> heroAt(int place, const Partner& partner) {
  if (place == placeOf(partner)) return &mine();
  const auto others = GameManager::Instance->Players_Other();
  return others.empty() ? nullptr : others[0];
}

// Other creatures, such as those called by a boss, would do random harm, so they only appear.
void calmOthers(const Foes& foes) {
  dryPuddles();
  for (const auto& mind : engine::findAll<AIController>())
    if (std::ranges::count(foes, Ref(&mind->object())) == 0) {
      mind->_enableAI = false;
      if (mind->EnsureAnim()) mind->anim->setEnabled(false);  // it may have started an attack
    }
}

// Enemies are created by the host's game and by that of the single player.
Foes bring(Partner& partner, const std::string& name, float ahead) {
  clear(partner);
  mine().object().position(places[placeOf(partner)]);
  Foes foes;
  std::string numbers;
  for (std::size_t place = 0; place < foes.size() && partner.number != Guest; ++place) {
    const auto foe = CustomNetwork::Instantiate(name, places[place] + Vec2{0, ahead}, -90);
    if (const auto mind = foe->get<AIController>()) mind->_enableAI = false;  // not yet
    if (const auto mob = foe->get<Mob>()) mob->upperWasUsed = true;  // without special powers
    const auto entity = foe->get<engine::net::Entity>();
    numbers += fmt::format("{} ", entity && entity->isAttached() ? entity->id() : 0);
    foes[place] = foe;
  }
  engine::time::scale(0);
  partner.frame();  // they start, but do nothing yet
  engine::time::scale(1);
  for (const Ref<SceneObject>& foe : foes)
    if (const auto boss = foe ? foe->get<BossAI>() : nullptr) boss->setEnabled(false);
  std::istringstream told(partner.exchange("they come", numbers).at(Host));
  partner.run(0.3);
  if (partner.number != Guest) return foes;
  for (Ref<SceneObject>& foe : foes) {
    engine::net::EntityId id = 0;
    told >> id;
    if (const auto entity = engine::net::find(id)) foe = &entity->object();
  }
  return foes;
}

// Calls `what` for each enemy that this game controls, with the hero in front of it.
void tell(const Partner& partner, const Foes& foes,
          const std::function<void(AIController&, Character&)>& what) {
  for (int place = 0; place < int(foes.size()) && partner.number != Guest; ++place)
    if (const auto hero = heroAt(place, partner); hero && foes[std::size_t(place)])
      what(*foes[std::size_t(place)]->get<AIController>(), *hero);
}

void strengthen(Creature& foe) {
  foe.canRegen = false;
  foe.hpMax += health - foe.HP_max();
  foe.HP = foe.HP_max();
  foe.ST = foe.ST_max();
}

// The attacks that monsters can choose from, and behaviours that start when they are hurt or die.
using enum BEHAVIORS;
constexpr BEHAVIORS attacks[] = {COMBAT_MELEE,
                                 STRENGTH_ATTACK,
                                 COMBAT_PIKEMAN,
                                 COMBAT_DISTANCE,
                                 STRENGTH_DISTANCE,
                                 MULTIARCH,
                                 MULTIARCH_HUNTER,
                                 RUN_ATTACK,
                                 COMBAT_4LEG_JUMP,
                                 CONTINUS_FIRE_COROUTINE,
                                 FIRE_ON_DISTANCE,
                                 SPAWN_AT_FIGHT,
                                 USE_MAGIC_DEBUFF,
                                 USE_MAGIC_BUFF,
                                 EXPLORATION_ON_DISTANCE,
                                 EXPLOSION_ON_HALF_HP,
                                 EXPLORATION_ON_DIE,
                                 EXPLORATION_ON_DIE_DAMAGE_FRIENDS,
                                 SPAWN_ON_DIE,
                                 SPAWN_SELF_ON_DIE};
constexpr BEHAVIORS deaths[] = {EXPLORATION_ON_DIE, EXPLORATION_ON_DIE_DAMAGE_FRIENDS, SPAWN_ON_DIE,
                                SPAWN_SELF_ON_DIE};

std::vector<BEHAVIORS> attacksOf(const std::string& name) {
  std::vector<BEHAVIORS> known;
  for (const auto& mob : engine::resources::all<Mob>())
    if (const auto mind = mob->get<AIController>(); mind && mob->object().templateName() == name)
      for (const BEHAVIORS attack : attacks)
        if (std::ranges::count(mind->behaviorsList, attack)) known.push_back(attack);
  if (known.empty()) known.push_back(WALKABLE);  // it can only do harm by being there
  return known;
}

void begin(AIController& mind, BEHAVIORS only) {
  for (const BEHAVIORS attack : attacks)
    if (attack != only) mind.RemoveBehavior(attack);
  Creature& mob = *mind._creature;
  strengthen(mob);
  if (only == EXPLOSION_ON_HALF_HP) mob.HP *= 0.4f;
  mind._enableAI = true;
  if (std::ranges::count(deaths, only))
    mob.later("falls", 1, [&mob] {
      mob.HP = 1;
      mob.SetDamage(10);
    });
}

// Lets the enemy use its attack on its own.
Harm fight(Partner& partner, const std::string& name, BEHAVIORS attack, const Stance& stance) {
  const Foes foes = bring(partner, name, attack == COMBAT_4LEG_JUMP ? 1.8f : 1.2f);
  tell(partner, foes, [&](AIController& mind, Character&) { begin(mind, attack); });
  if (const auto& own = foes[placeOf(partner)]) listen(*own->get<Mob>(), answers);
  float time = 0;
  return measureHarm(partner, stance, 3.6, [&] {
    calmOthers(foes);
    time += float(harms::frame);
    tell(partner, foes, [&](AIController& mind, Character& hero) {
      mind._target = &hero.object();
      if (time > 2.4f) mind._enableAI = false;  // the started attack still ends in all games
    });
  });
}

// The moves of a boss: its own states, and those of the graph shared by its kind.
std::vector<engine::AnimatorState> movesOf(const engine::AnimatorGraph& graph) {
  std::vector<engine::AnimatorState> moves;
  for (const engine::AnimatorState& state : graph.layers.at(0).states)
    if (!state.on.empty() && !state.events.empty()) moves.push_back(state);
  if (graph.builtOn)
    for (const engine::AnimatorState& state : movesOf(*graph.builtOn))
      if (std::ranges::count(moves, state.on, &engine::AnimatorState::on) == 0)
        moves.push_back(state);
  return moves;
}

bool callsOperation(const engine::AnimatorState& move, const char* operation) {
  return std::ranges::count(move.events, operation, &engine::ClipEvent::operation) > 0;
}

// Returns how far away the hero must stand to be hit.
float reachOf(const SceneObject& boss, const engine::AnimatorState& move) {
  const float reach = boss.get<Creature>()->attackDistance;
  if (callsOperation(move, "PushFront")) return reach;
  if (callsOperation(move, "Event_EnableShield")) return 0.8f;  // pushes away heroes who come close
  for (const auto& [time, operation, argument] : move.events) {
    if (operation == "AnnounceFront") return reach + float(argument.number);
    if (operation == "AnnounceSwathe") return reach + float(argument.number) / 2;
    if (operation == "AnnounceRound") return float(argument.number) - 0.4f;
    if (operation == "Announce" || operation == "AnnounceBreath") return 3;  // shoots
    if (operation == "AnnounceRush") return 4;
  }
  return reach;
}

// Sets the values that some bosses set when they select a move. Spikes, which otherwise grow at
// random, grow under the hero.
void aim(AIController& mind, const engine::AnimatorState& move, Character& hero) {
  const Vec2 at = hero.object().position();
  const float now = engine::time::nowSeconds();
  if (auto* monk = dynamic_cast<BossAI_M_SunMonk*>(&mind)) monk->savedTargetPosition = at;
  if (auto* worm = dynamic_cast<BossAI_H_DirtDungWorm*>(&mind)) {
    worm->targetDirArch = at - Vec2(mind.object().position());
    worm->nextAttack = now + 9;
  }
  if (auto* jack = dynamic_cast<BossAI_M_PumpkinHead*>(&mind); jack && move.on == "atckSpikes")
    jack->InstantiateSpike(at);
  if (auto* wizard = dynamic_cast<BossAI_M_DarkWizard*>(&mind)) {
    using enum BossAI_M_DarkWizard::AttackTypes;
    wizard->lastAttacks[1] = move.on == "StartFireArea" ? fireArea : activateShield;
    wizard->nextShield = now + 8;
  }
  if (auto* spider = dynamic_cast<BossAI_M_GiantSpider*>(&mind)) {
    spider->currentWaypoint = &hero.object().add<Waypoints>();
    spider->jumpHideState = move.on == "jumpAndHide";
    spider->jumpHideTimer = now + 1;
    spider->nextStateTimer = now + 99;
  }
  if (move.on == "SecondPhase" || move.on == "t_SecondPhaseActivate") {  // used once it is hurt
    mind._creature->HP *= 0.5f;
    mind.physicsStep();
  }
}

// Measures a single move of a boss.
Harm measureMove(Partner& partner, const std::string& name, const engine::AnimatorState& move,
                 const Stance& stance) {
  const auto model = engine::resources::find<SceneObject>(name);
  Foes foes = bring(partner, name, reachOf(*model, move));
  const auto moves = movesOf(*model->get<engine::Animator>()->graph);
  partner.until(name + " has come", [&] {
    return std::ranges::all_of(foes, [&](const Ref<SceneObject>& foe) {
      const std::string& state = foe->get<engine::Animator>()->state();
      return std::ranges::count(moves, state, &engine::AnimatorState::name) == 0;
    });
  });
  partner.exchange("all have seen it come", "");
  // Each game throws this at its own hero, so two bosses would throw twice.
  if (callsOperation(move, "HummerSkillEvent")) {
    foes[Guest] = nullptr;
    foes[Host]->position((places[Host] + places[Guest]) / 2);
  }
  tell(partner, foes, [&](AIController& mind, Character& hero) {
    strengthen(*mind._creature);
    mind._target = &hero.object();
    mind.get<BossAI>()->FightStarted = true;
    aim(mind, move, hero);
    const auto& inputs = mind.anim->graph->parameters;
    const auto input = std::ranges::find(inputs, move.on, &engine::AnimatorParameter::name);
    if (input != inputs.end() && input->kind == engine::AnimatorParameter::Kind::Bool)
      mind.anim->set(move.on, true);
    else
      mind.anim->trigger(move.on);
    mind.aiComponents.push_back(&mind.object().add<Busy>());
    // These two would start other moves anyway.
    mind.setEnabled(!dynamic_cast<BossAI_Ghost*>(&mind) && !dynamic_cast<BossAI_Slime*>(&mind));
  });
  if (const auto& own = foes[std::size_t(placeOf(partner))]) listen(*own->get<Mob>(), answers);
  const double lasts = move.clip ? move.clip->length / move.speed : move.length;
  Harm harm = measureHarm(partner, stance, std::max(3., lasts + 1.5), [&] { calmOthers(foes); });
  harm["health lost"] = mine().HP_max() - mine().HP;
  return harm;
}

// The heroes stand on the object, use it, and finally break it.
Harm handle(Partner& partner, const Ref<SceneObject>& model, const Stance& stance) {
  const auto shot = model->getInChildren<TrapArrow>(SceneObject::Inactive::Include);
  const Foes things = bring(partner, model->templateName(), shot ? 2 : 0.1f);
  const Ref<SceneObject> own = things[std::size_t(placeOf(partner))];
  float time = 0;
  const auto isNow = [&](float when) {
    return own && time >= when && time < when + float(harms::frame) * 0.99f;
  };
  return measureHarm(partner, stance, 6, [&] {
    calmOthers(things);
    if (isNow(3))
      for (const auto& used : own->getAllInChildren<UsableObject>())
        // These two lead to other places.
        if (used && !used->get<UO_Move_to_Location>() && !used->get<UO_Stairs>()) used->OnUse();
    if (isNow(4.5f))
      for (const auto& container : own->getAllInChildren<Container>())
        if (container) container->SetDamage(100, false, false, &mine().object());
    time += float(harms::frame);
  });
}

bool isGround(const SceneObject& model) {
  const bool acts = model.get<PoisonOnStay>() || model.get<TilemapTrigger_CustomMoveSpeed>();
  return model.get<BloodNetController>() || (acts && model.get<engine::Tilemap>());
}

// Each game has its own surfaces, and its own poison on them.
Harm measureGround(Partner& partner, const Ref<SceneObject>& ground, const Stance& stance) {
  clear(partner);
  const Vec2 here = places[placeOf(partner)];
  mine().object().position(here);
  Ref<SceneObject> layer;
  if (ground->get<engine::Tilemap>()) {
    layer = engine::spawn(ground);
    const auto tile = engine::resources::find<engine::Tile>("catacombsFloor");
    for (const int x : {-1, 0, 1})
      for (const int y : {-1, 0, 1})
        layer->get<engine::Tilemap>()->set({int(here.x) + x, int(here.y) + y}, tile);
  } else {
    BloodManager::Instance->SpawnBlood(BloodType::poison, here, 0, 3);
  }
  const Harm harm = measureHarm(partner, stance, 3, [] {});
  if (layer) engine::destroy(layer);
  return harm;
}

// --- Everything to test ---

harms::Names sorted(harms::Names names) {
  std::ranges::sort(names);
  names.erase(std::unique(names.begin(), names.end()), names.end());
  return names;
}

}  // namespace

harms::Names harms::monsters() {
  Names names;
  for (const auto& mob : engine::resources::all<Mob>())
    if (!mob->creatureID.empty() && mob->faction != c::Factions::Human && !mob->get<BossAI>() &&
        mob->get<engine::net::Entity>())
      names.push_back(mob->object().templateName());
  return sorted(names);
}

harms::Names harms::bosses() {
  Names names;
  for (const auto& boss : engine::resources::all<BossAI>())
    if (!boss->get<Mob>()->creatureID.empty()) names.push_back(boss->object().templateName());
  return sorted(names);
}

// Names in lower case are only templates for others.
harms::Names harms::things() {
  static const std::regex others("^(Heroes|Run|Projectiles|Prefabs|Drops)/|Wall_|Beam");
  Names names;
  for (const auto& model : engine::resources::all<SceneObject>())
    if (isGround(*model) ||
        (model->get<engine::net::Entity>() && !std::islower(model->templateName()[0]) &&
         !model->get<Creature>() && !std::regex_search(engine::resources::pathOf(*model), others)))
      names.push_back(model->templateName());
  return sorted(names);
}

void harms::compare(Partner& partner, const Names& monsters, const Names& things,
                    const Names& bosses, const std::string& onlyMove) {
  Table table(partner);
  for (const std::string& name : monsters)
    for (const BEHAVIORS attack : attacksOf(name))
      for (const Stance& stance : {met, dodged, blocked})
        table.compare(fmt::format("{}, {}, {}", name, engine::enumName(attack), stance.name),
                      [&] { return fight(partner, name, attack, stance); });
  for (const std::string& name : things)
    for (const Stance& stance : {met, dodged})
      table.compare(
          fmt::format("{}, {}", name, stance.name),
          [&] {
            const auto model = engine::resources::find<SceneObject>(name);
            return isGround(*model) ? measureGround(partner, model, stance)
                                    : handle(partner, model, stance);
          },
          true);
  for (const std::string& name : bosses) {
    const auto model = engine::resources::find<SceneObject>(name);
    int wounds = 0;
    for (const engine::AnimatorState& move : movesOf(*model->get<engine::Animator>()->graph))
      for (const Stance& stance : {met, dodged, blocked})
        if (onlyMove.empty() || move.on == onlyMove)
          wounds += table.compare(fmt::format("{}, {}, {}", name, move.on, stance.name),
                                  [&] { return measureMove(partner, name, move, stance); });
    if (wounds == 0) table.note(name + " harms nobody");
  }
  table.end();
}
