#include "game/net/character_net_controller.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_bonuses.h"
#include "game/items/equipment.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/skills/character_skill.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/result/death_screen.h"

COMPONENT(CharacterNetController, directionArrow, cloudTemplate, sleepTemplate)

using engine::Ref;

// --- Questions ---

std::uint64_t CharacterNetController::networkId() const {
  return isAttached() ? entity()->id() : 0;
}

int CharacterNetController::GameState() const { return isAttached() ? state().GameState() : 0; }

bool CharacterNetController::isInMenu() const { return GameState() != 0; }

bool CharacterNetController::Died() const { return isAttached() && state().Died(); }

// Perks that affect the host's random numbers for everybody: chests, and places between floors.
constexpr PerkEffectTypes partyPerks[] = {
    PerkEffectTypes::drop_chestQuality, PerkEffectTypes::drop_chestItems,
    PerkEffectTypes::special_location_campChance, PerkEffectTypes::special_location_treasureChance,
    PerkEffectTypes::special_location_ambushChanceReduce};

int CharacterNetController::partyPerk(PerkEffectTypes type) const {
  const auto found = std::ranges::find(partyPerks, type);
  return isAttached() && found != std::end(partyPerks)
             ? state().PartyPerks[int(found - partyPerks)]()
             : 0;
}

constexpr float steps = 1000;  // luck is sent as a whole number of thousandths

float CharacterNetController::luck(Luck kind) const {
  return isAttached() ? float(state().PartyLuck[int(kind)]()) / steps : 0;
}

bool CharacterNetController::CarriesCross() const { return isAttached() && state().CarriesCross(); }

// --- Sharing ---

// Position and animator are bound by the CreatureNetController beside it.
void CharacterNetController::Attached() {
  ctrl = get<PlayerController>();
  character = get<Character>();
  ctrl->ChangeControlled(isOwner());
  const bool wasReady = character->initialed;
  if (isOwner()) {
    ctrl->LoadPrefs();
  } else if (!wasReady) {
    ctrl->Init();
    character->Init();
  }
  const auto hear = [&](const char* path, void (CharacterNetController::*reaction)()) {
    state().changed(path).add(this, [this, reaction](int) { (this->*reaction)(); });
  };
  hear("EquipmentArray[]", &CharacterNetController::OnOtherPlayerChangeEquip);
  hear("Stats", &CharacterNetController::OnOtherPlayerUpdateStats);
  hear("Died", &CharacterNetController::OnUpdateDiedState);
  hear("GameState", &CharacterNetController::OnChangeGameState);
  hear("PlayerID", &CharacterNetController::OnUpdatePlayerID);
  hear("Hidden", &CharacterNetController::OnChangeHidden);
  hear("CarriesCross", &CharacterNetController::endLostRun);
  GetPlayerID();
  start(WaitGameManager());
  if (!wasReady && !isOwner()) {
    OnUpdatePlayerID();
    makeMarkers();
  }
  OnOtherPlayerChangeEquip();
  OnOtherPlayerUpdateStats();
}

void CharacterNetController::Detached() {
  const auto run = GameManager::Instance;
  if (!run || !character) return;
  const bool staysAlone = isOwner() && !net::connected();  // only the session has ended
  if (!staysAlone) run->Player_Remove(character);
  endLostRun();
}

// Ends the run for this game's ghost if nobody is left who is alive or could revive him.
void CharacterNetController::endLostRun() {
  const auto run = GameManager::Instance;
  const auto mine = run && net::connected() ? soleHero() : nullptr;
  if (mine && !mine->alive && !DeathScreenNew::isOpen() && run_end::isLost(*run)) mine->Death();
}

void CharacterNetController::joinRun() {
  const auto run = GameManager::Instance;
  if (std::ranges::find(run->playerList, character) != run->playerList.end()) return;
  run->Player_Add(character);
  if (MinimapFowController::Instance) MinimapFowController::Instance->UpdateTargets();
}

engine::Routine CharacterNetController::WaitGameManager() {
  while (!GameManager::Instance) co_await engine::nextFrame();
  joinRun();
}

// --- From scene to scene ---

void CharacterNetController::enabled() {
  engine::scenes::onLoaded.add(this, &CharacterNetController::OnSceneLoaded);
}

void CharacterNetController::disabled() {
  engine::scenes::onLoaded.remove(this, &CharacterNetController::OnSceneLoaded);
}

void CharacterNetController::OnSceneLoaded(Ref<engine::Scene> scene) {
  if (!net::connected() || !isAttached() || !scene || scene->name() == "world") return;
  if (PlayerInfo) {
    PlayerInfo->added = false;
    if (isOwner()) {
      PlayerInfo->Ready(false);
      PlayerInfo->PerkSelectDone(true);
      engine::tween::killAll();
    }
  }
  const auto run = GameManager::Instance;
  const auto dungeon = DungeonNetworkManager::Instance;
  const auto floor = GenerationManager::Instance;
  if (net::isClient() && isOwner() && run && dungeon && dungeon->isAttached()) {
    // SpawnPosition() may still belong to the last floor, so a known position comes first.
    const bool isKnown = floor && floor->useCustomCP;
    const engine::Vec2 start =
        isKnown ? engine::Vec2(floor->customCharacterPosition) : dungeon->SpawnPosition();
    object().position(
        DungeonNetworkManager::besideFriends(start, run->GetPositionAround(start, 0.5f, 1, 0)));
  }
  GetPlayerID();
  if (run && character && character->initialed) {
    joinRun();
    LoadColors();
  }
  ctrl->ResetLastStablePosition();
}

