// CraftingForgeUI: the smith at work, and removing an effect from an item.
#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/event_popup.h"
#include "game/ui/rows/item_effect_container.h"

using engine::as, engine::is, engine::Ref;
using engine::texts::translate;
using forge::Work;
using Forge = CraftingForgeUI;
using Kind = Work::Kind;
using Statistics = CharacterStatisticDatabase;
using Deed = Statistics::StatisticTypesChilds;
namespace tween = engine::tween;

namespace {

// Carries out the work that the panel has planned, and removes effects from gear. A buy button
// starts a routine that plays the animation and calls CraftingAnimation_Finish in the middle,
// while the slots are faded out. That method plans again, notes the attempt, takes the payment and
// only then changes the items. The lock screen is on while the routine runs and doubles as the
// sign that the forge is busy. Removal takes two steps: TryRemoveEffect stores the position of the
// effect and opens a warning, and RemoveEffect_Confirm checks that position again before it pays
// and erases.
void count(Deed deed) { Statistics::AddValue_All_Simple(deed, false); }

void celebrate(const Ref<engine::Picture>& icon, const char* term, const std::string& text,
               Popup_NewUnlocked::Types type) {
  GameManager::Instance->popup_NewUnlocked->Show(icon, engine::texts::upper(translate(term)) + "!",
                                                 text, type);
}

// The statistic rises each time, but the notification and the popup come only when the recipe is
// new. Recipes for duplicates have no statistic of their own here.
void learnRecipe(Forge& screen, const Work& work) {
  const auto at = std::size_t(work.recipeIndex);
  // Both lists share one index, so known needs an entry for each recipe.
  const auto learn = [&](const auto& recipes, std::vector<bool>& known) {
    if (known[at]) return;
    known[at] = true;
    screen.ShowNotification(translate("UI/Warning/ForgeNewCombination"));
    if (recipes[at].secretItemNotification)
      celebrate(work.result->Icon, "UI/Warning/ForgeUniqueItem", work.result->InGameTitle(),
                Popup_NewUnlocked::Types::CraftSecretItem);
  };
  switch (Forge::recipeType(work.recipeType)) {
    case Forge::recipeType::standart:
      learn(screen.customRecipes, screen.knownRecipes);
      count(Deed::crafting_unique);
      break;
    case Forge::recipeType::duplicates:
      learn(screen.customRecipes_Duplicates, screen.knownRecipes_Duplicates);
      break;
    case Forge::recipeType::withSteel:
      learn(screen.customRecipes_WithSteel, screen.knownRecipes_WithSteel);
      count(Deed::crafting_ingots);
      break;
  }
  screen.KnownRecipes_Save();
}

// Counts even if the player cannot pay.
void noteAttempt(Forge& screen, const Work& work) {
  if (work.isRecipe()) learnRecipe(screen, work);
  if (work.kind == Kind::SetGem) count(Deed::crafting_gems);
  // Relies on the statistics for rare items following each other in order of quality. A result of
  // quality 3 counts two places after crafting_rare1.
  if (work.kind == Kind::Upgrade)
    count(Deed(int(Deed::crafting_rare1) + int(as<SO_ItemEquip>(work.result)->Quality) - 1));
  if (const auto brew = as<SO_ItemUsable>(work.result);
      work.kind == Kind::Brew && brew && brew->usableType == SO_ItemUsable::UsableTypes::Potion)
    count(Deed::crafting_potions);
}

// Takes nothing and returns false if the purse is too small. An exact amount is enough.
bool pay(forge::Price price, bool withGold) {
  GameManager& run = *GameManager::Instance;
  if (withGold ? forge::purse().gold < price.gold : forge::purse().gems < price.gems) return false;
  if (withGold)
    purse::spend(price.gold);
  else
    run.AddCrystall(-price.gems, true, false);
  run.ForceUpdateGoldAndGems();
  return true;
}

// Adds one effect, drawn at random from those the gem has and the gear could still take. The
// preview lists the same candidates.
void setGem(Forge& screen, const Ref<SO_ItemEquip>& gear, const SO_ItemTrash& gem) {
  const forge::Effects candidates = forge::newEffects(gem, gear);
  if (candidates.empty()) return;
  const Ref<ItemEffect> effect = engine::random().pick(candidates);
  forge::withEffectList(gear, [&]<class Gear>(Gear& item) {
    // Each kind of gear keeps a list of its own effect type, so the common reference is cast back
    // to that type.
    item.effects.push_back(as<forge::EffectOf<Gear>>(effect));
  });
  const int grade = int(gem.Quality);
  // Removing an effect from gear leaves its level behind, so an old entry may still be here when
  // the same effect returns.
  gear->effectsLvl.remove(effect);
  // Grades outside 0 to 4 are stored as level 0.
  gear->effectsLvl[effect] = grade >= 0 && grade <= 4 ? grade : 0;
  // RemoveEffect_Confirm raises this count again. The two must stay in step with the list of
  // effects.
  --gear->emptySlotsCount;

  // Has to be asked before the state is set below, or no effect would ever count as new.
  if (!screen.EffectState_Get(effect))
    celebrate(effect->UseEffectDescription && effect->effectBuff ? effect->effectBuff->icon()
                                                                 : effect->Icon,
              "UI/Warning/ForgeEffectUnlocked", effect->GetTitle(),
              Popup_NewUnlocked::Types::Crafting);
  screen.EffectState_Set(effect, true);
  screen.EffectsState_Save();
}

const Forge::Sounds& startSounds(const Forge& screen, const Work& work) {
  if (work.kind == Kind::Upgrade && forge::ingotPoints(screen.selectedItem_2) > 0)
    return screen.SFX_craftStart_stone;
  return work.kind == Kind::Brew ? screen.SFX_craftStart_potion : screen.SFX_craftStart_equipment;
}

// Looks at the first slot, so it must be called before the result replaces the item there.
const Forge::Sounds& finishSounds(const Forge& screen, const Work& work) {
  if (work.kind == Kind::SetGem) return screen.SFX_craftFinish_stone;
  return is<SO_ItemUsable>(screen.selectedItem_1) ? screen.SFX_craftFinish_potion
                                                  : screen.SFX_craftFinish_equipment;
}

// Strikes three times, then fades.
Ref<engine::Image> swingHammer(const Ref<engine::SceneObject>& hammer) {
  hammer->setActive(true);
  // The last swing left the hammer turned and faded, so its angle and colour are set back first.
  hammer->localAngle(0);
  const auto image = hammer->getInChildren<engine::Image>();
  image->colour = forge::white;
  // Five turns of 0.22 seconds, down and back by turns, give three strikes in 1.1 seconds. The
  // fade waits until 1.15, just after the last one.
  tween::turn(hammer, 70, 0.22f).ease(engine::Ease::InQuad).loops(5, true);
  tween::fade(image, 0, 0.25f).delay(1.15f);
  return image;
}

void fade(engine::Image& icon, engine::Image& glow, float alpha) {
  // Callers step past 0 and 1 by part of a frame, so the value is clamped here.
  icon.colour = forge::white.withAlpha(std::clamp(alpha, 0.f, 1.f));
  glow.colour.a = icon.colour.a;
}

// Each removal makes the next one on the same gear dearer: 50, then 75, then 100.
int removalPrice(const SO_ItemEquip& gear) { return 50 + 25 * gear.removedEffectsCount; }

}  // namespace

