/*
 * Fills a perk card and animates it. One Initialize takes a perk or bonus, the other a custom
 * card, and both delegate to the small show functions; ChangeSelect then enlarges or dims the card
 * and brings up arrows, caption and synergy panel. The state that ties these together is
 * _tempPerk, which is empty for a custom card, and _tempLvl, the level on view, which may differ
 * from the perk's own lvl(). Initialize has to run first, as the handlers work on what it stored.
 * Clicks are passed with _index to the choice screen.
 */
#include "game/heroes/perks/perk_card.h"

#include <cmath>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/sfx.h"
#include "game/heroes/perks/custom_card.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/ui/kit/display.h"

COMPONENT(CardMotes, picture, colour, count, size, rise, lifetime)

COMPONENT(PassiveSkillCard, text_title, text_descrLvls, text_curLvl, text_penalty, isPreviewCard,
          scrollView_description, glowFrame, particles_main, particles_secondary, particles_sparks,
          img_iconBackground, img_icon, img_cardUI, btn_activateSkill, btn_prevDescr, btn_nextDescr,
          sprt_activateSkill_selected, sprt_activateSkill_notSelected, selectedCaption,
          otherCaption, levelCaption, shiningTransform, shiningPosStart, shiningPosFinish,
          obj_synergyPreview, img_synergyPreview_1, img_synergyPreview_2, _defIconPosY, OnSelect,
          OnFocus, ShowPreviousLevel, ShowNextLevel, ActivateThisSkill)

using engine::Colour;
using engine::Ease;
using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
namespace tween = engine::tween;

namespace {

// Readable on a dark background. Less striking for higher levels.
Colour penaltyColour(int lvl) {
  return lvl == 0 ? Colour{1, 0.5f, 0.42f, 1} : Colour{0.95f, 0.65f, 0.58f, 1};
}

bool isSynergy(const PassiveSkill& skill) {
  return skill.perkType == PassiveSkill::PerkTypes::Synergy;
}

// Levels count from 0 but numerals from 1, so level 0 gives "I" and level 4 gives "V". Synergies
// carry no numeral.
std::string numeralOf(const PassiveSkill& skill, int lvl) {
  return isSynergy(skill) ? "" : PassiveSkillCard::GetRomanNumerals(lvl + 1);
}

// Returns an empty reference unless the perk is for a single class.
Ref<engine::Picture> classFrame(const PerkRequirements& needs, const PassiveSkillsUI_Data& data) {
  // With an empty result, showRank keeps the picture that it chose by rank.
  if (needs.universalClass || needs.characterClasses.size() != 1) return {};
  // The class value is used as an index, so this order must follow the numbering of the classes: 0
  // takes the warrior's picture, 5 the necromancer's.
  const Ref<engine::Picture> frames[] = {
      data.spriteCard_class_Warrior,   data.spriteCard_class_Archer,
      data.spriteCard_class_Wizard,    data.spriteCard_class_Hunter,
      data.spriteCard_class_Berserker, data.spriteCard_class_Necromancer};
  const auto index = std::size_t(needs.characterClasses[0]);
  // A class added without a picture here falls outside the table and gives an empty reference
  // instead of a read past its end.
  return index < std::size(frames) ? frames[index] : nullptr;
}

// Starts from scale 1 each time, so a change that was cut short leaves no odd size behind. The
// tween is returned for callers that need to stop it later.
engine::Tween resize(const Ref<SceneObject>& object, float to, float seconds = 0.2f) {
  object->localScale(1);
  return tween::scale(object, {to, to}, seconds);
}

// Returns a number from 0 to 1, without using up random numbers of the game.
float noise(double seed) {
  const double noise = std::sin(seed * 12.9898) * 43758.5453;
  // Subtracting the floor, rather than truncating, keeps negative values in range: -2.3 becomes
  // 0.7.
  return float(noise - std::floor(noise));
}

}  // namespace

// --- Motes ---

void CardMotes::enabled() {
  // Tops the children up to count, so enabling the component again adds no second set. Motes stay
  // in existence and are reused for one life after another.
  while (object().childCount() < count) {
    const auto mote = engine::createObject("mote", &object());
    mote->add<RectTransform>().size = {size, size};
    engine::Image& image = mote->add<engine::Image>();
    image.picture = picture;
    // Without this, the motes would catch clicks meant for what lies beneath them.
    image.catchesPointer = false;
    // Invisible until frame() has given the mote a place and a brightness.
    image.colour = colour.withAlpha(0);
  }
}

