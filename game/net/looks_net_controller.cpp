#include "game/net/looks_net_controller.h"

#include <set>

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/explosion.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/lists.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"
#include "game/net/boss_net_controller.h"
#include "game/net/creature_net_controller.h"

COMPONENT(LooksNetController)

using engine::AnimatorGraph;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Kind = engine::AnimatorParameter::Kind;

namespace {

constexpr int firstCode = 32;  // lower codes are used by the Pumpkin Head
constexpr int mostSteps = 8;   // possible values of an integer parameter

// Set by each game itself after a hit or effect.
constexpr std::string_view reactions[] = {
    "GetDamage",    "t_getDamageLight", "BossGetDamage", "getDamageOnPart",
    "parryTrigger", "attackRunStop",    "t_getBuff",     "Reset"};

template <class Action>
void forEachGraph(const Ref<engine::Animator>& animator, Action action) {
  for (Ref<AnimatorGraph> graph = animator ? animator->graph : nullptr; graph;
       graph = graph->builtOn)
    action(*graph);
}

// Returns the objects that animations turn on and off. These are not sent.
std::set<std::string> switchedByClips(const AnimatorGraph& graph) {
  std::set<std::string> names;
  for (const auto& layer : graph.layers)
    for (const auto& state : layer.states)
      if (state.clip)
        for (const engine::ClipTrack& track : state.clip->tracks)
          if (track.what == engine::ClipTrack::What::Active && track.field.empty())
            names.insert(track.path.substr(track.path.rfind('/') + 1));
  return names;
}

// A state that is not in the animator, and how copies follow it.
struct Deed {
  bool (*isOn)(AIController&);
  void (*follow)(AIController&, bool isOn);
};
constexpr Deed deeds[] = {
    // Awake, because it has noticed an enemy
    {[](AIController& ai) { return ai.firstTarget; },
     [](AIController& ai, bool isOn) {
       if (isOn) ai.OnFirstTargetFounded();
     }},
    // Running hidden
    {[](AIController& ai) { return ai.run && ai.HasBehavior(BEHAVIORS::CUSTOM_RUN); },
     [](AIController& ai, bool isOn) {
       ai.run = isOn;
       ai.ClearCustomRunTrail(!isOn);
       brain::hide(ai, isOn);
     }},
    // Summoned, so that its corpse fades
    {[](AIController& ai) { return ai._creature && ai._creature->isSummoned; },
     [](AIController& ai, bool isOn) {
       if (ai._creature) ai._creature->isSummoned = isOn;
     }},
    // Fleeing from the floor, where it does not die
    {[](AIController& ai) { return ai.escapeFromFloor; },
     [](AIController& ai, bool isOn) { ai.escapeFromFloor = isOn; }},
    // Charging. A copy may not have reached the wall yet when the charge ends.
    {[](AIController& ai) { return ai.runAttack; },
     [](AIController& ai, bool isOn) {
       if (!isOn && brain::facesWall(ai, 2)) brain::showCrash(ai);
     }},
    // Exploding when it dies
    {[](AIController& ai) { return ai.HasBehavior(BEHAVIORS::EXPLORATION_ON_DIE); },
     [](AIController& ai, bool isOn) {
       if (isOn) brain::makeBurst(ai);
     }},
    // Can be hit
    {[](AIController& ai) {
       const auto body = ai.get<engine::CircleCollider>();
       return body && body->isEnabled();
     },
     [](AIController& ai, bool isOn) {
       if (const auto body = ai.get<engine::CircleCollider>()) body->setEnabled(isOn);
     }},
    // Returned as a shadow. Its side is sent a moment later.
    {[](AIController& ai) { return ai._creature && ai._creature->isShadow; },
     [](AIController& ai, bool isOn) {
       if (isOn) ai.later("shadow", 0.2, [&ai] { lookLikeShadow(*ai.get<Mob>()); });
     }}};

}  // namespace

// Skips shadows, which are a setting of each player, and the signs on objects that can be used.
void LooksNetController::collect(const SceneObject& whole, std::vector<Part>& parts) {
  for (SceneObject* part : whole.children()) {
    if (part->get<IUO>()) continue;
    if (part->name != "_shadow") parts.emplace_back(part->name, part, part->isActive());
    collect(*part, parts);
  }
}

void LooksNetController::created() {
  collect(object(), parts_);
  ai_ = get<AIController>();
  for (const Deed& deed : deeds)
    if (ai_) deeds_.push_back(deed.isOn(*ai_));
}

