// InEditor_UI_ScenarioActionWindow: kinds of rows, and data from the opener.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json_values.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/rows/text_rows.h"
#include "game/foundation/lists.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/texts.h"

using engine::Ref;
using Window = InEditor_UI_ScenarioActionWindow;
using Ids = Window::Ids;
using Numbers = InEditor_DynamicFormNumberUtil;

// --- Kinds of rows ---

Ref<InEditor_UI_ScenarioActionParamRow> Window::AddParamRow(const std::string& label,
                                                            const std::string& value,
                                                            const std::string& placeholder,
                                                            const TextAction& onEndEdit) {
  // Ignores unchanged texts: otherwise, just leaving a field could store a rounded number.
  return AddDynamicInputRow(label, value, placeholder,
                            [shown = value, onEndEdit](const std::string& text) mutable {
                              if (std::exchange(shown, text) != text && onEndEdit) onEndEdit(text);
                            });
}

Ref<InEditor_UI_ScenarioActionComboboxParamRow> Window::AddComboboxParamRow(
    const std::string& label, const InEditor_Choices& options, int selectedIndex,
    const std::function<void(int)>& onSelected, bool showScenePickButton, bool showScenePingButton,
    const Action& onScenePick, const Action& onScenePing, const Icon& pickButtonIcon,
    const Icon& pingButtonIcon) {
  if (!usesComboboxes()) return {};
  return AddDynamicComboboxRow(label, options, selectedIndex, onSelected, showScenePickButton,
                               showScenePingButton, onScenePick, onScenePing, pickButtonIcon,
                               pingButtonIcon);
}

void Window::AddColorParamRow(const std::string& label, engine::Colour color,
                              const Action& onClick) {
  if (_colorRowPrefab) {
    AddDynamicColorRow(label, color, onClick);
    return;
  }
  const auto hex = [](float share) { return engine::texts::number(std::round(share * 255), "X2"); };
  AddParamRow(label, hex(color.r) + hex(color.g) + hex(color.b), "#E6E6E6",
              [this, data = _data](const std::string& typed) {
                std::string code(engine::texts::trimmed(typed));
                if (!code.empty() && code[0] != '#') code = "#" + code;
                engine::Colour colour;
                if (!engine::json::parseColour(code, colour)) return;
                colour.a = 1;
                data->showMessageColor = colour;
                notify();
              });
}

void Window::AddToggleParamRow(const std::string& label, bool isOn,
                               const std::function<void(bool)>& onChanged) {
  if (_toggleRowPrefab) {
    AddDynamicToggleRow(label, isOn, onChanged);
    return;
  }
  AddParamRow(label, isOn ? "true" : "false", "true/false", [onChanged](const std::string& text) {
    onChanged(engine::texts::lower(text) == "true");
  });
}

void Window::AddSectionHeaderRow(const std::string& title) {
  if (_sectionHeaderRowPrefab && !title.empty()) AddDynamicSectionHeaderRow(title);
}

// Uses an info box, which is as high as its text. A field would cut it off.
Ref<InEditor_UI_DynamicFormInfoBoxRow> Window::AddPreviewRow(const std::string& label,
                                                             const std::string& value) {
  if (_infoBoxRowPrefab) return AddDynamicInfoBoxRow(label + " " + value);
  AddDynamicPreviewRow(label, QD_ScenarioLogicFormatting::withoutTags(value));
  return {};
}

void Window::AddActionParamButtonRow(const std::string& buttonText, const Action& onClick) {
  if (_buttonRowPrefab && onClick) AddDynamicButtonRow(buttonText, onClick);
}

// --- Rows that change a field ---

void Window::addText(const std::string& label, std::string QD_ActionData::*field,
                     const std::string& placeholder, const Action& also) {
  AddParamRow(label, (*_data).*field, placeholder,
              [this, data = _data, field, also](const std::string& text) {
                (*data).*field = text;
                if (also) also();
                notify();
              });
}

void Window::addNumber(const std::string& label, double value, const std::string& placeholder,
                       const std::function<double(double)>& store) {
  addNumberField(label, engine::texts::plainNumber(value, "0.###"), placeholder, false, store);
}

void Window::addWholeNumber(const std::string& label, int value, const std::string& placeholder,
                            const std::function<int(int)>& store) {
  addNumberField(label, std::to_string(value), placeholder, true,
                 [store](double typed) { return store(int(typed)); });
}

// Invalid text is replaced by the last valid number.
void Window::addNumberField(const std::string& label, const std::string& value,
                            const std::string& placeholder, bool isWhole,
                            const std::function<double(double)>& store) {
  const auto row = std::make_shared<Ref<InEditor_UI_ScenarioActionParamRow>>();
  *row = AddDynamicInputRow(
      label, value, placeholder,
      [this, row, isWhole, store, shown = value](const std::string& text) mutable {
        double typed = 0;
        if (text == shown) return;
        const bool isNumber = Numbers::TryParse(text, isWhole, typed);
        if (isNumber) shown = engine::texts::plainNumber(store(typed), "0.###");
        (*row)->Input()->setSilent(shown);
        if (isNumber) notify();
      });
}

void Window::addYesOrNo(const std::string& label, bool QD_ActionData::*field,
                        const std::function<bool(const std::string&)>& read) {
  const bool is = (*_data).*field;
  if (usesComboboxes()) {
    AddComboboxParamRow(label, {"True", "False"}, is ? 0 : 1,
                        [this, data = _data, field](int index) {
                          (*data).*field = index == 0;
                          notify();
                        });
    return;
  }
  AddParamRow(label, is ? "True" : "False", "True/False",
              [this, data = _data, field, read](const std::string& text) {
                if (read)
                  (*data).*field = read(text);
                else if (bool typed = false; QD_ScenarioNumberParse::tryParseBool(text, typed))
                  (*data).*field = typed;
                notify();
              });
}

