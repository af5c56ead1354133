#pragma once

#include <string>
#include <vector>

#include "game/foundation/singleton_gm.h"
#include "game/items/forward.h"

class ItemShortDataUI;
class QDUI_Controller;

// Pauses the game to announce something special, and can give items. Texts are terms; unknown terms
// are shown as they are.
class PopupEventsManager : public SingletonGM<PopupEventsManager> {
 public:
  using Items = std::vector<engine::Ref<SO_Item>>;

  engine::Ref<QDUI_Controller> _popupAnimator;
  engine::Ref<engine::RectTransform> _uiRect;  // of the panel
  engine::Ref<engine::Label> _headerText, _messageText;
  engine::Ref<engine::ScrollView> _getItemsScroll;
  engine::Ref<engine::RectTransform> _getItemRoot;
  engine::Ref<engine::SceneObject> _getItemTemplate;
  engine::Ref<engine::Button> _confirmButton;
  engine::Ref<engine::Sound> sfx_onOpen_getItem, sfx_onClose;

  bool IsActive() const;
  void ShowPopup(const std::string& headerTextID, const std::string& localizedTextID);
  void ShowPopup(const std::string& headerTextID, const std::string& localizedTextID,
                 const std::string& confirmBtnID);
  // Gives the items to the hero at once. Without a count, an item is given once.
  void ShowPopup(const std::string& headerTextID, const std::string& localizedTextID,
                 const Items& addItems, const std::vector<int>& countArray = {});
  void ShowPopup(const std::string& headerTextID, const std::string& localizedTextID,
                 engine::Ref<SO_Item> addItem);
  // Shows a row that looks like a new item, but gives nothing.
  void ShowPopup(const std::string& headerTextID, const std::string& localizedTextID,
                 engine::Ref<engine::Picture> dummyIcon, const std::string& dummyTextID);
  void ClosePopup();

  void created() override;
  void frame() override;

 private:
  void caption(const std::string& term);
  void showList(int rows);
  ItemShortDataUI& addRow();
};
