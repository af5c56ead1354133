// DungeonNetworkManager: the vote for the next floor, and choosing perks before it.
#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/ui/kit/display.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;
using engine::texts::translate;

namespace {

constexpr int secondsToVote = 9, secondsToChoose = 30;
constexpr int calledOff = 10;   // sent instead of the remaining seconds
constexpr float textSize = 32;  // for messages

GameManager& run() { return *GameManager::Instance; }

bool monstersRemain() {
  return !run().floorWasCleared && run().mobsGo.size() >= 2 && !LobbyManager::CheckStaticLocation();
}

void darken() {
  if (Fading::Instance && Fading::Instance->fadeImage->colour.a < 0.5f)
    Fading::Instance->start(Fading::Instance->FadeToBlack_Simple(1));
}

void choosePerk(PassiveSkillsUI& screen, int secondsLeft) {
  if (!screen.IsActive() && !run().perkShowProcess()) {
    darken();
    run().ShowGetSkillsScreen(soleHero());
  }
  if (secondsLeft >= 1) return;
  engine::log::info(std::string("Need select random perk: ") +
                    (screen.IsActive() ? "True" : "False"));
  screen.DecideAtRandom();
}

void showWaiting(PassiveSkillsUI& screen) {
  engine::SceneObject& header = screen.txt_header2->object();
  if (header.isActiveInHierarchy()) return;
  engine::tween::kill(screen.txt_header2);  // it may still be fading out
  screen.txt_header2->colour = {1, 1, 1, 1};
  header.setActive(true);
  header.setParent(&screen.object());
  engine::log::info("OnUpdatePerksTimer - txt_header2 parent: " + header.parent()->name + ", " +
                    screen.object().name);
}

}  // namespace

int DungeonNetworkManager::readyPlayers() {
  NormalizeLobbyPlayers();
  return int(std::ranges::count_if(lobbyPlayers, [](const auto& one) { return one->Ready(); }));
}

// --- The host's part ---

void DungeonNetworkManager::NextFloor() {
  if (!net::isHost() || !isAttached()) return;
  if (vote || perkWait_) return;  // otherwise, players could restart the vote forever
  vote = start(countVotes());
  ResetMapParams();
}

engine::Routine DungeonNetworkManager::countVotes() {
  state().NextFloorTimer(secondsToVote);
  state().PerksTimer(secondsToChoose);
  while (state().NextFloorTimer() > 0) {
    co_await engine::seconds(1);
    if (isDescentForbidden()) {
      state().NextFloorTimer(calledOff);
      co_return;
    }
    state().NextFloorTimer(state().NextFloorTimer() - 1);
    if (readyPlayers() == std::ssize(lobbyPlayers)) break;
  }
  beginPerkStage();
}

int DungeonNetworkManager::playersWithPerk() {
  NormalizeLobbyPlayers();
  return int(std::ranges::count_if(
      lobbyPlayers, [](const auto& one) { return one->isAttached() && one->PerkSelectDone(); }));
}

void DungeonNetworkManager::beginPerkStage() {
  const int done = playersWithPerk(), all = int(lobbyPlayers.size());
  engine::log::info("-- WaitNextFloor Finished (playersReady: " + std::to_string(done) +
                    ", lobbyPlayers.Count: " + std::to_string(all) + ")");
  if (done >= all) return LoadNextFloor();
  stop(perkWait_);
  stop(perkCountdown_);
  perkWait_ = start(WaitPerksSelect());
  perkCountdown_ = start(countPerkSeconds());
  for (const Ref<Mob>& mob : engine::findAll<Mob>())
    if (const auto ai = mob->get<AIController>()) ai->_enableAI = false;
}

engine::Routine DungeonNetworkManager::countPerkSeconds() {
  state().PerksTimer(secondsToChoose);
  engine::log::info("PerksTimer Started (" + std::to_string(secondsToChoose) + ")");
  while (state().PerksTimer() >= 1) {
    co_await engine::seconds(1);
    state().PerksTimer(state().PerksTimer() - 1);
  }
  engine::log::info("-- PerksTimer Finished");
}

engine::Routine DungeonNetworkManager::WaitPerksSelect() {
  constexpr int patience = 3;  // seconds after the countdown
  engine::log::info("WaitPerksSelect Started");
  bool isLastChance = false;
  for (int late = 0;; late = perkCountdown_ ? 0 : late + 1) {
    const int done = playersWithPerk(), all = int(lobbyPlayers.size());
    if (done >= all && !PassiveSkillsUI::isActive()) break;
    engine::log::info("WaitPerksSelect - playersReady: " + std::to_string(done) +
                      ", lobbyPlayers.Count: " + std::to_string(all));
    // A player who lost the connection may have delayed the others, so they get another chance.
    if (late > patience) {
      if (std::exchange(isLastChance, true)) break;  // working games have chosen by now
      perkCountdown_ = start(countPerkSeconds());
    }
    co_await engine::seconds(1);
  }
  engine::log::info("-- WaitPerksSelect Finished");
  stop(perkCountdown_);
  co_await engine::seconds(0.5);
  LoadNextFloor();
}

