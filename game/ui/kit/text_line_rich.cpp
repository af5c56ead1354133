/*
 * Fills a line of title, value and icons, with an optional damage or armour type that adds a
 * coloured name, a second icon and a tip. The typed versions of UpdateData look up the type, let
 * the plain version write the line, and then call showType. This order matters because the plain
 * version first clears all signs of a type, which also lets one line be reused for different
 * content. AddValue extends the value afterwards.
 */
#include "game/ui/kit/text_line_rich.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/foundation/nouns.h"
#include "game/ui/kit/tooltip.h"

COMPONENT(TextLineRich, _icon, _icon_value, _textTitle, _textValue, spr_phys_slash, spr_phys_pierc,
          spr_phys_bludge, spr_magic, spr_fire, spr_frost, spr_electr, spr_light, spr_dark,
          spr_def_light, spr_def_medium, spr_def_heavy, spr_def_magic, spr_def_elemental,
          _valueOffset)

using engine::Picture;
using engine::Ref;
using Line = TextLineRich;

namespace {

// Where the value stands without a type icon; showType moves it to _valueOffset instead.
constexpr float plainValueX = 92;

// The picture is a pointer to a member, so one table serves all lines while each line uses its own
// sprites. term is filled only for armour, as damage terms are built from the type's name.
struct Look {
  Ref<Picture> Line::*picture;
  std::string_view colour = "", term = "";
};
const std::map<c::DamageTypes, Look> damageLooks{
    {c::DamageTypes::Phys_slash, {&Line::spr_phys_slash}},
    {c::DamageTypes::Phys_pierc, {&Line::spr_phys_pierc}},
    {c::DamageTypes::Phys_bludge, {&Line::spr_phys_bludge}},
    {c::DamageTypes::Magic, {&Line::spr_magic, "#9B34FF"}},
    {c::DamageTypes::Light, {&Line::spr_light, "#FFFF8D"}},
    {c::DamageTypes::Dark, {&Line::spr_dark, "#28C878"}},
    {c::DamageTypes::Fire, {&Line::spr_fire, "red"}},
    {c::DamageTypes::Ice, {&Line::spr_frost, "#B4FFFF"}},
    {c::DamageTypes::Electricity, {&Line::spr_electr, "#349AFF"}}};
const std::map<c::ArmorTypes, Look> armourLooks{
    {c::ArmorTypes::Light, {&Line::spr_def_light, "", "Items/ArmorTypes/PhysLight_short"}},
    {c::ArmorTypes::Medium, {&Line::spr_def_medium, "", "Items/ArmorTypes/PhysMedium_short"}},
    {c::ArmorTypes::Heavy, {&Line::spr_def_heavy, "", "Items/ArmorTypes/PhysHeavy_short"}},
    {c::ArmorTypes::Magic, {&Line::spr_def_magic, "#2F7AFF", "Items/ArmorTypes/Magic_short"}},
    {c::ArmorTypes::Elemental,
     {&Line::spr_def_elemental, "#FFF87F", "Items/ArmorTypes/Elemental_short"}}};

// Does nothing for an unknown type.
template <class Type>
Look putOn(Line& line, const std::map<Type, Look>& looks, Type type) {
  // For an unknown type the result has no picture member, so callers may use only its colour and
  // term. The icon keeps its previous picture.
  const auto found = looks.find(type);
  if (found == looks.end()) return {};
  line._icon_value->picture = line.*found->second.picture;
  return found->second;
}

std::string shortName(std::string_view term) { return nounInside(engine::texts::translate(term)); }

}  // namespace

void TextLineRich::UpdateData(const std::string& title, const std::string& value,
                              Ref<Picture> icon) {
  _icon->object().setActive(bool(icon));
  if (icon) _icon->picture = icon;
  // Undoes what showType did for earlier content: the icon goes, the value moves back and the tip
  // is switched off but not removed.
  _icon_value->object().setActive(false);
  _textValue->object().localPosition({plainValueX, 0});
  _textTitle->text(title + ":");
  _textValue->text(value);
  if (const auto tip = get<TipOnSelect>()) tip->setEnabled(false);
}

void TextLineRich::UpdateData(const std::string& title, const std::string& value, Ref<Picture> icon,
                              c::DamageTypes damageType) {
  if (damageType == c::DamageTypes::_none) return UpdateData(title, value, icon);
  // The name becomes part of two text keys, so renaming an enumerator also means renaming its
  // terms.
  const std::string type = engine::enumName(damageType);
  const std::string name = shortName("Items/DamageTypes/" + type + "_short");
  const Look look = putOn(*this, damageLooks, damageType);
  // A title "Damage" with the short name "fire" becomes "Damage (fire):", with the part in
  // brackets red for Fire. The colon comes from the plain version. Without a short name the
  // brackets are left out.
  UpdateData(title + " " + engine::coloured(look.colour, name.empty() ? "" : "(" + name + ")"),
             value, icon);
  showType("Tips/OnSelect/DamageTypes/" + type);
}

void TextLineRich::UpdateData(const std::string& title, const std::string& value, Ref<Picture> icon,
                              c::ArmorTypes armorType) {
  if (armorType == c::ArmorTypes::None) return UpdateData(title, value, icon);
  const Look look = putOn(*this, armourLooks, armorType);
  // The short name comes from the table's term here, while the tip below uses the enumerator's
  // name, so a new armour type needs both a row and a tip text.
  UpdateData(title + " " + engine::coloured(look.colour, "(" + shortName(look.term) + ")"), value,
             icon);
  showType("Tips/OnSelect/ArmorTypes/" + engine::enumName(armorType));
}

void TextLineRich::AddValue(const std::string& value) {
  // Call it after UpdateData, which replaces the value.
  _textValue->text(_textValue->text() + value);
}

// Must run after the plain UpdateData, which would hide the icon and disable the tip again.
void TextLineRich::showType(const std::string& tipTerm) {
  _icon_value->object().setActive(true);
  _textValue->object().localPosition({float(_valueOffset), 0});
  // Inactive objects are included so that the search also finds an image that is hidden at the
  // moment. It must catch the pointer for the line to notice it.
  object().getInChildren<engine::Image>(engine::SceneObject::Inactive::Include)->catchesPointer =
      true;
  // Reuses the tip from an earlier call, so a line never collects several. It may have been
  // disabled in between, hence setEnabled.
  TipOnSelect& tip = get<TipOnSelect>() ? *get<TipOnSelect>() : object().add<TipOnSelect>();
  tip.setEnabled(true);
  tip.left = tip.useBG = tip.canBeShowedByClick = true;
  tip.textLocalized = {tipTerm};
}
