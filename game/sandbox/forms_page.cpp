/*
 * Lets the user edit a list of sample things in memory through a form that is built row by row.
 * The callbacks of the rows write straight into the list, addressed by index, and changes that
 * move, add or remove something rebuild the form with fillForm. The index of the thing in the form
 * decides what the rows, the title and the question before deleting refer to. A copy of the list
 * from the start, or from the last confirmed closing, tells whether closing needs a question. The
 * colour picker, the popup and the menu work on the same list.
 */
#include "game/sandbox/forms_page.h"

#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "game/editor/forms/colour_picker.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/forms/scenario_menu.h"

COMPONENT(FormsPage, gallery, thing, picker, popup, menu, status, editIcon, copyIcon, acceptIcon,
          cancelIcon, deleteIcon, ShowGallery, ShowThing, ShowManyRows)

using Number = InEditor_DynamicFormNumberSpec;
using Button = InEditor_DynamicFormButtonSpec;
using Items = InEditor_WidgetsContextMenuItems;

void FormsPage::started() {
  things = {{.name = "Bone King",
             .id = "boss_1",
             .notes = "Wakes up when\nhis guards fall.",
             .level = 14,
             .isBoss = true},
            {.name = "Throne guard", .id = "guard_1", .level = 9, .colour = engine::rgb(0x7FB8FF)},
            {.name = "Rat", .id = "rat_1", .colour = engine::rgb(0xFF8A6A, 0.5f)}};
  // The copy is taken once the list is filled, otherwise an untouched form would already count as
  // changed.
  saved_ = things;
  thing->SetCloseInterceptor([this] { return askBeforeClosing(); });
  ShowGallery();
  ShowThing();
}

void FormsPage::say(const std::string& what) { status->text(what); }

void FormsPage::ShowGallery() { gallery->PopulateDynamicFormRowGallery(); }

void FormsPage::ShowThing() {
  fillForm();
  thing->Show(things.empty() ? "" : things[std::size_t(shown)].name);
}

// Rebuilds the form as a whole, because the callbacks of the old rows are bound to the previous
// index.
void FormsPage::choose(int index) {
  shown = index;
  ShowThing();
}

// --- The form ---

void FormsPage::fillForm() {
  // Callbacks are held back while the rows are replaced, so that filling in the present values
  // isn't taken for edits by the user.
  thing->SuppressFormCallbacks(true);
  thing->ClearDynamicRows();
  std::vector<std::string> names;
  for (const Thing& t : things) names.push_back(t.name);
  // This row is added even if no things are left. Its callback then does nothing, since there is
  // no index to choose.
  thing->AddDynamicComboboxRow("Thing", names, shown, [this](int index) {
    if (!things.empty()) choose(index);
  });
  if (things.empty()) {
    // The button belongs to the window and not to a row, so it has to be removed separately when
    // nothing is left to delete.
    thing->ClearSpecialButton();
  } else {
    thing->ConfigureSpecialButton(deleteIcon, {0.78f, 0.22f, 0.22f, 1}, [this] { askToDelete(); });
    addTexts(shown);
    addValues(shown);
    addCases(shown);
    thing->AddDynamicDestructiveButtonRow("Delete", [this] { askToDelete(); });
  }
  thing->SuppressFormCallbacks(false);
}

void FormsPage::addTexts(int index) {
  // The reference serves just to read the starting values. The callbacks keep the index instead,
  // because erasing from the list or restoring it could leave a reference dangling.
  Thing& t = things[std::size_t(index)];
  thing->AddDynamicInputRow("Name", t.name, "what players read",
                            [this, index](const std::string& text) {
                              things[std::size_t(index)].name = text;
                              say("Name: " + text);
                            });
  thing->AddDynamicEditableTextRow(
      "Identifier", t.id, "", [id = t.id] { engine::window::clipboard(id); },
      [this, index](const std::string& text) {
        // Takes the text if it isn't empty and no thing has it yet. With boss_1, guard_1 and rat_1
        // in the list, "rat_1" is refused and "rat_2" is stored. The result tells the row whether
        // the text was accepted.
        const bool isFree = !text.empty() && std::ranges::count(things, text, &Thing::id) == 0;
        if (isFree) things[std::size_t(index)].id = text;
        say(isFree ? "Identifier: " + text : "Another thing has this identifier");
        return isFree;
      },
      {editIcon, copyIcon, acceptIcon, cancelIcon});
  thing->AddDynamicPreviewRow("Place", "7, 10");
  thing->AddDynamicTextAreaRow("Notes", t.notes, "for yourself",
                               [this, index](const std::string& text) {
                                 things[std::size_t(index)].notes = text;
                                 say("Notes: " + std::to_string(text.size()) + " letters");
                               });
}

