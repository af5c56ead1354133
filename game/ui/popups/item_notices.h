#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/persistence/records.h"

class ItemsMessagePopupView;

enum class ItemsMessagePopupStyle { Negative, Positive };

struct ItemsMessagePopupEntry {
  DungItem dungItem;
  int count = 0;  // 0 or less: the item's own count
};

// A notice about items from outside the game. Texts are terms; unknown terms are shown as is.
struct ItemsMessagePopupData {
  std::string titleLocKey, descriptionLocKey;
  std::string descriptionOverride;  // replaces the description, unless blank
  std::string confirmLocKey = "UI/Warning/Confirm";
  std::vector<ItemsMessagePopupEntry> entries;
  ItemsMessagePopupStyle style = ItemsMessagePopupStyle::Negative;
  int trackedRevision = -1;  // stored after closing; negative: not set
  std::string revisionPrefsKey;
  std::function<void()> onClosed;
};

// Shows notices one after another, in any scene. They need a registered view.
class ItemsMessagePopupService {
 public:
  static void Enqueue(const ItemsMessagePopupData& data);  // ignored without entries
  static void RegisterView(engine::Ref<ItemsMessagePopupView> view);
  static void UnregisterView(engine::Ref<ItemsMessagePopupView> view);
  static int PendingCount();
  static bool IsShowing();

 private:
  static void TryShowNext();
  static void OnPopupClosed();
};

class ItemsMessagePopupView : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> popupVisualsRoot;  // contains backdrop and panel
  engine::Ref<engine::RectTransform> popupPanel;
  engine::Ref<engine::CanvasGroup> panelCanvasGroup, backdropCanvasGroup;
  engine::Ref<engine::Label> titleText, descriptionText;
  engine::Colour negativeTitleColor{1, 0.35f, 0.35f, 1}, negativeConfirmColor{1, 0.35f, 0.35f, 1};
  engine::Colour positiveTitleColor{0.45f, 0.95f, 0.55f, 1},
      positiveConfirmColor{0.45f, 0.95f, 0.55f, 1};
  engine::Ref<engine::SceneObject> particlesBg_items;  // only for good news
  engine::Ref<engine::ScrollView> itemsScroll;
  engine::Ref<engine::RectTransform> itemsRoot;
  engine::Ref<engine::SceneObject> itemRowTemplate;
  engine::Ref<engine::Button> confirmButton;
  engine::Vec2 basePanelSize{900, 300};  // without items
  float showDuration = 0.35f, hideDuration = 0.25f;
  float showScaleFrom = 0.88f;
  bool autoRegisterWithService = false;
  engine::Ref<engine::Sound> sfxOnOpen, sfxOnClose;

  void Show(const ItemsMessagePopupData& data, std::function<void()> onFullyClosed);
  void Close();
  void HideInstant();
  bool IsActive() const { return isVisible_ && !isClosing_; }
  void OnConfirmButton() { Close(); }

  void created() override;
  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  void fillList();
  void applyStyle();
  void finishClosing();
  void stopMotion();

  ItemsMessagePopupData currentData_;
  std::function<void()> serviceOnClosed_;
  bool pauseTimeScale_ = false, isVisible_ = false, isClosing_ = false;
};
