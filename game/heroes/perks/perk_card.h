#pragma once

#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"
#include "game/heroes/forward.h"

class CustomCardData;
class PassiveSkillsUI_Data;

// Specks of light that rise across a UI rectangle, even during a pause.
class CardMotes : public engine::Component {
 public:
  engine::Ref<engine::Picture> picture;
  engine::Colour colour;
  int count = 12;
  float size = 14, rise = 70, lifetime = 2;

  void enabled() override;
  void frame() override;
};

// A perk that a player can choose or view.
class PassiveSkillCard : public engine::Component {
 public:
  // Set in the template
  engine::Ref<engine::Label> text_title, text_descrLvls, text_curLvl, text_penalty;
  bool isPreviewCard = false;  // never marks a perk as new
  engine::Ref<engine::ScrollView> scrollView_description;
  engine::Ref<engine::Image> glowFrame;
  engine::Ref<CardMotes> particles_main, particles_secondary, particles_sparks;
  engine::Ref<engine::Image> img_iconBackground, img_icon, img_cardUI;
  engine::Ref<engine::Button> btn_activateSkill, btn_prevDescr, btn_nextDescr;
  engine::Ref<engine::Picture> sprt_activateSkill_selected, sprt_activateSkill_notSelected;
  engine::LocalText selectedCaption, otherCaption;  // empty: the button's text is fixed
  engine::LocalText levelCaption;  // for viewing another level; {0}: the hero's level
  engine::Ref<engine::RectTransform> shiningTransform;
  engine::Vec2 shiningPosStart, shiningPosFinish;
  engine::Ref<engine::SceneObject> obj_synergyPreview;
  engine::Ref<engine::Image> img_synergyPreview_1, img_synergyPreview_2;
  float _defIconPosY = 53;

  // Returns "I" to "V" for 1 to 5, "X" for -1, and otherwise an empty text.
  static std::string GetRomanNumerals(int value);
  engine::Ref<engine::Button> GetActivateButton() const { return btn_activateSkill; }

  // index: position on the choice screen; -1: only for viewing.
  void Initialize(engine::Ref<Perk> skill, int index, engine::Ref<PassiveSkillsUI_Data> data,
                  bool showArrows);
  void Initialize(engine::Ref<CustomCardData> skill, int index,
                  engine::Ref<PassiveSkillsUI_Data> data, int lvl);
  void ShineEffect(float delay);
  void ChangeSelect(bool selected, bool ignorePrevSelected);
  void ChangeDescription(bool next);
  void ChangeDescription(int lvl, bool ignoreSpecialText);
  void Scroll(float value);

  // Called by its buttons
  void OnSelect();
  void OnFocus();
  void ShowPreviousLevel() { ChangeDescription(false); }
  void ShowNextLevel() { ChangeDescription(true); }
  void ActivateThisSkill();

 private:
  void describe(const std::string& text);
  void showPage(const engine::Ref<engine::SceneObject>& model, const std::string& text);
  void showPenalty(const PassiveSkill& skill);
  void showRank(const PassiveSkill& skill);
  void showEffects(bool sparks, bool particles, bool glow);
  void showSynergy(bool selected);
  void showArrows(bool on);
  void drawCaption();
  void stopAnimations();

  int _index = -1, _tempLvl = 0;
  engine::Ref<Perk> _tempPerk;                      // empty: a custom card
  engine::Tween _tween, _tween2, _tween3, _tween4;  // card, icon, title, floating icon
  bool _showArrows = false, _selected = false;
  engine::Ref<PassiveSkillsUI_Data> _data;
  engine::Ref<engine::SceneObject> page_;  // for a custom card
};
