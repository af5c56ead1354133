#pragma once

#include "engine/core/component.h"

ENUM(CameraScreenFxId, BerserkerAdrenaline = 0)

// Shows effects over a player's whole view.
class CameraScreenFxService : public engine::Component {
 public:
  static engine::Ref<CameraScreenFxService> Instance;

  void created() override;
  void destroyed() override;
  void SetActive(int playerId, CameraScreenFxId id, bool active);
  void ClearPlayer(int playerId);
  void ClearAll();
};