void LooksNetController::Attached() {
  looks_.clear();
  isCopy_ = !isOwner();
  last_ = object().position();
  std::set<std::string> moving;
  forEachGraph(get<engine::Animator>(),
               [&](const AnimatorGraph& graph) { moving.merge(switchedByClips(graph)); });
  for (const auto& [name, part, wasActive] : parts_)
    if (!moving.contains(name))
      looks_.push_back({2, [part = part] { return part && part->isActive(); },
                        [part = part](int isOn) {
                          if (part) part->setActive(isOn);
                        },
                        wasActive});
  for (std::size_t i = 0; i < deeds_.size(); ++i)
    looks_.push_back({2, [this, i] { return ai_ && deeds[i].isOn(*ai_); },
                      [this, i](int isOn) { deeds[i].follow(*ai_, isOn); }, deeds_[i]});
  addParameters();
}

void LooksNetController::addParameters() {
  const auto animator = get<engine::Animator>();
  std::set<std::string> known(std::begin(reactions), std::end(reactions));
  for (const auto* property : state().all()) known.emplace(property->name());
  std::vector<std::pair<std::string, int>> triggers;
  forEachGraph(animator, [&](const AnimatorGraph& graph) {
    for (const engine::AnimatorParameter& one : graph.parameters) {
      const std::string name = one.name;
      if (one.kind == Kind::Float || !known.insert(name).second) continue;
      const int begins = int(one.value);
      if (one.kind == Kind::Trigger) {
        triggers.emplace_back(name, int(looks_.size()));
        looks_.push_back({1, [] { return 0; }, [animator, name](int) { animator->trigger(name); }});
      } else if (one.kind == Kind::Bool) {
        looks_.push_back({2, [animator, name] { return animator->getBool(name); },
                          [animator, name](int value) { animator->set(name, value != 0); },
                          begins});
      } else {
        looks_.push_back({mostSteps, [animator, name] { return animator->getInt(name); },
                          [animator, name](int value) { animator->set(name, value); }, begins});
      }
    }
  });
  if (isCopy_ || !animator || get<BossNetworkCtrl_Pumpkinhead>()) return;
  animator->onTrigger.add(this, [this, triggers](const std::string& name) {
    if (!isOwner() || takeSentAttack()) return;
    for (const auto& [trigger, look] : triggers)
      if (trigger == name) send(look, 0);
  });
}

// Returns true for attacks that have just been sent, and set the trigger in the other games anyway.
bool LooksNetController::takeSentAttack() {
  const auto creature = get<CreatureNetController>();
  const float sent = creature ? creature->nextSkillDelay : 0;
  return sent == engine::time::nowSeconds() + 0.1f && std::exchange(lastAttack_, sent) != sent;
}

// --- In its owner's game ---

void LooksNetController::tell() {
  if (!isAttached() || !isOwner()) return;
  for (int i = 0; i < int(looks_.size()); ++i) {
    Look& look = looks_[std::size_t(i)];
    const int value = look.value();
    if (value != look.told && value >= 0 && value < look.values) send(i, look.told = value);
  }
}

void LooksNetController::send(int look, int value) {
  int code = firstCode + value;
  for (int i = 0; i < look; ++i) code += looks_[std::size_t(i)].values;
  AttackEvent_BossAttack event(entity());
  event.attackIndex(code);
  event.Send();
}

// --- In the other games ---

void LooksNetController::OnEvent(AttackEvent_BossAttack& event) {
  if (event.FromSelf()) return;
  int value = event.attackIndex() - firstCode;
  for (std::size_t i = 0; value >= 0 && i < looks_.size(); value -= looks_[i++].values)
    if (value < looks_[i].values) return looks_[i].follow(looks_[i].told = value);
}

// Applies the received values again, because the creature may have changed them when it started.
void LooksNetController::settle() {
  if (std::exchange(isSettled_, true)) return;
  for (const Look& look : looks_)
    if (look.values > 1 && look.value() != look.told) look.follow(look.told);
}

// Dust while digging, and effects of teleporting, are not sent.
void LooksNetController::frame() {
  if (!isCopy_ || !ai_) return;
  settle();
  const Vec2 here = object().position(), before = std::exchange(last_, here);
  if (ai_->HasBehavior(BEHAVIORS::CUSTOM_RUN) && ai_->run && ai_->ShouldPlaceCustomRunMarker(here))
    ai_->PlaceCustomRunMarker(here);
  if (ai_->HasBehavior(BEHAVIORS::TELEPORTER) && distance(before, here) > 1)
    for (const Vec2 place : {before, here}) show::effect(ai_->rollParticles, place, 1);
}