void CardMotes::frame() {
  const Vec2 room = get<RectTransform>()->realSize();
  for (int i = 0; i < object().childCount(); ++i) {
    // The whole part says which life the mote is in, and the fraction is its age. The offset by i
    // spreads the births evenly: of 12 motes, number 3 is a quarter of a life ahead of number 0.
    // With a lifetime of 2, mote 0 is halfway through its third life after 5 seconds.
    const double lives = engine::time::unscaledNow() / lifetime + double(i) / count;
    // Constant during one life, so the mote keeps its starting point while it rises, and different
    // in the next. The factor 31 keeps lives apart while there are at most 31 motes. Adding size
    // makes sets with other sizes scatter differently.
    const double seed = std::floor(lives) * 31 + i + size;
    const auto age = float(lives - std::floor(lives));
    const auto mote = object().child(i);
    // The starting point lies anywhere in the rectangle, and age then lifts it by up to rise, so a
    // mote may leave through the top. The second seed is shifted by 0.5 to make the height
    // independent of the horizontal place.
    mote->get<RectTransform>()->anchored = {(noise(seed) - 0.5f) * room.x,
                                            (noise(seed + 0.5) - 0.5f) * room.y + age * rise};
    // 4 * age * (1 - age) is 0 at birth and death and 1 in the middle; at age 0.25 it is 0.75. The
    // jump to a new place therefore goes unseen. Since colour is read here in every frame,
    // showRank can recolour running motes.
    mote->get<engine::Image>()->colour = colour.withAlpha(colour.a * 4 * age * (1 - age));
  }
}

// --- What the card shows ---

std::string PassiveSkillCard::GetRomanNumerals(int value) {
  // The table is shifted by one, so that -1 reads entry 0 ("X"), 0 the empty text, and 5 the last
  // entry. The range check below must change together with it.
  constexpr const char* numerals[] = {"X", "", "I", "II", "III", "IV", "V"};
  return value >= -1 && value <= 5 ? numerals[value + 1] : "";
}

// Fills the card from a perk. Anything that is not a PassiveSkill is drawn as a bonus, without
// level, penalty or arrows. _selected is left alone, so a caller that reuses a card needs
// ChangeSelect with ignorePrevSelected to redraw its selected look.
void PassiveSkillCard::Initialize(Ref<Perk> perk, int index, Ref<PassiveSkillsUI_Data> data,
                                  bool arrows) {
  _tempPerk = perk;
  _index = index;
  _showArrows = arrows;
  _data = data;
  const auto skill = engine::as<PassiveSkill>(perk);
  // Viewing begins at the perk's own level.
  if (skill) _tempLvl = skill->lvl();
  text_title->text(engine::texts::upper(perk->GetTitle()));
  // Removes the page of a custom card that was shown here before, and brings icon and description
  // back.
  showPage({}, {});
  describe(
      skill ? skill->GetDescription(_tempLvl, arrows, isPreviewCard || !PassiveSkillsUI::Instance)
            : perk->GetDescription(arrows));
  text_descrLvls->colour = grey(0.95f);
  img_icon->picture = perk->icon;
  // Undoes the offset of a custom card and the height at which a floating icon was stopped.
  img_icon->object().localPosition({0, _defIconPosY});
  // Arrows wait until ChangeSelect selects the card.
  showArrows(false);
  obj_synergyPreview->setActive(false);
  if (skill) {
    showPenalty(*skill);
    // Ranks and class frames exist for skills only; what follows is the look of a bonus.
    return showRank(*skill);
  }
  text_penalty->object().parent()->setActive(false);
  text_curLvl->text("");
  img_cardUI->picture = data->spriteCard_bonus;
  particles_main->colour = particles_secondary->colour = data->particleColor_bonus;
  showEffects(false, true, false);
}

