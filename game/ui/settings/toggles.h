#pragma once

// All options that are on or off. Each row has the function that returns the value, its key, the
// default, the value after a reset, and the control's handler. The control is "_" and the first
// name. SettingsManager gets its members from these rows.

// These take effect at once, so their handlers are written by hand.
#define SETTINGS_ACTING_TOGGLES(ROW)                                                               \
  ROW(main_autoTarget, keys::autoTarget, PcPlatformInput::IsActive(), on, Main_OnChangeAutotarget) \
  ROW(main_countFPS, keys::fps, false, off, Main_OnChangeFPSCounter)                               \
  ROW(main_blood, keys::blood, true, on, Main_OnChangeBlood) /* it stays on the ground */          \
  ROW(main_hidePassEffs, keys::hidePassEffs, false, off, Main_OnChangeHidePassEffs)                \
  /* On a split screen, the bag only covers its player's half. */                                  \
  ROW(main_halfInventory, keys::set_halfInventory, false, kept, Main_OnChangeHalfInventory)        \
  ROW(main_vibration, keys::gamepadVibration, true, kept, Inp_Vibration)                           \
  ROW(main_vibration_UI, keys::gamepadVibrationUI, true, kept, Inp_VibrationUI)                    \
  /* The stick on a touch screen appears under the thumb. */                                       \
  ROW(inp_stickFloat, keys::stick, true, on, Inp_StickFloat)                                       \
  ROW(inp_stickRun, keys::stickRun, false, off, Inp_StickRun)                                      \
  /* On a PC, the system's pointer is the default. */                                              \
  ROW(inp_cursorSystem, keys::set_cursorSystem, PcPlatformInput::IsActive(), kept,                 \
      Inp_OnUpdateCursorSystem)                                                                    \
  ROW(vid_fullscreen, keys::set_fullscreen, true, on, Vid_SetFullscreen)                           \
  ROW(vid_vsync, keys::set_vsync, false, off, Vid_VSync)                                           \
  ROW(vid_light, keys::set_light, false, on, Vid_SetLight)                                         \
  ROW(vid_shadows, keys::set_shadows, true, kept, Vid_SetCreaturesShadows)                         \
  ROW(vid_hdr, keys::set_hdr, false, on, Vid_HDR)                                                  \
  ROW(vid_blur, keys::set_blur, true, on, Vid_Blur) /* menus dim what is behind them */            \
  ROW(vid_popups, keys::set_popups, true, on, Vid_Popups)                                          \
  ROW(cam_offset, keys::camSmart, true, on, Cam_FollowDirection) /* shows hero and target */       \
  ROW(cam_shake, keys::camShake, true, on, Cam_Shake)                                              \
  ROW(sound_toggleSound, keys::set_enblSound, true, kept, Sound_EnableSFX)                         \
  ROW(sound_toggleMusic, keys::set_enblMusic, true, kept, Sound_EnableMusic)                       \
  ROW(destr_enableFilters, keys::set_destrFilters, false, off, Destr_EnableFilters)                \
  ROW(destr_filtEquip, keys::set_destrFiltEquip, false, off, Destr_EquipToggle)                    \
  ROW(destr_filtUnused, keys::set_destrFiltUnused, false, off, Destr_UnusedToggle)

// These are only stored, and read where they are needed. `clicks` makes the sound of a click.
#define SETTINGS_PLAIN_TOGGLES(ROW)                                                              \
  ROW(main_autoGetDrop, keys::autoloot, true, on, Main_OnChangeAutoloot, clicks)                 \
  ROW(main_autoEquip, keys::autoEquip, false, off, Main_OnChangeAutoEquip, clicks)               \
  ROW(main_destrWithoutWarn, keys::destrWithoutWarning, false, kept,                             \
      Main_OnChangeDestroyWithoutWarning, clicks)                                                \
  ROW(main_targetSelection, keys::cursorSelection, false, off, Main_OnChangeCursorSelection,     \
      clicks)                                                                                    \
  ROW(main_autoSave, keys::Autosave, false, on, Main_OnChangeAutoSave, clicks)                   \
  ROW(inp_forcedLockOn, keys::inp_forcedLockOn, true, kept, Inp_ForcedLockOnGamepad, clicks)     \
  ROW(inp_altStickMod, keys::inp_altStickMod, true, kept, Inp_AltStickMod, clicks)               \
  ROW(inp_viewWithStick, keys::inp_viewWithStick, true, kept, Inp_GamepadViewWithStick, clicks)  \
  ROW(inp_gamepadManualSprint, keys::inp_gamepadManualSprint, true, kept, Inp_GamepadAutoSprint, \
      clicks)                                                                                    \
  ROW(inp_autoSwitchGamepad, keys::inp_autoSwitch, false, kept, Inp_ToggleAutoSwitchGamepad,     \
      silent)                                                                                    \
  ROW(vid_efPoisn, keys::set_efPoisn, true, on, Vid_EfPois, clicks)                              \
  ROW(vid_efDmg, keys::set_efDmg, true, on, Vid_EfDmg, clicks)                                   \
  ROW(vid_otherEffects, keys::set_otherEffs, true, on, Vid_OtherEffects, clicks)                 \
  ROW(vid_showLegs, keys::set_showLegs, false, kept, Vid_ShowLegs, silent)                       \
  ROW(vid_pixelPerfect, keys::set_pixelPerfect, false, kept, Vid_PixelPerfect, silent)           \
  ROW(vid_destrContainer, keys::set_destrContainer, true, on, Vid_DestrContainer, silent)        \
  ROW(vid_deadBodies, keys::set_deadBodies, true, on, Vid_DeadBodies, silent)                    \
  ROW(cam_offset_sprint, keys::camSmartSprint, true, on, Cam_FollowDirectionSprint, silent)      \
  ROW(destr_filtEquipIfBad, keys::destr_filtEquipIfBad, true, on, Destr_EquipIfBad, silent)      \
  ROW(destr_filtEquipIfNotDuplicate, keys::destr_filtEquipIfNotDuplicate, false, kept,           \
      Destr_EquipIfNotDuplicate, silent)                                                         \
  ROW(destr_equipRings, keys::destr_equipRings, false, kept, Destr_FiltRings, silent)            \
  ROW(destr_unusedArts, keys::destrUnusedArts, false, off, Destr_UnusedArtifacts, silent)        \
  ROW(destr_unusedGems, keys::destrUnusedGems, false, kept, Destr_UnusedGems, silent)            \
  ROW(destr_unusedIngots, keys::destrUnusedIngots, false, kept, Destr_UnusedIngots, silent)

#define SETTINGS_TOGGLES(ROW) SETTINGS_ACTING_TOGGLES(ROW) SETTINGS_PLAIN_TOGGLES(ROW)
