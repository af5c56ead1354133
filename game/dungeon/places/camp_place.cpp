#include "game/dungeon/places/camp_place.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/people/pets_db.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/companion.h"
#include "game/monsters/looks.h"
#include "game/net/protocol/floor_events.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/kinds.h"
#include "game/ui/kit/display.h"

COMPONENT(LocationManager_Camp, cauldron_obj, bonfire_obj, campLevel_usableCauldron, charChest_1,
          charChest_2, charChest_3, TraderObjs, Trader_ifDisabled, NPC_blacksmith,
          bl_helpTable_lvl_0, blacksmith_forge, bl_forge_destr, bl_forge_normal, blacksmith_forgeBG,
          bl_forgeBG_destr, bl_forgeBG_normal, bl_forge_flame, bl_forge_flame_2, bl_forge_furs,
          bl_table, bl_table_under, bl_table_on, blacksmith_anvil, bl_anvil_wood, bl_anvil_wood2,
          bl_anvil_normal, blacksmith_anvil_stuff, blacksmith_anvil_stuffSprites,
          blacksmith_Potions_obj, blacksmith_Enchanter_obj, NPC_mentor, NPC_mystic, NPC_Trapper,
          trapperFence_disabled, trapperFence_normal, petsInFence, condition_foundPet_Bug,
          bugSkillUnlock, sfx_foundedPet, Event_TraderChestOnHit, ReturnToTheFortress)
COMPONENT(WayHome)
COMPONENT(TraderChest)

using engine::Ref;
using engine::texts::translate;
using Camp = LocationManager_Camp;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char* fenceLevel = "bld_petSkills";

void inviteMystic(Camp& camp) {
  constexpr const char* hasMovedIn = "mysticInCamp";
  const auto knowsMuch = [](const Ref<Character>& hero) {
    return hero->PassiveSkills().perkSlots() >= 6;
  };
  if (const auto run = GameManager::Instance;
      run && Prefs::GetInt(hasMovedIn) == 0 && std::ranges::any_of(run->Player_Local(), knowsMuch))
    Prefs::SetInt(hasMovedIn, 1);
  display::show(camp.NPC_mystic, Prefs::GetInt(hasMovedIn) != 0);
}

void setUpFire(Camp& camp, int level) {
  display::show(camp.bonfire_obj, level == 0);
  display::show(camp.cauldron_obj, level > 0);
  if (camp.campLevel_usableCauldron)  // a saved camp has its own
    camp.campLevel_usableCauldron->get<engine::CircleCollider>()->setEnabled(level > 0);
  display::show(camp.charChest_1, level > 1);
  display::show(camp.charChest_2, level > 2);
  display::show(camp.charChest_3, level > 3);
}

void setUpForge(Camp& camp, int level) {
  display::show(camp.NPC_blacksmith, level > 0);
  display::show(camp.bl_helpTable_lvl_0, level == 0);
  camp.blacksmith_forge->picture = level < 2 ? camp.bl_forge_destr : camp.bl_forge_normal;
  camp.blacksmith_forgeBG->picture = level < 2 ? camp.bl_forgeBG_destr : camp.bl_forgeBG_normal;
  const bool burns = level > 2 && engine::random().shareChance(0.8f);
  display::show(camp.bl_forge_flame, burns);
  display::show(camp.bl_forge_flame_2, burns);
  if (const auto motion = camp.blacksmith_forge->get<engine::Animator>()) motion->setEnabled(burns);
  display::show(camp.bl_forge_furs, level > 3);
  display::show(camp.bl_table, level > 0);
  display::show(camp.bl_table_on, level > 2);
  display::show(camp.bl_table_under, level > 3);
}

void setUpAnvil(Camp& camp, int level) {
  camp.blacksmith_anvil->picture = level == 0   ? camp.bl_anvil_wood
                                   : level == 1 ? camp.bl_anvil_wood2
                                                : camp.bl_anvil_normal;
  const bool hasWork = level >= 1 && engine::random().shareChance(0.65f);
  display::show(camp.blacksmith_anvil_stuff, hasWork);
  if (hasWork)
    camp.blacksmith_anvil_stuff->picture =
        engine::random().pick(camp.blacksmith_anvil_stuffSprites);
  else if (camp.NPC_blacksmith)
    camp.NPC_blacksmith->get<NPC>()->maxNpcRelaxState = 0;
}

void adoptBug(Camp& camp, Character& hero) {
  constexpr auto bug = std::size_t(Pets::bug);
  display::show(std::exchange(camp.petsInFence.at(bug), {}), true);
  camp.condition_foundPet_Bug.conditionVariables[0]->Activate();
  hero.AddUnlockProgress(UnlocksTypes::NewPetType, std::to_string(bug));
  hero.AddUnlockProgress(UnlocksTypes::PetSkill, camp.bugSkillUnlock->identifier);
  camp.bugSkillUnlock->Activate();
}

// Shows a companion in the enclosure if the hero owns it but has not taken it along.
void showInFence(engine::SceneObject& figure, Pets kind, const std::string& hero) {
  const auto model = PetsDB::Instance()->GetPet(kind);
  const bool waits = Prefs::GetInt(fenceLevel) >= 2 &&
                     Prefs::GetInt(model->get<Creature>()->creatureID + hero) < 0;
  figure.setActive(waits);
  if (!waits) return;
  int level = 1;
  for (const char* value : {"_hp", "_dmg", "_def"})
    level += Prefs::GetInt(std::string(engine::enumName(kind)) + hero + value);
  const auto body =
      model->getInChildren<ChangeSpriteWithLvl>(engine::SceneObject::Inactive::Include);
  if (const auto* look = body->at(level)) figure.get<engine::Sprite>()->picture = look->sprite;
}

}  // namespace

