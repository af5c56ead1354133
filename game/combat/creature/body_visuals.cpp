#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/figure.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/companion.h"
#include "game/ui/settings/settings_manager.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- Projectiles that stick in the body ---

namespace {

// A perk slows the victim down with every arrow; percent for each.
void slowDown(const Creature& victim, int percent) {
  if (percent == 0 || !victim.ctrl) return;
  const float arrows = static_cast<float>(victim.GetArrowsStuckCount());
  victim.ctrl->speedMod_arrowStucks =
      std::max(1 - 0.01f * static_cast<float>(percent) * arrows, 0.f);
}

void pullOut(Creature& victim, const Ref<SceneObject>& arrow, int slowdown) {
  if (!arrow || std::erase(victim.arrowsStuck, arrow) == 0) return;
  engine::destroy(arrow);
  slowDown(victim, slowdown);
}

// It moves with the body from now on, and is a part of its picture.
void fasten(SceneObject& arrow) {
  for (const auto& figure : arrow.getAll<engine::Figure>()) figure->setEnabled(false);
  for (const auto& part : arrow.getAllInChildren<engine::FigurePart>()) {
    if (part->kind == engine::FigurePart::Kind::Shadow) part->object().setActive(false);
    part->setEnabled(false);
  }
}

engine::Routine stick(Ref<Creature> victim, Ref<SceneObject> arrow, float time, int slowdown) {
  fasten(*arrow);
  engine::SceneObject& whole = victim->object();
  arrow->setParent(whole.childCount() > 0 ? whole.child(0) : Ref(&whole));
  victim->arrowsStuck.push_back(arrow);
  const engine::OnExit over([=] {
    if (victim) pullOut(*victim, arrow, slowdown);
  });
  slowDown(*victim, slowdown);
  // Whoever shot it is still busy with it.
  if (const auto flying = arrow->get<engine::Body>()) {
    flying->simulated(false);
    engine::destroy(Ref<engine::Component>(flying));
  }
  if (const auto tip = arrow->get<engine::Collider>()) engine::destroy(Ref<engine::Component>(tip));
  co_await engine::seconds(time);
}

}  // namespace

void Creature::AddArrowStuck(Ref<SceneObject> arrow, float time, Ref<Controller> sourceController) {
  if (!alive || !arrow || !object().isActiveInHierarchy()) return;
  const auto shooter =
      sourceController ? as<Character>(sourceController->_creature) : Ref<Character>();
  const int slowdown =
      shooter ? shooter->GetPassiveParam(PerkEffectTypes::stats_arrowStuckCount_slowdown) : 0;
  start(stick(this, arrow, time, slowdown));
}

int Creature::GetArrowsStuckCount() const { return static_cast<int>(arrowsStuck.size()); }

void Creature::DestroyArrows() {
  if (arrowsStuck.empty()) return;
  for (const auto& arrow : std::exchange(arrowsStuck, {}))
    if (arrow) engine::destroy(arrow);
  if (ctrl) ctrl->speedMod_arrowStucks = 1;
}

void Creature::DestroyArrowsWithVisualEffect() {
  if (arrowsStuck.empty()) return;
  DestroyArrows();
  show::pooled(&AssetsContainerManager::pool_eff_armorReduce_Destr, *this, object().position(),
               1.5f, object().angle());
}

// --- States that pass ---

engine::Routine Creature::ImmortalCoroutine() {
  if (Immortal) co_return;
  Immortal = true;
  const engine::OnExit over([this] { Immortal = false; });
  co_await engine::seconds(1);
}

