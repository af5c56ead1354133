/*
 * Runs an altar that counts the deaths of suitable mobs nearby, lights a rune for each and pays
 * out one reward when the runes are full. started() restores the look from the saved count and
 * subscribes to mob deaths; OnGetSacrifice counts, and the end of its rune animation calls
 * UpdateState, which gives the reward and unsubscribes. _wasAdded has two meanings: the altar is
 * listening, and its reward is still to come.
 */
#include "game/dungeon/objects/blood_altar.h"

#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/followers.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/net/custom_network.h"

COMPONENT(BloodAltar, activationRadius, targetMobClasses, sprites_runes, sprites_lines,
          pointsForSpheres, color_active_runes, color_active_lines, spawnOnSacrificeDone,
          spawnOnSactificeDone_Items, spawnOnSactificeDone_ItemsQualities,
          spawnOnSactificeDone_ItemsCurses, particles_OnActivate, sfx_onGetSacrifice,
          sfx_onActivate, sfx_onDone, SpawnLootManually)

using engine::Ref;

namespace {

constexpr engine::Colour unseen{0, 0, 0, 0};

engine::Tween fade(const Ref<engine::Sprite>& sprite, engine::Colour colour, float seconds,
                   float delay) {
  return engine::tween::colour(sprite, colour, seconds).delay(delay).clock(engine::Clock::Game);
}

void rumble(const BloodAltar& altar, float seconds, float strength,
            const Ref<engine::Sound>& sound) {
  constexpr float reach = 4;
  if (CameraController::Instance)
    CameraController::Instance->ShakeAll(seconds, strength, Ref(&altar.object()), reach * reach);
  show::sound(altar.object().position(), sound);
}

// Does nothing without a list of qualities, and then adds no curse either. The effects are reset
// and built anew before the quality changes, and the item is marked as initialised only
// afterwards.
void rerollQuality(const BloodAltar& altar, SO_ItemEquip& gear) {
  if (altar.spawnOnSactificeDone_ItemsQualities.empty()) return;
  gear.ResetInitialization();
  gear.InitializeEffects();
  gear.ChangeQuality(engine::random().pick(altar.spawnOnSactificeDone_ItemsQualities), true, true);
  gear.SetInitialized(true);
  if (altar.spawnOnSactificeDone_ItemsCurses.empty()) return;
  gear.curseEffects.push_back(engine::random().pick(altar.spawnOnSactificeDone_ItemsCurses));
  gear.isCursed = true;
}

}  // namespace

void BloodAltar::started() {
  if (!GameManager::Instance || isInEditor()) return;
  // The smaller size keeps an index valid in both lists: 6 points and 5 runes make an altar for 5
  // sacrifices. sprites_lines may be shorter, so it is checked separately.
  _maxIndex = int(std::min(pointsForSpheres.size(), sprites_runes.size()));
  const bool isFull = sacrifices >= _maxIndex;
  // An altar that is already full doesn't subscribe. _wasAdded stays false, and so UpdateState
  // can't pay it out again.
  if (!_wasAdded && !isFull) {
    GameManager::Instance->OnMobDiesAction.add(this, &BloodAltar::OnGetSacrifice);
    _wasAdded = true;
  }
  for (std::size_t i = 0; int(i) < std::min(sacrifices, _maxIndex); ++i) {
    if (i < sprites_lines.size()) sprites_lines[i]->colour = color_active_lines;
    // The runes of a full altar are hidden, which is how UpdateState leaves them after the reward.
    sprites_runes[i]->colour = isFull ? unseen : color_active_runes;
  }
  if (FileBasedPrefs::GetInt(keys::bld_jeweler) == 0)
    std::erase_if(spawnOnSactificeDone_Items,
                  [](const auto& item) { return engine::is<SO_ItemRing>(item); });
  if (particles_OnActivate) particles_OnActivate->setActive(false);
}

void BloodAltar::destroyed() { stopListening(); }

