// CharacterNetController: how a hero appears in the other games.
#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/net/character_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/inventory/worn.h"

using engine::as;
using engine::Colour;
using engine::Ref;
using engine::SceneObject;
using engine::texts::translate, engine::texts::upper;

// --- His player's colour ---

void CharacterNetController::LoadColors() {
  stop(colours_);
  colours_ = start(WaitGameManager_LoadColors());
}

engine::Routine CharacterNetController::WaitGameManager_LoadColors() {
  while (!PlayerInfo) co_await engine::nextFrame();
  GetPlayerInfoColor(PlayerInfo);
  if (isOwner()) co_return;
  stop(arrow_);
  arrow_ = start(WaitPlayerMine(&object()));
}

void CharacterNetController::GetPlayerInfoColor(const Ref<LobbyPlayer>& player) {
  if (!player) return;
  player->NetCharacter = this;
  PlayerInfo = player;
  const auto lobby = LobbyManager::Instance;
  const int index = player->playerColor();
  if (!lobby || index < 0 || index >= int(lobby->colors.size())) return;
  const auto [red, green, blue, alpha] = lobby->colors[std::size_t(index)];
  const Colour c = networkPlayerColor = {float(red) / 255, float(green) / 255, float(blue) / 255,
                                         float(alpha) / 255};
  const auto shifted = [&](float by, float least, float most) {
    const auto channel = [&](float value) { return std::clamp(value + by, least, most); };
    return Colour{channel(c.r), channel(c.g), channel(c.b), 1};
  };
  networkPlayerColorLight = shifted(0.5f, 0.5f, 1);
  networkPlayerColorDark = shifted(-0.5f, 0, 0.5f);
  if (const auto ring = get<engine::Ring>()) ring->colour = networkPlayerColor;
  if (isOwner() || !character) return;
  if (const auto marker = get<MinimapTarget>()) {
    marker->customColor = networkPlayerColor;
    marker->UpdateIcon();
  }
  if (const auto light = object().getInChildren<engine::Light>())
    light->colour = networkPlayerColorLight;
  if (const auto run = GameManager::Instance; run && run->PetUI)
    run->PetUI->UpdateCreatureColor(character, networkPlayerColorDark);
}

engine::Routine CharacterNetController::WaitPlayerMine(Ref<SceneObject> target) {
  while (!hasHero() || state().PlayerID() == 0) co_await engine::realSeconds(0.1);
  if (!directionArrow) co_return;
  if (!arrowToHim_) arrowToHim_ = engine::spawn(directionArrow, {soleHero()->object().position()});
  if (!arrowToHim_) co_return;
  arrowToHim_->get<UIArrowToTarget>()->ChangeTarget(target, false, 20);
  Colour colour = networkPlayerColor;
  colour.a = 0.75f;
  if (const auto sprite =
          arrowToHim_->getInChildren<engine::Sprite>(SceneObject::Inactive::Include))
    sprite->colour = colour;
}

// Shows the health of another player's hero around him, because his panel is not always visible.
void CharacterNetController::lateFrame() {
  if (!isAttached() || isOwner()) return;
  if (const auto ring = get<engine::Ring>())
    ring->share = character->HP_cur() / character->HP_max();
}

// --- Equipment ---

namespace {

// Only equips items that have changed.
template <class Kind>
void wear(Character& hero, Ref<Kind>& slot, const std::string& path) {
  constexpr bool isRing = std::is_same_v<Kind, SO_ItemRing>;
  if (!engine::texts::isBlank(path)) {
    if (slot && slot->savingObjectPath == path) return;
    const auto asset = engine::resources::find<Kind>(path);
    if (!asset) return;
    slot = as<Kind>(Character::ItemCopy(asset));
    if constexpr (isRing)
      hero.EquipArtifact(slot);
    else
      hero.EquipItem(slot);
  } else if (slot) {
    if constexpr (isRing)
      hero.UnequipArtifact(slot);
    else
      hero.UnequipItem(slot);
    slot = {};
  }
}

// A berserker's second weapon takes the place of a shield.
void holdSecond(Character& hero, const std::string& path) {
  if (path == (hero.ShieldWeapon ? hero.ShieldWeapon->savingObjectPath : "")) return;
  worn::remove(hero, worn::OffHand);
  if (const auto weapon = engine::resources::find<SO_ItemWeapon>(path))
    worn::holdSecond(hero, as<SO_ItemWeapon>(Character::ItemCopy(weapon)));
}

}  // namespace

