// Creature: loss of health, and visuals and sounds of a hit.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"

namespace {

using c::ArmorTypes;
using c::DamageTypes;
using engine::as;
using engine::Ref;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;

// --- Bonus health of a hero ---

void burstBoneCloak(Character& hero) {
  int percent = 0;
  if (hero.HasPassiveParam(Perks::perk_necr_bonesCloak_dmgOnDestr, percent) && hero.ctrl) {
    const DamageStruct blast(DamageTypes::Phys_pierc,
                             totalOf(hero.DamageFull()) * static_cast<float>(percent) / 100);
    for (const auto& collider :
         engine::physics::inCircle(hero.object().position(), 2, hero.ctrl->targets)) {
      const auto other = collider ? collider->get<Creature>() : Ref<Creature>();
      if (other && other != &hero) other->SetDamage(blast, {.source = hero.ctrl});
    }
  }
  if (hero.effectManager) hero.effectManager->OnPerkUsed(PassiveSkillTypes::Necr_BoneCloak);
}

void breakRingShield(Character& hero) {
  const engine::Vec3 at = hero.object().position();
  hero.ringEff_shieldAddHP_Go->setActive(false);
  hero.ring_additionalHP = -hero.ring_shieldRestoreTime;
  show::effect(hero.OnDestroyShieldParticles, at, 2);
  if (const auto player = as<PlayerController>(hero.ctrl); player && CameraController::Instance)
    CameraController::Instance->Shake(player->playerID(), 0.07f, 0.2f, false);
  if (!hero.ctrl) return;
  for (const auto& collider : engine::physics::inCircle(at, 2, hero.ctrl->targets))
    if (const auto other = collider ? collider->get<Creature>() : Ref<Creature>();
        other && other != &hero)
      harm::push(*other, at, 4);
}

// Bonus health absorbs the whole hit, even if the damage is higher.
void absorb(Character& hero, Hit& hit) {
  const float bonus = hero.GetBonusHP();
  if (totalOf(hit.damage) > bonus) hit.damage.SetDamage_MainType(bonus);
  const bool hadCloak = hero.perk_bonusHP_bonesCloak > 0;
  hero.AddBonusHP(-totalOf(hit.damage));
  if (hadCloak && hero.perk_bonusHP_bonesCloak <= 0 && hero.charClass == CharacterClasses::NECROM)
    burstBoneCloak(hero);
  const auto& ringShield = hero.ringEff_shieldAddHP_Go;
  if (hero.ring_additionalHP <= 0.1f && ringShield && ringShield->isActive()) breakRingShield(hero);
}

// --- Health ---

void capDamage(Character& hero, Hit& hit) {
  int percent = 0;
  if (!hero.HasPassiveParam(Perks::special_maxGetDamage, percent)) return;
  const float most = hero.HP_max() * static_cast<float>(percent) / 100;
  if (totalOf(hit.damage) <= most) return;
  hit.damage = DamageStruct(hit.damage.GetMainDamageType(), most);
  if (const auto flesh = hero.PassiveSkills().GetSkill(PassiveSkillTypes::StoneFlesh))
    flesh->TriggerVisualEffect(VisualEffectTrigger::OnManual, hero);
}

// With enough adrenaline, a berserker survives a deadly hit.
void lastStand(Character& hero, Hit& hit) {
  int seconds = 0;
  if (hero.charClass != CharacterClasses::BERSERKER || totalOf(hit.damage) < hero.HP - 1 ||
      !hero.HasPassiveParam(Perks::perk_bers_adrenaline_surviveChance, seconds) ||
      2 * hero.specialClassPoins < hero.specialClassPoinsMax ||
      engine::time::nowSeconds() < hero.perk_bersAdrenalineSurviveTimer)
    return;
  hit.damage.SetLimit(std::max(hero.HP - 1, 0.f));
  hero.specialClassPoins = 0;
  const auto pause = static_cast<float>(seconds);
  hero.perk_bersAdrenalineSurviveTimer = engine::time::nowSeconds() + pause;
  addTimedEffect(hero, Assets::shared(&Assets::eff_d_dummy_AdrenalineReload), pause);
}

void stanch(Character& hero, Hit& hit) {
  const auto bleeding = Assets::shared(&Assets::eff_d_damageBleeding);
  if (bleeding && hit.source == Ref<engine::Object>(bleeding) &&
      hero.HasPassiveParam(Perks::stats_resist_StatusDmgReduce_CantKill))
    hit.damage.SetLimit(std::max(hero.HP - 1, 0.f));
}

void loseExperience(Character& hero, float damage) {
  if (hero.xp_cur + hero.xp_localCounter <= 0 ||
      !TowerMod::isActive(TowerMod::ModTypes::RemoveXpWithDamage))
    return;
  const float rest = damage - hero.xp_localCounter;
  hero.xp_localCounter = std::max(-rest, 0.f);
  if (rest > 0) hero.xp_cur = std::max(hero.xp_cur - rest, 0.f);
}

void loseHealth(Creature& victim, Hit& hit) {
  if (hit.hero) {
    capDamage(*hit.hero, hit);
    lastStand(*hit.hero, hit);
    stanch(*hit.hero, hit);
  }
  const float damage = totalOf(hit.damage);
  victim.HP_cur(victim.HP - damage);
  if (hit.hero) loseExperience(*hit.hero, damage);
}

// Returns true if bonus health absorbed the hit.
bool changeHealth(Creature& victim, Hit& hit) {
  const float damage = totalOf(hit.damage);
  if (damage < 0) {
    const auto suppressed = static_cast<float>(std::clamp(victim.regenSuppressPercent, 0, 100));
    const float heal = -damage * (1 - suppressed / 100);
    if (heal > 0) victim.AddHP(heal);
    return false;
  }
  if (damage > 0 && hit.hero && hit.hero->GetBonusHP() > 0) {
    absorb(*hit.hero, hit);
    return true;
  }
  loseHealth(victim, hit);
  return false;
}

// Enough damage makes a boss stagger.
void wearDown(BossAI& boss, const Hit& hit) {
  const float damage = totalOf(hit.damage);
  const float value = (damage > 12 ? 2.5f : 0.15f * damage) * (hit.isCritical ? 1.5f : 1);
  if (boss.AddDamageLimitValue(value))
    boss.SpawnBlood(hit.popupPosition, boss._creature->object().angle());
  boss.OnGetDamage();
}

}  // namespace