void BloodAltar::stopListening() {
  // The flag is cleared as it is read, so a second call, such as from destroyed() after the
  // reward, does nothing.
  if (std::exchange(_wasAdded, false) && GameManager::Instance)
    GameManager::Instance->OnMobDiesAction.remove(this, &BloodAltar::OnGetSacrifice);
}

// True from the last sacrifice until UpdateState pays out, which is the time the last rune takes
// to light up; false on clients.
bool BloodAltar::owesReward() const {
  return _wasAdded && sacrifices >= _maxIndex && !engine::net::isClient();
}

void BloodAltar::OnGetSacrifice(Ref<Mob> mob) {
  if (sacrifices < 0 || sacrifices >= _maxIndex || !object().isActiveInHierarchy()) return;
  const engine::Vec3 here = object().position(), there = mob ? mob->object().position() : here;
  // A call without a mob skips the tests of class and distance and counts as a sacrifice at the
  // altar itself. Distances are compared as squares, so a radius of 5 is tested as 25.
  if (mob && (std::ranges::count(targetMobClasses, mob->mobClass) == 0 ||
              (there - here).squaredLength() > activationRadius * activationRadius))
    return;
  // Counted now and not when the animation ends, so that two deaths in quick succession get
  // different runes.
  const auto index = std::size_t(sacrifices++);
  show::sound(here, sfx_onGetSacrifice, 1, 0.1f);
  if (const auto blood =
          show::pooled(&AssetsContainerManager::pool_fx_vampireHP, *this, there, 0.6f))
    blood->get<ParticleToTarget>()->Target = pointsForSpheres[index];
  if (index < sprites_lines.size())
    fade(sprites_lines[index], color_active_lines, 0.3f, 0.2f).ease(engine::Ease::OutBounce);
  // The delay and the fade put UpdateState about 0.7 seconds after the death, when the rune is
  // fully lit.
  fade(sprites_runes[index], color_active_runes, 0.3f, 0.4f).onEnd([this] { UpdateState(true); });
}

void BloodAltar::UpdateState(bool activateBonus) {
  if (sacrifices < _maxIndex) {
    if (activateBonus) rumble(*this, 0.06f, 0.05f, sfx_onActivate);
    return;
  }
  // If the last two sacrifices come close together, both animations end with a full count. The
  // first pays out and clears _wasAdded; the second only shakes and plays the sound.
  if (_wasAdded) {
    // Online, a peer that isn't the server stops here, without reward, fading or the final shake.
    if (activateBonus && GameManager::isOnline() && !GameManager::Instance->IsServer()) return;
    if (activateBonus) giveReward();
    stopListening();
    for (const auto& rune : sprites_runes) fade(rune, unseen, 1, 0.2f);
  }
  if (activateBonus) rumble(*this, 0.2f, 0.1f, sfx_onDone);
}

void BloodAltar::giveReward() {
  auto& dice = engine::random();
  const bool hasItems = !spawnOnSactificeDone_Items.empty();
  // With both lists filled, a draw with a share of 0.5 picks between object and item; with one
  // filled, that one is used, and with none nothing appears.
  if (!spawnOnSacrificeDone.empty() && (!hasItems || dice.shareChance(0.5f))) {
    CustomNetwork::Instantiate(dice.pick(spawnOnSacrificeDone), object().position());
  } else if (hasItems) {
    const auto drop = dice.pick(spawnOnSactificeDone_Items)
                          ->CreateDrop(object().position(), false)
                          ->get<ItemDrop>();
    // Done before the drop becomes active, so it first shows with its final quality and curse.
    if (const auto gear = engine::as<SO_ItemEquip>(drop->item)) rerollQuality(*this, *gear);
    drop->object().setActive(true);
    drop->recipe = drop->item->CanBeRecipe = false;
    drop->Init(0);
    drop->EnableIdleAnimation();
  }
}

// Fills the altar at once. Setting _wasAdded makes UpdateState treat the reward as still owed,
// even if it was given before.
void BloodAltar::SpawnLootManually() {
  _wasAdded = true;
  sacrifices = _maxIndex;
  UpdateState(true);
}
