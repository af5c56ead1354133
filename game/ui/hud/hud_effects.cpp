// PlayerInputManager: the row of effects in each hero's part of the HUD.
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/lists.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/effect_icon.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

namespace {

constexpr engine::Colour good{0.48f, 0.88f, 0.42f, 1}, bad{1, 0.35f, 0.27f, 1},
    worn{0.88f, 0.63f, 0.44f, 1};

Ref<Character> shownHero(int player) {
  if (GameManager::Instance)
    if (const auto hero = GameManager::Instance->Player_Mine(player)) return hero;
  // Without a hero from the GameManager, the first tagged object that has a Character is used,
  // whatever the player's number.
  for (const auto& object : engine::findByTag("Player"))
    if (const auto hero = object->get<Character>()) return hero;
  return {};
}

// Effects of the type Buff with a time of 0 count as passive and disappear when the setting hides
// them; other effects stay listed.
bool isListed(const Ref<IEffect>& effect, bool hidesPassive) {
  return effect && !effect->ignoreInStatsPreview() &&
         !(hidesPassive && as<Buff>(effect) && effect->time() == 0);
}

// Skips effects that only give the hero a buff, as the buff has its own icon.
template <class Effect>
void append(std::vector<Ref<ItemEffect>>& all, const std::vector<Ref<Effect>>& effects,
            decltype(Effect::effect) handsOn) {
  // handsOn is the value of Effect's own enum that marks an effect which only passes on a buff, so
  // one template serves both armour and weapons.
  for (const Ref<Effect>& effect : effects)
    if (effect && effect->effect != handsOn && !effect->effectBuff) all.push_back(effect);
}

// Collects the effects of everything the hero wears. Lists of rings and artifacts are copied as
// they are, so callers must expect null entries.
std::vector<Ref<ItemEffect>> wornEffects(const Character& hero) {
  std::vector<Ref<ItemEffect>> all;
  for (const auto& ring : {hero.Ring1, hero.Ring2})
    if (ring) all.insert(all.end(), ring->RingResultEffects.begin(), ring->RingResultEffects.end());
  for (const auto& artifact : {hero.Art1, hero.Art2, hero.Art3})
    if (artifact) all.insert(all.end(), artifact->ArtEffects.begin(), artifact->ArtEffects.end());
  if (hero.Head) append(all, hero.Head->effects, ArmorEffect::_addEffect);
  if (hero.Body) append(all, hero.Body->effects, ArmorEffect::_addEffect);
  if (hero.Weapon) append(all, hero.Weapon->effects, WeaponEffects::_addEffect);
  // A shield can carry effects of both armour and weapons, so it is read twice.
  if (hero.Shield) {
    append(all, hero.Shield->effects, ArmorEffect::_addEffect);
    append(all, hero.Shield->effectsWeapon, WeaponEffects::_addEffect);
  }
  return all;
}

Ref<EffectIcon> makeIcon(const Ref<engine::SceneObject>& model,
                         const Ref<engine::SceneObject>& root, engine::Colour colour) {
  const auto icon = engine::spawn(model, root)->get<EffectIcon>();
  icon->get<engine::Image>()->colour = colour;
  return icon;
}

}  // namespace

// Matches the row to the hero's effects in three steps: it gathers the wanted ids, removes icons
// that no longer belong, then adds those still missing. Icons that stay are not rebuilt.
void PlayerInputManager::UpdateBuffsList(int playerIndex) {
  // Inside this class Buff is the model that icons are copied from, not the effect type tested in
  // isListed.
  if (playerIndex < 0 || playerIndex >= int(characterStatsUI.size()) || !Buff) return;
  const Ref<Character> hero = shownHero(playerIndex);
  const auto& panel = characterStatsUI[std::size_t(playerIndex)];
  const auto root = panel ? panel->buffsRoot() : nullptr;
  // Nothing may be spawned into a scene that is being unloaded.
  if (!hero || !root || engine::scenes::isUnloading(root->scene())) return;
  const bool hidesPassive = SettingsManager::main_hidePassEffs();

  std::vector<Ref<IEffect>> effects;
  for (const Ref<IEffect>& effect : hero->buffsList)
    if (isListed(effect, hidesPassive)) effects.push_back(effect);
  // With passive effects hidden this list is empty, so icons of equipment that are already there
  // lose their id in wanted and are removed too.
  const std::vector<Ref<ItemEffect>> items =
      hidesPassive ? std::vector<Ref<ItemEffect>>() : wornEffects(*hero);
  // Both lists hold ids of effects and names of items together, so an item named like a shown
  // effect gets no icon of its own.
  std::vector<std::string> wanted, shown;
  for (const auto& effect : effects) wanted.push_back(EffectIcon::idOf(*effect));
  for (const auto& item : items)
    if (item) wanted.push_back(item->name);

  std::erase_if(buffsObjects, [&](const Ref<EffectIcon>& icon) {
    if (!icon) return true;
    // buffsObjects holds the icons of both players, so those in the other row are left alone.
    if (icon->object().parent() != root) return false;
    // A renewed effect can be a new object, while the old icon still counts down the previous one.
    const bool stays = contains(wanted, icon->ID) &&
                       (icon->isOfItem || std::ranges::count(effects, icon->effect) > 0);
    // The ids of icons that stay go into shown, which keeps the loops below from adding them
    // again.
    if (stays)
      shown.push_back(icon->ID);
    else
      engine::destroy(Ref(&icon->object()));
    return !stays;
  });

  for (const Ref<IEffect>& effect : effects) {
    const std::string id = EffectIcon::idOf(*effect);
    // Effects with the same id share one icon: the first one gets it and the others are skipped.
    if (contains(shown, id)) continue;
    buffsObjects.push_back(makeIcon(Buff, root, as<Debuff>(effect) ? bad : good));
    buffsObjects.back()->Init(effect);
    shown.push_back(id);
  }
  for (const Ref<ItemEffect>& item : items) TryAddEquipmentEffect(root, item, shown);
}

// Adds one icon for an effect of worn equipment. Two rings with the same effect give one icon,
// because the first call adds the name to shownIds.
void PlayerInputManager::TryAddEquipmentEffect(Ref<engine::SceneObject> iconRoot,
                                               Ref<ItemEffect> effect,
                                               std::vector<std::string>& shownIds) {
  if (!effect || effect->name.empty() || contains(shownIds, effect->name)) return;
  const Ref<EffectIcon> icon = makeIcon(Buff, iconRoot, worn);
  // The effect's real type decides which Init runs, as each kind of equipment has its own.
  if (const auto artifact = as<ItemEffectArtifact>(effect)) icon->Init(artifact);
  if (const auto armour = as<ItemEffectArmor>(effect)) icon->Init(armour);
  if (const auto weapon = as<ItemEffectWeapon>(effect)) icon->Init(weapon);
  buffsObjects.push_back(icon);
  shownIds.push_back(effect->name);
}
