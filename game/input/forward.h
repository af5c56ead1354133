/*
 * Names the two input classes so that headers can use pointers and references to them without
 * including their definitions.
 */
#pragma once
class PlayerController;
class PlayerInputManager;
