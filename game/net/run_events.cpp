#include "game/net/run_events.h"

#include "engine/core/colour32.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/player_input_manager.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/result/death_screen.h"

COMPONENT(GlobalEventListener_Dungeon)

using engine::Ref;
using net::GlobalTargets;

// --- Sending ---

namespace {

void sendMoney(net::Int GlobalEvent_GetMoney::*what, int value) {
  GlobalEvent_GetMoney event(GlobalTargets::Others);
  (event.*what)(value);
  event.Send();
}

// Changes the decimal mark of all numbers in a text. Numbers are sent with a point, because the
// other player's language may have another mark.
std::string withMark(std::string text, char from, char to) {
  const auto isDigit = [&](std::size_t i) { return text[i] >= '0' && text[i] <= '9'; };
  for (std::size_t i = 1; i + 1 < text.size(); ++i)
    if (text[i] == from && isDigit(i - 1) && isDigit(i + 1)) text[i] = to;
  return text;
}

}  // namespace

void GlobalEventListener_Dungeon::SendEvent_GetGold(int value) {
  sendMoney(&GlobalEvent_GetMoney::ValueGold, value);
}

void GlobalEventListener_Dungeon::SendEvent_GetGems(int value) {
  sendMoney(&GlobalEvent_GetMoney::ValueGems, value);
}

void GlobalEventListener_Dungeon::SendEvent_GetHP(int value) {
  sendMoney(&GlobalEvent_GetMoney::GetHeal, value);
}

void GlobalEventListener_Dungeon::SendEvent_GetMP(int value) {
  sendMoney(&GlobalEvent_GetMoney::GetMana, value);
}

void GlobalEventListener_Dungeon::SendEvent_GetXP(int value) {
  GlobalEvent_GetXP event(GlobalTargets::Others);
  event.Value(value);
  event.Send();
}

void GlobalEventListener_Dungeon::SendEvent_ShowPopup(engine::Vec2 worldPosition,
                                                      const std::string& textDef,
                                                      const std::string&, engine::Colour color) {
  if (!net::connected()) return;
  Event_ShowPopup event(GlobalTargets::Others);
  event.Position(engine::Vec3(worldPosition));
  event.PopupText(withMark(textDef, engine::texts::decimalMark(), '.'));
  event.Color(engine::toEvenColour32(color));
  event.Send();
}

void GlobalEventListener_Dungeon::SendEvent_WallDamage(engine::Vec2 place, float damage,
                                                       bool isEmpty) {
  if (!net::connected()) return;
  Event_WallDamage event(GlobalTargets::Others);
  event.Position(engine::Vec3(place));
  event.Damage(damage);
  event.IsEmpty(isEmpty);
  event.Send();
}

void GlobalEventListener_Dungeon::OnEvent(Event_WallDamage& event) {
  start(damageWall(engine::Vec2(event.Position()), event.Damage(), event.IsEmpty()));
}

// Waits for the floor, because others may already dig while this game is loading.
engine::Routine GlobalEventListener_Dungeon::damageWall(engine::Vec2 place, float damage,
                                                        bool isEmpty) {
  const auto floor = GenerationManager::Instance;
  while (floor && !floor->WasGenerated()) co_await engine::nextFrame();
  for (const auto& wall : engine::findAll<DestroyableWall>())
    if (const engine::Vec3 at = wall->object().position(); distance(engine::Vec2(at), place) < 0.3f)
      co_return wall->SetDamage(damage, at, isEmpty);
}

void GlobalEventListener_Dungeon::SendEvent_ReturnToTheFortress() {
  GlobalEvent_ReturnToTheFortress(GlobalTargets::Others).Send();
}

void GlobalEventListener_Dungeon::SendEvent_ForceDungRequest() {
  if (net::isClient()) GlobalEvent_ForceDungRequest(GlobalTargets::Everyone).Send();
}

int GlobalEventListener_Dungeon::GetGlobalLvl(int calcBaseLvl) {
  int sum = 0;
  for (const Ref<net::Entity>& entity : net::entities())
    if (const auto* player = dynamic_cast<PlayerInfo*>(&entity->state()))
      sum += player->CharacterLvl() + (calcBaseLvl >= 1 ? player->BaseLvl() / calcBaseLvl : 0);
  return sum;
}

// --- Receiving ---

// Limited, because each sending starts again for everybody, and others might never get the floor.
void GlobalEventListener_Dungeon::OnEvent(GlobalEvent_ForceDungRequest&) {
  constexpr double pause = 5;  // real seconds; ordinary guests ask less often
  const double now = engine::time::sinceStart();
  if (!net::isHost() || !DungeonNetworkManager::Instance || now < floorAsked_ + pause) return;
  floorAsked_ = now;
  DungeonNetworkManager::Instance->SendDungeon();
}

namespace {

// Limits what one player can give to the others within a minute. Long raids bring a quarter of this
// gold, and a boss on a deep floor leaves 33 gems at once.
struct Brought {
  static constexpr float mostGold = 5000, mostGems = 50, mostLevels = 2;
  double since = 0;
  float gold = 0, gems = 0, levels = 0;

