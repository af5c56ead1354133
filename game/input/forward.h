#pragma once
class KeyBinding;
class PlayerController;
class PlayerInputManager;
class PopupTextManager;
struct IDTrigger;
struct InputData;
struct InputDataTriggers;