void DungeonNetworkManager::LoadNextFloor() {
  if (!net::isHost() || !GenerationManager::Instance) return;
  if (DeathScreenNew::isOpen()) return;  // everybody went home or died in the meantime
  Ref<engine::SceneObject>& stairs = GenerationManager::Instance->GEN->stairsOnThisFloor;
  if (!stairs)
    if (const auto found = engine::findByTag("Stairs"); !found.empty()) stairs = found[0];
  stairs->get<UO_Stairs>()->goDown();  // including players who died after the vote
  ResetMapParams();
  stop(perkCountdown_);
  stop(perkWait_);  // last, because this function may run in it
}

// --- The players' part ---

void DungeonNetworkManager::ClientConfirmNextFloor() {
  if (const auto mine = Player_Mine()) mine->Ready(true);
}

void DungeonNetworkManager::takeBackVote() {
  if (GameManager::Instance) run().showCustomTxtButton = false;
  if (const auto mine = Player_Mine()) mine->Ready(false);
}

void DungeonNetworkManager::StopNextFloor() {
  takeBackVote();
  stop(vote);  // last, because this function may run in it
}

bool DungeonNetworkManager::isDescentForbidden() {
  return net::connected() && !run().Players_Died().empty() && monstersRemain();
}

void DungeonNetworkManager::OnUpdateNextFloorTimer() {
  if (!GameManager::Instance) return;
  const int left = state().NextFloorTimer();
  if (left == calledOff) {
    const engine::Colour red{1, 0, 0, 1};
    const auto hero = soleHero();  // where this player is looking
    const engine::Vec2 place = hero ? hero->object().position() : object().position();
    show::answer(place, translate("Network/UI/NeedCleared"), red);
    show::textForPeers(place, "Network/UI/NeedCleared", red);
    FloorMessages::ShowMessageStatic("", "", textSize);
    return takeBackVote();  // otherwise, players would still count as ready
  }
  const int ready = readyPlayers(), all = int(lobbyPlayers.size());
  const std::string count = engine::texts::format(translate("Network/UI/LeftTime"), {left}) + " " +
                            std::to_string(std::clamp(ready, 1, 4)) + " /" +
                            std::to_string(std::clamp(all, 1, 4)) + ")";
  FloorMessages::ShowMessageStatic(count, "", textSize);
  const Ref<LobbyPlayer> mine = Player_Mine();
  // This player has a window open that covers the message, and will be closed.
  if (left == secondsToVote - 1 && mine && !mine->Ready() && !GameManager::isInGame())
    show::notice(count, {1, 1, 1, 1}, {}, float(left));
  if (ready >= all || left < 1) {
    engine::log::info("-- OnUpdateeNextFloorTimer Finished");
    darken();
    if (mine && !mine->Ready()) mine->Ready(true);
    if (net::isClient() && run().veterans > 3) run().HealIfCan();
  }
  run().showCustomTxtButton = !mine || !mine->Ready();
}

// Lets the player choose a perk. Those who have chosen see after a few seconds that others are
// still choosing.
void DungeonNetworkManager::OnUpdatePerksTimer() {
  constexpr int secondsToWait = 27;
  if (!GameManager::Instance) return;
  const int left = state().PerksTimer();
  // Only checked at the start: players who die during the countdown are no longer ready.
  if (left >= secondsToChoose)
    for (const Ref<LobbyPlayer>& player : lobbyPlayers)
      if (player && !player->Ready()) return;
  FloorMessages::ShowMessageStatic("", "", textSize);
  run().showCustomTxtButton = false;
  const Ref<LobbyPlayer> mine = Player_Mine();
  const Ref<PassiveSkillsUI> screen = PassiveSkillsUI::Instance;
  if (!screen || !mine) return;
  if (!mine->PerkSelectDone())
    choosePerk(*screen, left);
  else if (left <= secondsToWait)
    showWaiting(*screen);
  else
    return;
  const char* term =
      mine->PerkSelectDone() ? "Network/UI/PassiveSkillsWait" : "Network/UI/PassiveSkillsTimer";
  display::write(screen->txt_header2, translate(term) + " " + std::to_string(left) + "</color>");
  engine::tween::punchScale(&screen->txt_header2->object(), {0.03f, 0.03f}, 0.7f, 4, 0.5f);
}