// Fills the card from hand-made content. With _tempPerk empty, level switching, arrows and the
// synergy preview do nothing, which is also why data need not be stored in _data.
void PassiveSkillCard::Initialize(Ref<CustomCardData> card, int index,
                                  Ref<PassiveSkillsUI_Data> data, int lvl) {
  _tempPerk = {};
  _index = index;
  text_title->text(engine::texts::upper(card->customTitle.text()));
  describe(card->customDescription.text());
  // Must follow describe(), because the page takes its text from the label, where the slot count
  // has already been filled in.
  showPage(card->customPage, text_descrLvls->text());
  img_icon->picture = card->customIcon;
  // A y of 0 in the offset, or an x of 0 in the size, means that the icon stays as it is.
  if (card->customOffset.y != 0) img_icon->object().localPosition(card->customOffset);
  if (card->customSize.x != 0) img_icon->get<RectTransform>()->size = card->customSize;
  showArrows(false);
  img_iconBackground->colour = card->customBgColor;
  text_penalty->text("");
  // Here lvl goes to the numerals unshifted: 1 shows "I", 0 shows nothing and -1 shows "X".
  text_curLvl->text(GetRomanNumerals(lvl));
  img_cardUI->picture = card->customCardBG ? card->customCardBG : data->spriteCard_common;
  text_penalty->object().parent()->setActive(false);
  showEffects(card->showCardEffects, card->showCardEffects, card->showFrameEffect);
  obj_synergyPreview->setActive(false);
}

void PassiveSkillCard::describe(const std::string& text) {
  const auto screen = PassiveSkillsUI::Instance;
  // The number of free slots is known only to the choice screen. Without that screen the text is
  // shown as it came.
  text_descrLvls->text(
      screen ? replaceAll(text, "{[SLOTS]}", std::to_string(screen->GetAvailableSlotsCount()))
             : text);
  // Every new text returns the view to 1, the upper limit in Scroll(), so that it doesn't inherit
  // the position of the last one.
  scrollView_description->value({0, 1});
}

void PassiveSkillCard::showPage(const Ref<SceneObject>& model, const std::string& text) {
  // The card owns at most one page, so the old one goes before a new one is spawned.
  if (page_) engine::destroy(page_);
  page_ = model ? engine::spawn(model, &object()) : nullptr;
  // Icon and description give way to a page and return without one.
  img_icon->object().parent()->setActive(!page_);
  display::show(scrollView_description, !page_);
  // The page's template must have a child named "description" with a label on it.
  if (page_) page_->child("description")->get<engine::Label>()->text(text);
}

void PassiveSkillCard::showPenalty(const PassiveSkill& skill) {
  const bool hasOne = !skill.penaltyValue.effects.empty();
  text_penalty->object().parent()->setActive(hasOne);
  RectTransform& view = *scrollView_description->get<RectTransform>();
  // A penalty needs room below the description, so the text area loses 39 units of height (-6 to
  // -45) and moves up by 19 (-3 to 16).
  view.anchored.y = hasOne ? 16 : -3;
  view.size.y = hasOne ? -45 : -6;
  if (!hasOne) return;
  text_penalty->text(skill.GetPenaltyDescription());
  text_penalty->colour = penaltyColour(skill.lvl());
}

// Chooses picture, colours and effects by level, where synergies outrank levels. Levels 0 and 1
// look common, 2 and above rare, and from 3 the card also glows. It reads _data, which must be set
// before.
void PassiveSkillCard::showRank(const PassiveSkill& skill) {
  const PassiveSkillsUI_Data& data = *_data;
  const auto glow = [&](float scale, Colour main, Colour secondary) {
    glowFrame->object().localScale(scale);
    glowFrame->colour = particles_main->colour = main;
    particles_secondary->colour = secondary;
  };
  const int lvl = skill.lvl();
  const bool synergy = isSynergy(skill), glows = synergy || lvl >= 3;
  text_curLvl->text(numeralOf(skill, lvl));
  img_cardUI->picture = synergy    ? data.spriteCard_synergy
                        : lvl >= 2 ? data.spriteCard_rare
                                   : data.spriteCard_common;
  // Levels count from 0, so level 3 takes the colours named lvl4. Below that the old colours
  // remain, unseen, because showEffects hides the glow and its particles.
  if (synergy)
    glow(1.5f, data.particleColor_synergy_main, data.particleColor_synergy_secondary);
  else if (lvl == 3)
    glow(1.5f, data.particleColor_lvl4_main, data.particleColor_lvl4_secondary);
  else if (lvl > 3)
    glow(1.4f, data.particleColor_lvl5_main, data.particleColor_lvl5_secondary);
  // Level 2 gets sparks only; level 3 and synergies get everything.
  showEffects(synergy || lvl >= 2, glows, glows);
  // Comes last because the frame of a class replaces the picture chosen by rank.
  if (const auto frame = classFrame(skill.perkRequirements, data)) img_cardUI->picture = frame;
}