// Weaker towards the end. Also while time stands still.
engine::Routine Creature::ShakeCoroutine(float duration, float magnitude) {
  const auto body = heroSpriteTransform();
  if (!body) co_return;
  const auto figure = get<engine::Figure>();  // places its parts itself
  const engine::Vec3 rest = body->localPosition();
  const auto move = [=](Vec2 by) {
    if (figure)
      figure->shake = by;
    else
      body->localPosition(rest + engine::Vec3(by));
  };
  const engine::OnExit over([&] {
    if (body) move({});
  });
  for (float elapsed = 0; elapsed < duration; elapsed += engine::time::unscaledDelta()) {
    engine::Random& random = engine::looksRandom();
    move(Vec2{random.range(-1.f, 1.f), random.range(-1.f, 1.f)} * magnitude *
         (1 - elapsed / duration));
    co_await engine::frameEnd();
  }
}

engine::Routine Creature::AnimatorReset() {
  co_await engine::seconds(1);
  if (ctrl && ctrl->anim) ctrl->anim->rebind();
}

// --- Footsteps ---

namespace {

engine::Routine leaveTracks(Ref<Creature> creature, std::vector<Ref<SceneObject>> tracks,
                            float time) {
  creature->StepsParticles = tracks;
  co_await engine::seconds(time);
  creature->StepsParticles.clear();
}

}  // namespace

void Creature::TempChangeFootsteps(std::vector<Ref<SceneObject>> newFootsteps, float time) {
  TempChangeFootstepsStop();
  _tempChangeFootstepsCoroutine = start(leaveTracks(this, std::move(newFootsteps), time));
}

void Creature::TempChangeFootstepsStop() { stop(_tempChangeFootstepsCoroutine); }

// --- Light ---

namespace {

// What counts as 0.78 here shines as the heroes' light in the dungeon: 0.62.
constexpr float shine = 0.8f;

void set(engine::Light& light, engine::Colour colour, float intensity, Vec2 size) {
  light.setEnabled(true);
  light.colour = colour;
  light.intensity = shine * intensity;
  light.radius = size.x / 2;
}

// The torch takes the place of what the left hand holds.
void holdTorch(Creature& creature, Character& hero, const Ref<Buff>& torch) {
  const auto& hand = hero.LeftHandSprite;
  if (!hand) return;
  if (torch) {
    if (!creature._torchHandVisual && torch->OnUseGo())
      creature._torchHandVisual = engine::spawn(torch->OnUseGo(), Ref(&hand->object()));
    hand->colour = {0, 0, 0, 0};
    return;
  }
  const auto held = hand->object().children();
  for (SceneObject* each : std::vector(held.begin(), held.end()))
    if (each->name != "ArrowPreview") engine::destroy(each);
  creature._torchHandVisual = {};
  hand->colour = {1, 1, 1, 1};
}

void showSecondLight(Creature& creature, const Ref<Buff>& light, bool alone) {
  Ref<engine::Light>& second = creature._lightAlternative;
  if (!light) {
    if (second) engine::destroy(Ref(&second->object()));
    second = {};
    return;
  }
  const auto body = creature.object().child(0);
  if (!second && light->OnUseGo() && body)
    if (const auto lamp = engine::spawn(light->OnUseGo(), body))
      second = lamp->getInChildren<engine::Light>();
  if (!second) return;
  second->setEnabled(true);
  second->object().position(creature.object().position());
  second->intensity = shine * (alone ? 1 : Creature::DualAltLightIntensity);
}

}  // namespace

void Creature::RefreshLightEffects() {
  const auto torchBuff = BuffsGet(BuffTypes::GetWeapon_Torch),
             lightBuff = BuffsGet(BuffTypes::Light);
  hasTorchWeapon = static_cast<bool>(torchBuff);
  torch = torchBuff ? 100 : 0;
  if (lightBuff) torch = std::max(torch, engine::toIntNearest(lightBuff->value()));
  if (!_light) return;

  if (auto* hero = dynamic_cast<Character*>(this)) holdTorch(*this, *hero, torchBuff);
  showSecondLight(*this, lightBuff, !torchBuff);
  if (torchBuff && lightBuff)
    set(*_light, torchBuff->_customColor, DualMainLightIntensity, DualLightSize);
  else if (torchBuff || lightBuff)
    set(*_light, (torchBuff ? torchBuff : lightBuff)->_customColor, BoostedLightIntensity,
        BoostedLightSize);
  else
    set(*_light, DefaultLightColor, GetDefaultLightIntensity(), DefaultLightSize);

  const auto target = ctrl ? as<Mob>(ctrl->playerTarget) : Ref<Mob>();
  if (CanReceiveTorchSuppress(target)) target->UpdateTargetProperties(true, torch);
}

