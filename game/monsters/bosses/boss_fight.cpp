// BossAI: choosing targets, attacks, staggering and death.
#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/usables/doors.h"
#include "game/flow/places.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/lists.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/mob.h"
#include "game/ui/popups/event_popup.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Returns the angle of that side from the boss's own x axis.
float degreesOf(GlobalDirection side) { return 90 - 90 * float(side); }

}  // namespace

// --- Its target ---

namespace {

bool isAlive(const Ref<SceneObject>& target) {
  const auto creature = target && target->isActiveInHierarchy() ? target->get<Creature>() : nullptr;
  return creature && creature->alive;
}

// The current target is preferred, and stays chosen behind obstacles.
void chooseNearest(BossAI& boss) {
  Ref<SceneObject> nearest;
  float least = engine::infinity;
  for (const Ref<Creature>& one : boss.trigger->targetsList) {
    if (!one || !one->ctrl || !one->alive || one->faction == boss._creature->faction) continue;
    const Vec2 at = one->object().position();
    const bool isCurrent = boss._target == &one->object();
    const float squared = brain::squaredDistanceTo(boss, at) * (isCurrent ? 0.56f : 1);
    if (squared >= least || !(isCurrent || brain::sees(boss, at))) continue;
    least = squared;
    nearest = &one->object();
  }
  if (nearest) boss._target = nearest;
}

}  // namespace

// Without a hall, it waits until someone comes near or hurts it.
void BossAI::noticeEnemies() {
  if (hasMet_ || hasHall()) return;
  hasMet_ = _target || _creature->HP < _creature->HP_max();
  if (const auto music = MusicController::Instance;
      hasMet_ && music && _creature->faction != c::Factions::Human)
    music->ChangeState(MusicController::MUSIC_STATE::BOSS);
}

static void follow(BossAI& boss, Vec2 master) {
  if (boss._ai) boss._ai->canMove = true;  // some bosses disable their agent in a fight
  if (const float way = brain::squaredDistanceTo(boss, master); way > 2)
    boss.MoveMain(master, way, true);
  else
    brain::halt(boss);
}

bool BossAI::tryFollowing() {
  if (!anyAddOn(*this, &AI_Tag::leadsPastEnemies)) {
    if (_target || !followTarget || !canAct()) return false;
    follow(*this, followTarget->position());
  }
  UpdateAnimator();
  return true;
}

void BossAI::CheckOtherTargets() {
  if (!isHero && !targetPC) {
    const auto hero = GameManager::localHero();  // anyone, until it has seen a hero
    if (!hero) return;
    targetPC = hero->get<PlayerController>();
  }
  if (targetPC && !isAlive(&targetPC->object()))
    if (const auto others = GameManager::Instance->Players_Alived(); !others.empty())
      targetPC = others[0]->get<PlayerController>();
  if (!isAlive(_target)) _target = nullptr;
  if (trigger && trigger->isActiveAndEnabled() && !trigger->targetsList.empty())
    chooseNearest(*this);
  else if (!isHero)
    OverlapTargets(false);
  if (isHero) return;
  noticeEnemies();
  if ((hasMet_ || hasHall()) && !_target && targetPC && !friendly &&
      targetPC->_creature->faction != _creature->faction)
    _target = &targetPC->object();
}

static void turn(BossAI& boss, Vec2 point, GlobalDirection front, float share) {
  const Vec2 way = point - Vec2(boss.object().position());
  const float wanted = way == Vec2{} ? 0 : way.angle() - degreesOf(front);
  boss.object().angle(engine::lerpAngle(boss.object().angle(), wanted, share));
}

void BossAI::RotateToTarget(GlobalDirection dir, float speedModifier) {
  if (engine::time::scale() == 0 || staing <= 0 || !_target) return;
  turn(*this, _target->position(), dir, staing * speed_rotate * 0.015f * speedModifier);
}

void BossAI::RotateToPoint(engine::Vec3 point, GlobalDirection dir, bool useLerp,
                           bool ignoreStaing) {
  if (engine::time::scale() == 0 || (!ignoreStaing && staing <= 0)) return;
  turn(*this, point, dir, useLerp ? (ignoreStaing ? 1 : staing) * speed_rotate * 0.015f : 1);
}

