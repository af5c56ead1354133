#include "game/net/drop_net_controller.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/drop_kind.h"
#include "game/items/equipment.h"
#include "game/items/lesson.h"
#include "game/monsters/saveable.h"
#include "game/persistence/dungeon_saving.h"

COMPONENT(DropNetController, loadState)

using engine::as;
using engine::Ref;

namespace {

Ref<SO_ItemTrash> asCraftedGem(const Ref<SO_Item>& item) {
  const auto trash = as<SO_ItemTrash>(item);
  return trash && !trash->GemEffects.empty() ? trash : nullptr;
}

// Only sends as many entries as there is room for.
template <class List>
void write(List& list, const std::vector<std::string>& texts) {
  for (int i = 0; i < list.length(); ++i)
    list[i](i < int(texts.size()) ? texts[std::size_t(i)] : "");
}

void addOnce(std::vector<std::string>& texts, const std::string& text) {
  if (std::ranges::find(texts, text) == texts.end()) texts.push_back(text);
}

void showGem(const ItemDrop& drop, int quality) {
  const auto gem = asCraftedGem(drop.item);
  if (gem && drop.itemSprite && quality < int(gem->craftGem_sprites.size()))
    drop.itemSprite->picture = gem->craftGem_sprites[std::size_t(quality)];
}

}  // namespace

// --- Sharing ---

void DropNetController::Attached() {
  drop = get<ItemDrop>();
  DropState& s = state();
  s.DropTransform.bind(&object());
  const auto hear = [&](const char* path, void (DropNetController::*reaction)()) {
    s.changed(path).add(this, [this, reaction](int) {
      if (!isOwner()) (this->*reaction)();
    });
  };
  hear("isPlayerDrop", &DropNetController::OnChangeIsPlayerDrop);
  hear("emptySlots", &DropNetController::OnChangeEmptySlots);
  hear("upgradeProgress", &DropNetController::OnChangeUpgradeProgress);
  hear("removedEffectsCount", &DropNetController::OnChangeRemovedCount);
  hear("wasCreatedInFortress", &DropNetController::OnChangeWasCreatedInFortress);
  s.changed("PlayerGetDrop").add(this, [this](int) { OnPlayerGetDrop(); });
  hear("Curses[]", &DropNetController::OnCursesChanged);
  hear("Coins", &DropNetController::OnCoinsChanged);
  if (isOwner())
    WriteData();
  else if (loadState)
    ReadData();
  else if (!s.ItemPath().empty())
    lesson::put(*drop, lesson::named(s.ItemPath(), drop->effect));
  if (!isOwner() && s.Coins() > 0) OnCoinsChanged();
  refuseMoney();
}

// Players can drop items, but not money, or modified games could create any amount.
void DropNetController::refuseMoney() {
  constexpr int host = 1;
  const bool isMoney =
      drop->effect == DropEffect::ADD_GOLD || drop->effect == DropEffect::ADD_CRYSTALL;
  if (isMoney && !isOwner() && entity()->owner() != host) vanish();
}

// When a player leaves, the host takes over the items that he has dropped.
void DropNetController::Detached() {
  // Not if it has been picked up, as the one who did so is still waiting for the owner's answer.
  const bool isLeftBehind = net::isHost() && !isOwner() && !state().PlayerGetDrop.id() && drop &&
                            drop->item &&
                            std::ranges::count(net::connections(), entity()->owner()) == 0 &&
                            !engine::scenes::isUnloading(object().scene());
  if (!isLeftBehind) return;
  const auto heir = drop->item->CreateDrop(object().position(), false)->get<ItemDrop>();
  heir->isPlayerDrop = drop->isPlayerDrop;
  if (heir->isPlayerDrop && heir->NetEntity) heir->NetEntity->SetPlayerDrop();
  heir->Init(0);
}

void DropNetController::started() {
  if (net::connected() && isAttached() && !isOwner() && loadState) start(waitForKind());
}

