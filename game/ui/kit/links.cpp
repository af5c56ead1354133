/*
 * Turns clicks on label links into game actions or opened web pages, and sets a label's language,
 * font size and frame. A click handler asks the label which link lies under the pointer, then acts
 * on the link's id, either as a name or as an index into a list of addresses. The saved language
 * number is read again at each use, but a text already shown changes only when its component sets
 * it again.
 */
#include "game/ui/kit/links.h"

#include <set>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/platform/browser.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/sheet/skill_panel.h"

COMPONENT(RichLinksHandler, richText, targetObject, HandleLinkClick)
RECORD(RichOnlineLink::LinkEntry, url, languageUrls)
COMPONENT(RichOnlineLink, links, gamepadSupport, _text, OpenAllLinks, OpenLink)
COMPONENT(SimpleTextLanguage, txt_RU, txt_EN, ChangeLanguage)
COMPONENT(FontSizeByPlatform, fontSizePC, fontSizeMobile, textComponent)
COMPONENT(DynamicTextBehavior, HorizontalMargin, VerticalMargin, horizontal, vertical)

using engine::Label;
using engine::texts::wholeNumber;

namespace {

// Holds member pointers, so the table needs no inventory; HandleLinkClick supplies the object for
// the call.
constexpr struct {
  std::string_view id;
  void (InventoryManager::*toggle)();
} bagSections[] = {
    {"invDescr_cantUseWeapons", &InventoryManager::Switch_ShowDetails_CantUseWeapons},
    {"invDescr_ingots", &InventoryManager::Switch_ShowDetails_Ingots},
    {"invDescr_bastard", &InventoryManager::Switch_ShowDetails_Bastard},
    {"invDescr_craftGems", &InventoryManager::Switch_ShowDetails_CraftGems},
    {"invDescr_equip", &InventoryManager::Switch_ShowDetails_Equip},
    {"invDescr_OTHER", &InventoryManager::Switch_ShowDetails_OTHER},
    {"invDescr_artifacts", &InventoryManager::Switch_ShowDetails_Artifacts}};

// SimpleTextLanguage takes 0 as English, and ResolveUrl uses the same number as an index, so
// languageUrls must keep this order.
int language() { return FileBasedPrefs::GetInt(keys::lang); }

// Russian and Ukrainian players have their own chat.
int chatInvitation() { return language() == 1 || language() == 2 ? 5 : 4; }

}  // namespace

// --- Links into the game ---

bool RichLinksHandler::pointerClicked(const engine::PointerEvent& event) {
  if (!richText) richText = get<Label>();
  const std::string link = richText->linkAt(event.position);
  if (!link.empty()) HandleLinkClick(link);
  return !link.empty();
}

// Ids from the table go to the inventory and return at once, so those links work with an empty
// targetObject. The next two ids need the matching component on it.
void RichLinksHandler::HandleLinkClick(const std::string& linkID) {
  for (const auto& [id, toggle] : bagSections)
    if (id == linkID) return ((*GameManager::Instance->Inventory).*toggle)();
  if (linkID == "skill_descr")
    targetObject->get<CharSkillDetails>()->Toggle_ShowFullDescription();
  else if (linkID == "discordInvite")
    targetObject->get<BaseManager>()->ComunityConfirm(chatInvitation());
  else
    engine::log::info("<color=red>Unknown link: " + linkID + "</color>");
}

// --- Links to the web ---

void RichOnlineLink::created() {
  if (!_text) _text = get<Label>();
}

bool RichOnlineLink::pointerClicked(const engine::PointerEvent& event) {
  // An id that is no whole number gives no index, and the click is reported as not handled.
  const auto index = wholeNumber(_text->linkAt(event.position));
  if (index) OpenLink(*index);
  return index.has_value();
}

void RichOnlineLink::frame() {
  const auto keys = KeyBinding::Instance;
  if (gamepadSupport && keys && keys->isGamepad() && IsFocused() &&
      keys->InputData().WasPressed.Btn_A.triggered())
    OpenAllLinks();
}

bool RichOnlineLink::IsFocused() const {
  const auto selected = engine::selection::get();
  return selected && (selected->isBelow(object()) || object().isBelow(*selected));
}

void RichOnlineLink::OpenAllLinks() {
  // Several links may share an id. insert() reports a repeat, so ids 0, 1, 0 open two pages.
  std::set<int> opened;
  for (const std::string& id : _text->links())
    if (const auto index = wholeNumber(id); index && opened.insert(*index).second) OpenLink(*index);
}

void RichOnlineLink::OpenLink(int urlIndex) {
  // The cast turns a negative index into a huge number, so this one comparison rejects -1 as well
  // as an index past the end.
  if (std::size_t(urlIndex) >= links.size()) return;
  const std::string address = ResolveUrl(links[std::size_t(urlIndex)]);
  if (address.empty()) return;
  engine::platform::openAddress(address.find("://") == address.npos ? "https://" + address
                                                                    : address);
}

std::string RichOnlineLink::ResolveUrl(const LinkEntry& entry) {
  // With two entries in languageUrls, language 2 fails the test 2 < 2 and gets the general url.
  const auto index = std::size_t(language());
  const bool hasOwn = index < entry.languageUrls.size() && !entry.languageUrls[index].empty();
  return hasOwn ? entry.languageUrls[index] : entry.url;
}

// --- Language and size ---

void SimpleTextLanguage::enabled() {
  // Must come before ChangeLanguage, which may overwrite the label with English. Later calls find
  // txt_RU filled and keep it.
  if (txt_RU.empty()) txt_RU = get<Label>()->text();
  ChangeLanguage();
}

void SimpleTextLanguage::ChangeLanguage() { get<Label>()->text(language() == 0 ? txt_EN : txt_RU); }

void FontSizeByPlatform::enabled() {
  if (!textComponent) textComponent = get<Label>();
  // Replaces -1 once, so enabling again keeps the first size. The fraction is dropped: 17.9 gives
  // 17.
  for (int* size : {&fontSizePC, &fontSizeMobile})
    if (*size == -1) *size = engine::toIntTowardZero(textComponent->fontSize);
  textComponent->fontSize = float(fontSizeMobile);
}

void DynamicTextBehavior::resized() {
  // A text 200 wide with a margin of 10 gives a frame 220 wide. The parent must have a
  // RectTransform.
  const engine::Vec2 own = get<engine::RectTransform>()->realSize();
  engine::RectTransform& frame = *object().parent()->get<engine::RectTransform>();
  if (horizontal) frame.realWidth(own.x + float(2 * HorizontalMargin));
  if (vertical) frame.realHeight(own.y + float(2 * VerticalMargin));
}