void BossAI::ChangeRigidType(int) {}  // bosses keep their body type, even when they charge

void BossAI::contactBegan(engine::Collider& other) {
  if (rigid && WallsLayerMask.bits >> other.object().layer & 1)
    rigid->kind(engine::Body::Kind::Dynamic);
}

// --- When it is hit ---

void BossAI::Update() {
  if (dmg_limit_curValue > 0) dmg_limit_curValue -= 0.24f * engine::time::delta();
}

bool BossAI::AddDamageLimitValue(float value) {
  if (hyperArmor) return false;
  dmg_limit_curValue += value;
  if (dmg_limit_curValue < dmg_limit) return false;
  dmg_limit_curValue = 0;
  if (EnsureAnim()) anim->trigger("BossGetDamage");
  dmg_limit *= 1.5f;
  const Vec2 here = object().position();
  if (auto* monk = dynamic_cast<BossAI_M_SunMonk*>(this); monk && monk->interruptHeal()) {
    if (const auto assets = AssetsContainerManager::Instance())
      show::effect(assets->particles_control_Off, here, 1);
    show::sound(here, _creature->WizShieldSound);
    show::shake(0.5f, 0.3f);
  } else {
    show::shake(0.3f, 0.2f);
  }
  show::sound(here, _creature->ShieldHit);
  return true;
}

void BossAI::ActivateParry() {
  if (!canBeParry) return;
  if (EnsureAnim()) anim->trigger("parryTrigger");
  nextAttack = engine::time::nowSeconds() + 1.5f;
  if (const auto assets = AssetsContainerManager::Instance())
    show::sound(object().position(), assets->sfx_parryBoss);
}

void BossAI::ResetParry() {
  if (EnsureAnim()) anim->resetTrigger("parryTrigger");
}

void BossAI::GetDamageAnimation(Ref<engine::Object> source) {
  if (!EnsureAnim()) return;
  Vec2 way;
  if (const auto attacker = as<Controller>(source))
    way =
        Vec2(object().position() - attacker->object().position()).unit().turned(-object().angle());
  anim->set("f_damageSourceX", way.x);
  anim->set("f_damageSourceY", way.y);
  anim->trigger("t_getDamageLight");
}

void BossAI::RemoveArrowsFromBody() {
  const auto arrows = object().getAllInChildren<ArrowController>();
  for (auto arrow = arrows.rbegin(); arrow != arrows.rend(); ++arrow)
    (*arrow)->object().setActive(false);
}

// --- Its minions ---

// Dead minions are only disabled, and may remain for a long time.
void BossAI::UpdateList() {
  std::erase_if(spawned,
                [](const Ref<SceneObject>& minion) { return !minion || !minion->isActive(); });
}

void BossAI::ActivateSpawners(bool enable) {
  if (GameManager::Instance && hasHall()) GameManager::Instance->ActivateSpawners(enable);
  spawnersActive = enable;
}

// --- Its death ---

namespace {

std::vector<Ref<Mob>> monstersOf(const BossAI& boss) {
  if (BossAI::hasHall()) return engine::findAll<Mob>();
  std::vector<Ref<Mob>> called;
  for (const Ref<SceneObject>& one : boss.spawned)
    if (one) called.push_back(one->get<Mob>());
  return called;
}

void killMonsters(const BossAI& boss) {
  for (const Ref<Mob>& monster : monstersOf(boss))
    if (monster && monster->alive && monster->faction != c::Factions::Human)
      monster->SetDamage(
          monster->HP_max(),
          {.notPlayerDamage = true, .ignoreShield = true, .ignoreDefencePersent = 100});
}

void openArena(BossAI& boss) {
  for (const Ref<SceneObject>& thing : boss.ActiveOnDeath)
    if (thing) thing->setActive(true);
  for (const Ref<SceneObject>& thing : boss.DeactiveOnDeath)
    if (thing) thing->setActive(false);
  boss.ActivateSpawners(false);
  if (boss.KillEveryoneOnDeath) killMonsters(boss);
  for (const Ref<UO_Door>& door : boss.OpenAllOnDeath) {
    if (!door) continue;
    door->ChangeNeedKeyState(false);
    if (!door->opened) door->OnUse();
  }
}

}  // namespace

