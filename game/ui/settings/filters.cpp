// SettingsManager: the tab where players choose which items are destroyed instead of picked up.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/keys/settings.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using controls::allow, controls::setSilently, controls::store;
using engine::Ref;

namespace {

// Both bounds belong to the valid range. They apply to typed prices: 20 becomes 50, and 5000
// becomes 1000.
constexpr int leastPrice = 50, mostPrice = 1000;
// The position in this table is the value stored for the quality, so the order must stay. The two
// fields of an entry repeat one colour: the tag is for the entries of the list, the tint for its
// caption.
constexpr struct {
  const char* tag;
  std::uint32_t tint;
} qualities[] = {
    {"#FF6D00", 0xFF6D00}, {"#FF3100", 0xFF3100}, {"#FF00C5", 0xFF00C5}, {"#007FFF", 0x007FFF}};

// Options count from 0 but the translation keys from 1, so option 0 uses "UI/Inventory/Rare1_He".
std::string qualityName(int option) {
  return engine::texts::upper(
      engine::texts::translate("UI/Inventory/Rare" + std::to_string(option + 1) + "_He"));
}

// The value of the list indexes the table unchecked, so it must be from 0 to 3.
void showQuality(const Ref<engine::Dropdown>& list) {
  if (!list || !list->caption) return;
  list->caption->colour = engine::rgb(qualities[list->value()].tint);
  list->caption->text(qualityName(list->value()));
}

void light(const Ref<engine::Label>& text, bool on) {
  const float grey = on ? 1 : 0.5f;
  if (text) text->tint = {grey, grey, grey, 1};
}

// Reads the options through static getters, not from the toggles, so the handlers store a new
// value before they call this.
void showDependencies(const SettingsManager& tab) {
  const bool master = SettingsManager::destr_enableFilters();
  // A group needs its own toggle and the master. With the master off, the group's toggle keeps its
  // value but is disabled together with its details.
  const bool equipment = master && SettingsManager::destr_filtEquip();
  const bool materials = master && SettingsManager::destr_filtUnused();
  for (const auto& group : {tab._destr_filtEquip, tab._destr_filtUnused}) allow(group, master);
  // The element type is spelled out because these controls have different types, from which none
  // could be deduced.
  for (const Ref<engine::Control>& control : std::initializer_list<Ref<engine::Control>>{
           tab._destr_filtEquipIfBad, tab._destr_equipPrice, tab.destr_equipPriceValue,
           tab._destr_equipQuality, tab._destr_filtEquipIfNotDuplicate, tab._destr_equipRings,
           tab._destr_unusedArts})
    allow(control, equipment);
  for (const auto& toggle : {tab._destr_unusedGems, tab._destr_unusedIngots})
    allow(toggle, materials);
  for (const auto& text : tab.destr_changeIfEquip) light(text, equipment);
  for (const auto& text : tab.destr_changeIfUnused) light(text, materials);
}

}  // namespace

// Clears the list first, so a second call does not double the entries, and selects only once the
// entries exist.
void SettingsManager::Destr_Init() {
  if (!_destr_equipQuality) return;
  _destr_equipQuality->options.clear();
  for (int i = 0; i < std::ssize(qualities); ++i)
    _destr_equipQuality->options.push_back(engine::coloured(qualities[i].tag, qualityName(i)));
  setSilently(_destr_equipQuality, destr_equipQuality());
  // The silent selection does not go through Destr_DropdownEquipQuality, so the caption has to be
  // coloured here.
  showQuality(_destr_equipQuality);
}

// The delay counts in real time, so it also passes while the game's time is stopped.
engine::Routine SettingsManager::UpdDestQuality() {
  qualityWasCalled = true;
  co_await engine::realSeconds(0.02);
  showQuality(_destr_equipQuality);
}

void SettingsManager::Destr_EnableFilters() {
  click();
  store(keys::set_destrFilters, _destr_enableFilters);
  showDependencies(*this);
}

void SettingsManager::Destr_EquipToggle() {
  click();
  store(keys::set_destrFiltEquip, _destr_filtEquip);
  showDependencies(*this);
}

void SettingsManager::Destr_UnusedToggle() {
  click();
  store(keys::set_destrFiltUnused, _destr_filtUnused);
  showDependencies(*this);
}

void SettingsManager::Destr_DropdownEquipQuality() {
  click();
  showQuality(_destr_equipQuality);
  store(keys::set_destrFiltEquip_quality, _destr_equipQuality);
}

// The text comes from the option that was just stored, not from the slider: at 120.7, the stored
// price is 120.
void SettingsManager::Destr_SliderEquipPrice() {
  Destr_EquipChangePrice();
  setSilently(destr_equipPriceValue, std::to_string(destr_equipPrice()));
}

void SettingsManager::Destr_InputEquipPrice() {
  if (!destr_equipPriceValue) return;
  // Text without a number leaves the slider alone, and the call below then puts the stored price
  // back into the field.
  if (const auto typed = engine::texts::wholeNumber(destr_equipPriceValue->text()))
    setSilently(_destr_equipPrice, float(std::clamp(*typed, leastPrice, mostPrice)));
  Destr_SliderEquipPrice();
}

// The cast cuts off the fraction. Without a slider, the stored price stays.
void SettingsManager::Destr_EquipChangePrice() {
  if (_destr_equipPrice)
    storeOption(keys::set_destrFiltEquip_price, int(_destr_equipPrice->value()));
}