void Forge::Btn_CreateNewItem(bool buyForGold) {
  if (isWorking()) return;
  // Kept until CraftingAnimation_Finish pays, which happens several moments after the click.
  temp_buyForGold = buyForGold;
  CraftingAnimation_Start();
}

bool Forge::isWorking() const { return lockscreen->object().isActive(); }

// The hammer's turn and its fade run on two different objects, so both have to be ended. The image
// is looked up with inactive objects included, because the hammer is switched off between works.
void Forge::stopWork() {
  stop(work_);
  tween::kill(anim_hammers);
  tween::kill(anim_hammers->getInChildren<engine::Image>(engine::SceneObject::Inactive::Include));
  anim_hammers->setActive(false);
  lockscreen->colour = forge::unseen;
  display::show(lockscreen, false);
}

void Forge::CraftingAnimation_Start() {
  // Ends any earlier routine first, so two of them can't both reach CraftingAnimation_Finish.
  stopWork();
  work_ = start(CraftingAnimationRoutine());
}

engine::Routine Forge::CraftingAnimationRoutine() {
  const Work work = forge::plan(*this);
  // Work that fills the bar gets the hammer, except for brewing. Everything else lets the preview
  // brighten instead.
  const bool full = work.isFull() && work.kind != Kind::Brew;
  const auto need = float(work.need);
  // Measures speed in whole bars per second of real time. At 0.55 a bar with a need of 100 gains
  // 55 points a second, even if the game is paused.
  const auto step = [need](float speed) { return engine::time::unscaledDelta() * speed * need; };
  display::show(lockscreen, true);
  forge::playOneOf(startSounds(*this, work));

  const auto hammer = full ? swingHammer(anim_hammers) : nullptr;
  float c = 0;
  // Without points to add, the loop is skipped and the bar stays where it is.
  for (auto shown = float(work.progress); shown < float(work.progress + work.points);) {
    shown += step(full ? 0.55f : 1.4f);
    c = std::min(c + step(full ? 0.65f : 1.7f), 1.f);
    img_progress->fillAmount(shown / need);
    if (!full) img_resultPreview->colour = {c, c, c, 0.8f};
    co_await engine::nextFrame();
  }
  // The hammer fades on its own schedule, so the routine waits for it, however short the bar's way
  // was.
  if (full) {
    while (hammer->colour.a > 0.1f) co_await engine::nextFrame();
    c = 1;
  }
  co_await engine::realSeconds(0.1);

  const auto fadeAll = [this, full](float alpha) {
    fade(*img_item_1, *img_itemBG_1, alpha);
    fade(*img_item_2, *img_itemBG_2, alpha);
    // After a hammer strike the preview stays visible while its ingredients fade.
    if (!full) fade(*img_resultPreview, *img_resultPreview_BG, alpha);
  };
  while (c > 0) {
    fadeAll(c -= step(6));
    co_await engine::nextFrame();
  }
  CraftingAnimation_Finish();
  // CraftingAnimation_Finish redraws the slots in their normal colours. This hides them again at
  // once, so that the new item can fade in.
  fadeAll(c = 0);
  co_await engine::realSeconds(0.1);
  while (c < 1) {
    // Only the first slot returns, because the second ingredient has been used up.
    fade(*img_item_1, *img_itemBG_1, c += step(6));
    co_await engine::nextFrame();
  }

  display::show(lockscreen, false);
  UpdateStats();  // shows an ingredient again if the price could not be paid
  restartReadingTime();
  focusSlot(true);
}

