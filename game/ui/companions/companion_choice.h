#pragma once

#include <functional>

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/ui/kit/window.h"

class PetUpgradeInCamp;
class ShopCellObject;
class UO_SacrificeCompanion;

// Where a hero chooses the companion to take along.
class SelectCompanionUI : public engine::Component {
 public:
  engine::Ref<engine::Label> txt_title;
  engine::Ref<engine::SceneObject> template_petObject, root_petsList;
  engine::Ref<PetUpgradeInCamp> petUpgradeInCamp;

  std::function<void()> OnClose;  // called after a choice

  bool IsInited() const { return _initialized; }
  void Initialize(engine::Ref<Character> targetCharacter);
  void SelectCompanion(int index);  // if already chosen, the companion stays behind
  void Btn_Close();

 private:
  engine::Ref<Character> _character;
  bool _initialized = false;
};

// Where a hero chooses a companion to sacrifice at a statue.
class SacrificeCompanionUI : public TempUiLayer {
 public:
  static inline engine::Ref<SacrificeCompanionUI> Instance;

  engine::Ref<engine::Label> txt_title;
  engine::Ref<engine::SceneObject> template_petObject, root_petsList;

  void Initialize(engine::Ref<Character> targetCharacter,
                  engine::Ref<UO_SacrificeCompanion> sacrificeStatue);
  void SelectCompanion(int index);
  void Btn_Close() override;

 private:
  engine::Ref<Character> _character;
  engine::Ref<UO_SacrificeCompanion> _sacrificeStatue;
  bool closing_ = false;
};