void FormsPage::addValues(int index) {
  Thing& t = things[std::size_t(index)];
  thing->AddDynamicSectionHeaderRow("Behaviour");
  // The faction is kept as its position in this list, so Heroes is 1. Reordering the names would
  // change what existing values mean.
  thing->AddDynamicComboboxRow(
      "Faction", {"Monsters", "Heroes", "Animals", "Nobody"}, t.kind,
      [this, index](int kind) {
        things[std::size_t(index)].kind = kind;
        say("Faction: " + std::to_string(kind));
      },
      true, true, [this] { say("Press something on the map"); }, [this] { say("Here it is"); });
  thing->AddDynamicIntRow("Level", t.level, 1, 100, [this, index](int level) {
    things[std::size_t(index)].level = level;
    say("Level: " + std::to_string(level));
  });
  // Sets a lower limit but no upper one, unlike the level, which has to stay from 1 to 100.
  thing->AddDynamicNumberRow("Size", t.size, {.hasMin = true, .min = 0.1, .suffix = "cells"},
                             [this, index](double size) {
                               things[std::size_t(index)].size = size;
                               say("Size: " + engine::texts::number(size));
                             });
  // The row itself changes nothing. The new colour arrives through the handler that pickColour
  // sets.
  thing->AddDynamicColorRow("Colour", t.colour, [this, index] { pickColour(index); });
  // Makes the setter for one of the bool members, so that the three toggles share their code. The
  // inner function copies what it needs, as it runs long after this one has returned.
  const auto flag = [this, index](bool Thing::*member) {
    return [this, index, member](bool on) {
      things[std::size_t(index)].*member = on;
      say(on ? "On" : "Off");
    };
  };
  thing->AddDynamicToggleRow("Boss bar", t.isBoss, flag(&Thing::isBoss));
  thing->AddDynamicToggleGroupRow({{"Sleeps until seen", t.sleeps, flag(&Thing::sleeps)},
                                   {"Returns to its place", t.returns, flag(&Thing::returns)}});
}

void FormsPage::addCases(int index) {
  auto& cases = things[std::size_t(index)].cases;
  thing->AddDynamicSectionHeaderRow("When a player comes near");
  for (int i = 0; i < int(cases.size()); ++i) {
    // Wraps a change of the list of cases for use by a button. The iterator is made when the
    // button is pressed, because one made now could be invalid by then. The form is filled again
    // afterwards, since titles, arrows and the captured positions all depend on the order.
    const auto change = [this, index, i](auto act) {
      return [this, index, i, act] {
        auto& all = things[std::size_t(index)].cases;
        act(all, all.begin() + i);
        fillForm();
      };
    };
    // The conditions protect the actions below: the first case has no neighbour to swap with
    // above, the last none below, and a single case can't be deleted. With the cases "1" and "2",
    // the first can move down, the second can move up, and both can be deleted.
    thing->AddDynamicSwitchBranchCaseRow(
        {.title = "Case " + std::to_string(i + 1),
         .value = cases[std::size_t(i)],
         .valuePlaceholder = "players",
         .actionCountText = "2 actions",
         .canMoveUp = i > 0,
         .canMoveDown = i + 1 < int(cases.size()),
         .canDelete = cases.size() > 1,
         .onValueCommitted =
             [this, index, i](const std::string& text) {
               // Needs no new form, as a changed text leaves the positions as they are.
               things[std::size_t(index)].cases[std::size_t(i)] = text;
             },
         .onOpen = [this, i] { say("Opens case " + std::to_string(i + 1)); },
         .onMoveUp = change([](auto&, auto it) { std::iter_swap(it, it - 1); }),
         .onMoveDown = change([](auto&, auto it) { std::iter_swap(it, it + 1); }),
         .onDelete = change([](auto& all, auto it) { all.erase(it); })});
  }
  // This row isn't backed by the thing. Its choice is reported but not stored, so it resets when
  // the form is filled again and doesn't count as a change on closing.
  thing->AddDynamicSwitchBranchCaseRow(
      {.title = "Is it night?",
       .useDropdown = true,
       .dropdownOptions = {"false", "true"},
       .selectedDropdownValue = "TRUE",
       .actionCountText = "1 action",
       .onDropdownChanged = [this](const std::string& text) { say("At night: " + text); }});
  thing->AddDynamicSwitchBranchDefaultRow("Otherwise", "no action",
                                          [this] { say("Opens the rest"); });
  thing->AddDynamicButtonGroupRow(
      {Button::Create("Add case",
                      [this, index] {
                        // The new case starts empty at the end of the list and gets its row from
                        // the rebuilt form.
                        things[std::size_t(index)].cases.emplace_back("");
                        fillForm();
                      }),
       Button::Create("Copy", [this] { say("Copied"); }),
       Button::Create(
           "Paste", [this] { say("Pasted"); }, engine::Colour{0.25f, 0.72f, 0.38f, 1})});
}

