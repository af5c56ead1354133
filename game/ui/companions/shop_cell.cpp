/*
 * Fills one list button with a skill or a creature and passes its selection and clicks on to
 * callbacks. Skills go through the general `Initialize`, which sets the texts, badge, prices and
 * background. Creatures go through `describe`, which hides the prices, and their callers then
 * decide about the badge. `created` has to run before the cell can react to being selected. The
 * list that owns the cell supplies `onClick` and `onSelect`.
 */
#include "game/ui/companions/shop_cell.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pet_skills.h"
#include "game/foundation/colours.h"
#include "game/foundation/nouns.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/display.h"

COMPONENT(ShopCellObject, img_icon, txt_title, txt_description, txt_availableState,
          txt_price_skillPoints, txt_price_gems, obj_availableState, obj_priceSkillPoints,
          obj_priceGems, obj_selected, imgs_bg, colors_normal, colors_isAvailable, Btn_OnClick)

using engine::texts::translate, engine::texts::upper;
using Cell = ShopCellObject;

// Without a Control on the same object the cell still shows its content, but selecting it has no
// effect here.
void Cell::created() {
  const auto control = get<engine::Control>();
  if (!control) return;
  control->onSelected.add(this, &Cell::OnSelect);
  control->onDeselected.add(this, &Cell::OnDeselect);
}

// --- Content ---

void Cell::Initialize(engine::Ref<engine::Picture> icon, const std::string& title,
                      const std::string& description, bool available, bool isCurrent,
                      int priceSkillPoints, int priceGems) {
  img_icon->picture = icon;
  txt_title->text(title);
  txt_description->text(description);
  // If neither flag is set, the label keeps its old text, which stays unseen because the badge is
  // hidden.
  display::show(obj_availableState, available || isCurrent);
  if (isCurrent)
    txt_availableState->text(upper(translate("UI/Words/selected")));
  else if (available)
    txt_availableState->text(translate("UI/Words/Available"));
  UpdatePrice(priceSkillPoints, priceGems);
  // Only `available` picks the background: a current skill that isn't available shows the
  // "selected" badge on normal colours.
  const auto& colours = available ? colors_isAvailable : colors_normal;
  // Both colour lists need at least as many entries as `imgs_bg`, as `at` throws on a missing one.
  for (std::size_t i = 0; i < imgs_bg.size(); ++i) imgs_bg[i]->colour = colours.at(i);
}

void Cell::Initialize(const PetSkill& skill, int lvl, bool isAvailable, bool isCurrent) {
  // Prices are asked for up to level 2. Level 3 passes 0 and 0, so `UpdatePrice` hides both
  // prices.
  const bool isPriced = lvl <= 2;
  Initialize(skill.skillIcon, skill.GetTitle(lvl), skill.GetDescription(lvl), isAvailable,
             isCurrent, isPriced ? skill.GetPricePoints(lvl) : 0,
             isPriced ? skill.GetPriceGems(lvl) : 0);
  // Has to follow `Initialize`, which may just have shown the badge. At level -1 the prices stay
  // and only the badge goes.
  if (lvl < 0) DisableAvailableState();
}

static std::string titleOf(const Creature& creature) {
  return creature.creatureLocalizedName.text() + " (" + nounInside(translate("UI/Words/LvlShort")) +
         " " + std::to_string(creature.lvl) + ")";
}

// Leaves the badge and the background alone, so each caller sets the badge itself afterwards.
void Cell::describe(const Creature& creature, const std::string& title, const std::string& text) {
  img_icon->picture = creature.icon;
  txt_title->text(title);
  txt_description->text(text);
  DisablePrice();
}

void Cell::InitializePet(const Creature& creature, bool isActive) {
  const std::string title = titleOf(creature);
  describe(creature,
           isActive ? title + " - " + upper(translate("UI/Words/selected"))
                    : "<color=white>" + title + "</color>",
           translate(isActive ? "UI/Other/LeaveHimHere" : "UI/Other/TakeWithYou"));
  display::show(obj_availableState, isActive);
}

// Needs a Mob on the creature and a Button on this cell. Undead, mutants and elementals can't be
// sacrificed: their cell stays in the list with a red explanation, but its button is disabled.
void Cell::InitializeSacrifize(const Creature& creature) {
  using enum MobClassess;
  const auto kind = creature.get<Mob>()->mobClass;
  const bool isAlive = kind != undead && kind != mutant && kind != elemental;
  get<engine::Button>()->interactable(isAlive);
  describe(creature, titleOf(creature),
           isAlive ? translate("Secret/UI/SacrificeCreature")
                   : "<color=red>" + translate("Secret/UI/SacrificeMustBeAlive") + "</color>");
  display::show(obj_availableState, isAlive);
}

// --- Prices ---

void Cell::UpdatePrice(int priceSkillPoints, int priceGems) {
  // The two prices are independent: 3 and 0 shows the points and hides the gems, whose label keeps
  // its old number.
  display::show(obj_priceSkillPoints, priceSkillPoints > 0);
  display::show(obj_priceGems, priceGems > 0);
  if (priceSkillPoints > 0) txt_price_skillPoints->text(std::to_string(priceSkillPoints));
  if (priceGems > 0) txt_price_gems->text(std::to_string(priceGems));
}

// Changes colours only. The button stays usable, so a click on something too dear still reaches
// `onClick`.
void Cell::UpdateCanBuy(bool canBuyPoints, bool canBuyGems) {
  constexpr engine::Colour enough = engine::Colour32{255, 235, 4, 255};
  txt_price_skillPoints->colour = canBuyPoints ? enough : tooDear;
  txt_price_gems->colour = canBuyGems ? enough : tooDear;
}

void Cell::DisableAvailableState() { display::show(obj_availableState, false); }

// --- Selecting and clicking ---

void Cell::OnSelect() {
  // The frame depends on the gamepad, but `onSelect` is called for other input too.
  display::show(obj_selected, KeyBinding::menusUseGamepad());
  if (onSelect) onSelect();
}

void Cell::OnDeselect() { display::show(obj_selected, false); }

// Shows the frame whatever the input device and doesn't call `onSelect`. The frame stays until the
// next select or deselect event updates it.
void Cell::ForceSelect() { display::show(obj_selected, true); }

void Cell::Btn_OnClick() {
  if (const auto call = onClick) call();  // copied, as the call may replace `onClick`
}