engine::Routine DropNetController::waitForKind() {
  const auto isItem = [this] { return state().Type() > 3 && state().Type() <= 6; };
  if (isItem() && !drop->item && !engine::texts::isBlank(state().ItemPath())) ReadData();
  if (drop->effect != DropEffect::NONE) co_return;
  for (int checks = 0; checks < 50 && isAttached() && state().Type() == 0; ++checks)
    co_await engine::realSeconds(0.1);
  if (isAttached() && state().Type() != 0) ReadData();
}

// --- State sent by the owner ---

void DropNetController::WriteData() {
  if (drop && drop->item) start(WriteDataDelay());
  if (const auto taught = drop ? lesson::of(*drop) : nullptr)
    state().ItemPath(engine::resources::pathOf(*taught));
  if (drop && drop->effect == DropEffect::ADD_GOLD) state().Coins(drop->Value);
}

engine::Routine DropNetController::WriteDataDelay() {
  const auto isRolled = [this] {
    const auto gear = as<SO_ItemEquip>(drop->item);
    return !gear || drop->isPlayerDrop || drop->recipe || gear->initialized;
  };
  while (drop->item && !isRolled()) co_await engine::nextFrame();
  if (!drop->item || !isOwner()) co_return;
  DropState& s = state();
  const auto& item = drop->item;
  s.ItemPath(item->savingObjectPath);
  s.Type(int(drop->effect));
  s.isPlayerDrop(drop->isPlayerDrop);
  s.wasCreatedInFortress(item->wasCreatedInFortress);
  s.ID(item->uniqueID);
  if (const auto gem = asCraftedGem(item)) {
    s.Quality(int(gem->Quality));
    showGem(*drop, s.Quality());
  } else if (const auto usable = as<SO_ItemUsable>(item)) {
    s.Count(usable->count);
  } else if (const auto gear = as<SO_ItemEquip>(item)) {
    gear->NormalizeEffects();
    s.Quality(int(gear->Quality));
    write(s.Effects, DungeonSaving::GetEffects(item));
    s.upgradeProgress(gear->upgradeProgress);
    s.emptySlots(gear->emptySlotsCount);
    s.removedEffectsCount(gear->removedEffectsCount);
  }
  write(s.Curses, DungeonSaving::GetCurses(item));
}

void DropNetController::SetPlayerDrop() {
  if (isOwner()) state().isPlayerDrop(true);
}

void DropNetController::SetRecipe() {
  if (isOwner()) state().isRecipe(true);
}

// --- In the other games ---

void DropNetController::drawOutline() { drop->start(drop->DrawOutline()); }

void DropNetController::ReadData() {
  const DropState& s = state();
  drop->InitRPC(s.ItemPath(), 1, DropEffect(s.Type()));
  drop->isPlayerDrop = s.isPlayerDrop();
  if (const auto saved = get<SavingObject>()) saved->path = s.ItemPath();
  if (drop->item) {
    drop->item->wasCreatedInFortress = s.wasCreatedInFortress();
    drop->item->uniqueID = s.ID();
    if (const auto gem = asCraftedGem(drop->item)) {
      gem->CraftGem_SetQuality(Qualities(s.Quality()), true);
      showGem(*drop, s.Quality());
    } else if (const auto usable = as<SO_ItemUsable>(drop->item)) {
      usable->count = s.Count();
    } else if (as<SO_ItemEquip>(drop->item)) {
      std::vector<std::string> effects;
      for (int i = 0; i < s.Effects.length() && !engine::texts::isBlank(s.Effects[i]()); ++i)
        addOnce(effects, s.Effects[i]());
      const auto gear = DungeonSaving::SetOnlyEffects(drop->item, Qualities(s.Quality()), effects);
      gear->NormalizeEffects();
      gear->upgradeProgress = s.upgradeProgress();
      gear->emptySlotsCount = s.emptySlots();
      gear->removedEffectsCount = s.removedEffectsCount();
      drop->item = gear;
    }
    ApplyCursesFromState();
    if (s.isRecipe()) drop->SetAsRecipe();
  }
  refuseMoney();
  drawOutline();
}

void DropNetController::ApplyCursesFromState() {
  if (!drop || !drop->item || !isAttached()) return;
  std::vector<std::string> curses;
  for (auto& curse : state().Curses)
    if (!engine::texts::isBlank(curse())) addOnce(curses, curse());
  if (!curses.empty()) drop->item = DungeonSaving::SetOnlyCurses(drop->item, curses);
}

