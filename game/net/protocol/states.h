#pragma once

#include "engine/net/state.h"

namespace net = engine::net;

// States that the owner of a shared object sends to the other games. The numbers in brackets are
// the range and precision of a value; see engine/net/property.h. The order of properties must be
// the same in all games.

// --- Creatures ---

class CreatureAtts : public net::Properties {
 public:
  using Properties::Properties;
  net::Float HP_max{*this, "HP_max", {0, 2048, 0.1f}, {.priority = 2}};
  net::Float HP_cur{*this, "HP_cur", {0, 2048, 0.1f}, {.priority = 3}};
  net::Float ST_max{*this, "ST_max", {0, 2048, 0.1f}};  // stamina or mana
  net::Float ST_cur{*this, "ST_cur", {0, 2048, 0.1f}};
};

class MobStats : public net::Properties {
 public:
  using Properties::Properties;
  net::Int Lvl{*this, "Lvl", {1, 512}};
  net::Float Damage{*this, "Damage", {0, 255, 0.1f}};
  net::Int Upgrade{*this, "Upgrade", {0, 31}};  // affix; 0: none
  net::Colours Color{*this, "Color"};           // never set
  net::Float Size{*this, "Size", {0, 6, 0.1f}};
  net::Bool lockAsTarget{*this, "lockAsTarget"};
  net::Int Experience{*this, "Experience", {0, 0xffff}};
  net::Int Price{*this, "Price", {0, 0xfffff}};  // score for the kill
  net::Bool IsExtra{*this, "IsExtra"};           // not needed to clear the floor
  net::Text Learnt{*this, "Learnt"};             // a companion's skills with their levels
};

// For monsters, and for heroes and bosses, which have the same basics. Animated properties follow
// the owner's animator.
class CreatureState : public net::State {
 public:
  net::Transform CreatureTransform{*this,
                                   "CreatureTransform",
                                   {{-64, 64, 0.05f}, {-64, 64, 0.05f}, {0, 360, 0.1f}},
                                   {.priority = 2, .snap = 1, .returns = true}};
  net::Int Faction{*this, "Faction", {0, 8}};
  net::Float speed{*this, "speed", {0, 6.35f, 0.05f}, {.animated = true}};
  net::Float speedAttack{*this, "speedAttack", {0, 6.35f, 0.05f}, {.animated = true}};
  net::Bool stun{*this, "stun", {.animated = true}};
  net::Bool Move{*this, "Move", {.animated = true}};
  net::Bool Block{*this, "Block", {.animated = true}};
  CreatureAtts Attributes{*this, "Attributes"};
  ::MobStats MobStats{*this, "MobStats"};
  net::Float Move_H{*this, "Move_H", {-1, 2.1f, 0.1f}, {.animated = true, .snap = 10}};
  net::Float Move_F{*this, "Move_F", {-1, 2.1f, 0.1f}, {.animated = true, .snap = 10}};
  net::Int Poison{*this, "Poison", {0, 100}};  // percent of the maximum
  net::Bool AtFight{*this, "AtFight"};         // a person is fighting, maybe without changing sides
  net::Float RelaxIndex{*this, "RelaxIndex", {0, 3, 0.1f}, {.animated = true}};
  net::EntityLink Target{*this, "Target"};  // creature it attacks
};

class CharacterState : public CreatureState {
 public:
  class CharacterStats : public net::Properties {
   public:
    using Properties::Properties;
    net::Int SpdAttack_Lvl{*this, "SpdAttack_Lvl", {1, 32}};
    net::Int StrAttack_Lvl{*this, "StrAttack_Lvl", {1, 32}};
    net::Int SpecAttack_Lvl{*this, "SpecAttack_Lvl", {1, 32}};
    net::Int Stats_Agl{*this, "Stats_Agl", {0, 50}};
    net::Int Stats_End{*this, "Stats_End", {0, 50}};
    net::Int Stats_Int{*this, "Stats_Int", {0, 50}};
    net::Int Stats_Str{*this, "Stats_Str", {0, 50}};
    net::Text SpdAttack{*this, "SpdAttack"};  // asset of the skill, or empty
    net::Text StrAttack{*this, "StrAttack"};
    net::Text SpecAttack{*this, "SpecAttack"};
    net::Int Level{*this, "Level", {0, 512}};
  };

