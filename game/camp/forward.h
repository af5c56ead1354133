/*
 * Lets headers name these camp types without including their definitions.
 */
#pragma once
class NPC;
class PetSkill;
class SerializedVariable;
enum class Pets : int;
