#include "game/ui/result/unlocks.h"

#include "engine/assets/resources.h"
#include "engine/core/colour32.h"
#include "engine/core/types/type.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/people/pets_db.h"
#include "game/combat/effects/effect_asset.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/sfx.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/companion.h"
#include "game/ui/kit/text_helpers.h"

RECORD(UnlockParams, color_imgHeader, color_imgBody, color_imgIconBG, size_particlesBG_1,
       size_particlesBG_2, color_particlesBG_1, color_particlesBG_2, color_particlesIcon,
       showEmitter, color_emitter, texture_emitter, sfx_onShow)
COMPONENT(UnlockSkillScreen, pi_backgroundEffect_1, pi_backgroundEffect_2, pi_underIconEffect,
          pi_emitter, txt_mainHeader, txt_objTitle, txt_objDescription, img_header, img_body,
          img_iconBG, img_icon, sfx_onClick, unlockParams_newShopRecipe, unlockParams_towerMod,
          unlockParams_petSkill, unlockParams_newPetFounded, StopParticles, EnableParticles,
          PlaySFX_OnClick)
COMPONENT(SetChildIndex, setAsLast)

using engine::as;
using engine::Ref;
using engine::texts::number;
using engine::texts::translate;
using engine::texts::upper;

// --- Keys ---

namespace {

Ref<IUnlockData> unlockOf(const std::string& key) {
  if (std::ranges::count(key, '^') != 1) return {};
  const std::string kind = key.substr(0, key.find('^')), id = key.substr(kind.size() + 1);
  if (kind == "ir") return engine::resources::find<SO_Item>(id);
  if (kind == "ps") {
    const auto skills = PetSkillsDB::Instance();
    return skills ? skills->GetByIdentifier(id) : nullptr;
  }
  const auto value = engine::texts::wholeNumber(id);
  if (!value) return {};
  if (kind == "tm") return TowerModsDB::Instance()->GetTowerMod(TowerMod::ModTypes(*value));
  if (kind == "pet" && *value >= 0 && *value < int(Pets::_MAX))
    return PetsDB::Instance()->GetPet(Pets(*value))->get<MobPet>();
  return {};
}

}  // namespace

std::vector<Ref<IUnlockData>> findUnlocks(const std::vector<std::string>& keys) {
  std::vector<Ref<IUnlockData>> unlocks;
  for (const std::string& key : keys)
    if (const auto unlock = unlockOf(key); unlock && !std::ranges::count(unlocks, unlock))
      unlocks.push_back(unlock);
  return unlocks;
}

// --- Descriptions ---

