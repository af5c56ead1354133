/*
 * Declares these types so that headers can name them without their definitions.
 */
#pragma once
class SFXController;
enum class CharacterClasses : int;
enum class Locations : int;