void PassiveSkillCard::showEffects(bool sparks, bool particles, bool glow) {
  display::show(particles_sparks, sparks);
  display::show(particles_main, particles);
  display::show(particles_secondary, particles);
  display::show(glowFrame, glow);
  // The pulse runs endlessly and may stop at any brightness, so it is killed and the alpha
  // restored before a new one starts or the frame stays hidden.
  tween::kill(glowFrame);
  glowFrame->colour.a = 1;
  if (glow) tween::fade(glowFrame, 0.6f, 1.1f).ease(Ease::InOutSine).loops(-1, true);
}

void PassiveSkillCard::ShineEffect(float delay) {
  if (!shiningTransform) return;
  tween::kill(shiningTransform);
  // Set before the delay starts, so the shine waits at its starting point and doesn't linger where
  // the last run ended.
  shiningTransform->anchored = shiningPosStart;
  tween::anchored(shiningTransform, shiningPosFinish, 0.55f).delay(delay).ease(Ease::OutCirc);
}

// --- Selection ---

void PassiveSkillCard::stopAnimations() {
  // Covers only the four stored tweens. Colour changes, the glow and the text's punch run on.
  for (engine::Tween* running : {&_tween, &_tween2, &_tween3, &_tween4}) running->kill();
}

// Does nothing if the state is unchanged, unless ignorePrevSelected forces a redraw.
void PassiveSkillCard::ChangeSelect(bool selected, bool ignorePrevSelected) {
  if (selected == _selected && !ignorePrevSelected) return;
  stopAnimations();
  const float much = selected ? 1.1f : 0.9f, little = selected ? 1.05f : 0.95f;
  const Ref<SceneObject> icon = &img_icon->object();
  tween::colour(img_cardUI, grey(selected ? 1 : 0.7f), 0.2f);
  // The punch from ChangeDescription isn't among the stored tweens and would compete with the new
  // scale.
  tween::kill(&text_descrLvls->object());
  resize(&text_descrLvls->object(), little);
  resize(&text_curLvl->object(), much);
  tween::colour(img_icon, grey(selected ? 1 : 0.5f), 0.2f);
  _tween = resize(&object(), much, 0.3f);
  _tween2 = resize(icon, much);
  _tween3 = resize(text_title->object().parent(), little);

  const float x = icon->localPosition().x;
  // A stopped float leaves the icon anywhere up to 10 units too high. Its x is kept, as a custom
  // card may have shifted it.
  icon->localPosition({x, _defIconPosY});
  if (selected && PassiveSkillsUI::Instance && PassiveSkillsUI::Instance->useIconAnimations)
    _tween4 =
        tween::moveLocal(icon, {x, _defIconPosY + 10}, 0.65f).ease(Ease::InOutSine).loops(-1, true);
  showSynergy(selected);
  // Bonuses and custom cards fail the cast and so never get arrows.
  showArrows(selected && engine::as<PassiveSkill>(_tempPerk));
  btn_activateSkill->get<engine::Image>()->picture = btn_activateSkill->normalPicture =
      selected ? sprt_activateSkill_selected : sprt_activateSkill_notSelected;
  // Has to be set before drawCaption(), which picks the caption by it.
  _selected = selected;
  drawCaption();
}

// While another level is shown, the button says which level the hero would get.
void PassiveSkillCard::drawCaption() {
  const engine::LocalText& caption = _selected ? selectedCaption : otherCaption;
  if (caption.term.empty()) return;
  const auto label =
      btn_activateSkill->object().getInChildren<engine::Label>(SceneObject::Inactive::Include);
  const auto skill = engine::as<PassiveSkill>(_tempPerk);
  // If the card's perk has level 1 and the player looks at level 3, the button names level 2,
  // counted from 1. Synergies have no levels to name.
  const bool looksElsewhere = _selected && skill && _tempLvl != skill->lvl() && !isSynergy(*skill);
  label->term = looksElsewhere ? engine::LocalText() : caption;
  label->text(looksElsewhere ? engine::texts::format(levelCaption.text(), {skill->lvl() + 1})
                             : caption.text());
}