float Creature::GetDefaultLightIntensity() {
  const auto settings = SettingsManager::Instance;
  return settings && settings->_vid_otherLight && SettingsManager::vid_otherLight() ? 0.78f : 0.9f;
}

bool Creature::CanReceiveTorchSuppress(Ref<Creature> target) {
  return engine::is<Mob>(target) && !engine::is<NPC>(target) &&
         target->faction != c::Factions::Human;
}

// --- What equipment and perks show on the body ---

namespace {

using Visuals = std::map<ArmorEffect, Ref<SceneObject>>;

void ensure(Creature& creature, Visuals& visuals, ArmorEffect kind, const Ref<SceneObject>& model) {
  Ref<SceneObject>& shown = visuals[kind];
  if (!shown && model) shown = engine::spawn(model, Ref(&creature.object()));
  if (!shown) visuals.erase(kind);
}

void remove(Visuals& visuals, ArmorEffect kind) {
  const auto shown = visuals.find(kind);
  if (shown == visuals.end()) return;
  if (shown->second) engine::destroy(shown->second);
  visuals.erase(shown);
}

void clear(Visuals& visuals) {
  for (const auto& [kind, shown] : std::exchange(visuals, {}))
    if (shown) engine::destroy(shown);
}

bool showsPerks(const Creature& creature) {
  using Kinds = MobPet::companionTypes;
  const auto* companion = dynamic_cast<const MobPet*>(&creature);
  return companion && (companion->companionType == Kinds::constantPet ||
                       companion->companionType == Kinds::mercenary);
}

}  // namespace

void Creature::EnsurePlayerEquipmentVisual(ArmorEffect effectType,
                                           Ref<SceneObject> effectTemplate) {
  ensure(*this, activePlayerEquipVisuals, effectType, effectTemplate);
}

void Creature::RemovePlayerEquipmentVisual(ArmorEffect effectType) {
  remove(activePlayerEquipVisuals, effectType);
}

void Creature::ClearPlayerEquipmentVisuals() { clear(activePlayerEquipVisuals); }

void Creature::EnsureCompanionEquipmentVisual(ArmorEffect effectType,
                                              Ref<SceneObject> effectTemplate) {
  ensure(*this, activeCompanionEquipVisuals, effectType, effectTemplate);
}

void Creature::RemoveCompanionEquipmentVisual(ArmorEffect effectType) {
  remove(activeCompanionEquipVisuals, effectType);
}

void Creature::ClearCompanionEquipmentVisuals() { clear(activeCompanionEquipVisuals); }

void Creature::AddPerkVisualEffect(PassiveSkillTypes perkType, int skillLvl,
                                   const std::vector<PassiveVisualEffect>& visualEffects) {
  auto& shown = activePerkVisualEffects[perkType];
  for (const auto& old : std::exchange(shown, {}))
    if (old) engine::destroy(old);
  if (!showsPerks(*this)) return;
  const engine::Place place{object().position(), object().angle()};
  for (const PassiveVisualEffect& effect : visualEffects) {
    if (effect.target != VisualEffectTarget::MercenariesAndPets ||
        effect.requiredLevel > skillLvl || !effect.effectPrefab)
      continue;
    if (const auto copy = engine::spawn(effect.effectPrefab, place, Ref(&object()))) {
      copy->setActive(true);
      shown.push_back(copy);
    }
  }
}
