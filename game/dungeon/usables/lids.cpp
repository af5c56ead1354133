#include "game/dungeon/usables/lids.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/robbery.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/notes.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/saveable.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/pages/notes_reader.h"

RECORD(ObjectWithChanceClass, object, chance, maxCount, autoDestroyTimer, rotateToTarget)
COMPONENT(UO_Chest, chestCustomID)
COMPONENT(UO_OpenContainer, altSpawn_objects, altSpawn_chance, targetContainer, onLidDestroyObjects,
          onLidDestroyRange, onLidDestroyCount, used, changeSavePathAfterOpen,
          disableColliderAfterUse, SR_replace, replaceSprite, SFX_OnOpen, SFX_OnLidDestroy,
          Anim_ActivateDrop, Anim_OnLidDestroy)
COMPONENT(UO_Note, note, destroyAfterUse, saveNoteOnUse)
COMPONENT(UO_TableMap)
COMPONENT(UO_TablePainting, showImage, allSpritesArray)
COMPONENT(UO_TableTutorial, tutorialID, textLocalized, useRandomText, maxTipIndex,
          maxHelpTableIndex)

using engine::Ref;
using engine::Vec2;

namespace {

constexpr int walls = 8;

int playerOf(const Ref<Creature>& hero) {
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  return controller ? controller->playerID() : 0;
}

Vec2 randomDirection(engine::Random& dice) { return Vec2::fromAngle(dice.range(0.f, 360.f)); }

void changeSavedPath(const engine::SceneObject& lid, const std::string& path) {
  const auto saved = lid.getInParents<SavingObject>();
  if (!saved || engine::texts::isBlank(path)) return;
  if (path == "-")
    saved->active = false;
  else
    saved->path = path;
}

}  // namespace

// --- Stored things ---

bool UO_Chest::Condition(Ref<Creature> hero) { return engine::is<Character>(hero); }

void UO_Chest::OnUse() {
  UO->OverlapTarget();
  GameManager::Instance->ShowGoldAndGems(true);
  GameManager::Instance->ShowChestScreen(chestCustomID, playerOf(target()));
}

// --- Lids ---

void UO_OpenContainer::OnUse() {
  if (used) return;
  UO->OverlapTarget();
  const Vec2 push = target() ? Vec2(object().position() - target()->object().position()) : Vec2();
  if (const auto animator = get<engine::Animator>()) {
    animator->setEnabled(true);  // off until now, since a closed lid does not move
    const bool toTheRight = push.unit() == Vec2() || dot(push, object().forward()) > 0;
    animator->trigger(toTheRight ? "OpenEvent_R" : "OpenEvent_L");
  } else {
    if (SR_replace) SR_replace->picture = replaceSprite;
    Anim_ActivateDrop(0.5f);
  }
  used = true;
  if (disableColliderAfterUse)
    for (const auto& collider : object().getAll<engine::Collider>()) collider->setEnabled(false);
}

void UO_OpenContainer::Anim_ActivateDrop(float offset) {
  show::soundInView(object().position(), SFX_OnOpen);
  changeSavedPath(object(), changeSavePathAfterOpen);  // now, or a save would miss the content
  if (!engine::net::decides(targetContainer->object())) return;  // only the owner knows the content
  const Vec2 aside = object().forward() * offset;
  const bool isPromised = targetContainer->useGuaranteedLootOverride;  // set by a map's author
  const auto* surprise =
      !isPromised && !altSpawn_objects.empty() && engine::random().shareChance(altSpawn_chance)
          ? GetRandomObject()
          : nullptr;
  if (surprise) {
    letOut(*surprise, Vec2(object().position()) + aside);
    for (const auto& forgone : targetContainer->droped) engine::destroy(forgone);
  } else {
    targetContainer->ActivateDrop(aside);
  }
  targetContainer->droped.clear();
  robbery::note(object().position());
  GameManager::Instance->OnEveryTombOpened();
  OnDestroyOrActivateEvent();
}

void UO_OpenContainer::letOut(const ObjectWithChanceClass& entry, Vec2 place) {
  for (int left = engine::random().range(1, entry.maxCount); left > 0; --left) {
    Vec2 at = place + randomDirection(engine::random()) * 0.5f;
    if (engine::physics::atPoint(at, engine::LayerMask::of({walls}))) at = object().position();
    const auto copy = engine::spawn(entry.object, engine::Place{at});
    if (const auto ai = copy->get<AIController>())
      GameManager::Instance->AddMob(ai, true);
    else if (entry.autoDestroyTimer > 0)
      engine::destroy(copy, entry.autoDestroyTimer);
    if (entry.rotateToTarget && target())
      copy->angle(Vec2(target()->object().position() - copy->position()).angle());
  }
}

