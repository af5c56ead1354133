/*
 * Forward declarations let headers name monster types without including their definitions.
 */
#pragma once
class AIController;
class Mob;
class MobPet;
class RangeTrigger;
enum class MobClassess : int;