void PassiveSkillCard::showSynergy(bool selected) {
  const auto skill = engine::as<PassiveSkill>(_tempPerk);
  obj_synergyPreview->setActive(selected && skill && isSynergy(*skill));
  // An active panel also proves that skill is set, which the code below relies on.
  if (!obj_synergyPreview->isActive()) return;
  const auto panel = obj_synergyPreview->get<RectTransform>();
  panel->anchored.y = -50;
  tween::anchored(panel, {panel->anchored.x, 5}, 0.35f).ease(Ease::OutSine);
  const auto& sources = skill->perkRequirements.requiredSkills;
  std::size_t i = 0;
  for (const auto& image : {img_synergyPreview_1, img_synergyPreview_2}) {
    // Two sources fit. If the synergy lists fewer, the remaining image loses its picture, so none
    // is left from another perk.
    image->picture = i < sources.size() && sources[i] ? sources[i]->icon : nullptr;
    image->object().localScale(1);
    tween::punchScale(&image->object(), {0.1f, 0.1f}, 0.3f, 10, 1).delay(0.25f);
    ++i;
  }
}

void PassiveSkillCard::showArrows(bool on) {
  // Uses the level on view, so _tempLvl must be updated before the call. At level 0 there is
  // nothing before, at level 4 nothing after.
  display::show(btn_prevDescr, on && _tempLvl > 0);
  display::show(btn_nextDescr, on && _tempLvl < 4);
}

void PassiveSkillCard::OnSelect() {
  if (_index >= 0 && PassiveSkillsUI::Instance) PassiveSkillsUI::Instance->OnSelectSkill(_index);
}

// Ignores pointers: pressing a button also focuses it, and the click would then take the card at
// once.
void PassiveSkillCard::OnFocus() {
  if (engine::selection::isShown()) OnSelect();
}

void PassiveSkillCard::ActivateThisSkill() {
  if (const auto skill = engine::as<PassiveSkill>(_tempPerk)) {
    // The player may be looking at another level; the card goes back to the one that is really
    // taken.
    ChangeDescription(skill->lvl(), true);
    // ChangeDescription turns the arrows on regardless of selection, so this corrects them.
    showArrows(_selected);
  }
  if (_index < 0) return;
  stopAnimations();
  if (PassiveSkillsUI::Instance)
    PassiveSkillsUI::Instance->ActivateSkill(_index);
  else if (ItemsShopManager::Instance)
    ItemsShopManager::Instance->HidePassiveSkillPreview();
}

// --- Viewing other levels ---

void PassiveSkillCard::ChangeDescription(bool next) {
  const auto skill = engine::as<PassiveSkill>(_tempPerk);
  if (!skill) return;
  // Steps by one and stops at both ends: with a highest level of 4, going on from 4 stays at 4.
  // The text is then left alone, though the sound still plays.
  const int lvl = std::clamp(_tempLvl + (next ? 1 : -1), 0, skill->maxLvl());
  if (lvl != _tempLvl) ChangeDescription(lvl, isPreviewCard);
  if (SFXController::Instance) SFXController::Instance->PlaySFX(_data->sfx_ChangeLvl, 1.f);
}

void PassiveSkillCard::ChangeDescription(int lvl, bool ignoreSpecialText) {
  const auto skill = engine::as<PassiveSkill>(_tempPerk);
  if (!skill) return;
  _tempLvl = lvl;
  const bool isOwn = lvl == skill->lvl();
  // Special text is kept for the perk's own level; it is left out for the others and on preview
  // cards.
  describe(skill->GetDescription(lvl, _showArrows, ignoreSpecialText || isPreviewCard || !isOwn));
  // Dimmed text tells the player that this isn't the level on offer.
  text_descrLvls->colour = grey(isOwn ? 0.95f : 0.6f);
  // Ends the previous punch, so that quick presses don't run two on the same text.
  tween::kill(&text_descrLvls->object(), true);
  tween::punchScale(&text_descrLvls->object(), {0.1f, 0.1f}, 0.15f, 3, 0.3f);
  showArrows(true);
  text_curLvl->text(numeralOf(*skill, lvl));
  text_penalty->colour = penaltyColour(lvl);
  drawCaption();
}

void PassiveSkillCard::Scroll(float value) {
  // One unit of value moves the view by a tenth of its range: from 0.95, a value of 1 stops at 1.
  const float height = scrollView_description->value().y + value * 0.1f;
  scrollView_description->value({0, std::clamp(height, 0.f, 1.f)});
}