void CharacterNetController::OnOtherPlayerChangeEquip() {
  if (!isAttached() || isOwner()) return;
  std::string paths[6];
  for (int i = 0; i < 6; ++i) paths[i] = state().EquipmentArray[i]();
  Character& hero = *character;
  wear(hero, hero.Ring1, paths[0]);
  wear(hero, hero.Head, paths[1]);
  wear(hero, hero.Ring2, paths[2]);
  wear(hero, hero.Weapon, paths[3]);
  wear(hero, hero.Body, paths[4]);
  if (hero.charClass == CharacterClasses::BERSERKER)
    holdSecond(hero, paths[5]);
  else
    wear(hero, hero.Shield, paths[5]);
  hero.EquipCheckDefaults();
  OnOtherPlayerUpdateStats();  // removing items also removes their skills
}

// --- Skills and attributes ---

void CharacterNetController::OnOtherPlayerUpdateStats() {
  if (isOwner()) return;
  stop(stats_);
  stats_ = start(WaitCharacter());
}

engine::Routine CharacterNetController::WaitCharacter() {
  while (!character || !ctrl || !GameManager::Instance) co_await engine::nextFrame();
  if (!isAttached()) co_return;
  if (!skillsDB) skillsDB = engine::resources::find<SkillsDataBase>("SkillsDB");
  const auto& stats = state().Stats;
  const auto take = [&](SkillType slot, const std::string& name, int level) {
    if (!name.empty()) ctrl->SetSkill(slot, skillsDB->GetSkill(name), level, CharacterStats::_null);
  };
  take(SkillType::SpeedAttack, stats.SpdAttack(), stats.SpdAttack_Lvl());
  take(SkillType::StrengthSkill, stats.StrAttack(), stats.StrAttack_Lvl());
  take(SkillType::SpecialSkill, stats.SpecAttack(), stats.SpecAttack_Lvl());
  ctrl->curSkillLvl_Spd(stats.SpdAttack_Lvl());
  ctrl->curSkillLvl_Str(stats.StrAttack_Lvl());
  ctrl->curSkillLvl_Spec(stats.SpecAttack_Lvl());
  character->Att_Agility(stats.Stats_Agl());
  character->Att_Endurance(stats.Stats_End());
  character->Att_Intelegence(stats.Stats_Int());
  character->Att_Strength(stats.Stats_Str());
  character->realLvl = stats.Level();
  if (const auto bar = GameManager::Instance->PetUI) bar->UpdateCreatureLvl(character);
}

// --- Death ---

// If no monsters are left, dead heroes are revived on the next floor.
void CharacterNetController::showWhoNeedsHelp() {
  GameManager& run = *GameManager::Instance;
  const bool isBossHall = run.BossArena && run.location != Locations::_ambush;
  const bool alive = character->alive, isCleared = isBossHall || run.mobsGo.empty();
  const auto say = [&](const char* term, const char* colour) {
    FloorMessages::ShowMessageStatic(alive ? "" : translate(term), colour, 32);
  };
  if (!isCleared) return say("Network/UI/CharacterRessurect_def", "RED");
  say("Network/UI/CharacterRessurect_staticLoc", "ORANGE");
  if (alive) run.HealIfCan();
}