void Forge::CraftingAnimation_Finish() {
  // Plans anew from the slots as they are now, and does nothing if the work is no longer possible.
  const Work work = forge::plan(*this);
  if (!work.canCraft) return;
  noteAttempt(*this, work);
  // Without payment both items stay as they are, because all changes to them come after this line.
  if (!pay(work.price, temp_buyForGold)) return;
  forge::playOneOf(finishSounds(*this, work));
  const auto hero = GameManager::Instance->Player_Mine(_playerID);
  for (const forge::Item& item : {selectedItem_1, selectedItem_2})
    carried::takeFromShelf(*hero, item, 1);

  const auto gear = as<SO_ItemEquip>(selectedItem_1);
  // A gem or added points change the gear in place. All other work puts a new item into the first
  // slot.
  if (work.kind == Kind::SetGem)
    setGem(*this, gear, *forge::asGem(selectedItem_2));
  else if (work.addsOnlyPoints())
    gear->UpdateProgress(work.points);
  else
    selectedItem_1 = work.result;
  // Counted after the payment, unlike the statistics in noteAttempt.
  if (work.kind == Kind::MergeGems) count(Deed::crafting_gemsUpgraded);
  selectedItem_2 = {};
  UpdateStats();
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::craftingItems, false);
}

// --- Removing an effect ---

void Forge::TryRemoveEffect(Ref<ItemEffect> effect) {
  if (!effect || isWorking()) return;
  const forge::Effects effects = forge::ownEffects(selectedItem_1);
  // The row's effect is matched by path. If two effects share a path, the first is chosen.
  const auto found =
      std::ranges::find_if(effects, [&](const auto& own) { return own->path == effect->path; });
  if (found == effects.end()) return;
  removeEffect_tempIndex = int(found - effects.begin());
  RemoveEffect_ShowWarning(effect);
}

// Expects gear in the first slot, since its effect levels and its price are read from it directly.
void Forge::RemoveEffect_ShowWarning(Ref<ItemEffect> effect) {
  const auto gear = as<SO_ItemEquip>(selectedItem_1);
  removeWarning_UI->Show();
  removeWarning_effectPreview->Initialize(effect, true, false, &gear->effectsLvl);
  removeWarning_Buy->interactable(forge::purse().gems >= removalPrice(*gear));
  forge::writePrice(*removeWarning_Buy, display::amountText(removalPrice(*gear)));
  show::menuSound(sfx_onHide);
}

void Forge::RemoveEffect_Confirm() {
  if (!WindowLayer::wasRead()) return;
  const auto gear = as<SO_ItemEquip>(selectedItem_1);
  if (!gear) return engine::log::error("CANT REMOVE EFFECT: ITEM IS NULL OR NOT EQUIPMENT!");
  const int index = removeEffect_tempIndex;
  // The slot may have changed since the warning opened, so the stored position is checked against
  // the present effects.
  if (index < 0 || index >= std::ssize(forge::ownEffects(gear)))
    return engine::log::error("CANT REMOVE EFFECT: INDEX IS WRONG! Index: " +
                              std::to_string(index));
  // Removal costs gems only. If they don't suffice, the warning stays open and the gear is
  // unchanged.
  if (!pay({.gems = removalPrice(*gear)}, false)) return;
  forge::withEffectList(gear,
                        [&](auto& item) { item.effects.erase(item.effects.begin() + index); });
  ++gear->emptySlotsCount;
  // Raised after the payment, so the higher price applies from the next removal.
  ++gear->removedEffectsCount;
  // Redraws the panel too, so it has to follow the changes to the gear.
  RemoveEffect_Hide();
  count(Deed::crafting_removedEffects);
  show::menuSound(sfx_onRemoveEffect);
}

void Forge::RemoveEffect_Hide() {
  restartReadingTime();
  removeWarning_UI->Hide();
  UpdateStats();
  focusSlot(true);
}
