#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

struct TempSavingObject {
  std::string key;
  engine::Ref<engine::SceneObject> go;
  bool useDelayForUO = false;  // when it is gone it is only switched off
};

// Remembers which objects of a place are gone when the heroes come back to it.
class TempSavingManager : public engine::Component {
 public:
  std::vector<TempSavingObject> objects;
  // After a return they are no longer chosen by depth, owned or saved.
  std::vector<engine::Ref<engine::SceneObject>> disableOnLoadList;

  // On an earlier visit
  bool wasWon = false;   // its rewards were given
  bool wasPaid = false;  // a machine of the fortress fetched the coins from all containers

  std::vector<engine::Ref<engine::SceneObject>> rewards;  // chests that only a victory has brought

  void created() override;
  void started() override;
  void notePayment();        // a machine fetches coins and things as the heroes leave
  void OnDestroyFunction();  // before the place is left

  static void forget();  // nobody comes back to where the heroes were

 private:
  engine::Routine emptyPurses();
  engine::Routine putBack();

  std::string left_;  // on the ground, at the last visit; empty once it lies there again
};
