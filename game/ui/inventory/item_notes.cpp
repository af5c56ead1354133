// InventoryManager: the description of an item, with explanations that can be folded.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/skills/character_skill.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/item_stats.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/item_effect_container.h"

using engine::coloured;

using engine::as, engine::is, engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Item = Ref<SO_Item>;
using Screen = InventoryManager;

namespace {

// Ties each fold flag to the key it is stored under and to the value used while nothing is stored:
// the first two start closed, the others open. Storing and loading go through this table, so a
// flag without an entry would be neither saved nor restored.
constexpr struct {
  bool Screen::*isOpen;
  const char* key;
  int atFirst;
} sections[] = {{&Screen::showDetails_bastard, "invDet_bast", 0},
                {&Screen::showDetails_cantUseWeapons, "invDet_cantWeapons", 0},
                {&Screen::showDetails_customSkill, "invDet_skill", 1},
                {&Screen::showDetails_craftGems, "invDet_craftGems", 1},
                {&Screen::showDetails_ingots, "invDet_ingots", 1},
                {&Screen::showDetails_artifacts, "invDet_artifacts", 1},
                {&Screen::showDetails_equip, "invDet_equip", 1},
                {&Screen::showDetails_OTHER, "invDet_OTHER", 1}};

// The key is found by comparing member pointers. The flag has to change before RedrawDetails, as
// the texts are built from it.
void toggleFold(Screen& screen, bool Screen::*isOpen) {
  screen.*isOpen = !(screen.*isOpen);
  for (const auto& section : sections)
    if (section.isOpen == isOpen) FileBasedPrefs::SetInt(section.key, screen.*isOpen);
  show::menuSound(screen.SelectItemSound);
  screen.RedrawDetails();
}

std::string link(const std::string& id, const std::string& text) {
  return "<u><link=" + id + ">" + text + "</link></u>";
}

// The label itself collects the text, so the order of the calls is the order of the notes. The gap
// is left out for the first one, which keeps the text from starting with a line break.
void addNote(Screen& screen, const char* gap, const std::string& note) {
  const std::string before = screen.detailsDescription->text();
  screen.detailsDescription->text(before + (before.empty() ? "" : gap) + note);
}

// --- The description ---

bool isUnfolded(const Screen& screen, const Item& item) {
  const auto trash = as<SO_ItemTrash>(item);
  // The order decides: trash with gem effects follows the gem flag even if it is also an ingot or
  // has an Artifact, and ingots are tested before Artifact. Other trash falls through to the last
  // line.
  if (trash && !trash->GemEffects.empty()) return screen.showDetails_craftGems;
  if (trash && isIngot(*trash)) return screen.showDetails_ingots;
  if (trash && trash->Artifact) return screen.showDetails_artifacts;
  return is<SO_ItemEquip>(item) ? screen.showDetails_equip : screen.showDetails_OTHER;
}

// Returns a heading that is a link, followed by the full description if unfolded. It also sets
// canBeMinimized, without which SwitchDescrMinimize does nothing, and may change the colour of the
// label.
std::string foldingDescription(Screen& screen, const Item& item) {
  const std::string id = !item->customMinimizeTag.empty() ? item->customMinimizeTag
                         : is<SO_ItemEquip>(item)         ? "invDescr_equip"
                                                          : "invDescr_OTHER";
  const bool unfolded = isUnfolded(screen, item);
  screen.canBeMinimized = true;
  if (item->descriptionShortLocalized.text().empty())
    return coloured("white", link(id, translate("UI/Words/Description"))) +
           (unfolded ? ": " + item->GetDescription(false) : "");
  std::string brief = item->descriptionShortLocalized.text();
  // Fills the placeholders by position: {0} takes the first entry, {1} the second. Only the copy
  // in brief changes.
  for (std::size_t i = 0; i < item->injectInDescription.size(); ++i)
    brief = replaceAll(brief, "{" + std::to_string(i) + "}", item->injectInDescription[i]);
  const std::string heading = link(id, brief + ".") + " ";
  if (!unfolded) return heading;
  // The label turns light grey for the long text, while the heading keeps the white of its own
  // colour tag.
  screen.detailsDescription->colour = {0.8f, 0.8f, 0.8f, 1};
  return coloured("white", heading + (item->lineBreakAfterShortDescription ? "\n" : "")) +
         item->GetDescription(false);
}

// --- Gear that brings a skill ---

void addWeaponNotice(Screen& screen, const SO_ItemWeapon& weapon) {
  std::string notice = coloured(
      "red", link("invDescr_cantUseWeapons", translate("Items/Descriptions/CantUseWeapon") + ". "));
  // Open details also set showDetails_gamepad, so that the next SwitchDescrMinimize closes the
  // parts instead of opening them.
  if (screen.showDetails_cantUseWeapons) {
    screen.showDetails_gamepad = true;
    notice += coloured("red", translate("Items/Descriptions/CantUseWeapon_details"));
    if (const char* term = statTerm(weapon.defSkillStat))
      notice = replaceAll(notice, "{STATS}", coloured("yellow", "<b>" + translate(term) + "</b>"));
  }
  addNote(screen, "\n", notice);
}

// The placeholder for the type is filled for three skill types. For another type the heading is
// returned as it is.
std::string skillHeading(const SO_ItemEquip& gear) {
  const std::string heading =
      "<u>" + coloured("orange", translate("Items/Descriptions/ReplaceSkill")) + "</u>";
  for (const auto& [type, term] :
       {std::pair{SkillType::SpeedAttack, "Characters/SkillTypes/MainSpd"},
        {SkillType::StrengthSkill, "Characters/SkillTypes/Power"},
        {SkillType::SpecialSkill, "Characters/SkillTypes/Special"}})
    if (type == gear.defSkillType)
      return replaceAll(heading, "{TYPE}", coloured("yellow", nounInside(translate(term))));
  return heading;
}

// Needs gear with a defaultSkill, which drawDescription checks before the call.
void drawSkill(Screen& screen, const Ref<SO_ItemEquip>& gear) {
  if (const auto weapon = as<SO_ItemWeapon>(gear)) {
    // A weapon that replaces the skill only for other classes is passed over if the hero has its
    // weapon type. Other weapons get the notice, and gear that isn't a weapon goes straight on to
    // the skill.
    if (weapon->replaceSkillOnlyOtherClass && weapon->weaponType == screen.character->weaponType)
      return;
    addWeaponNotice(screen, *weapon);
  }
  const bool unfolded = screen.showDetails_customSkill;
  const auto skill = gear->defaultSkill;
  screen.canBeMinimized = true;
  screen.detailsCustomSkillContainer->setActive(true);
  display::show(screen.detailsCustomSkill, unfolded);
  // Only the folded heading names the skill, as detailsCustomSkill is hidden then.
  screen.detailsCustomSkillText->text(
      skillHeading(*gear) +
      (unfolded ? "" : coloured("yellow", " - [" + upper(skill->Title()) + "]")));
  screen.detailsCustomSkillPreview->picture = skill->skillIcon;
  const float light = unfolded ? 0.5f : 1;
  screen.detailsCustomSkillPreview->colour = {light, light, light, 1};
  if (!unfolded) return;
  screen.showDetails_gamepad = true;
  screen.detailsCustomSkill->Initialize(skill);
  screen.detailsCustomSkill->AddTitleText(
      " (" + coloured("yellow", Screen::GetLocalizedStat(gear->defSkillStat)) + ")", true);
}

// --- Other notes ---

std::string bastardNote(Screen& screen, const Ref<SO_ItemWeapon>& weapon) {
  // The note is marked as active only if this weapon is the worn one and no shield is worn with
  // it.
  const bool isTwoHanded = screen.character->Weapon == weapon && !screen.character->Shield;
  std::string note =
      isTwoHanded ? coloured("yellow", "[" + translate("UI/Words/Active") + "]") + " " : "";
  note += coloured("orange",
                   link("invDescr_bastard", translate("Items/Descriptions/weaponBastard") + ". "));
  screen.canBeMinimized = true;
  if (!screen.showDetails_bastard) return note;
  screen.showDetails_gamepad = true;
  return note + coloured("orange", translate("Items/Descriptions/weaponBastard_details"));
}

// Puts the note before the rest of the description.
void addGripNote(Screen& screen, const Ref<SO_ItemWeapon>& weapon) {
  // Takes what the label holds by now and puts it back behind the note, so this must run after the
  // description is set. Only the bastard note can be folded.
  const std::string rest = screen.detailsDescription->text();
  const std::string note = weapon->gripType == WeaponGrip::TwoHanded
                               ? coloured("orange", translate("Items/Descriptions/weaponTwoHanded"))
                               : bastardNote(screen, weapon);
  screen.detailsDescription->text(note + (rest.empty() ? "" : "\n\n") + rest);
}

bool heals(const Buff& effect) {
  using enum BuffTypes;
  return std::ranges::count(std::array{HP_reg, HP_mod, HP_add}, effect.buffType) > 0;
}

}  // namespace

