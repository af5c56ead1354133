/*
 * Declares the card for one item: references to its parts, the looks for each quality, the texts
 * of its lines and the methods that fill it. Callers use ShowItemPreview and Scroll; the other
 * public methods are steps that the routines run in a fixed order, from ResetLines to
 * UpdateScrollRectPosition. The steps share lineTempIndex, so calling them separately while a
 * preview is loading would mix up the lines.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

// A declaration is enough here, as nextLine returns just a reference.
class TextLineRich;

// A card that describes an item: icon, title, values, effects and price.
class ItemPreviewFull : public engine::Component {
 public:
  engine::Ref<engine::Image> img_iconFrame;
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> label_title;
  // Parent of the stat lines. ResetLines destroys all its children, so nothing permanent may be
  // placed under it.
  engine::Ref<engine::SceneObject> root_stats;
  engine::Ref<engine::ScrollView> scroll_effects;  // fills its parent
  engine::Ref<engine::SceneObject> cursed_overlay;
  engine::Ref<engine::SceneObject> template_statLine;
  // Copied for each row of the list; it needs an ItemEffectContainer.
  engine::Ref<engine::SceneObject> template_effect;

  // By quality
  engine::Ref<engine::Picture> cellSprite_normal, cellSprite_unsual, cellSprite_ancient,
      cellSprite_epic, cellSprite_legendary;
  // Each colour belongs to the picture at the same place in the list above; showQuality sets the
  // two together.
  engine::Colour titleColor_normal, titleColor_unsual, titleColor_ancient, titleColor_epic,
      titleColor_legendary;
  engine::Ref<engine::Label> label_sellPrice;

  // Icons and titles of the lines
  engine::Ref<engine::Picture> icon_damage, icon_attackSpeed, icon_critChance, icon_armor,
      icon_shield, icon_mana, icon_manaReduce, icon_moveSpeed, icon_quality, icon_headView;
  engine::LocalText loc_det_DmgShort{"UI/Inventory/Damage_short"};
  engine::LocalText loc_det_AttackSpeed{"Characters/Stats/SpeedFight"};
  engine::LocalText loc_det_MoveSpeed{"UI/Inventory/Speed_short"};
  engine::LocalText loc_det_HeadView{"UI/Inventory/HelmetView_short"};
  engine::LocalText loc_det_ArmorDefShort{"UI/Inventory/ArmorDefence_short"};
  engine::LocalText loc_det_ShieldMod{"UI/Inventory/ShieldDefence_short"};
  engine::LocalText loc_det_ManaMod{"UI/Inventory/ManaMod_short"};
  engine::LocalText loc_det_Manareduce{"UI/Inventory/Manareduce_short"};
  engine::LocalText loc_det_Quality{"UI/Inventory/Quality"};
  engine::LocalText loc_det_CritChance{"UI/Inventory/Crit_short"};

  // Also the index of the next line under root_stats, so it has to go back to 0 whenever the lines
  // are removed.
  int lineTempIndex = 0;  // number of lines written so far

  // Icon and title appear at once, the rest in the next frame.
  void ShowItemPreview(engine::Ref<SO_Item> item, Qualities quality, int upgradeProgress);
  // Shows these effects, by their names in saves, instead of the item's own.
  void ShowItemPreview(engine::Ref<SO_Item> item, Qualities quality, int upgradeProgress,
                       std::vector<std::string> effects);
  void Scroll(float direction);  // 1: up; -1: down

  // Steps of ShowItemPreview
  void ResetLines();
  void AddLine(engine::Ref<engine::Picture> icon, const std::string& title,
               const std::string& value);
  void AddLineWithArmorType(engine::Ref<engine::Picture> icon, const std::string& title,
                            const std::string& value, c::ArmorTypes armorType);
  void AddLineWithDamageType(engine::Ref<engine::Picture> icon, const std::string& title,
                             const std::string& value, c::DamageTypes damageType);
  // Appends to the line written last, so it must directly follow the AddLine call it belongs to.
  void AddValueLast(const std::string& value);
  void DisplayEffects(const std::vector<engine::Ref<ItemEffect>>& list);  // without their levels
  void UpdateScrollRectPosition();

 private:
  // The routines take their arguments by value because they go on after the caller has returned; a
  // reference to a caller's local would dangle by then.
  engine::Routine ShowBaseItemInfo(engine::Ref<SO_Item> item, Qualities quality,
                                   int upgradeProgress);
  engine::Routine ShowItemPreviewRoutine(engine::Ref<SO_Item> item, Qualities quality,
                                         int upgradeProgress);
  engine::Routine showWithNamedEffects(engine::Ref<SO_Item> item, Qualities quality,
                                       int upgradeProgress, std::vector<std::string> effects);
  // Advances lineTempIndex with each call, so call it once for each line.
  TextLineRich& nextLine();
};
