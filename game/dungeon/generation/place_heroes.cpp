/*
 * Puts the local heroes on a floor. The first CreateCharacter goes through the active local
 * players and hands each to the second, which reuses a hero that already exists or makes one from
 * the class templates. Each such call also overwrites charPos, which other steps of the generation
 * measure from, so the heroes have to be placed before those steps.
 */
#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// The player number alone does not decide: net::decides must accept the object too. An empty
// result makes CreateCharacter build a new hero.
Ref<PlayerController> findOwnHero(int player) {
  for (const auto& object : engine::findByTag("Player"))
    if (auto control = object->get<PlayerController>();
        control && control->playerID() == player && engine::net::decides(*object))
      return control;
  return {};
}

void sendPosition(const PlayerController& hero) {
  const auto entity = GameManager::isOnline() ? hero.get<CreatureNetController>() : nullptr;
  if (entity) entity->forcePosition();
}

// Players who join later start where the host's heroes do.
void shareStart(Vec2 point) {
  const auto run = GameManager::Instance;
  if (run && run->IsConnected() && run->IsServer() && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->SetSpawnPosition(point);
}

Ref<SceneObject> makeHero(const std::vector<Ref<SceneObject>>& templates, int player, Vec2 point,
                          Vec2 offset) {
  const int stored = classOfPlayer(player);
  // Only the lookup is clamped; stored is kept for the check below. With 3 templates, a stored
  // class of 5 takes template 2. The list must not be empty, or the upper bound would be -1.
  const int heroClass = std::clamp(stored, 0, int(templates.size()) - 1);
  const auto& model = templates.at(std::size_t(heroClass));
  if (const auto found = int(model->get<Character>()->charClass); found != stored)
    engine::log::error(
        fmt::format("There is no hero of class {} here, only one of class {}", stored, found));
  const float angle = float(engine::floorRandom().range(0, 360));
  const bool shared = GameManager::isOnline();
  // Online the hero starts exactly at point; the offset is applied only offline.
  return shared ? CustomNetwork::Instantiate(model, point, angle)
                : engine::spawn(model, {point + offset, angle});
}

}  // namespace

void Generation::CreateCharacter(float x, float y, bool moveCamera) {
  const auto input = KeyBinding::Instance;
  // Removes the second player if the gamepad is off, so that no idle hero is created.
  if (input && !GenerationManager::HasExistingLocalPlayer(1)) input->CheckSecondPlayer();
  // Must be read after the check above, so that a removed second player is not counted.
  const int players = input ? input->activePlayers() : 1;
  for (int index = 0; index < players; ++index) {
    // Each round starts from x and y again, so the shifts of several players do not add up.
    Vec2 point{x, y};
    if (index > 0 && GameManager::Instance)
      point = GameManager::Instance->besideStart(
          point, index, GameManager::Instance->GetPositionAround(point, 0.5f, 1, 0));
    CreateCharacter(point.x, point.y, index, index != 0);
    if (input) input->ActivatePlayer(index, true);
    // Aims at the requested start, not at the shifted point of a further player.
    if (moveCamera && CameraController::Instance)
      CameraController::Instance->HardUpdatePosition({x, y});
  }
}

void Generation::CreateCharacter(float x, float y, int index, bool useRandomOffset) {
  const Vec2 point{x, y};
  Vec2 offset;
  if (useRandomOffset) {
    offset.x = engine::floorRandom().range(-0.4f, 0.4f);
    offset.y = engine::floorRandom().range(-0.4f, 0.4f);
  }
  const auto run = GameManager::Instance;
  const auto known = run ? run->Player_Mine(index) : Ref<Character>();
  auto control = known ? known->get<PlayerController>() : findOwnHero(index);
  // Three cases follow. A new hero is set up, registered and added to the run; one found only by
  // its tag is moved and added; one known to the run is moved only if it is too far away.
  const bool isNew = !control;
  if (isNew) {
    control = makeHero(characters, index, point, offset)->get<PlayerController>();
    control->get<Character>()->Init();
    control->SetPlayerID(index);
    control->Pets_ResetTargets();
    sendPosition(*control);
  } else if (!known || (Vec2(control->object().position()) - point).squaredLength() > 4) {
    // The limit of 4 is a squared distance, so a known hero within 2 units stays put. A shift of
    // (1.5, 1.5) gives 4.5 and moves it.
    control->object().position(point + offset);
    sendPosition(*control);
  }
  charPos = point;
  characterHasMoved = true;
  shareStart(point);
  if (isNew && run) run->RegisterPlayer(&control->object());
  if (!known && run) run->Player_Add(control->get<Character>());
  // A new hero was initialised right after it was made; a reused one waits until it is in place
  // and in the run's list.
  if (!isNew) control->Init();
  if (known) control->Pets_ResetTargets();
  if (isNew)
    engine::log::info(fmt::format(
        "CreateCharacter [{}] position: ({:.2f}, {:.2f}), index: {}, "
        "useRandomOffset: {}",
        control->object().templateName(), x, y, index, useRandomOffset ? "True" : "False"));
}
