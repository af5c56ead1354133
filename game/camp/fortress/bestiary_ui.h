#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"
#include "game/monsters/saveable.h"

class BasicListAdapterBestiary;
class BestiaryDetailsManager;
class LocationDataUI;

// The bestiary: a window in the fortress and on the world map, and a page of the bag.
class BestiaryUI : public engine::Component {
 public:
  NESTED_ENUM(BestiaryTabs, Mobs = 0, Bosses = 1, Items = 2, NPCs = 3)

  static inline engine::Ref<BestiaryUI> Instance;

  engine::Ref<BestiaryDetailsManager> Details;
  engine::Ref<BasicListAdapterBestiary> listAdapter;
  engine::Ref<engine::Sound> sfx_show, sfx_hide, sfx_changeTab;
  engine::Ref<engine::SceneObject> BG;
  bool showBG = false;  // while the panel is open
  engine::Ref<engine::SceneObject> UI;
  BestiaryTabs currentTab = BestiaryTabs::Mobs;
  std::vector<engine::Ref<engine::Button>> tabButtons;  // by BestiaryTabs

  void ShowBestiary();
  void ShowBestiary(const std::string& creatureID);  // opens the creature's locations
  void HideBestiary();
  void UpdateTabButtons();
  void SwitchTab(int tab);

  void created() override { Instance = this; }

 private:
  engine::Routine openCreature(std::string creatureID);
};

// The filter for the places whose creatures are listed.
class BestiaryLocationsSelector : public engine::Component {
 public:
  using LocationBoolDictionary = SerializedDictionary<Locations, engine::Ref<LocationDataUI>>;

  engine::Ref<BasicListAdapterBestiary> listAdapter;
  LocationBoolDictionary selectedLocations;  // rows, in the order shown
  std::vector<LocationData> locations;
  engine::Ref<engine::SceneObject> locTemplate, locRoot;
  engine::Ref<engine::Label> textNeedLibrary;
  bool initialized = false;
  int selectedIndex = 0;

  void Initialize();
  void ShowLocationsSelector();
  void HideLocationsSelector();
  void SelectLocation(int index);
  void AcceptCheckmark(int index);
  bool isOpen() const;
  // Whether one of the homes is selected. Also true if none of them is in the filter.
  bool shows(const std::vector<LocationData>& homes) const;

 private:
  engine::Ref<engine::SceneObject> window() const;
};
