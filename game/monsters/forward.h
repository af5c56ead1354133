#pragma once
class AIController;
class Mob;
class RangeTrigger;