// Needs an item. The label is filled in steps: the first text replaces the old one and the notes
// are added to it, so setting the description has to come first.
void Screen::drawDescription(const Item& item) {
  const bool folds = item->descriptionCanMinimize && !item->descriptionLocalized.text().empty();
  detailsDescription->text(folds ? foldingDescription(*this, item) : item->GetDescription(false));
  CheckCanEquipDesctiption(item);
  if (item->wasCreatedInFortress)
    addNote(*this, "\n\n", coloured("yellow", translate("Items/Descriptions/createdInFortress")));
  if (const auto gear = as<SO_ItemEquip>(item); gear && gear->defaultSkill) drawSkill(*this, gear);
  if (const auto weapon = as<SO_ItemWeapon>(item);
      weapon && weapon->gripType != WeaponGrip::OneHanded)
    addGripNote(*this, weapon);
  // The effect is tested before heals reads it. The warning needs a healing effect and a hero who
  // either can't regenerate or has antiRegen above 0.
  if (const auto usable = as<SO_ItemUsable>(item);
      usable && usable->effect && heals(*usable->effect) &&
      (!character->canRegen || character->antiRegen > 0))
    addNote(*this, "\n", coloured("red", translate("Quests/Messages/CantRegen")));
}

// Warns about rings while the stored value for the jeweler is 0, which is also the result without
// an entry. It only writes text and does not itself keep the ring from being worn.
void Screen::CheckCanEquipDesctiption(const Item& item) {
  if (!is<SO_ItemRing>(item) || FileBasedPrefs::GetInt(keys::bld_jeweler, 0) != 0) return;
  addNote(*this, "\n",
          coloured("red", upper(translate("UI/Warning/CantEquip")) + ":\n" +
                              replaceAll(translate("UI/Other/RequiresBuildingSimple"),
                                         "{[BUILDING]}", translate("Fortress/Buildings/Jeweler"))));
}

