/*
 * Names three interface classes, enough for pointers and references to them.
 */
#pragma once
class CharacterStatsUI;
class UI_RightTopBar;
class WarningPopup;