void Camp::created() {
  ScriptManager::created();
  CheckTrader(Prefs::GetInt(keys::bld_trader) != 0 &&
              Prefs::GetInt(keys::tragerAngry) != NPC::killed);
  display::show(NPC_mentor,
                Prefs::GetInt(keys::catacombsEndless) >= 1 || Prefs::GetInt(keys::curDeep) > 5);
  inviteMystic(*this);
  setUpFire(*this, Prefs::GetInt(keys::bld_campLevel));
  const int forge = Prefs::GetInt(keys::bld_campForge);
  setUpForge(*this, forge);
  setUpAnvil(*this, forge);
  display::show(blacksmith_Potions_obj, Prefs::GetInt(keys::bld_campForgeAlchemist) > 0);
  display::show(blacksmith_Enchanter_obj, Prefs::GetInt(keys::bld_campForgeEnchanter) > 0);
  display::show(NPC_Trapper,
                Prefs::GetInt(keys::bld_petTrapper) >= 1 && Prefs::GetInt(keys::trapperAngry) == 0);
  display::show(trapperFence_disabled, Prefs::GetInt(fenceLevel) == 0);
  display::show(trapperFence_normal, Prefs::GetInt(fenceLevel) > 0);
  UpdatePetsInFence({});
  if (const auto stairs = engine::findFirst<UO_Stairs>();
      stairs && Prefs::GetInt(keys::NeedLoading_BossMod) == 1)
    stairs->object().setActive(false);
}

void Camp::started() { start(greetHeroes()); }

// The heroes are created after the camp is set up.
engine::Routine Camp::greetHeroes() {
  co_await engine::until(hasHero);
  inviteMystic(*this);
  if (condition_foundPet_Bug.conditionVariables.empty()) co_return;  // would always be true
  HardCondition isBrought = condition_foundPet_Bug;
  isBrought.conditionVariables.clear();
  const auto heroes = GameManager::Instance->playerList;
  // If one player has found it, the others get it as well.
  if (engine::net::isHost() &&
      std::ranges::any_of(heroes, [&](const auto& hero) { return isBrought.Check(hero); }))
    Event_BeetleFound(net::GlobalTargets::Others).Send();
  for (const Ref<Character>& hero : heroes) {
    if (!condition_foundPet_Bug.Check(hero)) continue;
    hero->get<PlayerController>()->RemovePet(Pets::bug);
    co_await welcomeBeetle(hero->NetConfirm() ? hero : soleHero());
  }
}

engine::Routine Camp::welcomeBeetle(Ref<Character> finder) {
  co_await engine::until(hasHero);
  adoptBug(*this, finder ? *finder : *soleHero());
  co_await engine::seconds(1.2);
  if (GameManager::isOnline()) DungeonSaving::noteExchange();  // the beetle has just left its hero
  show::notice(replaceAll(translate("Quests/Messages/PetFound_Bug_Done"), "{NAME}",
                          translate("Bestiary/Mobs/bug")),
               {1, 235 / 255.f, 4 / 255.f, 1}, sfx_foundedPet, 3);
}

void Camp::hear(const Event_BeetleFound&) {
  const auto camp = engine::findFirst<Camp>();
  if (camp && !camp->condition_foundPet_Bug.conditionVariables[0]->IsPerformed())
    camp->start(camp->welcomeBeetle({}));
}

void Camp::CheckTrader(bool enable) {
  for (const auto& thing : TraderObjs) display::show(thing, enable);
  display::show(Trader_ifDisabled, !enable);
}

void Camp::UpdatePetsInFence(Ref<Character> hero) {
  stop(_updatePetsInFenceRoutine);
  _updatePetsInFenceRoutine = start(fillFence(hero));
}

engine::Routine Camp::fillFence(Ref<Character> hero) {
  const double deadline = engine::time::unscaledNow() + 3;
  while (!hero && !(hero = heroOfLeader())) {
    if (engine::time::unscaledNow() > deadline) co_return;
    co_await engine::nextFrame();
  }
  co_await engine::frameEnd();
  const std::string index = std::to_string(RaidSessionTracker::GetCharPrefsIndex(hero));
  for (std::size_t kind = 0; kind < petsInFence.size(); ++kind)
    if (petsInFence[kind]) showInFence(*petsInFence[kind], Pets(kind), index);
}

void Camp::Event_TraderChestOnHit() {
  if (_traderChestMessages.empty()) return;
  const std::string warning =
      translate("Quests/Messages/TraderChestWarn_" + std::to_string(_traderChestMessages.front()));
  show::notice(engine::texts::upper(translate("Bestiary/NPCs/Trader")) + ": " + warning,
               {1, 1, 1, 1}, {}, 3);
  _traderChestMessages.erase(_traderChestMessages.begin());
}

void Camp::ReturnToTheFortress() { run_end::confirmGoingHome(*GameManager::Instance); }

void WayHome::OnUse() {
  if (const auto camp = engine::as<Camp>(ScriptManager::Instance)) camp->ReturnToTheFortress();
}

void TraderChest::started() {
  const auto chest = get<Container>();
  if (chest->EDITOR_OBJECT) return;  // otherwise, the map would count as changed
  for (const Ref<NPC>& person : engine::findAll<NPC>())
    if (person->Type == NPC::NPC_Type::Trader) chest->Master = person;
  if (const auto camp = engine::as<Camp>(ScriptManager::Instance); camp && chest->Master)
    chest->EventOnHit.add(camp.get(), &Camp::Event_TraderChestOnHit);
}
