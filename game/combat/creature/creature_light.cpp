// Creature: its light, torches and light buffs.
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Matches the heroes' light in the dungeon: an intensity of 0.78 here gives 0.62.
constexpr float shine = 0.8f;

void set(engine::Light& light, engine::Colour colour, float intensity, Vec2 size) {
  light.setEnabled(true);
  light.colour = colour;
  light.intensity = shine * intensity;
  light.radius = size.x / 2;
}

// The torch replaces what the left hand holds.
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