const ObjectWithChanceClass* UO_OpenContainer::GetRandomObject() const {
  int total = 0;
  for (const auto& entry : altSpawn_objects) total += entry.chance;
  int roll = engine::random().range(0, total);
  for (const auto& entry : altSpawn_objects)
    if ((roll -= entry.chance) < 0) return &entry;
  return nullptr;
}

void UO_OpenContainer::Anim_OnLidDestroy(float offset) {
  show::shake(0.1f, 0.1f);
  show::soundInView(object().position(), SFX_OnLidDestroy);
  const Vec2 place = Vec2(object().position()) + object().forward() * offset;
  for (int i = 0; i < onLidDestroyCount; ++i)
    show::effect(onLidDestroyObjects,
                 place + randomDirection(engine::cosmeticRandom()) * onLidDestroyRange, 10);
  if (!SR_replace) return;
  SR_replace->picture = replaceSprite;
  if (const auto shadow = SR_replace->get<engine::ShadowCaster>()) {
    shadow->setEnabled(false);
    engine::log::info("Disabling SFPolygon");
  }
}

// --- Things to read ---

void UO_Note::OnUse() {
  const auto notes = NotesManager::Instance;
  if (notes && notes->notesUI) notes->notesUI->ShowNote(note);
  const auto hero = engine::as<Character>(target());
  const int lesson = hero && !note->WasFounded() ? note->_onReadXP : 0;
  const auto learn = [lesson] {
    // All local heroes learn from it, because it is not new any more for the next one who reads it.
    for (const auto& reader : GameManager::Instance->Player_Local())
      reader->AddXP(lesson, false, {}, false);
  };
  if (saveNoteOnUse && notes) notes->SaveNote(note, true);
  const auto found = object().getInParents<ItemDrop>();
  // If several players read it at the same time, only one of them shares the experience.
  if (destroyAfterUse && found && GameManager::isOnline()) return found->GiveTo(hero, learn);
  learn();
  if (destroyAfterUse) engine::destroy(object().parent());
}

void UO_TableMap::Initialize() {
  bar = GameManager::Instance->object().getInChildren<UI_RightTopBar>(
      engine::SceneObject::Inactive::Include);
}

void UO_TableMap::OnUse() {
  if (engine::is<Character>(target())) KeyBinding::Instance->ActivatePlayerOnly(playerOf(target()));
  bar->ClearMapFog();
  // The map stays visible, also after resuming the floor.
  if (const auto fog = engine::findFirst<FogOfWarMode>())
    fog->clear(std::vector<std::uint8_t>(fog->clear().size(), 255));
  bar->ShowFullMap();
}

void UO_TablePainting::OnUse() { GameManager::Instance->HelpShow(showImage); }

int UO_TablePainting::GetSpriteIndex() const {
  const auto found = std::ranges::find(allSpritesArray, showImage);
  return found == allSpritesArray.end() ? -1 : int(found - allSpritesArray.begin());
}

bool UO_TableTutorial::chooseTip(int loadingTip) {
  const bool isTaken = engine::random().shareChance(0.85f);
  tutorialID = isTaken
                   ? "LoadingScreen_" + std::to_string(loadingTip)
                   : "HelpTable_" + std::to_string(engine::random().range(0, maxHelpTableIndex));
  textLocalized.term = "Tips/" + tutorialID;
  return isTaken;
}

void UO_TableTutorial::Initialize() {
  if (!textLocalized.text().empty()) return;
  chooseTip(engine::random().range(0, maxTipIndex));
  useRandomText = true;
}

void UO_TableTutorial::OnUse() {
  constexpr const char* tipsRead = "tutIndx";
  if (!useRandomText) return GameManager::Instance->HelpShowCustom(textLocalized.text());
  if (const int next = FileBasedPrefs::GetInt(tipsRead); next < maxTipIndex) {
    if (chooseTip(next)) FileBasedPrefs::SetInt(tipsRead, next + 1);
    useRandomText = false;
  }
  GameManager::Instance->HelpShow(textLocalized.text());
}