  net::Bool Died{*this, "Died", {.priority = 2}};
  net::Bool bersRotateLoop{*this, "bersRotateLoop", {.animated = true}};
  net::Bool WizSpecial{*this, "WizSpecial", {.animated = true}};
  net::Int GameState{*this, "GameState", {0, 15}};  // the open menu
  // Paths of ring, head, second ring, weapon, body and shield, or empty.
  net::Array<net::Text> EquipmentArray{*this, "EquipmentArray", 6};
  CharacterStats Stats{*this, "Stats"};
  net::Int PlayerID{*this, "PlayerID", {-1, 14}};  // place in the room + 1; 0: not known
  net::Float speedSkills{*this, "speedSkills", {0, 3.1f, 0.1f}, {.animated = true}};
  net::Int ClassIndex{*this, "ClassIndex", {0, 31}, {.animated = true}};
  net::Float f_damageSourceX{
      *this, "f_damageSourceX", {-1, 2, 0.2f}, {.priority = 2, .animated = true}};
  net::Float f_damageSourceY{
      *this, "f_damageSourceY", {-1, 2, 0.2f}, {.priority = 2, .animated = true}};
  net::Bool spec_fishing{*this, "spec_fishing", {.animated = true}};
  net::Bool charge_bowShoot{*this, "charge_bowShoot", {.animated = true}};
  net::Bool charge_wizPower{*this, "charge_wizPower", {.animated = true}};
  net::Bool charge_wizSpd{*this, "charge_wizSpd", {.animated = true}};
  net::Bool charge_meleePower{*this, "charge_meleePower", {.animated = true}};
  net::Bool charge_crossbow{*this, "charge_crossbow", {.animated = true}};
  net::Bool charge_shieldThrow{*this, "charge_shieldThrow", {.animated = true}};
  net::Bool charge_crossbowVolley{*this, "charge_crossbowVolley", {.animated = true}};
  net::Bool Hidden{*this, "Hidden"};  // by a skill that is switched on
  // Bonuses for the whole party in percent, in the order of `partyPerks`.
  net::Array<net::Int> PartyPerks{*this, "PartyPerks", 5, engine::Int2{0, 127}};
  net::Bool CarriesCross{*this, "CarriesCross"};  // Cross of Life, which revives him
  // In thousandths, indexed by `Luck`.
  net::Array<net::Int> PartyLuck{*this, "PartyLuck", 3, engine::Int2{-1000, 1 << 20}};
};

class BossState_Pumpkinhead : public CreatureState {
 public:
  net::Int BossType{*this, "BossType", {-10, 21}, {.animated = true}};
  net::Bool rotate{*this, "rotate", {.animated = true}};
  net::Float angle{*this, "angle", {-180, 331.5f, 0.5f}, {.animated = true}};
  net::Trigger GetDamage{*this, "GetDamage", {.animated = true}};
  net::Int Lvl{*this, "Lvl", {1, 256}};
};

class BossState_Butcher : public CreatureState {
 public:
  net::Float MoveSpeed{*this, "MoveSpeed", net::wholeFloat, {.animated = true}};
  net::Float animSpeed_move{*this, "animSpeed_move", net::wholeFloat, {.animated = true}};
  net::Bool SecondPhase{*this, "SecondPhase", {.animated = true}};
  net::Trigger blade180{*this, "blade180", {.animated = true}};
  net::Trigger blade180_short{*this, "blade180_short", {.animated = true}};
  net::Trigger axeAttack{*this, "axeAttack", {.animated = true}};
  net::Trigger attack360{*this, "attack360", {.animated = true}};
  net::Trigger attackLunge{*this, "attackLunge", {.animated = true}};
  net::Trigger attackKick{*this, "attackKick", {.animated = true}};
  net::Trigger throwKnives{*this, "throwKnives", {.animated = true}};
  net::Trigger BossGetDamage{*this, "BossGetDamage", {.animated = true}};
  net::Trigger attackRun{*this, "attackRun", {.animated = true}};
  net::Trigger attackRunStop{*this, "attackRunStop", {.animated = true}};
  net::Int Lvl{*this, "Lvl", {1, 256}};
};

