#include "game/ui/hud/effect_icon.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/items/item_effect.h"
#include "game/ui/kit/display.h"

COMPONENT(EffectIcon, icon, CD, timeCD, count, ID)

using engine::Ref;

namespace {

constexpr float countedInMinutes = 100;  // seconds; longer times are shown in minutes

// An item's effect can use the icon of the buff that it describes.
Ref<engine::Picture> pictureOf(const ItemEffect& effect) {
  return effect.UseEffectDescription && effect.effectBuff ? effect.effectBuff->icon() : effect.Icon;
}

}  // namespace

std::string EffectIcon::idOf(const IEffect& effect) {
  std::string id = effect.name;
  const auto* buff = dynamic_cast<const Buff*>(&effect);
  const auto* debuff = dynamic_cast<const Debuff*>(&effect);
  // Effects that were created at run time have no name.
  if (id.empty() && buff) id = engine::enumName(buff->buffType);
  if (id.empty() && debuff) id = engine::enumName(debuff->debuffType);
  return id + (buff ? " (Buff)" : " (Debuff)");
}

void EffectIcon::Init(Ref<IEffect> shown) { Init(shown, shown->time() > 0); }

void EffectIcon::Init(Ref<IEffect> shown, bool showTime) {
  effect = shown;
  icon->picture = shown->icon();
  timeCD = showTime ? shown->time() : 0;
  display::write(CD, showTime ? engine::texts::number(shown->time()) : "");
  ID = idOf(*shown);
}

void EffectIcon::Init(Ref<ItemEffectArtifact> itemEffect) {
  showItem(*itemEffect, itemEffect->Icon);
}

void EffectIcon::Init(Ref<ItemEffectArmor> itemEffect) {
  showItem(*itemEffect, pictureOf(*itemEffect));
}

void EffectIcon::Init(Ref<ItemEffectWeapon> itemEffect) {
  showItem(*itemEffect, pictureOf(*itemEffect));
}

void EffectIcon::showItem(const ItemEffect& itemEffect, Ref<engine::Picture> picture) {
  effect = {};
  isOfItem = true;
  icon->picture = picture;
  timeCD = 0;
  display::write(CD, "");
  ID = itemEffect.name;
}

void EffectIcon::FixedUpdateMethod() {
  if (!effect || timeCD <= 0) return display::write(CD, "");
  if (timeCD < countedInMinutes) {
    timeCD = effect->timeReal();
    return display::write(CD, engine::texts::number(timeCD, "F1"));
  }
  const auto buff = as<Buff>(effect);
  if (!buff || buff->Passive) return display::write(CD, "");
  timeCD = effect->timeReal();
  display::write(
      CD, std::to_string(int(timeCD / 60)) + engine::texts::translate("UI/Words/MinutesShort"));
}

bool EffectIcon::Equals(const EffectIcon& other) const { return ID == other.ID; }