// --- Later changes ---

void DropNetController::onceItemArrived(std::function<void(SO_Item&)> change) {
  const auto wait = [](Ref<DropNetController> own,
                       std::function<void(SO_Item&)> then) -> engine::Routine {
    while (!own->drop || !own->drop->item) co_await engine::nextFrame();
    then(*own->drop->item);
  };
  start(wait(this, std::move(change)));
}

void DropNetController::OnChangeIsPlayerDrop() { drop->isPlayerDrop = state().isPlayerDrop(); }

void DropNetController::OnChangeEmptySlots() {
  onceItemArrived([this](SO_Item& item) {
    if (auto* gear = dynamic_cast<SO_ItemEquip*>(&item))
      gear->emptySlotsCount = state().emptySlots();
  });
}

void DropNetController::OnChangeUpgradeProgress() {
  onceItemArrived([this](SO_Item& item) {
    if (auto* gear = dynamic_cast<SO_ItemEquip*>(&item))
      gear->upgradeProgress = state().upgradeProgress();
  });
}

void DropNetController::OnChangeRemovedCount() {
  onceItemArrived([this](SO_Item& item) {
    if (auto* gear = dynamic_cast<SO_ItemEquip*>(&item))
      gear->removedEffectsCount = state().removedEffectsCount();
  });
}

void DropNetController::OnChangeWasCreatedInFortress() {
  onceItemArrived(
      [this](SO_Item& item) { item.wasCreatedInFortress = state().wasCreatedInFortress(); });
}

void DropNetController::OnCoinsChanged() { drop->UpgradeCoinsState(state().Coins()); }

void DropNetController::OnCursesChanged() {
  onceItemArrived([this](SO_Item&) { ApplyCursesFromState(); });
}

// --- Picking up ---

void DropNetController::PlayerGetDrop(std::uint64_t id_Connection) {
  if (isAttached()) state().PlayerGetDrop.id(net::EntityId(id_Connection));
}

void DropNetController::OnGetItem() {
  if (!isAttached()) return;
  vanish();
  Event_OnGetItem taken(entity());
  taken.IsRecipe(state().isRecipe());
  taken.Send();
}

namespace {

net::EntityId heroOf(int player) {
  for (const auto& hero : GameManager::Instance->playerList)
    if (const auto entity = hero ? hero->get<net::Entity>() : nullptr;
        entity && entity->isAttached() && entity->owner() == player)
      return entity->id();
  return 0;
}

}  // namespace

// Two players may pick it up at once. The first whose message reaches the owner gets it.
void DropNetController::OnEvent(Event_OnGetItem& event) {
  if (!event.FromSelf()) {
    if (event.IsRecipe() && isItem(drop->effect) && drop->item)
      ItemDrop::GetRecipe(drop->item);
    else
      drop->TeachFriend();
  }
  if (!isOwner() || leaving_ || !GameManager::Instance) return;
  // The floor is saved with this item, or will be in a moment.
  if (!event.FromSelf() && ItemDrop::HeroesHaveLeft()) return;
  vanish();
  if (!state().PlayerGetDrop.id()) state().PlayerGetDrop.id(heroOf(event.RaisedBy()));
  leaving_ = start(leave());
}

// Waits until all games know who has it.
engine::Routine DropNetController::leave() {
  co_await engine::realSeconds(0.2);
  net::destroy(&object());
}

void DropNetController::OnPlayerGetDrop() {
  vanish();
  const auto taker = state().PlayerGetDrop();
  const auto reward = std::exchange(onOwned, {});
  if (reward && taker && taker->isOwner()) reward();
}

// Hides the item, so that nobody else can take it, and it is not saved with the floor.
void DropNetController::vanish() {
  if (std::exchange(isTaken_, true)) return;
  if (const auto saved = get<SavingObject>()) saved->active = false;
  for (const auto& part : object().children()) part->setActive(false);
  for (const auto& collider : object().getAll<engine::Collider>()) collider->setEnabled(false);
}
