/*
 * Fills three trees and two combo boxes at start and connects them to handlers. The palette and
 * the creature box mirror each other: a choice in either leads to showCreature, which updates the
 * portrait, the title and the box. The box finds its creature by position, so its options must
 * keep the order of the palette's nodes. Handlers report through say, which sets the status line
 * and adds to the history that frame draws on request.
 */
#include "game/sandbox/widgets_page.h"

#include "engine/assets/folder.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/context_menu.h"
#include "engine/ui/widgets/debug_gui.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/rows/creature_card.h"

COMPONENT(WidgetsPage, palette, events, loot, faction, creature, menu, search, status, portrait,
          colour, title, folderIcon, eventIcon, colourDialog, PickColour, ShowHistory)

using engine::Ref, engine::TreeNode;

namespace {

// Enough to notice slow lists.
constexpr int folders = 40, eventsInFolder = 50;

// A negative value marks a folder, as set in fillEvents. For an event at the top level, the result
// is the root.
TreeNode* folderOf(TreeNode& node) { return node.value < 0 ? &node : node.parent(); }

}  // namespace

void WidgetsPage::started() {
  // Has to run first, because the creature box below copies its names from the palette.
  fillPalette();
  fillEvents();
  fillLoot();
  faction->setOptions({"<color=#FF8A6A>Monsters</color>", "Heroes", "Animals", "Nobody"}, 0);
  std::vector<std::string> names;
  for (const auto& node : palette->root().children()) names.push_back(node->name);
  creature->setOptions(std::move(names), 0);
  creature->onChosen.add(this, [this](int index, const std::string&) {
    // Positions in the box and in the palette agree even during a search, which hides nodes but
    // doesn't remove them.
    TreeNode& node = *palette->root().children()[std::size_t(index)];
    palette->select(node);
    palette->show(node);
    showCreature(node);
  });
  // fillPalette selects this node before it adds the listener, so the page shows it here itself.
  showCreature(*palette->root().children().front());
}

void WidgetsPage::fillPalette() {
  for (const auto& mob : engine::resources::allIn<Mob>("Mobs/"))
    if (const std::string name = mob->creatureLocalizedName.text(); !name.empty())
      palette->root().add(name, portraitOf(*mob));
  // Needs at least one creature with a name; those without one were left out above.
  palette->select(*palette->root().children().front());
  palette->refresh();
  palette->onSelected.add(this, &WidgetsPage::showCreature);
  search->onEdited.add(this, &WidgetsPage::narrowPalette);
}

void WidgetsPage::fillEvents() {
  // Counts from 1, so "Event 3.7" is the seventh event of the third folder. In all there are 40 *
  // 50 = 2000 events, and only the first two folders start open.
  for (int f = 1; f <= folders; ++f) {
    TreeNode& folder = events->root().add("Folder " + std::to_string(f), folderIcon);
    folder.value = -1;
    folder.isExpanded = f < 3;
    for (int e = 1; e <= eventsInFolder; ++e)
      folder.add("Event " + std::to_string(f) + "." + std::to_string(e), eventIcon);
  }
  // One refresh after all nodes are added, not one for each of them.
  events->refresh();
  events->onSelected.add(this, [this](TreeNode& node) { say("Selected: " + node.name); });
  events->onClicked.add(this, &WidgetsPage::openMenu);
  events->onDropped.add(this, [this](const engine::TreeView::Drop& drop) {
    // The root has an empty name, which is how a drop at the top level is recognised.
    const std::string& into = drop.node->parent()->name;
    say(drop.node->name + " moved " + (into.empty() ? "to the top level" : "into " + into));
  });
}

void WidgetsPage::fillLoot() {
  for (const auto& item : engine::resources::allIn<SO_Item>("Items/Axes/"))
    if (loot->root().children().size() < 12)
      loot->root().add(item->titleLocalized.text(), item->Icon);
  loot->refresh();
  loot->onDropped.add(this, [this](const engine::TreeView::Drop& drop) {
    // The index counts from 0, the message from 1.
    say(drop.node->name + " is number " + std::to_string(drop.node->index() + 1) + " now");
  });
}

void WidgetsPage::say(const std::string& what) {
  status->text(what);
  // Grows with each message for as long as the page lives, repeats included.
  said_.push_back(what);
}

void WidgetsPage::showCreature(TreeNode& node) {
  portrait->picture = node.icon;
  title->text(node.name);
  // Sets the box without its onChosen, which would lead back here.
  creature->setSilent(node.index());
  say("Chosen: " + node.name);
}

void WidgetsPage::openMenu(TreeNode& node, const engine::PointerEvent& event) {
  // Presses of other buttons open no menu.
  if (event.button != 1) return;
  // The menu's actions run after this method has returned, so they share ownership of the node.
  const TreeNode::Pointer kept = node.shared_from_this();
  // Makes an action that adds to the clicked folder, or to the folder around a clicked event, and
  // opens it so that the new node can be seen.
  const auto add = [this, kept](const std::string& name) {
    return [this, kept, name] {
      folderOf(*kept)->add(name, eventIcon);
      folderOf(*kept)->isExpanded = true;
      events->refresh();
      say("Added: " + name);
    };
  };
  std::vector<engine::MenuItem> kinds;
  for (const char* name : {"Wait", "Spawn", "Message"})
    kinds.push_back({.name = name, .action = add(name)});
  // Built anew for each click, because the actions belong to the clicked node.
  menu->items = {
      {.name = "Open", .action = [this, kept] { events->toggle(*kept); }},
      {.name = "Add",
       .icon = eventIcon,
       .items = {{.name = "Event", .action = add("Event")}, {.name = "Action", .items = kinds}}},
      {.name = "Rename", .interactable = false},
      {.templateKey = "-", .interactable = false},
      {.name = "Delete", .templateKey = "Danger", .action = [this, kept] {
         // The node leaves the tree here but lives on through kept, so its name can still be read
         // for the message.
         kept->detach();
         events->refresh();
         say("Deleted: " + kept->name);
       }}};
  menu->open(*get<engine::RectTransform>(), event.position);
}

void WidgetsPage::narrowPalette(std::string typed) {
  // Both sides are in lower case, so "RA" finds "Rat". An empty search is found in any name and
  // brings all nodes back.
  const std::string wanted = engine::texts::lower(typed);
  for (const auto& node : palette->root().children())
    node->isVisible = engine::texts::lower(node->name).find(wanted) != std::string::npos;
  palette->refresh();
}

void WidgetsPage::PickColour() {
  // The dialog starts from the present colour, and the picture changes when the dialog calls back.
  engine::ColourDialog::open(colourDialog, &object(), colour->colour,
                             [this](engine::Colour chosen) { colour->colour = chosen; });
}

void WidgetsPage::ShowHistory() { isHistoryShown_ = !isHistoryShown_; }

void WidgetsPage::frame() {
  // Leaves before any area is opened, so the begin and end calls below stay paired.
  if (!isHistoryShown_) return;
  namespace gui = engine::debug_gui;
  gui::box({380, 12, 520, 36});
  gui::label({388, 20, 504, 36}, "What was done on this page — Что было сделано");
  gui::beginArea("said", {380, 56, 520, 240});
  gui::line(std::to_string(said_.size()) + " things");
  gui::gap(6);
  gui::beginScroll(180);
  // Drawn from the whole list in each frame, so new messages appear without a refresh.
  for (const std::string& what : said_) gui::line(what);
  gui::endScroll();
  gui::endArea();
}
