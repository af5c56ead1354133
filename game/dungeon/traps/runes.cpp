#include "game/dungeon/traps/runes.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/platform/window.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/kinds.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"
#include "game/net/run_events.h"
#include "game/ui/hud/popup_text_manager.h"

COMPONENT(TrapRune, activateDuration, radius, damage, _damageType, DestroyParticles,
          DestroyObjectTrace, targets, effects, RandomEffect, creaturesArray, minCount, maxCount,
          summonRange, summonObstacles, summonFaction, summonParticles, ActivateSound, DestroySound,
          SR, activated)
COMPONENT(TrapTeleport, activateSpeed, radius, damage, DestroyParticles, UseParticles, targets,
          ActivateSound, DestroySound, activated)

using engine::Collider;
using engine::Ref;
using engine::Vec2;

namespace {

float damageOfDepth() {
  return std::trunc(engine::random().range(0.8f, 1.2f) *
                    float(FileBasedPrefs::GetInt(keys::realDeep)));
}

bool avoidsRunes(const Ref<Creature>& creature) {
  const auto pet = engine::as<MobPet>(creature);
  return pet && pet->petSkillsSystem &&
         pet->petSkillsSystem->GetValue(PetBonusTypes::IgnoreRunes) != 0;
}

constexpr float afterglow = 1;  // seconds that it still exists for players who see it later

std::optional<Vec2> freeSpot(Vec2 centre, float range, engine::LayerMask obstacles) {
  for (int tries = 0; tries < 21; ++tries) {
    const Vec2 spot = centre + engine::random().inDisc().unit() * range;
    if (engine::physics::inCircle(spot, 0.5f, obstacles).empty() &&
        !engine::physics::line(centre, spot, obstacles))
      return spot;
  }
  return {};
}

}  // namespace

// --- Runes that go off ---

void TrapRune::enabled() {
  if (!SR) SR = get<engine::Sprite>();
  if (damage != 0) damage += damageOfDepth();
}

void TrapRune::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (activated || !creature || avoidsRunes(creature)) return;
  activated = true;
  start(Activate());
}

// Runs in all games. Each hurts its own creatures, but only the owner's summons and removes things.
engine::Routine TrapRune::Activate() {
  show::sound(object().position(), ActivateSound);
  if (!creaturesArray.empty() && !engine::net::decides(object()))
    start(showSummons(engine::findAll<Mob>()));
  if (SR) co_await charge();
  if (radius > 0) {
    for (const auto& other : engine::physics::inCircle(object().position(), radius, targets)) {
      if (!other) continue;
      if (const auto creature = other->get<Creature>())
        blast(creature);
      else if (const auto container = other->get<Container>();
               container && damage != 0 && engine::net::decides(object()))
        traps::hit(*container, 1);
    }
  }
  showBlast();
  if (!engine::net::decides(object())) co_return;
  if (!creaturesArray.empty() && minCount >= 1) co_await summonAll();
  if (GameManager::isOnline()) co_await engine::seconds(afterglow);
  traps::remove(object());
}

engine::Routine TrapRune::charge() {
  const engine::Colour from = SR->colour, charged{1, 1, 1, 0.8f};
  for (float elapsed = 0; elapsed < activateDuration;) {
    elapsed += engine::time::delta();
    SR->colour = lerp(from, charged, elapsed / activateDuration);
    co_await engine::nextGameFrame();
  }
  SR->colour = charged;
}

void TrapRune::blast(const Ref<Creature>& victim) {
  if (!engine::net::decides(victim->object())) return;
  if (damage != 0) {
    const float tower = traps::towerFactor(*victim);
    if (tower == 0) return;
    float amount = (damage + 0.04f * victim->HP_max()) * tower * traps::depthFactor();
    if (traps::isCompanion(*victim)) amount /= 2;
    traps::hit(*victim, {_damageType, amount}, this, true);
  }
  if (!victim || effects.empty()) return;
  if (RandomEffect) return victim->AddEffect(engine::random().pick(effects));
  for (const Ref<Debuff>& effect : effects) victim->AddEffect(effect);
}

void TrapRune::showBlast() {
  const engine::Vec3 here = object().position();
  show::sound(here, DestroySound);
  show::effect(DestroyParticles, here, 1.2);
  if (DestroyObjectTrace) {
    const auto trace =
        engine::spawn(DestroyObjectTrace, {here, float(engine::cosmeticRandom().range(0, 360))});
    if (!GameManager::Instance || !GameManager::Instance->BossArena) engine::destroy(trace, 60);
  }
  if (SR) SR->colour.a = 0;
}