// --- Folding ---

void Screen::loadFolds() {
  // Only a stored 1 opens a part; another number counts as closed.
  for (const auto& [isOpen, key, atFirst] : sections)
    this->*isOpen = FileBasedPrefs::GetInt(key, atFirst) == 1;
}

// The eight switches differ only in the flag they hand to toggleFold.
void Screen::Switch_ShowDetails_Bastard() { toggleFold(*this, &Screen::showDetails_bastard); }
void Screen::Switch_ShowDetails_CantUseWeapons() {
  toggleFold(*this, &Screen::showDetails_cantUseWeapons);
}
void Screen::Switch_ShowDetails_CustomSkill() {
  toggleFold(*this, &Screen::showDetails_customSkill);
}
void Screen::Switch_ShowDetails_CraftGems() { toggleFold(*this, &Screen::showDetails_craftGems); }
void Screen::Switch_ShowDetails_Ingots() { toggleFold(*this, &Screen::showDetails_ingots); }
void Screen::Switch_ShowDetails_Artifacts() { toggleFold(*this, &Screen::showDetails_artifacts); }
void Screen::Switch_ShowDetails_Equip() { toggleFold(*this, &Screen::showDetails_equip); }
void Screen::Switch_ShowDetails_OTHER() { toggleFold(*this, &Screen::showDetails_OTHER); }

// Opens or closes all parts together, whatever their single states were.
void Screen::SwitchDescrMinimize() {
  if (!canBeMinimized) return;
  showDetails_gamepad = !showDetails_gamepad;
  // The new value is stored under each key and then read back by loadFolds, so flags and stored
  // values agree. If showDetails_gamepad goes from true to false, each key gets 0 and every part
  // closes.
  for (const auto& section : sections) FileBasedPrefs::SetInt(section.key, showDetails_gamepad);
  loadFolds();
  show::menuSound(SelectItemSound);
  RedrawDetails();
}
