#pragma once

#include <string>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"
#include "game/heroes/forward.h"

class CustomCardData;
class PassiveSkillsUI_Data;

// Specks of light that rise over a rectangle of the interface, also while time stands still.
class CardMotes : public engine::Component {
 public:
  engine::Ref<engine::Picture> picture;
  engine::Colour colour;
  int count = 12;
  float size = 14, rise = 70, lifetime = 2;

  void enabled() override;
  void frame() override;
};

// One of the perks that a player can choose from, or one that he looks at.
class PassiveSkillCard : public engine::Component {
 public:
  // Authored
  engine::Ref<engine::Label> text_title, text_descrLvls, text_curLvl, text_penalty;
  bool isPreviewCard = false;  // never calls a perk new
  engine::Ref<engine::ScrollView> scrollView_description;
  engine::Ref<engine::Image> glowFrame;
  engine::Ref<CardMotes> particles_main, particles_secondary, particles_sparks;
  engine::Ref<engine::Image> img_iconBackground, img_icon, img_cardUI;
  engine::Ref<engine::Button> btn_activateSkill, btn_prevDescr, btn_nextDescr;
  engine::Ref<engine::Picture> sprt_activateSkill_selected, sprt_activateSkill_notSelected;
  engine::LocalText selectedCaption, otherCaption;  // of its button; none: always the same
  engine::LocalText
      levelCaption;  // the same while another level is looked at, with {0} for his own
  engine::Ref<engine::RectTransform> shiningTransform;
  engine::Vec2 shiningPosStart, shiningPosFinish;
  engine::Ref<engine::SceneObject> obj_synergyPreview;
  engine::Ref<engine::Image> img_synergyPreview_1, img_synergyPreview_2;
  float _defIconPosY = 53;

  // 1 to 5 are "I" to "V", -1 is "X"; there are no others.
  static std::string GetRomanNumerals(int value);
  engine::Ref<engine::Button> GetActivateButton() const { return btn_activateSkill; }

  // index: its place on the choice screen; -1: it is only looked at.
  void Initialize(engine::Ref<Perk> skill, int index, engine::Ref<PassiveSkillsUI_Data> data,
                  bool showArrows);
  void Initialize(engine::Ref<CustomCardData> skill, int index,
                  engine::Ref<PassiveSkillsUI_Data> data, int lvl);
  void ShineEffect(float delay);
  void ChangeSelect(bool selected, bool ignorePrevSelected);
  void ChangeDescription(bool next);
  void ChangeDescription(int lvl, bool ignoreSpecialText);
  void Scroll(float value);

  // Of its buttons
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
  engine::Ref<Perk> _tempPerk;                      // none: a custom card
  engine::Tween _tween, _tween2, _tween3, _tween4;  // card, icon, title, the icon's bobbing
  bool _showArrows = false, _selected = false;
  engine::Ref<PassiveSkillsUI_Data> _data;
  engine::Ref<engine::SceneObject> page_;  // of a custom card
};
