/*
 * Describes the tower's modifiers, the asset that lists them and the component that shows those of
 * a run. A TowerMod asset holds fixed data, while its progress is a ModState in the store. These
 * states are stored as numbers and compared by order, so their values and sequence must stay as
 * they are. Fights ask the static isActive by type; the tower's window works with the objects and
 * their temp states.
 */
#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/ui/result/unlock_data.h"

// A modifier that makes tower runs harder, but increases the rewards.
class TowerMod : public engine::Asset, public IUnlockData {
 public:
  // The entry names are part of store keys and text terms, so they cannot be renamed freely.
  NESTED_ENUM(ModTypes, _none = 0, DisableInvPause = 1, Darkness = 2, TrapsPower = 3,
              UpgradedMobs = 4, LocationsBig = 5, LocationsGiant = 6, Ambushes = 7, Rush = 8,
              AnyMobs = 9, RareCamp = 10, MobsShadows = 11, MobsMany = 12, HeroesCaptains = 13,
              HeroesTwo = 14, PoisonAttacks = 15, RareAltars = 16, MobsLvlsUp = 17,
              MobsOnStairs = 18, ContainersExplosion = 19, NoLifeSpheres = 20,
              DisableMonstersPush = 21, RandomSkillsEachFloor = 22, RemoveXpWithDamage = 23)
  NESTED_ENUM(ModState, NotFounded = 0, CanBuy = 1, Purchased = 2, Active = 3)

  ModTypes modType = ModTypes::_none;
  engine::Ref<engine::Picture> modIcon;
  // Determines both the reward and the price. A modifier with 0 counts as owned from the start.
  int modScoreValue = 0;  // percent
  bool defaultAvailable = false;
  // Switched off when this modifier is switched on.
  std::vector<engine::Ref<TowerMod>> incompatibleMods;
  ModState debugState = ModState::NotFounded;  // not read

  // 25 gems for each percent, so a modifier worth 20% costs 500.
  int gemsPrice() const { return defaultAvailable ? 0 : 25 * modScoreValue; }
  static bool isActive(ModTypes type);  // in the current run
  // With temp, asks for the state being edited in the window instead of the accepted one.
  bool isActive(bool temp) const;
  bool IsBuyed() const;
  bool IsOpened() const;
  bool CanBuy() const;
  void Buy();
  // Changes the temp state. The flag becomes true if a rival was switched off, so its row needs
  // redrawing.
  void ChangeStateTemp(bool newState, bool& needListRefresh);
};

class TowerModsDB : public engine::Asset {
 public:
  std::vector<engine::Ref<TowerMod>> towerMods;

  static engine::Ref<TowerModsDB> Instance();
  static void Load();
  const std::vector<engine::Ref<TowerMod>>& GetAllMods() const { return towerMods; }
  engine::Ref<TowerMod> GetTowerMod(TowerMod::ModTypes type) const;

 private:
  static engine::Ref<TowerModsDB> _instance;
};

// Shows the current run's modifiers as icons in the pause menu and on the death screen.
class TowerGame_ModsManager : public engine::Component {
 public:
  // RefreshList cuts this down to the active ones at the start.
  std::vector<engine::Ref<TowerMod>> modifiersList;  // empty: all modifiers
  engine::Ref<engine::Label> pauseText;
  engine::Ref<engine::Label> deathText;  // not read
  engine::Ref<engine::SceneObject> pauseModsRoot;
  engine::Ref<engine::SceneObject> deathModsRoot;
  engine::Ref<engine::SceneObject> modPrefab;

  void started() override;
  void RefreshList();
  void UpdateUI(engine::Ref<engine::SceneObject> root, engine::Ref<engine::Label> text);
  void UpdateUI_Pause();
  void ClearDeathScreen();
  int GetModifiersBonus() const;  // percent
};
