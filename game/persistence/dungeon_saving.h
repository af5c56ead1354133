#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/maps/model/map_model.h"
#include "game/monsters/forward.h"
#include "game/persistence/forward.h"

struct DungItem;
struct DungMob;
struct DungObject;
struct DungTrader;

// Saves the floor of a run and restores it.
class DungeonSaving : public engine::Component {
 public:
  engine::Ref<GameManager> GM;
  engine::Ref<GenerationManager> Gen;

  // Caches: the records of the last save or load
  std::shared_ptr<Dung> dung;
  std::vector<DungItem> inv;
  std::vector<DungObject> DO;
  std::vector<DungMob> DO_mob;
  std::vector<DungTrader> DO_traders;
  QuarrydeepMap::ConnectionsData connectionsData;
  std::vector<engine::Ref<Mob>> pendingCaptainsForStairs;
  bool forcedFullLoadOnce = false;

  DungeonSaving();
  ~DungeonSaving() override;

  void started() override;
  void lateFrame() override;

  // Stored saves. checkReserve: a complete reserve first takes the place of the save.
  static bool HasSavePrefs(bool checkReserve);
  static bool HasStaticPrefs(bool checkReserve);
  static bool HaveSave();  // in the files of older versions, like the next two
  static bool HaveStaticSave();
  static std::shared_ptr<Dung> GetDungFromFile();  // of the camp; none: missing or broken
  static void RemoveSaves();
  static void RemoveStaticSaves();
  static void RewriteFromFileToPrefs();
  static std::int64_t GetSaveDataSizeBytes();
  bool ForcedFullLoadOnce() const { return forcedFullLoadOnce; }
  void ForcedFullLoadOnce(bool value) { forcedFullLoadOnce = value; }

  // The reserve is what the next start offers when the program was killed.
  enum class Place { Floor, Camp };
  static void saveReserve(GameManager& run);  // nothing where the run cannot be saved
  // Something went between the run and what outlasts it, such as gems or a chest. This frame ends
  // with a new reserve, so that a killed program can neither lose nor double it.
  static void noteExchange() { hasExchanged_ = true; }
  // He has gained or spent points. They outlast the run, so the experience that this has cost him
  // must not come back with an older save.
  static void notePointsOf(const Character& hero, bool isNewLevel = false);
  // The things of a fallen hero are in the run now. Whoever goes on from an older save, from before
  // he found them, can find them again.
  static void noteFoundHero(int heroClass);
  // The heroes take it along from home, where so many were counted. If the program ends before the
  // run has a save, they still lie there.
  static void noteTakenAlong(const std::string& item, int stock);
  static bool isTakenAlong(const std::string& item);
  static void undoUnsaved();               // the run has ended without a save
  static void keepAsReserve(Place place);  // the save that has just been resumed
  static void offerNothing();              // the run is over
  static void noteFailedLoad();            // the player is told in the next place

  // Saving a floor
  void SaveFloor(bool fullSaving, int playerPosID, const std::string& pathPrefix);
  void SaveStaticLocation(const std::string& pathPrefix);
  bool saveHeroesAlone();  // into the saves of the floor they came from; false: there is none
  static std::string NormalizeRoomName(const std::string& roomName);
  static bool IsSameManualRoom(engine::Ref<PalaceRoom> a, engine::Ref<PalaceRoom> b);

  // Loading a floor
  void LoadFloor();
  static bool CanResolveHiddenZoneManualRoom(int manualRoomIndex,
                                             engine::Ref<Generation> generator);

  // Objects
  void LoadObjects();
  engine::Ref<engine::SceneObject> LoadMob(const DungMob& saved);
  void loadCompanions();  // of the saved floor, to heroes who are elsewhere
  static engine::Ref<engine::SceneObject> ResourcesLoad(const std::string& path);

  // Heroes
  void SavingProcess_Character(Dung& record, int playerPosID);
  static void SetCharacterData(Dung& record, engine::Ref<Character> hero);
  static Dung GetCharacterData(int playerIndex, std::string& inventory);
  void LoadPlayer(const Dung& record, engine::Ref<Character> hero, bool addClearsAndScore);
  void ApplyInventoryFromDung(engine::Ref<Character> hero1, engine::Ref<Character> hero2);
  void LoadCharacterFromString(const std::string& data, int playerIndex, int classIndex);
  bool TryBeginColdCampCharacterRecoveryFromDungeonSave();
  void FinishColdCampCharacterRecoveryFromDungeonSave();
  static void welcomeSecondPlayer(const Dung& record);  // when it holds two heroes

  // For developers: what is kept of a hero who has returned, in the log
  static void DiagnoseCharacterData(int classIndex);
  static void TestCharacterLoadingLogic(int classIndex);
  static void TestCharacterLoading();

  // Perks
  static constexpr int FallbackMaxSkillRank = 4;  // of a perk that the catalogue lacks
  static void SaveCharacter_Perks(Dung& record, engine::Ref<Character> hero);
  static void addPerks(const Dung& record, Character& hero);                  // to his own
  void LoadCharacter_Perks(const Dung& record, engine::Ref<Character> hero);  // and his choice
  static int CountSavedSkillPicks(const std::vector<int>& ids, const std::vector<int>& levels);
  static int GetPermanentBonusBudget(int perksCounter, const std::vector<int>& ids,
                                     const std::vector<int>& levels);
  static bool TryGetClampedOneTimeBonuses(const std::vector<int>& ids,
                                          const std::vector<int>& counts, int budget,
                                          std::vector<int>& mergedIds,
                                          std::vector<int>& mergedCounts);
  static void ClampOneTimeBonusCountsToBudget(std::vector<int>& counts, int length, int budget);
  static std::vector<engine::Ref<Perk>> cardsOnOffer(const Dung& record, Character& hero);
  engine::Routine WaitPassiveSkillsUI(engine::Ref<Character> hero,
                                      std::vector<engine::Ref<Perk>> cards);

  // Items. Those that take texts change the item, so they get a copy, never the asset.
  static engine::Ref<SO_Item> ResourcesLoad_Item(const std::string& path);
  static std::vector<std::string> GetEffects(engine::Ref<SO_Item> item);
  static std::vector<std::string> GetCurses(engine::Ref<SO_Item> item);
  // onlyThese: without those that its kind always has, unless they are saved.
  static void GetEffects(engine::Ref<SO_ItemEquip> item, const DungItem& saved,
                         bool onlyThese = false);
  static void GetCurses(engine::Ref<SO_Item> item, const DungItem& saved);
  static engine::Ref<SO_ItemEquip> SetOnlyEffects(engine::Ref<SO_Item> item, Qualities quality,
                                                  const std::vector<std::string>& effects);
  static engine::Ref<SO_Item> SetOnlyCurses(engine::Ref<SO_Item> item,
                                            const std::vector<std::string>& curses);
  static DungItem bagRecord(engine::Ref<SO_Item> item);   // of a drop too; none: an empty one
  static DungItem wornRecord(engine::Ref<SO_Item> item);  // of equipment or an artifact in a slot
  static std::vector<engine::Ref<SO_Item>> itemsOf(const DungItem& saved);  // a stack one by one
  static std::string GetInventoryString(const std::vector<engine::Ref<SO_Item>>& items);
  static std::vector<engine::Ref<SO_Item>> GetDeadCharacterDropsList(
      const DeadCharacterData& record);

 private:
  static inline bool hasExchanged_ = false;
};
