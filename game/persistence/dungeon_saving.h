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

// Saves and restores the floor of a run.
class DungeonSaving : public engine::Component {
 public:
  engine::Ref<GameManager> GM;
  engine::Ref<GenerationManager> Gen;

  // Records of the last save or load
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

  // Stored saves. With `checkReserve`, a complete reserve first replaces the save.
  static bool HasSavePrefs(bool checkReserve);
  static bool HasStaticPrefs(bool checkReserve);
  static bool HaveSave();  // this and the next two read files of older versions
  static bool HaveStaticSave();
  static std::shared_ptr<Dung> GetDungFromFile();  // for the camp; null: missing or broken
  static void RemoveSaves();
  static void RemoveStaticSaves();
  static void RewriteFromFileToPrefs();
  static std::int64_t GetSaveDataSizeBytes();
  bool ForcedFullLoadOnce() const { return forcedFullLoadOnce; }
  void ForcedFullLoadOnce(bool value) { forcedFullLoadOnce = value; }

  // The reserve is a save that is only offered if the program has crashed or was killed.
  enum class Place { Floor, Camp };
  static void saveReserve(GameManager& run);  // does nothing if the run cannot be saved
  // To be called when things like gems or a chest move between the run and permanent progress. A
  // reserve is saved in the same frame, so that a crash can neither lose nor duplicate them.
  static void noteExchange() { hasExchanged_ = true; }
  // To be called when a hero gains or spends points. Points are permanent, so an older save must
  // not restore the experience that was spent on them.
  static void notePointsOf(const Character& hero, bool isNewLevel = false);
  // To be called when a dead hero's items were found. If the player continues from an older save,
  // he can find them again.
  static void noteFoundHero(int heroClass);
  // To be called when heroes take items from the fortress, which had `stock` of them. If the
  // program ends before the run is saved, the items are still there.
  static void noteTakenAlong(const std::string& item, int stock);
  static bool isTakenAlong(const std::string& item);
  static void undoUnsaved();               // when a run ends without a save
  static void keepAsReserve(Place place);  // for a save that was just resumed
  static void dropSavedRun();              // when the run is over
  static void noteFailedLoad();            // tells the player in the next place

  // Saving a floor
  void SaveFloor(bool fullSaving, int playerPosID, const std::string& pathPrefix);
  void SaveStaticLocation(const std::string& pathPrefix);
  bool saveHeroesAlone();  // updates them in the last floor's saves; false: there is no save
  static std::string NormalizeRoomName(const std::string& roomName);
  static bool IsSameManualRoom(engine::Ref<PalaceRoom> a, engine::Ref<PalaceRoom> b);

  // Loading a floor
  void LoadFloor();
  static bool CanResolveHiddenZoneManualRoom(int manualRoomIndex,
                                             engine::Ref<Generation> generator);

  // Objects
  void LoadObjects();
  engine::Ref<engine::SceneObject> LoadMob(const DungMob& saved);
  void loadCompanions();  // from the saved floor, to heroes who are elsewhere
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
  static void welcomeSecondPlayer(const Dung& record);  // if the save has two heroes

  // For developers: log what is stored about a hero who has returned.
  static void DiagnoseCharacterData(int classIndex);
  static void TestCharacterLoadingLogic(int classIndex);
  static void TestCharacterLoading();

  // Perks
  static constexpr int FallbackMaxSkillRank = 4;  // for perks that are missing from the catalogue
  static void SaveCharacter_Perks(Dung& record, engine::Ref<Character> hero);
  static void addPerks(const Dung& record, Character& hero);  // adds to the hero's perks
  // Like addPerks, but also offers the cards again that the hero had to choose from.
  void LoadCharacter_Perks(const Dung& record, engine::Ref<Character> hero);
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

  // Items. Functions that read texts change the item, so pass a copy, not the asset.
  static engine::Ref<SO_Item> ResourcesLoad_Item(const std::string& path);
  static std::vector<std::string> GetEffects(engine::Ref<SO_Item> item);
  static std::vector<std::string> GetCurses(engine::Ref<SO_Item> item);
  // With `onlyThese`, default effects that were not saved are removed.
  static void GetEffects(engine::Ref<SO_ItemEquip> item, const DungItem& saved,
                         bool onlyThese = false);
  static void GetCurses(engine::Ref<SO_Item> item, const DungItem& saved);
  static engine::Ref<SO_ItemEquip> SetOnlyEffects(engine::Ref<SO_Item> item, Qualities quality,
                                                  const std::vector<std::string>& effects);
  static engine::Ref<SO_Item> SetOnlyCurses(engine::Ref<SO_Item> item,
                                            const std::vector<std::string>& curses);
  static DungItem bagRecord(engine::Ref<SO_Item> item);   // also for drops
  static DungItem wornRecord(engine::Ref<SO_Item> item);  // for equipment or an artifact in a slot
  static std::vector<engine::Ref<SO_Item>> itemsOf(const DungItem& saved);  // splits up stacks
  static std::string GetInventoryString(const std::vector<engine::Ref<SO_Item>>& items);
  static std::vector<engine::Ref<SO_Item>> GetDeadCharacterDropsList(
      const DeadCharacterData& record);

 private:
  static inline bool hasExchanged_ = false;
};
