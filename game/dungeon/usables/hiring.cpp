#include "game/dungeon/usables/hiring.h"

#include <cmath>

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_bonuses.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/persistence/dungeon_saving.h"

COMPONENT(MercenaryController, minFloor, chanceBeforeMinFloor, chanceAfterMinFloor, replaceChance,
          replaceMinFloor, replaceObject)
COMPONENT(UO_Hiring)

using engine::as, engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

constexpr int mostTakenAway = 4;  // in a row, on early floors

// Key for how often in a row a creature of this kind was not offered.
std::string takenAwayKey(const Creature& creature) { return "mercenary_" + creature.creatureID; }

bool isInEditorOrOwnMap() { return isInEditor() || GameManager::isOnPlayersMap(); }

Ref<PlayerController> hirer(const Ref<UsableObject>& stand) {
  const auto customer = stand && stand->_IUO ? as<Character>(stand->_IUO->target()) : nullptr;
  if (customer) return customer->get<PlayerController>();
  if (const auto hero = heroWhoPressed()) return hero->get<PlayerController>();
  const auto heroes = engine::findByTag("Player");
  return heroes.empty() ? nullptr : heroes[0]->get<PlayerController>();
}

}  // namespace

float MercenaryController::RoundToFraction(float value, float fraction) {
  return static_cast<float>(std::nearbyint(static_cast<double>(value / fraction))) * fraction;
}

int MercenaryController::GetHiringGemsPrice(Ref<Creature> creature) {
  const auto mob = as<Mob>(creature);
  const float bonus = mob && mob->upper != MobUppers::normal ? 1.5f : 1;
  return engine::toIntTowardZero(
      RoundToFraction(static_cast<float>(creature->lvl + 25) * bonus, 5));
}

int MercenaryController::countHiredBy(const Character& hero) {
  return int(std::ranges::count_if(hero.ctrl->GetRealPets(), [](const Ref<Creature>& pet) {
    return as<MobPet>(pet)->companionType == MobPet::companionTypes::mercenary;
  }));
}

void MercenaryController::SetAsMercenary(Ref<Creature> creature, Ref<PlayerController> master) {
  engine::SceneObject& object = creature->object();
  const auto stand = object.getInChildren<UsableObject>();
  // The perks of its master only help companions of this type.
  if (const auto pet = as<MobPet>(creature))
    pet->SetCompanionType(MobPet::companionTypes::mercenary);
  (master ? master : hirer(stand))->AddPet(&object, false, true);
  object.layer = engine::layers::number("Pets");
  if (stand) stand->object().setActive(false);
  creature->lockAsTarget = true;
  if (const auto saving = object.get<SavingObject>()) saving->active = true;
}

// --- Whether the creature is offered ---

// Mercenaries from a save were hired earlier. All others are excluded from saves at once, because a
// place is first saved as soon as the heroes arrive.
void MercenaryController::started() {
  if (isInEditorOrOwnMap() || !get<Creature>()->FullHP) return;
  get<SavingObject>()->active = false;
  start(makeOffer());
}

engine::Routine MercenaryController::makeOffer() {
  if (GameManager::isOnline()) {
    engine::destroy(Ref(&object()));
    co_return;
  }
  co_await engine::seconds(0.1);
  co_await engine::until(hasHero);
  if (const auto place = GenerationManager::Instance; place && place->isRestored()) {
    engine::destroy(Ref(&object()));  // not counted, so loading does not bring it sooner
  } else if (!isOffered()) {
    leave();
  } else if (replaceObject && Prefs::GetInt(keys::curDeep) >= replaceMinFloor &&
             engine::random().shareChance(replaceChance)) {
    const auto other = engine::spawn(replaceObject, object().parent());
    other->position(object().position());
    other->angle(object().angle());
    leave();
    DungeonSaving::noteExchange();  // the first save does not contain it yet
  } else {
    prepare();
  }
}

bool MercenaryController::isOffered() const {
  const Creature& creature = *get<Creature>();
  const auto canHire = [&](const Ref<Character>& hero) {
    return !hero->get<PlayerController>()->HasPet(creature.creatureID) &&
           countHiredBy(*hero) < mostHired;
  };
  if (Prefs::GetInt("waterDung") < 1 ||
      std::ranges::none_of(GameManager::Instance->Player_Local(), canHire) ||
      DungeonSaving::HasSavePrefs(false) || DungeonSaving::HasStaticPrefs(false))
    return false;
  const bool isEarly =
      std::max(Prefs::GetInt(keys::curDeep, 1), Prefs::GetInt(keys::realDeep, 1)) < minFloor;
  if (engine::random().shareChance(isEarly ? chanceBeforeMinFloor : chanceAfterMinFloor))
    return true;
  return isEarly && Prefs::GetInt(takenAwayKey(creature)) >= mostTakenAway;
}

void MercenaryController::leave() {
  const std::string key = takenAwayKey(*get<Creature>());
  Prefs::SetInt(key, Prefs::GetInt(key) + 1);
  engine::destroy(Ref(&object()));
}

// Level and price increase with the depth.
void MercenaryController::prepare() {
  Mob& mob = *get<Mob>();
  Prefs::SetInt(takenAwayKey(mob), 0);
  const auto depth = static_cast<float>(Prefs::GetInt(keys::curDeep));
  const int level = std::max(engine::toIntTowardZero(RoundToFraction(depth * 2, 5)), 5);
  mob.initialed = mob.autoSetScale = mob.autoSetLvl = false;
  mob.lvl = level;
  mob.Init();
  mob.Armor += level;
  mob.HP_max(mob.HP_max() + static_cast<float>(level) * 1.5f);
  mob.HP_cur(mob.HP_max());
  mob.ST_cur(mob.ST_max());

  float price = static_cast<float>(mob.mobPrice);
  if (mob.upper != MobUppers::normal) price = std::trunc(price * 1.5f);
  const float discount = bestBonus([](const Character& hero) {
    return float(hero.GetPassiveParam(PerkEffectTypes::comp_mersenary_priceModReduce));
  });
  mob.mobPrice = engine::toIntTowardZero(RoundToFraction(price, 250) * (1 - discount / 100));
}

// --- The object to use ---

void UO_Hiring::created() {
  ai = object().getInParents<AIController>();
  if (ai) ai->AddBehavior(BEHAVIORS::RETURN_HOME);
}

void UO_Hiring::Initialize() {
  IUO_NPC::Initialize();
  npc = object().getInParents<Creature>();
}

bool UO_Hiring::Condition(Ref<Creature> hero) {
  return engine::is<Character>(hero) && hero->faction == c::Factions::Human;
}

bool UO_Hiring::IsOutOfCombat() const {
  if (!ai) return true;
  const auto person = as<NPC>(npc);
  return !ai->HasTarget() && !(person && person->atFight);
}

void UO_Hiring::OnStay() {
  if (IsOutOfCombat()) IUO_NPC::OnStay();
}

void UO_Hiring::frame() {
  if (IsOutOfCombat()) IUO_NPC::frame();
}

void UO_Hiring::lateFrame() {
  if (IsOutOfCombat()) IUO_NPC::lateFrame();
}

void UO_Hiring::OnUse() {
  if (UO) UO->OverlapTarget();
  const auto hero = as<Character>(target());
  if (!hero) return;
  if (MercenaryController::countHiredBy(*hero) >= MercenaryController::mostHired)
    return show::answer(object().position(), engine::texts::translate("UI/Other/MercMax"),
                        {1, 0, 0, 1});
  GameManager::Instance->ShowGoldAndGems(true);
  GameManager::Instance->SelectHiringPet(npc);
}