engine::Routine TrapRune::summonAll() {
  const Vec2 here = object().position();
  for (int left = engine::random().range(minCount, maxCount); left > 0; --left) {
    const std::optional<Vec2> spot = freeSpot(here, summonRange, summonObstacles);
    summon(spot.value_or(here));
    co_await engine::seconds(engine::random().range(0.3f, 0.55f));
    if (!spot) break;
  }
}

// Shows effects for monsters that another player's game summons: they are new and nearby.
engine::Routine TrapRune::showSummons(std::vector<Ref<Mob>> known) {
  const Vec2 here = object().position();
  for (;; co_await engine::nextGameFrame())
    for (const auto& mob : engine::findAll<Mob>()) {
      const Vec2 spot = mob->object().position();
      if (contains(known, mob)) continue;
      known.push_back(mob);
      if (distance(here, spot) > summonRange + 1) continue;
      show::effect(summonParticles, here, 2.2);
      show::effect(summonParticles, spot, 3);
    }
}

void TrapRune::summon(Vec2 spot) {
  const Vec2 here = object().position();
  const auto made = CustomNetwork::Instantiate(engine::random().pick(creaturesArray), spot);
  const auto ai = made ? made->get<AIController>() : nullptr;
  const auto mob = made ? made->get<Mob>() : nullptr;
  if (!ai || !mob) return;
  ai->Rotate(here - spot);
  mob->autoSetLvl = true;
  mob->faction = summonFaction;
  if (GameManager::Instance) GameManager::Instance->AddMob(ai, true);
  show::effect(summonParticles, here, 2.2);
  show::effect(summonParticles, spot, 3);
}

// --- Runes that teleport ---

void TrapTeleport::started() {
  SR = get<engine::Sprite>();
  damage += damageOfDepth();
}

void TrapTeleport::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (activated || !creature || !traps::isHero(*creature)) return;
  activated = true;
  charge_ = start(Activate());
}

engine::Routine TrapTeleport::Activate() {
  const Vec2 here = object().position();
  show::sound(here, ActivateSound);
  while (SR && SR->colour.r < 0.7f) {
    SR->colour = lerp(SR->colour, engine::Colour{}, activateSpeed * engine::time::step());
    co_await engine::nextPhysicsStep();
  }
  TT = engine::findAll<TrapTeleport>();  // searched now, because some appear later in a shared game
  std::erase(TT, Ref(this));

  Ref<TrapTeleport> destination;
  for (const auto& other : engine::physics::inCircle(here, radius, targets)) {
    if (!other) continue;
    const auto creature = other->get<Creature>();
    if (creature && !engine::net::decides(creature->object())) continue;
    if (creature && !TT.empty()) {
      // One target for all. It is used up with this rune, so it cannot go off under the heroes.
      if (!destination) destination = engine::random().pick(TT);
      send(*creature, destination->object().position());
    } else if (creature) {
      traps::hit(*creature, damage, {}, true);
    } else if (const auto container = other->get<Container>();
               container && TT.empty() && engine::net::decides(object())) {
      traps::hit(*container, 1);
    }
  }

  if (destination && !destination->isSpent_)
    destination->stop(destination->charge_);  // it may have been charging as well
  show::sound(here, DestroySound);
  for (const Ref<TrapTeleport>& spent : {destination, Ref(this)}) {
    if (!spent) continue;
    show::effect(DestroyParticles, spent->object().position(), 1.2);
    if (spent->SR) spent->SR->colour.a = 0;
    spent->activated = spent->isSpent_ = true;
  }
  if (GameManager::isOnline()) co_await engine::seconds(afterglow);
  for (const Ref<TrapTeleport>& spent : {destination, Ref(this)})
    if (spent) traps::remove(spent->object());
}

void TrapTeleport::send(Creature& creature, Vec2 to) {
  creature.object().position(to);
  const auto run = GameManager::Instance;
  if (traps::isHero(creature) && run && run->petsCanTeleport)
    creature.ctrl->SetSpawnedMobsPositions(false, false);
  show::sound(object().position(), DestroySound);
  show::effect(UseParticles, to, 0);
  if (!PopupTextManager::Instance) return;
  const std::string term = "Objects/Traps/trapTeleportBadRune";
  const engine::Colour purple = Creature::popupGetDamage_Purple;
  PopupTextManager::Instance->CreatePopupText(Vec2(engine::window::size()) / 2,
                                              engine::texts::translate(term) + "!", purple, 0.85f);
  GlobalEventListener_Dungeon::SendEvent_ShowPopup(to, term, "", purple);
}
