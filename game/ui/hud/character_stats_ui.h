#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/heroes/forward.h"
#include "game/ui/forward.h"
#include "game/ui/hud/stats_bar.h"

class Offers;

// A hero's part of the HUD.
class CharacterStatsUI : public engine::Component, public engine::PointerFilter {
 public:
  CharacterStatsUI();
  ~CharacterStatsUI() override;

  // Hero
  engine::Ref<engine::Image> img_classIcon;
  std::vector<engine::Colour> img_classIconBgColors;  // by hero class
  StatsBar HpBar;
  StatsBar MpBar;
  StatsBar XpBar;
  StatsBar SpecialBar;
  StatsBar BleedBar;
  StatsBar PoisonBar;
  StatsBar PertificationBar;
  engine::Ref<engine::Label> txt_hasNewItem;
  engine::Ref<engine::Label> txt_skillPoints;  // unspent ones
  engine::Ref<engine::Label> txt_level;
  engine::Ref<engine::SceneObject> _buffsRoot;
  engine::Colour color_resetHP{0.75f, 0, 0, 1};

  // Using and picking up
  engine::Ref<engine::Button> btn_useObject;
  engine::Ref<engine::Label> txt_useObject;
  engine::Ref<engine::Label> txt_useObjectTip;
  engine::Ref<engine::Image> img_fill_useObjPress;

  // Charging a skill
  engine::Ref<engine::SceneObject> chargeIndicator;
  engine::Ref<engine::Image> chargeFill;
  engine::Ref<engine::Image> chargePreview;
  engine::Ref<engine::Picture> charge_1;
  engine::Ref<engine::Picture> charge_2;
  engine::Ref<engine::Picture> charge_3;

  // Cleared floor
  engine::Ref<engine::Button> btn_healFull;
  engine::Ref<engine::Button> btn_createPortal;
  engine::Ref<engine::Image> img_healFullBtnFill;
  engine::Ref<engine::Image> img_createPortalBtnFill;

  // Screen
  engine::Ref<engine::Image> img_screenOverlay_1;
  engine::Ref<engine::Image> img_screenOverlay_2;
  engine::Ref<engine::Image> img_redScreen;

  engine::Ref<Character> character;
  int playerID = 0;
  engine::RoutineHandle redScreen;  // pulse of the red screen
  float offsetCached = 0;
  int prevChargeSegments = -1;

  // Hero
  void SetCharacter(engine::Ref<Character> hero, int player,
                    engine::Ref<engine::Picture> classIcon);
  void UpdateStats();
  void UpdateActiveButtons();
  void RecalculateBarSizes();
  void SetColorSpecialBar();
  void SetColorSpecialBar(engine::Colour previous, engine::Colour current,
                          engine::Colour indicator);
  void UpdateSpecialBar();
  void DisableXPbar();
  void MoveStatusBars(int offset);
  void ActivateInvNew(bool show);
  engine::Ref<engine::SceneObject> buffsRoot() const { return _buffsRoot; }

  // Offers
  void Btn_UseObject(bool active);
  void Btn_HealMe();
  void Btn_CreatePortal();
  bool accepts(engine::Vec2 screen) const override;

  // Charging a skill
  void UpdateChargeIndicator(float progress, engine::Ref<engine::Picture> skillPreview,
                             int maxChargeSegments);
  bool needMoveChargePosition();
  void UpdateChargePosition();
  void ShakeChargeIndicator(float power, bool shakeIcon);

  // Screen
  void ActivateRedScreen(float lostShare);
  bool colored() const { return bool(redScreen); }
  void ActivateRedScreenAnimation(bool powerMod);
  void SetRedScreenSprite(engine::Ref<engine::Picture> sprite);
  void ShowScreenOverlay(engine::Ref<engine::Picture> overlay_1,
                         engine::Ref<engine::Picture> overlay_2, float inDuration,
                         float outDuration, float alpha_1, float alpha_2);

 private:
  void placeInHalf();
  void showUse(const Offers& offers);
  engine::Routine pulse(float strength, float time);
};
