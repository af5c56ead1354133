#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/foundation/constants.h"

// One value of an item: icon, title and number. Types of damage and armour also get a picture,
// their name and a tooltip. Texts are already translated and may have tags; the icon may be empty.
class TextLineRich : public engine::Component {
 public:
  engine::Ref<engine::Image> _icon, _icon_value;
  engine::Ref<engine::Label> _textTitle, _textValue;
  engine::Ref<engine::Picture> spr_phys_slash, spr_phys_pierc, spr_phys_bludge, spr_magic, spr_fire,
      spr_frost, spr_electr, spr_light, spr_dark;
  engine::Ref<engine::Picture> spr_def_light, spr_def_medium, spr_def_heavy, spr_def_magic,
      spr_def_elemental;
  int _valueOffset = 68;  // x of the value if the picture of a type is next to it

  void UpdateData(const std::string& title, const std::string& value,
                  engine::Ref<engine::Picture> icon);
  void UpdateData(const std::string& title, const std::string& value,
                  engine::Ref<engine::Picture> icon, c::DamageTypes damageType);
  void UpdateData(const std::string& title, const std::string& value,
                  engine::Ref<engine::Picture> icon, c::ArmorTypes armorType);
  void AddValue(const std::string& value);

 private:
  void showType(const std::string& tipTerm);
};