// --- Damage texts ---

engine::Colour monsterDamageColour(DamageTypes mainType, ArmorTypes armour) {
  constexpr auto good = Creature::popupGetDamage_Effective;
  constexpr auto fair = Creature::popupGetDamage_Normal;
  constexpr auto poor = Creature::popupGetDamage_NotEffective;
  // Light, medium, heavy, magic and elemental armour.
  constexpr engine::Colour bySlash[] = {good, good, poor, good, good};
  constexpr engine::Colour byPierce[] = {good, fair, poor, good, good};
  constexpr engine::Colour byBludgeon[] = {good, fair, good, good, good};
  constexpr engine::Colour byMagic[] = {good, good, good, fair, good};
  constexpr engine::Colour byElements[] = {good, good, good, good, fair};
  const engine::Colour* const rows[] = {bySlash, byPierce,   byBludgeon, byMagic,   byMagic,
                                        byMagic, byElements, byElements, byElements};
  if (mainType == DamageTypes::_none || armour == ArmorTypes::None) return good;
  return rows[static_cast<int>(mainType)][static_cast<int>(armour) - 1];
}

engine::Colour heroDamageColour(DamageTypes mainType, const ArmorStruct& armour) {
  if (mainType == DamageTypes::_none) return Creature::popupGetDamage_Effective;
  const float points = mainType <= DamageTypes::Phys_bludge ? armour.GetPhys()
                       : mainType <= DamageTypes::Dark      ? armour.armor_magic
                                                            : armour.armor_elemental;
  if (points < 100) return Creature::popupGetDamage_Effective;
  return points <= 200 ? Creature::popupGetDamage_Normal : Creature::popupGetDamage_NotEffective;
}

namespace {

engine::Colour textColour(const Hit& hit) {
  const DamageTypes mainType = hit.damage.GetMainDamageType();
  if (hit.hero) return heroDamageColour(mainType, hit.hero->ArmorDefence());
  if (hit.monster) return monsterDamageColour(mainType, hit.monster->ArmorType);
  return Creature::popupGetDamage_Effective;
}

// Pale gold, because red is for damage to heroes.
engine::Colour blendWithGold(engine::Colour colour) {
  return lerp(colour, {1, 0.95f, 0.7f, colour.a}, 0.75f);
}

void showDamage(const Creature& victim, const Hit& hit, engine::Colour colour) {
  const engine::Vec2 at = victim.object().position();
  const auto assets = AssetsContainerManager::Instance();
  const std::string amount = "-" + engine::texts::number(totalOf(hit.damage), "F1");
  if (hit.isCritical && assets) show::sound(at, assets->sfx_dmg_criticalDamage);
  const std::string text = hit.isCritical ? amount + "!" : amount;
  const float size = hit.isCritical ? 1.2f : 0.85f;
  const engine::Colour seen = hit.hero ? colour : blendWithGold(colour);
  if (hit.hero)
    show::wound(hit.popupPosition, text, seen, size);
  else
    show::text(hit.popupPosition, text, seen, size);
  if (hit.sendPopup) show::textForPeers(hit.popupPosition, amount, seen);
  if (colour == Creature::popupGetDamage_NotEffective && assets)
    show::sound(at, assets->sfx_dmg_hightResist, 0.8f);
}

void reddenView(const Character& hero, float lostHealth) {
  if (const auto input = hero.PIM(); input && as<PlayerController>(hero.ctrl))
    input->GetDamageScreen(hero.playerID(), lostHealth / hero.HP_max());
}

void shakeAndFlash(Creature& victim) {
  if (!victim.object().isActiveInHierarchy()) return;
  if (!victim.colorChangedEffect) {
    victim.StopGetDamageChangeColor();
    victim.temp_GetDamageChangeColor = victim.start(victim.GetDamageChangeColorCoroutine());
  }
  const auto body = victim.heroSpriteTransform();
  if (!body) return;
  victim.stop(victim.temp_ShakeCoroutine);
  body->localPosition({});
  victim.temp_ShakeCoroutine = victim.start(victim.ShakeCoroutine(0.14f, 0.1f));
}

}  // namespace

