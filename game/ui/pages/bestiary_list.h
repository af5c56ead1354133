#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/input/input_data.h"
#include "game/monsters/forward.h"

class BestiaryObjectViewsHolder;
namespace engine {
class RecyclingList;
}

struct BestiaryObjectModel {
  engine::Ref<Mob> mob;
};

// The bestiary's list of known creatures, with their ranks and the rewards for those. It also
// handles all keys and gamepad buttons of the bestiary.
class BasicListAdapterBestiary : public engine::Component {
 public:
  NESTED_ENUM(SortTypes, lvl = 0, name = 1, rank = 2, score = 3, xp = 4, _def = 5)

  static constexpr float CollectAllBtnSwayAmount = 4;
  static constexpr float CollectAllBtnSwayDuration = 0.75f;  // seconds for half a swing
  static constexpr float CollectAllR1HoldDuration = 1.5f;
  static constexpr int rewardsForCollectAll = 13;
  static inline engine::Ref<BasicListAdapterBestiary> Instance;

  engine::Ref<BestiaryDetailsManager> bestyDetails;
  engine::Ref<BestiaryLocationsSelector> bestyLocs;
  engine::Ref<engine::Label> bestyCounter, textNeedLibrary;
  engine::Ref<engine::SceneObject> locationPreviewTemplate, coinsEffectTemplate;
  engine::Ref<engine::SceneObject> defaultSelected;
  engine::Ref<engine::RecyclingList> list;
  std::vector<engine::Ref<engine::Sound>> sfx_collectRankReward, sfx_rankRewardFinished;
  engine::Ref<engine::Sound> sfx_collectRankRewardMain;
  engine::Ref<engine::Button> btn_collectAllRankRewards;
  engine::Ref<engine::Image> btn_collectAllRankRewards_gamepadIconFill;
  std::vector<engine::Colour> rankColors;                    // one for each of the five ranks
  std::vector<engine::Ref<engine::Button>> topPanelButtons;  // by SortTypes
  engine::Ref<engine::RectTransform> topPanel_controllerContainer;
  engine::Ref<engine::SceneObject> rootCanvas;  // parent of the flying coins

  // All creatures in content that players can meet; see gather()
  std::vector<engine::Ref<Mob>> Mobs, _SecretMobs, Bosses;

  // State
  std::vector<engine::Ref<Mob>> SortedMobs;
  std::vector<BestiaryObjectModel> Data;  // the rows shown
  std::map<engine::Ref<Mob>, int> mobRankRewards;
  std::map<std::string, engine::Ref<Mob>> itemsDictionary;
  SortTypes sortType = SortTypes::_def;
  bool inverseSort = true;
  int selectedIndex = -1;
  std::string prevSelectedID;
  int upperIndex = 0;
  bool playAudio = false;
  bool isCollectingAllRankRewards = false;
  bool pendingMoneyPanelUpdate = false;

  bool IsInitialized() const { return started_; }
  // Finds all creatures, once. Those that don't live in any place are secret until one is killed.
  void gather();
  engine::Ref<Mob> find(const std::string& creatureID) const;
  int pendingRewards();  // on all tabs

  void TopPanelButtonSelect(int index);
  void UpdateLocationsList();
  void ReloadListFull();
  void SetItems(std::vector<BestiaryObjectModel> items);
  void AddItemsAt(int index, const std::vector<BestiaryObjectModel>& items);
  void RemoveItemsFrom(int index, int count);
  void OnDataRetrieved(const std::vector<BestiaryObjectModel>& items);
  void RetrieveDataAndUpdate(int count);  // in the next frame
  void CreatureSelect(int index);
  void CreatureSelectEvent(int index);
  void ResetSelectedIndex();

  void OnRankRewardButtonClick(int index);
  void OnCollectAllRankRewardsClick();
  void TryCollectSelectedRankReward();
  bool IsCollectAllAvailable() const;
  void SpawnRankRewardCoinEffect(engine::Vec2 position, bool updateMoneyPanelOnFinish);
  void UpdateCollectAllButton();
  void UpdateCollectAllGamepadIconVisibility();
  void UpdateCollectAllR1Hold();
  void ResetCollectAllR1Hold();
  void StartCollectAllButtonSway();
  void StopCollectAllButtonSway();
  void FlushPendingMoneyPanelUpdate();
  int nextKeySpeedIndex() const;

  void Close();
  void Back();        // closes the creature's page if it is open, otherwise the bestiary
  void focusFirst();  // selects the first row, for keys and gamepads
  void created() override;
  void started() override;
  void frame() override;
  void disabled() override;
  void destroyed() override;

 private:
  void migrate();
  void showHeaders(SortTypes chosen);
  void fillRow(engine::SceneObject& row, int index);
  void fill(BestiaryObjectViewsHolder& row, Mob& mob);
  void fillKnown(BestiaryObjectViewsHolder& row, Mob& mob);
  void fillReward(BestiaryObjectViewsHolder& row, Mob& mob);
  engine::Ref<BestiaryObjectViewsHolder> rowAt(int index) const;  // empty: not in view
  bool isVisible(const BestiaryObjectViewsHolder& row) const;
  void reloadSilently();
  engine::Routine collectAll();
  engine::Routine retrieve(int count);

  void readFilter(const InputDataTriggers& pressed, bool back);
  void readList(const InputDataTriggers& pressed);
  void readDetails(const InputData& in);
  void moveLevel(const InputData& in);
  void step(int direction);  // to the next creature or affix

  bool started_ = false;
  bool lastCollectAllGamepadMode = false;
  std::optional<engine::Vec2> collectAllBtnBaseAnchoredPos;  // set while it sways
  float collectAllR1HoldTime = 0;
  bool collectAllR1HoldTriggered = false;
  int nextKeyEvent = 0;
};

// Sorts by a column. Creatures with equal values keep their order; those never killed come last.
std::vector<engine::Ref<Mob>> sortedForBestiary(std::vector<engine::Ref<Mob>> all,
                                                BasicListAdapterBestiary::SortTypes type,
                                                bool inverse);