namespace {

std::string subtitle(const std::string& kind) {
  return "<color=orange>" + translate("UI/Other/MessageSecondTitle_" + kind) + "</color>\n\n";
}

std::string statLine(const std::string& term, const std::string& value) {
  return "<color=yellow>" + translate(term) + ": </color>" + value;
}

std::string line(const std::string& name, const std::string& value) {
  return statLine("UI/Inventory/" + name, value) + "\n";
}

std::string typeLine(const std::string& term) { return line("Sort/Type", translate(term)); }

std::string gearLine(const std::string& kind) { return typeLine("Items/EquipmentClass/" + kind); }

std::string describe(const SO_ItemWeapon& weapon) {
  std::string text = gearLine("Weapon") + line("Damage_short", number(weapon._damageMin) + "-" +
                                                                   number(weapon._damageMax));
  if (weapon.SpeedAttack() != 0)
    text += line("Speed_short", signedPercent(weapon.SpeedAttack() * 50));
  if (weapon.CriticalChance != 0)
    text += line("Crit_short", signedPercent(static_cast<float>(weapon.CriticalChance)));
  return text;
}

std::string describe(const SO_ItemShield& item) {
  const std::string bonus = "+" + number(item.Armor);
  const auto ifArmor = [&](const char* name) { return item.Armor != 0 ? line(name, bonus) : ""; };
  const float share = item.DamageDefence * 100;
  switch (item.characterClass) {
    case CharacterClasses::WARRIOR:
      return gearLine("Shield") + ifArmor("ArmorDefence_short") +
             (share != 0 ? statLine("UI/Inventory/ShieldDefence_short", number(share, "F0") + "%")
                         : "");
    case CharacterClasses::ARCHER:
      return gearLine("Arrows") + line("Damage_short", bonus);
    case CharacterClasses::WIZARD:
      return gearLine("Book") + ifArmor("ManaMod_short") +
             (share != 0 ? line("ManaReduce_short", "-" + number(share) + "%") : "");
    case CharacterClasses::HUNTER:
      return gearLine("Bolts") + line("Damage_short", bonus);
    case CharacterClasses::NECROM:
      return gearLine("Grimoire") + item.descriptionLocalized.text();
    default:
      return {};
  }
}

std::string describe(const SO_ItemUsable& item) {
  const std::string type =
      typeLine(item.passive ? "UI/Inventory/ClassPassives" : "UI/Inventory/ClassUsables");
  const Ref<Buff> effect = item.effect;
  if (effect && !effect->descriptionLocalized.text().empty())
    return type +
           engine::texts::format(effect->GetDescription(), {effect->shownValue(), effect->_time});
  return type + item.GetDescription(true);
}

std::string describe(const SO_ItemTrash& item) {
  const std::string type = typeLine("UI/Inventory/ClassArtifacts");
  if (!item.ArtEffects.empty()) {
    const ItemEffectArtifact& first = *item.ArtEffects[0];
    return type + engine::texts::format(first.descriptionLocalized.text(), {first.value});
  }
  const std::string brief = item.descriptionShortLocalized.text();
  return type + (brief.empty() ? item.descriptionLocalized.text() : brief);
}

std::string statsOf(const Ref<SO_Item>& item) {
  if (const auto weapon = as<SO_ItemWeapon>(item)) return describe(*weapon);
  if (const auto body = as<SO_ItemBody>(item))
    return gearLine("Armor") + line("ArmorDefence_short", number(body->Armor)) +
           line("Speed_short", signedPercent(body->Speed));
  if (const auto head = as<SO_ItemHead>(item))
    return gearLine("Helmet") + line("ArmorDefence_short", "+" + number(head->Armor)) +
           line("HelmetView_short", number(head->FOW_main * 0.25f * 100) + "%");
  if (const auto offHand = as<SO_ItemShield>(item)) return describe(*offHand);
  if (const auto usable = as<SO_ItemUsable>(item)) return describe(*usable);
  if (const auto trash = as<SO_ItemTrash>(item)) return describe(*trash);
  return {};
}

}  // namespace

void UnlockSkillScreen::ShowUnlock(Ref<IUnlockData> unlock) {
  if (const auto item = as<SO_Item>(unlock)) return ShowUnlock(item);
  if (const auto skill = as<::PetSkill>(unlock)) return ShowUnlock(skill);
  if (const auto mod = as<TowerMod>(unlock)) return ShowUnlock(mod);
  if (const auto pet = as<MobPet>(unlock)) return ShowUnlock(pet);
}

void UnlockSkillScreen::ShowUnlock(Ref<SO_Item> newBlueprint) {
  ShowUnlock(newBlueprint->Icon, newBlueprint->titleLocalized.text(),
             subtitle("item") + statsOf(newBlueprint), UnlocksTypes::ItemRecipe);
}

void UnlockSkillScreen::ShowUnlock(Ref<::PetSkill> newPetSkill) {
  ShowUnlock(newPetSkill->skillIcon, newPetSkill->GetTitle(-1), newPetSkill->GetDescription(0),
             UnlocksTypes::PetSkill);
}

void UnlockSkillScreen::ShowUnlock(Ref<TowerMod> newTowerMod) {
  const std::string name = engine::enumName(newTowerMod->modType);
  ShowUnlock(newTowerMod->modIcon, translate("Tower/Mods/mod_title_" + name),
             subtitle("mod") + translate("Tower/Mods/mod_dsc_" + name),
             UnlocksTypes::TowerModifier);
}