// --- His player ---

void CharacterNetController::GetPlayerID() {
  if (!isOwner()) return;
  stop(ownIndex_);
  ownIndex_ = start(WaitGetPlayerID());
}

engine::Routine CharacterNetController::WaitGetPlayerID() {
  for (bool isFound = false; !isFound; co_await engine::nextFrame()) {
    const auto dungeon = DungeonNetworkManager::Instance;
    if (!dungeon) continue;
    for (const Ref<LobbyPlayer>& player : std::vector(dungeon->lobbyPlayers)) {
      while (player && (!player->isAttached() || player->GetIndex() == -1))
        co_await engine::nextFrame();
      if (!player || !player->isOwner()) continue;
      if (!isOwner()) co_return;  // the session has ended
      state().PlayerID(player->GetIndex() + 1);
      isFound = true;
      break;
    }
  }
  LoadColors();
}

void CharacterNetController::OnUpdatePlayerID() {
  stop(player_);
  player_ = start(WaitUpdatePlayerID());
}

// Skips players who have left but are still in the list.
bool CharacterNetController::findPlayer() {
  for (const Ref<LobbyPlayer>& player : DungeonNetworkManager::Instance->lobbyPlayers) {
    if (!player || !player->isAttached() || player->GetIndex() == -1 || state().PlayerID() == 0 ||
        state().PlayerID() != player->GetIndex() + 1)
      continue;
    player->NetCharacter = this;
    player->added = true;
    PlayerInfo = player;
    if (isOwner()) {
      player->Ready(false);
      player->PerkSelectDone(true);
    }
    return true;
  }
  return false;
}

engine::Routine CharacterNetController::WaitUpdatePlayerID() {
  const auto allAreKnown = [] {
    const auto dungeon = DungeonNetworkManager::Instance;
    return dungeon && int(dungeon->lobbyPlayers.size()) >= net::peerCount() + 1;
  };
  while (!allAreKnown()) co_await engine::nextFrame();
  if (!PlayerInfo) {
    while (isAttached() && DungeonNetworkManager::Instance && !findPlayer())
      co_await engine::nextFrame();
    co_await engine::nextFrame();
  }
  LoadColors();
}

// --- State sent by the owner ---

void CharacterNetController::ChangeEquip() {
  if (!net::connected() || !isOwner()) return;
  const Ref<SO_Item> worn[] = {character->Ring1,  character->Head, character->Ring2,
                               character->Weapon, character->Body, character->Shield};
  auto& paths = state().EquipmentArray;
  for (int i = 0; i < paths.length(); ++i) paths[i](worn[i] ? worn[i]->savingObjectPath : "");
}

void CharacterNetController::UpdateCharacterStats() {
  if (!isOwner() || !ctrl || !character) return;
  const auto nameOf = [this](SkillType slot) {
    const CharacterSkillHolder* holder = ctrl->GetSkill(slot);
    return holder && holder->skill ? holder->skill->name : std::string();
  };
  auto& stats = state().Stats;
  stats.SpdAttack(nameOf(SkillType::SpeedAttack));
  stats.StrAttack(nameOf(SkillType::StrengthSkill));
  stats.SpecAttack(nameOf(SkillType::SpecialSkill));
  stats.SpdAttack_Lvl(ctrl->curSkillLvl_Spd());
  stats.StrAttack_Lvl(ctrl->curSkillLvl_Str());
  stats.SpecAttack_Lvl(ctrl->curSkillLvl_Spec());
  stats.Stats_Agl(character->Att_Agility());
  stats.Stats_End(character->Att_Endurance());
  stats.Stats_Int(character->Att_Intelegence());
  stats.Stats_Str(character->Att_Strength());
  stats.Level(character->realLvl);
}

// Sent continuously, because hiding can end by itself, and a cross may be used or given away.
void CharacterNetController::SimulateOwner() {
  state().Hidden(ctrl->stealth);
  for (int i = 0; i < state().PartyPerks.length(); ++i)
    state().PartyPerks[i](character->GetPassiveParam(partyPerks[i]));
  for (int i = 0; i < state().PartyLuck.length(); ++i)
    state().PartyLuck[i](engine::toIntNearest(steps * luckOf(*character, Luck(i))));
  const auto run = GameManager::Instance;
  state().CarriesCross(run && (run->isCrossReviving || run->CarriesLifeCross(*character)));
}

void CharacterNetController::OnChangeHidden() {
  const bool hides = state().Hidden();
  if (isOwner() || ctrl->stealth == hides) return;
  for (const SkillType slot :
       {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill}) {
    CharacterSkillHolder* holder = ctrl->GetSkill(slot);
    if (!holder->skill || holder->skill->skillType != CharacterSkill::SkillTypes::Switch) continue;
    if (!hides) {
      ctrl->SkillStop(slot, false, true);
      if (!character->alive) character->SetGhostState();  // restores the ghost's colours
      continue;
    }
    holder->wasPressed = true;
    ctrl->ActivateSkill(holder);
    holder->Activate(character->DamageFull(), ctrl, true);
  }
}

void CharacterNetController::ChangeDiedState(bool died) {
  if (isOwner()) state().Died(died);
}

void CharacterNetController::ChangeGameState(int index) {
  if (!net::connected() || !isOwner()) return;
  state().GameState(index);
  if (const auto body = get<engine::Body>(); body && index != 0) body->velocity({});
}

void CharacterNetController::SendRollEvent() {
  if (isAttached()) Event_OnRoll(entity()).Send();
}
