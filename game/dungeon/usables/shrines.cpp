/*
 * Runs a statue that trades a companion's life for a cursed item, and two people of the camp who
 * open a window. The statue opens a window on use, too, and `Activate` is given the victim. From
 * there a routine waits for the death, gives experience, calls `finish` and drops the reward.
 * `activated` blocks further use during the wait; `finished` allows it again, but just to say that
 * it is over. Until then, the head follows heroes with companions.
 */
#include "game/dungeon/usables/shrines.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/companion.h"
#include "game/monsters/saveable.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/companions/companion_upgrade.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/sheet/perk_removal.h"

COMPONENT(UO_SacrificeCompanion, template_sacrificeCompanionUI, enableOnActivate, part_head,
          rotateHeadSpeed, maxHeadAngle, chanceResist, sfx_onFail, sfx_onSuccess, reward_point,
          reward_cursesArray, reward_dropItems, changeSavePathAfterUse, activated, finished)
COMPONENT(UO_PetsTrapper, template_petStatsUI, campManager)
COMPONENT(UO_RemovePerks, template_removePerksUI)

using engine::as;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr engine::Colour red{1, 0, 0, 1}, magenta{1, 0, 1, 1};

void announce(const Ref<Character>& hero, const char* term, engine::Colour colour,
              const Ref<engine::Sound>& sound) {
  NotificationsManager::notify(hero, engine::texts::upper(engine::texts::translate(term)), colour,
                               sound, 1);
}

bool hasCompanions(const Character& hero) { return !hero.ctrl->GetRealPets().empty(); }

// Limits the angle of the head. If it is far beyond the limit, it stays, because it would jump.
float withinLimit(float degrees, float limit) {
  // The remainder lies between -180 and 180, so 350 becomes -10. With a limit of 30, 45 is cut to
  // 30, but 100 stays because it is not below 90.
  const float turn = std::remainder(degrees, 360.f);
  return std::abs(turn) < 3 * limit ? std::clamp(turn, -limit, limit) : turn;
}

Ref<SO_Item> chooseReward(std::vector<Ref<SO_Item>> items, CharacterClasses heroClass) {
  // Shields for other classes are left out; other items suit everyone. If nothing is left, the
  // result is null and `RewardPlayer` drops nothing.
  std::erase_if(items, [&](const Ref<SO_Item>& item) {
    const auto shield = as<SO_ItemShield>(item);
    return shield && shield->characterClass != heroClass &&
           !contains(shield->characterClasses, heroClass);
  });
  return items.empty() ? nullptr : engine::random().pick(items);
}

// Opens a window and passes the hero and `more` to its `Initialize`.
template <class Window>
void openWindow(const Ref<SceneObject>& model, const Ref<Character>& hero, auto... more) {
  if (!model) return;
  GameManager& run = *GameManager::Instance;
  const auto window = engine::spawn(model, run.canvas_menu)->get<Window>();
  window->Initialize(hero, more...);
  run.ChangeState(GameManager::ScreenStates::OTHER);
  run.tempUiLayers.push_back(window);
}

template <class Window>
void offerService(IUO& person, const Ref<SceneObject>& model, auto... more) {
  // Nothing opens if the user is not a `Character` or no window is set.
  person.UO->OverlapTarget();
  if (const auto hero = as<Character>(person.target())) openWindow<Window>(model, hero, more...);
}

}  // namespace

Qualities sacrificeQuality(int victimLevel, engine::Random& dice) {
  constexpr struct {
    int above;
    float chance;
    Qualities quality;
  } steps[] = {{120, 0.3f, Qualities::LEGENDARY5},
               {80, 0.4f, Qualities::EPIC4},
               {50, 0.6f, Qualities::RARE3},
               {30, 1, Qualities::UNCOMMON2}};
  // Each failed roll falls to the next step. Level 130 gives 30% legendary, 28% epic (0.7 * 0.4),
  // 25.2% rare and the remaining 16.8% uncommon, as the last chance is 1. Level 30 itself is not
  // above 30 and gets the final roll.
  for (const auto& [above, chance, quality] : steps)
    if (victimLevel > above && dice.shareChance(chance)) return quality;
  return dice.shareChance(0.4f) ? Qualities::UNCOMMON2 : Qualities::COMMON1;
}

// --- The statue's head ---

void UO_SacrificeCompanion::Initialize() {
  defaultRot = part_head->angle();
  setAllActive(enableOnActivate, finished);
}

void UO_SacrificeCompanion::OnEnter(Ref<SceneObject> thing) {
  // `OnStay` relies on this answer instead of asking in each step.
  if (const auto hero = thing->get<Character>()) hasPets = hasCompanions(*hero);
}

void UO_SacrificeCompanion::OnStay() {
  if (!hasPets || finished) return;
  // Subtracting 90 turns the direction from the hero to the statue into an angle of the head,
  // which is 0 when that direction is 90 degrees.
  const float toHero = Vec2(object().position() - target()->object().position()).angle() - 90;
  const float share = rotateHeadSpeed * engine::time::step();
  part_head->angle(withinLimit(engine::lerpAngle(part_head->angle(), toHero, share), maxHeadAngle));
}

void UO_SacrificeCompanion::StayWithoutTarget() {
  constexpr float nearEnough = 0.16f;  // degrees
  // Each step covers a share of the rest, so the head would only come ever closer; this ends the
  // movement. The remainder treats 359.9 and 0 as 0.1 apart.
  if (std::abs(std::remainder(part_head->angle() - defaultRot, 360.f)) < nearEnough) return;
  const float share = rotateHeadSpeed * engine::time::step() / 2;
  part_head->angle(engine::lerpAngle(part_head->angle(), defaultRot, share));
}