void BossAI::OnDeath() {
  if (std::exchange(isDefeated_, true)) return;
  ControllOff();  // otherwise, it would die as a companion, which is not a victory
  if (CameraController::Instance) CameraController::Instance->overrideTarget = nullptr;
  if (hp1) hp1->object().parent()->setActive(false);
  if (!IsConnected() || NetConfirm()) openArena(*this);
  defeated();
  CustomAmbienceOnScene::Instance = nullptr;
  const auto fightsOn = [](const Ref<BossAI>& boss) {
    return boss->hasMet_ && !boss->isDefeated_ && boss->_creature->alive &&
           boss->_creature->faction != c::Factions::Human;
  };
  // The music continues if another boss is still fighting, as is possible on players' maps.
  if (!hasHall() && std::ranges::any_of(engine::findAll<BossAI>(), fightsOn)) return;
  if (const auto music = MusicController::Instance)
    music->ChangeState(MusicController::MUSIC_STATE::DUNGEON);
}

// Tells players about new places, which they would otherwise only notice on the map.
static void announcePlaces(const std::vector<std::string>& opened) {
  const auto popup = GameManager::Instance ? GameManager::Instance->popup_NewUnlocked : nullptr;
  std::string names;
  engine::Ref<engine::Picture> icon;
  for (const WorldPlace& place : WorldPlace::all()) {
    if (!contains(opened, place.name()) && !contains(opened, place.endlessKey())) continue;
    names +=
        (names.empty() ? "" : ", ") + engine::texts::translate("Locations/Titles/" + place.name());
    icon = engine::resources::find<engine::Picture>("art/location_" + place.name());
  }
  if (popup && !names.empty())
    popup->Show(icon,
                engine::texts::upper(engine::texts::translate("UI/Other/MessagePlaceUnlocked")),
                names, Popup_NewUnlocked::Types::Locations);
}

void BossAI::recordVictory(const char* counter, const char* achievement,
                           std::initializer_list<const char*> places) {
  if (!hasHall()) return;
  if (AchievementsManager::IsSignedIn() && FileBasedPrefs::GetInt(counter) == 0)
    AchievementsManager::SendAchievement(achievement);
  if (GameManager::isTower()) return;
  std::vector<std::string> opened;
  for (const char* place : places) {
    if (FileBasedPrefs::GetInt(place) != 0) continue;
    opened.push_back(place);
    FileBasedPrefs::SetInt(place, 1);
    FileBasedPrefs::SetString(keys::newPlace, place);
  }
  announcePlaces(opened);
  FileBasedPrefs::SetInt(counter, std::clamp(FileBasedPrefs::GetInt(counter, 1), -1, 29) + 1);
  show::notice(engine::texts::translate("Quests/Messages/BossReturns"), {1, 0.92f, 0.016f, 1}, {},
               8);
}

// --- Its blows ---

bool BossAI::spares(const Creature& other) const {
  return _creature->faction == c::Factions::Human && other.faction == c::Factions::Human;
}

namespace {

struct Area {
  Vec2 centre;
  float radius;
  float damage;  // to heroes; doubled for other creatures
  float critical = 1;
  float containerDamage = 0.8f;
  Vec2 pushFrom = {};
  float push = 0;
  bool needsSight = false;
};

void strike(BossAI& boss, const Area& area) {
  for (const Ref<engine::Collider>& found :
       engine::physics::inCircle(area.centre, area.radius, boss.targets)) {
    if (!found || &found->object() == &boss.object()) continue;
    if (const auto victim = found->get<Creature>(); victim && victim->ctrl) {
      if (boss.spares(*victim)) continue;
      if (area.needsSight && !brain::sees(boss, victim->object().position())) continue;
      if (area.push > 0 && boss.NetConfirm()) harm::push(*victim, area.pushFrom, area.push);
      if (area.damage > 0)
        victim->SetDamage(area.damage * (is<AIController>(victim->ctrl) ? 2.f : 1.f),
                          {.critical = area.critical, .notPlayerDamage = true, .source = &boss});
    } else if (const auto container = found->get<Container>()) {
      // Breakable walls do not count as cover, because they would cover themselves.
      if (area.needsSight && blow::isHidden(boss, *found)) continue;
      container->SetDamage(area.containerDamage, true, false, &boss.object());
    }
  }
}

}  // namespace