// --- Other windows ---

void FormsPage::pickColour(int index) {
  thing->OpenSubWindow(picker);
  // The old handler goes first, as it may be bound to another thing and would receive this one's
  // colour if Show raises the event. The new handler is set after Show, so the starting colour
  // doesn't count as a choice. It fills the form again to show the chosen colour in its row.
  picker->OnColorChangedEvent = {};
  picker->Show(things[std::size_t(index)].colour);
  picker->OnColorChangedEvent = [this, index] {
    things[std::size_t(index)].colour = picker->GetCurrentColor();
    fillForm();
  };
}

// Needs at least one thing, because the question contains its name. The form leaves out its delete
// buttons and the menu disables its item when the list is empty. The picker is closed before
// erasing, since its handler writes to an index that may then belong to another thing or to none.
void FormsPage::askToDelete() {
  popup->Show(
      "Delete " + things[std::size_t(shown)].name + "?", "Delete", "",
      [this] {
        picker->CloseAndForget();  // it may be open for this object
        things.erase(things.begin() + shown);
        // Moves on to the previous thing: after deleting index 2 of three, index 1 is shown. After
        // deleting index 0 it stays 0, also when the list is now empty, which ShowThing and
        // fillForm handle.
        choose(std::max(0, shown - 1));
      },
      {}, InEditor_ConfirmPopupStyle::DestructiveConfirm);
}

// Returns true if the window may close at once. Whole lists are compared, so an edit that was
// taken back by hand needs no question. Otherwise the popup decides later, and the window stays
// open until then.
bool FormsPage::askBeforeClosing() {
  if (things == saved_) return true;
  const auto close = [this] {
    saved_ = things;
    // Naming the base class calls its version directly, without virtual dispatch. The copy is
    // updated before, so the list counts as unchanged when the window is next closed.
    thing->InEditor_UI_Window::Btn_Close();
  };
  popup->ShowThreeChoice("The things have changed.", "", "", "", close, [this, close] {
    // Here the edits are dropped: the list goes back to the copy before closing. The other choice
    // closes with the edits kept.
    things = saved_;
    close();
  });
  return false;
}

// Fills the same window as the things do, but the rows have no callbacks, so the list stays
// untouched. ShowThing brings the normal form back.
void FormsPage::ShowManyRows() {
  thing->SuppressFormCallbacks(true);
  thing->ClearDynamicRows();
  int rows = 0;
  for (const std::string& term : engine::texts::terms("en")) {
    if (!engine::texts::lower(term).starts_with("settings/") || rows == 100) continue;
    const std::string label = engine::texts::translate(term);
    if (label.size() > 60) continue;
    // Counts the rows that are really added, so skipped terms don't disturb the cycle of five
    // kinds. The number is already raised when the row is made: the second row is the first of
    // kind 1 and shows 2, the next of that kind shows 7. With at most 100 rows, it stays within
    // the limits of that row.
    const int kind = rows++ % 5;
    if (kind == 0) thing->AddDynamicInputRow(label, label, "", {});
    if (kind == 1) thing->AddDynamicIntRow(label, rows, 0, 100, {});
    if (kind == 2) thing->AddDynamicComboboxRow(label, {label, "2"}, 0, {});
    if (kind == 3) thing->AddDynamicToggleRow(label, true, {});
    if (kind == 4) thing->AddDynamicInfoBoxRow(label);
  }
  thing->SuppressFormCallbacks(false);
  thing->Show("Many rows");
  say(std::to_string(rows) + " rows");
}

bool FormsPage::pointerClicked(const engine::PointerEvent& event) {
  if (event.button != 1) return false;
  // The items are put together when the menu asks for them, so the one for deleting reflects
  // whether things are left at that moment.
  return menu->TryShow(event, get<engine::Canvas>(), [this](std::vector<engine::MenuItem>& items) {
    items = {Items::Clickable("Show the gallery", [this] { ShowGallery(); }),
             Items::Clickable("Undo", {}, false), Items::Delimiter(),
             Items::Destructive(
                 "Delete this thing", [this] { askToDelete(); }, !things.empty())};
  });
}