// --- Players and their run ---

class PlayerInfo : public net::State {
 public:
  net::Int Index{*this, "Index", {0, 4}};  // place in the room
  net::Text Nickname{*this, "Nickname"};
  net::Int ColorIndex{*this, "ColorIndex", {0, 12}};
  net::Int ClassIndex{*this, "ClassIndex", {0, 6}};
  net::Int BaseLvl{*this, "BaseLvl", {1, 1024}};  // level of his fortress
  net::Int CharacterLvl{*this, "CharacterLvl", {1, 512}};
  net::Bool Ready{*this, "Ready"};  // to start, and later for the next floor
  net::Bool IsHost{*this, "IsHost"};
  net::Text PlayerID{*this, "PlayerID"};  // account
  net::Bool PerkSelectDone{*this, "PerkSelectDone"};
};

// No state contains it, but it keeps its number.
class DungeonMap : public net::Properties {
 public:
  using Properties::Properties;
  net::Array<net::Vector> Map{*this,
                              "Map",
                              256,
                              net::Range{-64, 447, 1},
                              net::Range{-64, 447, 1},
                              net::Range{},
                              net::Sending{.priority = 99}};
};

// The walkable cells of a floor.
class DungeMapStringArray : public net::Properties {
 public:
  using Properties::Properties;
  net::Array<net::Text> Map{*this, "Map", 48, net::Sending{.priority = 99}};  // columns of cells
  net::Int MinX{*this, "MinX", {0, 255}, {.priority = 100}};  // start of the cells in the grid
  net::Int MinY{*this, "MinY", {0, 255}, {.priority = 100}};
  net::Int SizeX{*this, "SizeX", {0, 255}, {.priority = 100}};  // size of the whole grid
  net::Int SizeY{*this, "SizeY", {0, 255}, {.priority = 100}};
  net::Vector SpawnPosition{*this, "SpawnPosition", {-64, 256, 0.5f}, {-64, 256, 0.5f},
                            {},    {.priority = 99}};
};

class DungeonSurfaces : public net::Properties {
 public:
  using Properties::Properties;
  // x and y of a cell, and the number of its tile. All 0 if there is none.
  net::Array<net::Vector> SurfacesList{*this,
                                       "SurfacesList",
                                       128,
                                       net::Range{-64, 447, 1},
                                       net::Range{-64, 447, 1},
                                       net::Range{0, 511, 1}};
};

class DungeonState : public net::State {
 public:
  net::Bool DungIsActive{*this, "DungIsActive"};  // the host's floor is loaded
  net::Int FloorDeep{*this, "FloorDeep", {1, 512}};
  net::Trigger NextFloor{*this, "NextFloor", {.priority = 2}};   // never sent
  net::Int NextFloorTimer{*this, "NextFloorTimer", {0, 10}};     // seconds left to vote
  net::Int StartFloorIndex{*this, "StartFloorIndex", {0, 5}};    // chosen in the lobby
  net::Int NextFloorCounter{*this, "NextFloorCounter", {0, 4}};  // never set
  DungeMapStringArray DungeonMap{*this, "DungeonMap"};
  net::Trigger DungeonUpdated{*this, "DungeonUpdated"};  // the map is complete
  net::Trigger ReturnFortress_Complete{*this, "ReturnFortress_Complete"};
  DungeonSurfaces Surfaces{*this, "Surfaces"};
  net::Int PerksTimer{*this, "PerksTimer", {0, 63}};  // seconds left to choose a perk
  // The original start of the floor. When heroes return to it, they arrive elsewhere.
  net::Vector StartPoint{*this, "StartPoint", {-64, 256, 0.5f}, {-64, 256, 0.5f}};
  net::Bool IsResumed{*this, "IsResumed"};    // heroes return to the floor
  net::Bool WasCleared{*this, "WasCleared"};  // before they returned
};

// --- Things ---