void BossAI::PushEveryone() { pushEveryone(2, 5, !isHero || _target ? 3 : 0); }

void BossAI::pushEveryone(float radius, float pushPower, float damage) {
  const Vec2 here = object().position();
  strike(*this, {.centre = here,
                 .radius = radius,
                 .damage = damage,
                 .critical = 3,
                 .pushFrom = here,
                 .push = pushPower});
}

void BossAI::PushFront() {
  const Vec2 here = object().position();
  strike(*this, {.centre = here + object().forward(),
                 .radius = 0.8f,
                 .damage = 3,
                 .critical = 5,
                 .pushFrom = here,
                 .push = 7});
}

static void strikeAhead(BossAI& boss, float cells, float damageMod) {
  const Creature& own = *boss._creature;
  strike(boss, {.centre = Vec2(boss.object().position()) + boss.object().forward() * cells,
                .radius = own.attackRange / 2,
                .damage = own.attackDamage * damageMod,
                .containerDamage = boss.containersDamageModifier * damageMod,
                .needsSight = true});
}

void BossAI::DamageFront(float damageMod) {
  strikeAhead(*this, _creature->attackDistance, damageMod);
}

void BossAI::DamageBehind(float damageMod) {
  strikeAhead(*this, -_creature->attackDistance, damageMod);
}

// --- What is seen, heard and felt of it ---

namespace {

struct Tremor {
  float phoneSeconds, padStrength, padSeconds, cameraSeconds;
};

void tremble(const BossAI& boss, const Tremor& tremor, float value) {
  if (!hasHero() || (boss.isHero && !boss._target)) return;
  if (SettingsManager::NeedVibration(false)) engine::input::phoneVibration(tremor.phoneSeconds);
  KeyBinding::Vibrate(tremor.padStrength, tremor.padSeconds, false, KeyBinding::everybody);
  show::shake(tremor.cameraSeconds, value * 0.4f);
}

}  // namespace

void BossAI::ShakeScene(float value) { tremble(*this, {0.05f, 0.3f, 0.1f, 0.12f}, value); }

void BossAI::ShakeSceneLong(float value) { tremble(*this, {0.5f, 0.4f, 0.15f, 0.24f}, value); }

void BossAI::SpawnDust(int legIndex) {
  if (!dustTemplate || legIndex < 0 || legIndex >= std::ssize(dustSpawnPoints)) return;
  const Ref<SceneObject>& leg = dustSpawnPoints[std::size_t(legIndex)];
  if (!leg) return;
  spawnDustAt(leg->position());
  if (autoShakeOnSpawnDust) show::shake(0.15f, 0.2f);
}

void BossAI::spawnDustAt(Vec2 position) { show::effect(dustTemplate, position, 3); }

void BossAI::SpawnDustForward() {
  spawnDustAt(Vec2(object().position()) + object().forward().turned(degreesOf(forwardDirection)));
}

void BossAI::SpawnDustAll() {
  for (int leg = 0; leg < std::ssize(dustSpawnPoints); ++leg) SpawnDust(leg);
}

void BossAI::PlayerSFX_Footstep() { show::sound(object().position(), _creature->StepsSound); }

void BossAI::PlayHitSFX() { show::sound(object().position(), _creature->HitSound); }

void BossAI::SpawnBlood(Vec2 position, float angle) {
  if (show::showsBlood()) show::effect(bloodTemplate, position, 2, angle);
}
