#pragma once
class Note;
class TowerMod;