class DropState : public net::State {
 public:
  DropState() : State({.bits = 1024, .properties = 32}) {}
  net::Transform DropTransform{*this,
                               "DropTransform",
                               {.x = {-64, 64, 0.1f}, .y = {-64, 64, 0.1f}, .local = true},
                               {.snap = 0.5f}};
  net::Text ItemPath{*this, "ItemPath"};
  net::Int Type{*this, "Type", {0, 12}};
  net::Int Quality{*this, "Quality", {0, 5}};
  net::Array<net::Text> Effects{*this, "Effects", 6};  // in the format of saves; empty: none
  net::Int Count{*this, "Count", {1, 10}};
  net::Bool isPlayerDrop{*this, "isPlayerDrop"};
  net::Bool isRecipe{*this, "isRecipe"};
  net::Bool wasCreatedInFortress{*this, "wasCreatedInFortress"};
  net::Int emptySlots{*this, "emptySlots", {0, 15}};
  net::Int upgradeProgress{*this, "upgradeProgress", {0, 15}};
  net::Int removedEffectsCount{*this, "removedEffectsCount", {0, 31}};
  net::Array<net::Text> Curses{*this, "Curses", 4};
  net::Int ID{*this, "ID", {0, 999999}};
  net::EntityLink PlayerGetDrop{*this, "PlayerGetDrop"};  // the hero who has taken it
  net::Int Coins{*this, "Coins", {0, 16383}};             // value of a pile of gold
};

class ContainerState : public net::State {
 public:
  net::Transform ContainerTransform{*this,
                                    "ContainerTransform",
                                    {{-64, 64, 0.1f}, {-64, 64, 0.1f}, {0, 360, 0.5f}},
                                    {.snap = 10}};
  net::Int HP{*this, "HP", {0, 255}};
  net::Text Kept{*this, "Kept"};  // as in a save; see object_states
};

class UsableObjectState : public net::State {
 public:
  net::Bool CustomBool{*this, "CustomBool"};  // a door needs a key, or a torch is burning
  net::Text Kept{*this, "Kept"};
};

class ArrowState : public net::State {
 public:
  net::Transform ArrowTransform{*this,
                                "ArrowTransform",
                                {{-64, 64, 0.05f}, {-64, 64, 0.05f}, {0, 360, 0.1f}},
                                {.priority = 2, .snap = 0.3f}};
  net::Bool Enabled{*this, "Enabled", {.priority = 3}};
  net::Bool IsStrong{*this, "IsStrong", {.priority = 3}};  // has a trail
  // For projectiles of traps and bosses, whose damage is calculated by the victim's game.
  net::Float Damage{*this, "Damage", {0, 2048, 0.1f}, {.priority = 3}};
  net::EntityLink StuckIn{*this, "StuckIn", {.priority = 3}};    // a creature
  net::EntityLink ThrownBy{*this, "ThrownBy", {.priority = 3}};  // empty: a trap
};

class BloodState : public net::State {
 public:
  net::Int RandomIndex{*this, "RandomIndex", {-1, 62}};  // of the picture
  net::Bool UsePoison{*this, "UsePoison"};
};

// Only the position, and the state as in a save.
class StaticObject : public net::State {
 public:
  StaticObject() : State({.coarsePlace = true}) {}
  net::Text Kept{*this, "Kept"};
};

class CustomObject : public net::Properties {
 public:
  using Properties::Properties;
  net::Bool ObjectEnabled{*this, "ObjectEnabled"};
  net::Vector ObjectPosition{*this, "ObjectPosition", {-64, 128, 0.05f}, {-64, 128, 0.05f}};
  net::Float ObjectRotation{*this, "ObjectRotation", {0, 360, 0.05f}};
  net::Vector ObjectScale{*this, "ObjectScale", {-5, 5, 0.1f}, {-5, 5, 0.1f}};
};

class StaticObjectCustomArray : public net::State {
 public:
  StaticObjectCustomArray() : State({.coarsePlace = true}) {}
  net::Array<CustomObject> ObjectsArray{*this, "ObjectsArray", 8};  // its moving parts
};

// No object has these two states, but they keep their numbers.
class CustomLocationState : public net::State {
 public:
  net::Array<net::Float> ObjectsArray{*this, "ObjectsArray", 8, net::wholeFloat};
};

class ChatState : public net::State {
 public:
  net::Array<net::Text> MessagesList{*this, "MessagesList", 12};
};
