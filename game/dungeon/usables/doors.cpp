#include "game/dungeon/usables/doors.h"

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/double_press.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/net/usable.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(UO_Door, opened, needKey, keyID, unlockedIcon, sfx_isLocked, changeLayerAfterUse, Opened,
          Closed, contForSecretTiles)
COMPONENT(DoorLeaf, planks, width, seconds, opening, closing, onlyInGap)

using engine::Int2;
using engine::Ref;
using engine::Vec2;

namespace {

void showState(const UO_Door& door) {
  if (door.Opened) door.Opened->setActive(door.opened);
  if (door.Closed) door.Closed->setActive(!door.opened);
}

// Returns the angle of a door in this cell, or nothing if the cell is not a gap in a wall.
std::optional<float> angleOfGap(const Floor& floor, Int2 cell) {
  const auto isOpen = [&](Int2 at) { return floor.TileEquals(at.x, at.y, c::TileTypes::floor); };
  const auto leads = [&](Int2 way, Int2 aside) {
    return isOpen(cell) && isOpen(cell + way) && isOpen(cell - way) && !isOpen(cell + aside) &&
           !isOpen(cell - aside);
  };
  if (leads({0, 1}, {1, 0})) return 0;
  if (leads({1, 0}, {0, 1})) return -90;
  return {};
}

}  // namespace

// --- The lock ---

void UO_Door::Initialize() { showState(*this); }

bool UO_Door::Condition(Ref<Creature> hero) {
  const bool isReading = hero && hero == refused_ && engine::time::now() < readUntil_;
  return Closed && !(needKey && keyID.empty()) && !isReading && cooldownLeft() <= 0;
}

// Ignores a second press for a moment, because two players may press at the same time.
float UO_Door::cooldownLeft() const {
  return float(turnedAt_ + engine::DoublePress::slowest - engine::time::now());
}

Ref<engine::Picture> UO_Door::icon(Ref<Creature> hero) const {
  const bool isShut = !opened && isLockedFor(hero);
  return unlockedIcon && !isShut ? unlockedIcon : IUO::icon(hero);
}

// Two players on one screen share their keys. Otherwise, one could be trapped behind a door that
// the other cannot open.
bool UO_Door::PlayerHasItem(Ref<Creature> creature) const {
  const auto hero = engine::as<Character>(creature);
  if (!hero || keyID.empty()) return false;
  return hero->HasItem(keyID) ||
         (hero->NetConfirm() &&
          std::ranges::any_of(GameManager::Instance->Player_Local(),
                              [this](const auto& other) { return other->HasItem(keyID); }));
}

void UO_Door::OnUseRPC() {
  if (!isLockedFor(target())) return ScenarioSetOpened(!opened);
  if (keyID.empty()) return;
  using engine::texts::translate;
  constexpr float seconds = 2;
  NotificationsManager::notify(target(),
                               replaceAll(translate("Quests/Messages/DoorLocked"), "{ITEM}",
                                          translate("Items/Titles/" + keyID)),
                               {1, 0, 0, 1}, {}, seconds);
  show::menuSound(sfx_isLocked);
  refused_ = target();
  readUntil_ = engine::time::now() + seconds;
}

void UO_Door::UpdateDoor() {
  showState(*this);
  if (std::exchange(changeLayerAfterUse, false) && Closed)
    Closed->layer = engine::layers::number("Mobs");
  if (opened && contForSecretTiles) contForSecretTiles->ShowSecretTiles(false);
}

void UO_Door::ChangeNeedKeyState(bool need) {
  needKey = need;
  const auto shared = get<UsableObjectNetController>();
  if (GameManager::isOnline() && shared && shared->isOwner()) shared->CustomBool(need);
}

// --- Scenarios ---

void UO_Door::ScenarioSetOpened(bool open) {
  opened = open;
  turnedAt_ = engine::time::now();
  UpdateDoor();
  if (const auto shared = get<UsableObjectNetController>()) shared->SendEvent_DoorTurned(open);
}

void UO_Door::AppendScenarioCommands(std::vector<QD_ScenarioObjectCommandDescriptor>& list) {
  list.push_back({ScenarioCommandDoorOpen, "Door: Open", "Door"});
  list.push_back({ScenarioCommandDoorClose, "Door: Close", "Door"});
  list.push_back({ScenarioCommandDoorToggle, "Door: Toggle", "Door"});
}

bool UO_Door::TryExecuteScenarioCommand(const std::string& commandId,
                                        const QD_ScenarioCommandArgs&) {
  if (commandId == ScenarioCommandDoorOpen)
    ScenarioSetOpened(true);
  else if (commandId == ScenarioCommandDoorClose)
    ScenarioSetOpened(false);
  else if (commandId == ScenarioCommandDoorToggle)
    ScenarioSetOpened(!opened);
  else
    return false;
  return true;
}

// --- The leaf ---

Int2 DoorLeaf::cell() const { return cellAt(object().position()); }

void DoorLeaf::started() {
  if (const auto generator = Generation::Instance; generator && generator->floor) {
    const auto angle = angleOfGap(*generator->floor, cell());
    if (!angle && onlyInGap) {
      rescanPaths();
      return engine::destroy(Ref(&object()));
    }
    if (angle) object().angle(*angle);
  }
  door_ = get<UO_Door>();
  if (door_->Closed) padlock_ = door_->Closed->child("lock");
  isOpen_ = door_->opened;
  swung_ = isOpen_ ? 1 : 0;
  pose();
  rescanPaths();
}

void DoorLeaf::frame() {
  if (padlock_) padlock_->setActive(door_->needKey);
  if (isOpen_ != door_->opened) {
    isOpen_ = door_->opened;
    show::sound(object().position(), isOpen_ ? opening : closing);
    rescanPaths();
  }
  if (object().angle() != angle_) pose();  // the author of a map has turned it
  if (swung_ == (isOpen_ ? 1 : 0)) return;
  const float step = engine::time::delta() / seconds;
  swung_ = std::clamp(swung_ + (isOpen_ ? step : -step), 0.f, 1.f);
  pose();
}

// Each plank stays upright, so that the door looks right from every angle.
void DoorLeaf::pose() {
  constexpr float wideOpen = 90;
  angle_ = object().angle();
  const Vec2 along = Vec2::fromAngle(wideOpen * engine::eased(engine::Ease::OutQuad, swung_));
  const float spacing = width / float(planks->childCount());
  float fromHinge = 0;
  for (engine::SceneObject* plank : planks->children()) {
    plank->localPosition(along * fromHinge);
    plank->angle(0);
    for (engine::SceneObject* part : plank->children()) part->angle(0);
    fromHinge += spacing;
  }
}

void DoorLeaf::rescanPaths() const {
  const Vec2 at = object().position();
  if (const auto paths = engine::PathGrid::Instance)
    paths->scanLater(engine::Rect::between(at - Vec2{width, width}, at + Vec2{width, width}));
}