void UnlockSkillScreen::ShowUnlock(Ref<MobPet> newPetUnlocked) {
  const MobPet& pet = *newPetUnlocked;
  ShowUnlock(
      pet.icon, pet.creatureLocalizedName.text(),
      subtitle("pet") + statLine("Characters/Stats/HP", number(pet.HP_max())) + "\n" +
          statLine("Characters/Stats/Damage", number(static_cast<float>(pet.Damage()), "F1")) +
          "\n" + statLine("Characters/Stats/Defence", number(pet.Armor)) + "\n",
      UnlocksTypes::NewPetType);
}

// --- Display ---

void UnlockSkillScreen::ShowUnlock(Ref<engine::Picture> icon, const std::string& title,
                                   const std::string& description, UnlocksTypes type) {
  const struct {
    UnlocksTypes type;
    const char *term, *ending;
    const UnlockParams& look;
  } kinds[] = {
      {UnlocksTypes::ItemRecipe, "UI/Words/GetBlueprintPopup", "!", unlockParams_newShopRecipe},
      {UnlocksTypes::TowerModifier, "UI/Words/UnlockedModifier", "", unlockParams_towerMod},
      {UnlocksTypes::PetSkill, "UI/Other/MessagePetSkillUnlocked", "", unlockParams_petSkill},
      {UnlocksTypes::NewPetType, "UI/Other/MessageNewPetFounded", "", unlockParams_newPetFounded},
  };
  img_icon->picture = icon;
  txt_objTitle->text(upper(title));
  txt_objDescription->text(description);
  for (const auto& kind : kinds) {
    if (kind.type != type) continue;
    txt_mainHeader->text(upper(translate(kind.term)) + kind.ending);
    kind.look.Activate(pi_backgroundEffect_1, pi_backgroundEffect_2, pi_underIconEffect, pi_emitter,
                       img_header, img_body, img_iconBG);
  }
  StopParticles();
}

void UnlockSkillScreen::StopParticles() {
  for (const auto& effect : {pi_backgroundEffect_1, pi_backgroundEffect_2, pi_underIconEffect}) {
    effect->stop();
    effect->clear();
  }
}

void UnlockSkillScreen::EnableParticles() {
  for (const auto& effect : {pi_backgroundEffect_1, pi_backgroundEffect_2, pi_underIconEffect})
    effect->play();
}

void UnlockSkillScreen::PlaySFX_OnClick() {
  if (SFXController::Instance) SFXController::Instance->PlaySFX_Override(sfx_onClick);
}

void UnlockParams::Activate(Ref<engine::Particles> background1, Ref<engine::Particles> background2,
                            Ref<engine::Particles> underIcon, Ref<engine::Particles> emitter,
                            Ref<engine::Image> header, Ref<engine::Image> body,
                            Ref<engine::Image> iconBackground) const {
  background1->colour = background1->colourTo = color_particlesBG_1;
  background2->colour = background2->colourTo = color_particlesBG_2;
  underIcon->colour = underIcon->colourTo = color_particlesIcon;
  background1->size = engine::Vec2{1, 1} * static_cast<float>(size_particlesBG_1);
  background2->size = {size_particlesBG_2.x, size_particlesBG_2.x};
  background2->aspect = size_particlesBG_2.y / size_particlesBG_2.x;
  if (emitter && showEmitter) {
    emitter->object().setActive(true);
    if (!color_emitter.empty()) {
      emitter->colour = emitter->colourTo = color_emitter.front();
      emitter->endTint = color_emitter.back();
    }
    emitter->picture = texture_emitter;
    emitter->play();
  } else if (emitter) {
    emitter->stop();
  }
  header->colour = color_imgHeader;
  body->colour = color_imgBody;
  iconBackground->colour = color_imgIconBG;
  if (SFXController::Instance) SFXController::Instance->PlaySFX_Override(sfx_onShow);
}

void UnlockParams::SetColors(engine::Colour header, engine::Colour body,
                             engine::Colour iconBackground) {
  color_imgHeader = engine::toColour32(header);
  color_imgBody = engine::toColour32(body);
  color_imgIconBG = engine::toColour32(iconBackground);
}

void SetChildIndex::started() {
  if (setAsLast && object().parent()) object().siblingIndex(object().parent()->childCount() - 1);
}