  static Brought& by(int player) {
    static std::map<int, Brought> all;
    Brought& own = all[player];
    const double now = engine::time::sinceStart();
    if (now < own.since || now >= own.since + 60) own = {.since = now};
    return own;
  }
};

// Returns the part of the value that is still within the limit.
int take(float& sum, float most, int value, float unit = 1) {
  const int taken = std::min(value, int((most - sum) * unit));
  sum += float(taken) / unit;
  return taken;
}

// Takes the heroes home, even from the dark screen between two floors.
void comeHome() {
  if (DeathScreenNew::isOpen()) return;  // already on the way home
  if (PassiveSkillsUI::isActive()) PassiveSkillsUI::Instance->DecideAtRandom();
  if (Fading::Instance && !Fading::GameStarted()) {
    Fading::Instance->stopAllRoutines();
    Fading::Instance->start(Fading::Instance->FadeToClear());
  }
  GameManager::Instance->ReturnToTheFortress();
}

}  // namespace

// A guest can only end the run for everybody where his own menu allows it.
void GlobalEventListener_Dungeon::OnEvent(GlobalEvent_ReturnToTheFortress& event) {
  const auto run = GameManager::Instance;
  if (!event.FromSelf() && run && (event.IsFromHost() || run_end::leadsHome(*run))) comeHome();
}

void GlobalEventListener_Dungeon::OnEvent(GlobalEvent_GetMoney& event) {
  const auto run = GameManager::Instance;
  if (event.FromSelf() || !run) return;
  Brought& brought = Brought::by(event.RaisedBy());
  const int gold = take(brought.gold, Brought::mostGold, event.ValueGold());
  const int gems = take(brought.gems, Brought::mostGems, event.ValueGems());
  if (gold > 0) run->AddMoney(gold, false, true, false);
  if (gems > 0) run->AddCrystall(gems, true, false);
  if (!PlayerInputManager::isAway()) {  // otherwise, he gets neither
    // Only for the result of this run. Totals of all runs just count what he has found himself.
    using Statistics = CharacterStatisticDatabase;
    Statistics::AddValue_CurrentRaid(Statistics::StatisticTypes::coins, gold, false);
    Statistics::AddValue_CurrentRaid(Statistics::StatisticTypes::gems, gems, false);
  }
  if (event.GetHeal() > 0) run->HealMe(event.GetHeal());
  if (event.GetMana() > 0) run->HealMeMana(event.GetMana());
}

void GlobalEventListener_Dungeon::OnEvent(GlobalEvent_GetXP& event) {
  const auto hero = soleHero();
  if (event.FromSelf() || !hero) return;
  const auto source = event.XpSource();
  const float level = std::max(hero->xp_max, 1.f);
  const int value = take(Brought::by(event.RaisedBy()).levels, Brought::mostLevels,
                         std::min(event.Value(), int(level * 0.2f)), level);
  hero->AddXP(hero->alive ? value : value / 2, true,
              source ? Ref<engine::SceneObject>(&source->object()) : nullptr, false);
}

void GlobalEventListener_Dungeon::OnEvent(Event_ShowPopup& event) {
  const auto texts = PopupTextManager::Instance;
  if (event.FromSelf() || !texts) return;
  std::string text = event.PopupText();
  // Newer versions may send texts that this one does not know.
  if (text.find('/') != text.npos) text = engine::texts::tryTranslate(text).value_or("");
  texts->CreatePopupText_WorldPosition(event.Position(),
                                       withMark(text, '.', engine::texts::decimalMark()),
                                       engine::Colour(event.Color()), 1);
}

// --- Scenes ---

// The host takes everybody to the next scene at once, so recent progress is saved here.
void GlobalEventListener_Dungeon::destroyed() {
  if (!GameManager::isOnline()) return;
  GameManager::Instance->SavePrefs();
  GameManager::Instance->SaveCounters();
  GameManager::Instance->SaveTimer();
}

void GlobalEventListener_Dungeon::NetworkStartBegin() {
  GlobalEventListener::NetworkStartBegin();
  const std::string scene = engine::scenes::active()->name();
  if (scene != "world") SceneLoadLocalDone(scene);
}

// A player who is disconnected goes home and keeps everything. After leaving voluntarily, he
// already sees the result of his run.
void GlobalEventListener_Dungeon::NetworkShutdownBegin(const WhenDone& whenDone,
                                                       const std::string& reason) {
  GlobalEventListener::NetworkShutdownBegin(whenDone, reason);
  whenDone([] {
    if (GameManager::isOnline()) comeHome();
  });
}

void GlobalEventListener_Dungeon::SceneLoadLocalDone(const std::string& scene) {
  if (!net::connected()) return;
  sceneName = engine::scenes::active()->name();
  if (!LobbyManager::CheckStaticLocation(scene)) FileBasedPrefs::SetString(keys::loc, scene);
  if (net::isHost() && GameManager::Instance && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->ChangeDungState(true);
}

void GlobalEventListener_Dungeon::SceneLoadRemoteDone(int connection) {
  const auto run = DungeonNetworkManager::Instance;
  if (!net::isHost() || !run) return;
  sceneName = engine::scenes::active()->name();
  run->ChangeNetworkFloorDeep(FileBasedPrefs::GetInt(keys::curDeep, 1));
  if (sceneName == "world") return;
  engine::log::info("TRY SceneLoadRemoteDone, this is SERVER: True");
  const auto floor = GenerationManager::Instance;
  if (!LobbyManager::CheckStaticLocation())
    run->SendDungeon();
  else if (floor)
    run->SetSpawnPosition(floor->customCharacterPosition);
}
