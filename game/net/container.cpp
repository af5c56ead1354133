#include "game/net/container.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/monsters/saveable.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/scene_copies.h"

COMPONENT(ContainerNetworkController, getContsFromChild, instantiateOnAwake, disableAnimations,
          container)

using engine::Ref;
using engine::SceneObject;

// --- Sharing ---

void ContainerNetworkController::findContainers() {
  if (!getContsFromChild) {
    if (!container) container = get<Container>();
    return;
  }
  if (!conts.empty()) return;
  conts = object().getAllInChildren<Container>();
  for (std::size_t i = 0; i < conts.size(); ++i) conts[i]->childIndex = int(i);
}

std::vector<Ref<Container>> ContainerNetworkController::all() const {
  std::vector<Ref<Container>> served = container ? std::vector{container} : conts;
  std::erase_if(served, [](const Ref<Container>& one) { return !one; });
  return served;
}

namespace {

// Copies what was set on this object and not in its template.
void copyLoot(const Container& from, Container& to) {
  const auto append = [](auto& list, const auto& more) {
    list.insert(list.end(), more.begin(), more.end());
  };
  to.hp = from.hp;
  to.price = from.price;
  append(to.itemsList, from.itemsList);
  to.useGuaranteedLootOverride = from.useGuaranteedLootOverride;
  append(to.guaranteedLootEntries,
         QD_ContainerGuaranteedLootUtility::CloneEntries(from.guaranteedLootEntries));
  to.guaranteedLootPickMode = from.guaranteedLootPickMode;
  to.guaranteedLootFixedCount = from.guaranteedLootFixedCount;
  append(to.coinsDrop, from.coinsDrop);
  to.maxCoins = from.maxCoins;
  to.maxTrashDrop = from.maxTrashDrop;
  to.maxOtherDrop = from.maxOtherDrop;
  to.useQualityModifiers = from.useQualityModifiers;
  to.quality_legChance = from.quality_legChance;
  to.quality_epicChance = from.quality_epicChance;
  to.quality_rareChance = from.quality_rareChance;
  to.quality_uncommonChance = from.quality_uncommonChance;
  to.Master = from.Master;
}

void copyLook(const SceneObject& from, const SceneObject& to) {
  const auto old = from.getInChildren<engine::Sprite>();
  const auto made = to.getInChildren<engine::Sprite>();
  if (!old || !made) return;
  made->picture = old->picture;
  made->colour = old->colour;
}

void removeQuietly(SceneObject& object) {
  if (const auto own = object.get<Container>()) own->onDestroyEnabled = false;
  engine::destroy(Ref(&object));
}

}  // namespace

void ContainerNetworkController::started() {
  if (container || !net::connected()) return;
  findContainers();
  if (isAttached()) return;
  if (net::isClient()) {
    if (get<Container>()) removeQuietly(object());
    return;
  }
  if (!instantiateOnAwake) {
    sharing::detachAll(object());
    return sharing::attach(object());
  }
  if (!get<SavingObject>()) return;
  const auto made = sharing::replace(object(), sharing::templateOf(object()));
  const auto old = container ? container : conts.empty() ? Ref<Container>() : conts.front();
  const auto heir = !made       ? Ref<Container>()
                    : container ? made->get<Container>()
                                : made->getInChildren<Container>();
  if (old && heir) {
    copyLoot(*old, *heir);
    copyLook(old->object(), *made);
    made->get<ContainerNetworkController>()->UpdateStateHP();
  }
  removeQuietly(object());
}

void ContainerNetworkController::Attached() {
  sharing::shareChanges(entity()->object());
  findContainers();
  if (const auto clips = get<engine::ClipPlayer>(); clips && disableAnimations && !isOwner())
    clips->setEnabled(false);
  if (!isOwner()) {
    start(waitForHP());
    state().changed("HP").add(this, [this](int) { UpdateStateHP(); });  // even for the attacker
  }
  if (const auto served = all(); isOwner() && !served.empty()) publishHP(*served.front());
  state().ContainerTransform.bind(&object());
}

// Detaches shared objects that are stuck in it, and destroys those of this game.
void ContainerNetworkController::Detached() {
  if (!net::connected()) return;
  auto inside = object().getAllInChildren<net::Entity>(SceneObject::Inactive::Include);
  for (auto one = inside.rbegin(); one != inside.rend(); ++one) {
    if (!*one || *one == entity() || !(*one)->isAttached()) continue;
    (*one)->object().setParent({});
    if ((*one)->isOwner()) net::destroy(&(*one)->object());
  }
}

// --- Health ---

engine::Routine ContainerNetworkController::waitForHP() {
  while (isAttached() && state().HP() == 0) co_await engine::nextFrame();
  if (isAttached())
    for (const auto& one : all()) one->hp = float(state().HP());
}

// Rounded up, because other games ignore hits on a container without health.
void ContainerNetworkController::publishHP(const Container& served) {
  state().HP(int(std::ceil(served.hp)));
}

void ContainerNetworkController::UpdateStateHP() {
  if (isInEditor() || !GameManager::isOnline() || !isAttached()) return;
  const auto served = all();
  if (served.empty()) return;
  if (isOwner()) return publishHP(*served.front());
  for (const auto& one : served) one->hp = float(state().HP());
}

// --- Hits ---

void ContainerNetworkController::SendEvent_Attack(float damage, Ref<SceneObject> arrowSource,
                                                  int index) {
  if (!isAttached()) return;
  Event_ContainerDamage hit(entity());
  hit.index(index);
  hit.Damage(damage);
  if (const auto arrow = arrowSource ? arrowSource->get<net::Entity>() : nullptr;
      arrow && arrow->isAttached())
    hit.ArrowSource(arrow);
  hit.Send();
}

void ContainerNetworkController::OnEvent(Event_ContainerDamage& event) {
  if (event.FromSelf() || !isAttached()) return;
  const auto arrow = event.ArrowSource();
  if (arrow && arrow->get<ArrowNetController>() && event.Damage() < float(state().HP()))
    arrow->object().setParent(&object());
  const int index = event.index();
  const bool isKnown = index >= 0 && index < int(conts.size());
  const auto struck = container ? container : isKnown ? conts[std::size_t(index)] : nullptr;
  if (!struck) return;
  // It may not have started yet. Without this, it would break as if it belonged to this game.
  if (!struck->CNC) struck->CNC = this;
  struck->wasStruck = true;
  struck->showHit(arrow ? arrow->object().position() : struck->object().position());
  struck->SetDamagePrivat(event.Damage(), true, false);
}
