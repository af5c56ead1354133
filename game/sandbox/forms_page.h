/*
 * Keeps the list of things that the form edits, the index of the one on display, and a private
 * copy to compare with on closing. The form's rows are rebuilt from this state, so a change to the
 * list from outside shows after ShowThing.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

class ColorPicker;
class InEditor_ScenarioWidgetsContextMenuPresenter;
class InEditor_UI_ConfirmPopup;
class InEditor_UI_DynamicEditorFormWindow;

// Shows the parts of the editor's windows, with a form that changes some properties.
class FormsPage : public engine::Component, public engine::PointerListener {
 public:
  struct Thing {
    std::string name, id, notes;
    int level = 1, kind = 0;
    double size = 1;
    engine::Colour colour;
    bool isBoss = false, sleeps = false, returns = false;
    std::vector<std::string> cases{"1", "2"};
    // Decides whether there are unsaved changes. Being defaulted, it includes the cases and would
    // include a new member too.
    friend bool operator==(const Thing&, const Thing&) = default;
  };

  engine::Ref<InEditor_UI_DynamicEditorFormWindow> gallery, thing;
  engine::Ref<ColorPicker> picker;
  engine::Ref<InEditor_UI_ConfirmPopup> popup;
  engine::Ref<InEditor_ScenarioWidgetsContextMenuPresenter> menu;
  engine::Ref<engine::Label> status;
  engine::Ref<engine::Picture> editIcon, copyIcon, acceptIcon, cancelIcon, deleteIcon;

  std::vector<Thing> things;
  // Must be a valid index into things unless that list is empty.
  int shown = 0;

  void ShowGallery();
  void ShowThing();
  void ShowManyRows();  // with texts of the game, in the player's language

  void started() override;
  bool pointerClicked(const engine::PointerEvent& event) override;

 private:
  void say(const std::string& what);
  void choose(int index);
  void fillForm();
  void addTexts(int index);
  void addValues(int index);
  void addCases(int index);
  void pickColour(int index);
  void askToDelete();
  bool askBeforeClosing();

  // The things as they were at the start or when a changed form was last closed.
  std::vector<Thing> saved_;
};
