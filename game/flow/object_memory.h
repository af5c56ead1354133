#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

struct TempSavingObject {
  std::string key;
  engine::Ref<engine::SceneObject> go;
  bool useDelayForUO = false;  // when gone, only switched off, not destroyed
};

// Stores which objects of a place are gone, for when the heroes return.
class TempSavingManager : public engine::Component {
 public:
  std::vector<TempSavingObject> objects;
  // Objects that lose their components for depth, ownership and saving when the hero returns.
  std::vector<engine::Ref<engine::SceneObject>> disableOnLoadList;

  // From the last visit
  bool wasWon = false;   // the rewards were already given
  bool wasPaid = false;  // a machine of the fortress has collected the coins from all containers

  std::vector<engine::Ref<engine::SceneObject>> rewards;  // chests that appeared after the victory

  void created() override;
  void started() override;
  void notePayment();        // called if a machine collects coins and items when the heroes leave
  void OnDestroyFunction();  // called before the place is left

  static void forget();  // for when the heroes cannot return any more

 private:
  engine::Routine emptyPurses();
  engine::Routine putBack();

  std::string left_;  // items on the ground at the last visit; empty once they are back
};