void CharacterNetController::OnUpdateDiedState() {
  const auto run = GameManager::Instance;
  if (!isAttached() || !run) return;
  character->alive = !state().Died();
  character->SetGhostState();
  const bool anybodyLives = !run_end::isLost(*run);
  if (!anybodyLives)
    if (const auto mine = soleHero()) mine->Death();
  if (isOwner()) {
    if (anybodyLives) showWhoNeedsHelp();
    if (run->PIM) run->PIM->ChangeSkillsMobileInteractable(character->alive);
  } else if (!character->alive) {
    FloorMessages::ShowMessageColor(
        "<size=38>" + upper(translate("Network/UI/AllyDefeated")) + "</size>", networkPlayerColor,
        {});
    // The player may have been the one who counted the votes. Others have to vote again.
    if (DungeonNetworkManager::Instance) DungeonNetworkManager::Instance->StopNextFloor();
  }
}

// --- The player's open menu ---

void CharacterNetController::makeMarkers() {
  const auto make = [&](Ref<SceneObject>& marker, const Ref<SceneObject>& model,
                        engine::Vec3 offset) {
    if (marker || !model) return;
    marker = engine::spawn(model, {object().position()});
    if (!marker) return;
    auto follower = marker->get<FollowForObject>();
    if (!follower) follower = &marker->add<FollowForObject>();
    follower->target = &object();
    follower->offset = offset;
    marker->setActive(false);
  };
  make(networkCloud, cloudTemplate, {0.5f, 0.5f, 0});
  make(networkSleep, sleepTemplate, {});
}

void CharacterNetController::OnChangeGameState() {
  if (!isAttached()) return;
  constexpr int asleep = 6;
  const int index = state().GameState();
  if (!isOwner()) {
    if (DungeonNetworkManager::Instance) showGameState(index);
  } else if (const auto run = GameManager::Instance; run && character->alive) {
    if (index == asleep)
      FloorMessages::ShowMessageStatic(upper(translate("Network/UI/CharacterSleep_1")) + "\n" +
                                           translate("Network/UI/CharacterSleep_2"),
                                       "white", 32);
    else
      FloorMessages::ShowMessageStatic("", "white", 55);
  }
}

namespace {

Ref<engine::Picture> iconOf(int gameState) {
  const DungeonNetworkManager& dungeon = *DungeonNetworkManager::Instance;
  switch (gameState) {
    case 1:
      return dungeon.gameStateIcons_Inventory;
    case 2:
      return dungeon.gameStateIcons_Quests;
    case 3:
      return dungeon.gameStateIcons_Skills;
    case 4:
      return dungeon.gameStateIcons_Bestiary;
    case 5:
      return dungeon.gameStateIcons_Pause;
    case 7:
      return dungeon.gameStateIcons_Chat;
    default:
      return {};
  }
}

}  // namespace

void CharacterNetController::showGameState(int index) {
  constexpr int playing = 0, asleep = 6;
  makeMarkers();
  if (!networkCloud || !networkSleep) return;
  const auto animator = networkCloud->get<engine::Animator>();
  const auto hideCloud = [&] {
    if (!networkCloud->isActive()) return;
    if (animator) animator->trigger("hide");
    stop(cloud_);
    cloud_ = start(DisableNetworkCloud());
  };
  networkSleep->setActive(index == asleep);
  if (index == asleep || index == playing) return hideCloud();
  stop(cloud_);
  if (networkCloud->isActive()) {
    if (animator) animator->trigger("change");
  } else {
    networkCloud->setActive(true);
  }
  const auto icon = iconOf(index);
  if (!icon) return networkCloud->setActive(false);
  if (networkCloud->childCount() > 1)
    if (const auto sprite = networkCloud->child(1)->get<engine::Sprite>()) sprite->picture = icon;
}

engine::Routine CharacterNetController::DisableNetworkCloud() {
  co_await engine::realSeconds(0.2);
  if (networkCloud) networkCloud->setActive(false);
}

void CharacterNetController::OnEvent(Event_OnRoll& event) {
  if (!event.FromSelf()) ctrl->RollEffect();
}