void Window::offer(std::string& stored, Ids& ids) const {
  if (ids.empty() && stored.empty()) return;
  if (stored.empty() && choosesFirst_) stored = ids.front();
  if (!contains(ids, stored)) ids.insert(ids.begin(), stored);
}

void Window::addIds(const std::string& label, Ids ids, std::string QD_ActionData::*field,
                    const char* noneLabel, const Action& also) {
  std::string& stored = (*_data).*field;
  offer(stored, ids);
  const Ids options = noneLabel ? Ids{noneLabel} : Ids();
  AddComboboxParamRow(label, ids.empty() ? options : InEditor_Choices::names(ids),
                      int(std::ranges::find(ids, stored) - ids.begin()),
                      [this, data = _data, ids, field, also](int index) {
                        const std::string chosen = ids.empty() ? "" : ids[std::size_t(index)];
                        if (std::exchange((*data).*field, chosen) == chosen) return;
                        if (!also) return notify();
                        also();
                        refreshAndNotify();
                      });
}

void Window::addVariable(const std::string& scopeLabel, QD_VariableScopes QD_ActionData::*scope,
                         const std::string& label, std::string QD_ActionData::*id,
                         const std::function<Ids()>& offered, const char* noneLabel,
                         const Action& also) {
  addEnum(scopeLabel, scope, [data = _data, id, offered] {
    if (!contains(offered(), (*data).*id)) ((*data).*id).clear();
  });
  addIds(label, offered(), id, noneLabel, also);
}

void Window::addMembers(const std::string& label, const engine::EnumTable& members, int value,
                        const std::function<void(int)>& store, const std::string& placeholder) {
  const Ids names = namesOf(members);
  if (usesComboboxes()) {
    AddComboboxParamRow(label, names, value, [this, store](int index) {
      store(index);
      refreshAndNotify();
    });
    return;
  }
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : "/") + name;
  const std::string* name = members.name(value);
  AddParamRow(label, name ? *name : "", placeholder.empty() ? all : placeholder,
              [this, store, &members](const std::string& text) {
                const auto typed = parseMember(members, text);
                if (typed && members.name(*typed)) store(*typed);
                refreshAndNotify();
              });
}

// --- Data from the opener ---

static Ids sorted(Ids ids) {
  std::ranges::sort(ids);
  ids.erase(std::ranges::unique(ids).begin(), ids.end());
  return ids;
}

// Returns an empty list after an error, so that the action can still be edited.
static Ids ask(const std::function<Ids()>& question, const char* name) try {
  return question ? question() : Ids();
} catch (const std::exception& problem) {
  engine::log::warning("[ScenarioActionWindow] " + std::string(name) +
                       " failed: " + problem.what());
  return {};
}

static Ids withOwn(Ids ids, const std::string& own) {
  ids.push_back(own);
  std::erase(ids, "");
  return sorted(ids);
}

Ids Window::BuildStartTimerIdOptions() const {
  Ids ids = ask(opener_.getTimerIds, "getTimerIds");
  ids.push_back(_data->stringParam);
  for (std::string& id : ids) id = std::string(engine::texts::trimmed(id));
  return withOwn(ids, "");
}

Ids Window::BuildCustomEventIdOptions() const {
  return withOwn(ask(opener_.getCustomEventIds, "getCustomEventIds"), _data->stringParam);
}

Ids Window::BuildCustomMenuCallbackIdOptions() const {
  return withOwn(ask(opener_.getCustomMenuCallbackIds, "getCustomMenuCallbackIds"),
                 _data->showCustomButtonsCallbackEventId);
}

Ids Window::GetSpawnZoneIds() const {
  return opener_.getSpawnZoneIds ? opener_.getSpawnZoneIds() : Ids();
}

Window::Variable Window::ResolveVariable(QD_VariableScopes scope, const std::string& id) const {
  return id.empty() || !opener_.getVariableByScopeAndId
             ? nullptr
             : opener_.getVariableByScopeAndId(scope, id);
}

Ids Window::variableIds(QD_VariableScopes scope,
                        std::initializer_list<QD_ScenarioVariable::ValueTypes> types) const {
  Ids ids = opener_.getVariablesByScope ? opener_.getVariablesByScope(scope) : Ids();
  std::erase_if(ids, [&](const std::string& id) {
    const Variable variable = ResolveVariable(scope, id);
    return !variable || std::ranges::find(types, variable->valueType) == types.end();
  });
  return ids;
}

Ids Window::GetNumericVariableIdsByScope(QD_VariableScopes scope) const {
  using enum QD_ScenarioVariable::ValueTypes;
  return variableIds(scope, {Int, Float});
}

std::string Window::ResolvePreferredCreatureVariableIdFallback() const {
  const std::string preferred = opener_.getPreferredCreatureContextVariableId
                                    ? opener_.getPreferredCreatureContextVariableId()
                                    : "";
  return preferred.empty() ? QD_ScenarioEventContextVars::EnteredCreature : preferred;
}

// New actions use the creature that enters a zone, even if the event has no such creature.
void Window::chooseCreatureVariable() const {
  const QD_VariableScopes scope = _data->editCreatureVariableScope;
  std::string& id = _data->editCreatureVariableId;
  const bool isDefault = id.empty() || id == QD_ScenarioEventContextVars::EnteredCreature;
  if (!isDefault || ResolveVariable(scope, id)) return;
  const Ids ids = variableIds(scope, {QD_ScenarioVariable::ValueTypes::Creature});
  id = ResolvePreferredCreatureVariableIdFallback();
  if (!ids.empty() && !contains(ids, id)) id = ids.front();
}