void Creature::DamageReaction(Hit& hit) {
  if (chanceInvertDamage >= 1 &&
      engine::random().unit() < static_cast<float>(chanceInvertDamage) / 100)
    return AddHP(totalOf(hit.damage));
  const bool isOurs = OwnsHealth() || !NetEntityCreature();  // otherwise, the owner reduces it
  const float before = HP;
  const bool absorbed = isOurs && changeHealth(*this, hit);
  if (hit.hero && OwnsHealth()) reddenView(*hit.hero, before - HP);
  if (const auto boss = as<BossAI>(ctrl)) wearDown(*boss, hit);
  if (totalOf(hit.damage) >= 0.1f)
    showDamage(*this, hit, absorbed ? popupGetDamage_Purple : textColour(hit));
  shakeAndFlash(*this);
}

// --- Immediate reactions, whatever the result ---

namespace {

void shakeHero(const Creature& hero, const PlayerController& player) {
  if (CameraController::Instance)
    CameraController::Instance->Shake(player.playerID(), 0.06f, 0.08f, false);
  if (SettingsManager::NeedVibration(false))
    KeyBinding::Vibrate(0.4f, 0.15f, false, player.playerID());
}

void shakeCamera(Creature& victim, const HitTerms& terms) {
  const auto attacker = as<PlayerController>(terms.source);
  const bool byOurPlayer = attacker && attacker->_creature && attacker->_creature->NetConfirm();
  const auto victimsPlayer = as<PlayerController>(victim.ctrl);
  if (victimsPlayer && dynamic_cast<Character*>(&victim)) {
    if (byOurPlayer || victim.NetConfirm()) shakeHero(victim, *victimsPlayer);
  } else if (byOurPlayer && !terms.notPlayerDamage && CameraController::Instance) {
    const bool shot = static_cast<bool>(terms.arrowSource);
    CameraController::Instance->Shake(attacker->playerID(), shot ? 0.04f : 0.06f,
                                      shot ? 0.06f : 0.1f, false);
  }
}

}  // namespace

void Creature::DamageReactionVisual(const HitTerms& terms, bool critDamage) {
  engine::Vec2 from = terms.customPopupPosition;
  if (from == engine::Vec2())
    if (const auto source = as<engine::Component>(terms.source)) from = source->object().position();
  CreateBlood(critDamage, from);
  HitStopService::TryFromPlayerMeleeHit(this, terms, critDamage);
  shakeCamera(*this, terms);
  show::sound(object().position(), GetDamageSound);
}

void Creature::DodgePopup() {
  const engine::Vec2 at = object().position();
  show::dodge(at);
  if (SFXController::Instance) show::sound(at, SFXController::Instance->creaturesSFX.dodgeSound);
}

void Creature::GetDamageState() {
  if (const auto player = as<PlayerController>(ctrl)) {
    player->StopAllSkills(false, false);
    player->BreakOffClips();
  }
  if (ctrl && ctrl->anim) ctrl->anim->trigger("GetDamage");
}

// --- After the hit ---

engine::Routine Creature::DefenceAfterDamageCoroutine() {
  _defenceAfterDamage = true;
  const engine::OnExit over([this] { _defenceAfterDamage = false; });
  co_await engine::seconds(0.15f);
}

namespace {

engine::Colour reddened(engine::Colour colour) {
  return {std::clamp(colour.r * 1.2f, 200 / 255.f, 1.f), colour.g * 0.55f, colour.b * 0.55f,
          colour.a};
}

}  // namespace

// Dead creatures stay red.
engine::Routine Creature::GetDamageChangeColorCoroutine() {
  if (customBodySprites.empty()) GetCustomBodySprites();
  if (colorChangedEffect) co_return;
  std::vector<std::pair<Ref<engine::Sprite>, engine::Colour>> colours;
  for (const auto& sprite : customBodySprites)
    if (sprite && sprite->sortingLayer != engine::SortingLayer::Default)
      colours.emplace_back(sprite, sprite->colour);
  const engine::OnExit over([this, &colours] {
    if (!alive || HP <= 0 || colorChangedEffect) return;
    for (const auto& [sprite, colour] : colours)
      if (sprite) sprite->colour = colour;
  });
  for (const auto& [sprite, colour] : colours) sprite->colour = reddened(colour);
  co_await engine::realSeconds(0.26f);
}

void Creature::StopGetDamageChangeColor() { stop(temp_GetDamageChangeColor); }
