#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/ui/forward.h"
#include "game/ui/hud/stats_bar.h"

// A hero's part of the HUD.
class CharacterStatsUI : public engine::Component {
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
  engine::Ref<engine::Label> txt_skillPoints;  // that he can still spend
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

  // Caches
  engine::Ref<Character> character;
  int playerID = 0;
  engine::Ref<ItemDrop> tempItem;  // with an object that comes first, it waits until that is gone
  engine::Ref<UsableObject> usableObjectTarget;
  float a_time = 0;                 // the heal button is held, seconds
  float rs_time = 0;                // the portal button
  engine::RoutineHandle redScreen;  // its pulse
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

  // Cleared floor
  void ActivateButton_Heal(bool show);
  void ActivateButton_Portal(bool show);
  bool IsHealActive();
  bool IsPortalActive();
  void Btn_HealMe();
  void Btn_CreatePortal();

  // Using and picking up
  void ActivateUseObjectButton(engine::Ref<UsableObject> uo, const std::string& tip);
  void ActivateGetItem(engine::Ref<ItemDrop> drop, const std::string& tip);
  void Btn_UseObject(bool active);
  void ReleaseUsableObject(engine::Ref<UsableObject> uo);  // and offers what else is in reach
  void ResetUsableObject();
  bool CheckUsableObject(engine::Ref<UsableObject> uo) { return usableObjectTarget == uo; }
  bool CanUseObject();
  bool CanGetItem();
  void LookAround() { looksAround_ = true; }  // what he was offered is gone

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
  void showUseButton(bool on);
  void letBlowsThrough();
  void dimUnlessHeCanTake(const ItemDrop& drop);
  void placeInHalf();
  static bool isHeld(bool pressed, bool offered, float& time,
                     const engine::Ref<engine::Image>& fill);
  void keepUpWithBag();
  void takeItem(engine::Ref<ItemDrop> drop);
  engine::Routine pulse(float strength, float time);

  bool looksAround_ = false;  // for finds, as soon as he can take any
  bool bagWasFull_ = false;
};