// --- The sacrifice ---

void UO_SacrificeCompanion::OnUse() {
  UO->OverlapTarget();
  const auto hero = as<Character>(target());
  if (!hero) return;
  // Can be reached because `Condition` holds again once the sacrifice is finished.
  if (finished) return announce(hero, "Secret/UI/SacrificeAlreadyDone", red, sfx_onFail);
  if (!hasCompanions(*hero)) return announce(hero, "Secret/UI/SacrificeFail", red, sfx_onFail);
  openWindow<SacrificeCompanionUI>(template_sacrificeCompanionUI, hero, Ref(this));
}

void UO_SacrificeCompanion::Activate(Ref<Creature> creature) {
  if (!creature) return;
  // From here `Condition` refuses until `finish`. The giver is stored now, since `target()` may be
  // someone else when the companion dies; without a confirmed user, `soleHero` decides.
  activated = true;
  const auto giver = as<Character>(target());
  giver_ = giver && giver->NetConfirm() ? giver : soleHero();
  // Ends an earlier wait, so that two routines can't both pay out.
  stopAllRoutines();
  start(WaitWhileCreatureDie(creature));
}

engine::Routine UO_SacrificeCompanion::WaitWhileCreatureDie(Ref<Creature> creature) {
  const auto companion = as<MobPet>(creature);
  // All this is read before the wait, because the creature may be gone afterwards. A lasting pet
  // counts three times: level 20 gives 60, which `sacrificeQuality` rates as above 50.
  const bool isPet = companion && companion->companionType == MobPet::companionTypes::constantPet;
  const Pets kind = isPet ? companion->petType : Pets::_MAX;
  victimLevel = creature->lvl * (isPet ? 3 : 1);
  Vec2 place = creature->object().position();
  // Removal and deactivation count as death, too. `place` keeps the last position for the blood.
  while (creature && creature->object().isActiveInHierarchy() && creature->alive) {
    place = creature->object().position();
    co_await engine::nextPhysicsStep();
  }

  const auto hero = giver_;
  if (!hero) co_return;
  if (isPet && engine::random().shareChance(0.35f))
    PetUI_controller::ReduceStatLvl(engine::random().range(0, 3), int(kind), int(hero->charClass),
                                    true, 1);
  hero->AddXP(victimLevel * 100, false, {}, true);
  show::shake(0.25f, 0.3f);
  show::blood(*this, place, 0.7f);
  announce(hero, "Secret/UI/SacrificeDone", magenta, sfx_onSuccess);
  finish();
  RewardPlayer();
  if (isPet && FileBasedPrefs::GetInt(keys::bld_petTrapper) != 0)
    FileBasedPrefs::SetInt(keys::trapperAngry, 1);
}

void UO_SacrificeCompanion::RewardPlayer() {
  // Needs `giver_`, which the routine has checked.
  const auto reward = chooseReward(reward_dropItems, giver_->charClass);
  if (!reward) return;
  const Vec2 at = reward_point->position();
  const auto drop = reward->CreateDrop(at, false)->get<ItemDrop>();
  if (!reward_cursesArray.empty()) {
    drop->item->curseEffects.push_back(engine::random().pick(reward_cursesArray));
    drop->item->isCursed = true;
  }
  if (engine::is<SO_ItemEquip>(drop->item)) {
    // The copy is put back into the drop, so the effects and quality set through `gear` belong to
    // the item on the ground.
    const auto gear = as<SO_ItemEquip>(drop->item = ItemDrop::ItemCopy(drop->item));
    gear->InitializeEffects();
    gear->ChangeQuality(sacrificeQuality(victimLevel, engine::random()), true, true);
  }
  drop->object().setActive(true);
  drop->item->CanBeRecipe = false;
  // By now the curse, quality and recipe flag are set, so `Init` works with the final item.
  drop->Init(0);
  drop->EnableIdleAnimation();
  // Without the assets, just the blood and its sound are missing; the statistic still counts.
  if (const auto assets = AssetsContainerManager::Instance()) {
    if (const auto blood = show::effect(assets->particles_dmgEff_emptyBowlBlood, at, 2))
      blood->localScale(blood->localScale() * 3);
    show::menuSound(assets->sfx_dmgEff_emptyBowlBlood);
  }
  using Statistics = CharacterStatisticDatabase;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::secrets_petsKill, false);
}

void UO_SacrificeCompanion::finish() {
  activated = finished = true;
  setAllActive(enableOnActivate, true);
  get<UsableObject>()->SFX_OnAreaEnter = {};
  const auto saved = get<SavingObject>();
  if (!saved || changeSavePathAfterUse.empty()) return;
  // Friends still see the old object, since they can use it, too.
  if (const auto entity = get<engine::net::Entity>(); entity && entity->sharedName.empty())
    entity->sharedName = saved->GetClearPath();
  // The path changes last, because the shared name is taken from the old one.
  saved->path = changeSavePathAfterUse;
}

// --- People of the camp ---

void UO_PetsTrapper::OnUse() {
  offerService<PetUpgradeInCamp>(*this, template_petStatsUI, campManager);
}

void UO_RemovePerks::OnUse() { offerService<PerksRemoveScreen>(*this, template_removePerksUI); }
