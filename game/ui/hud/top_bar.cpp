/*
 * Runs the corner bar whose tabs open the minimap, the quests or the companions, and the full map
 * that grows out of the minimap. Most changes set cur_state and then call UpdateTabs, which
 * derives from it the panels and buttons on show. The player's own choice is also written to the
 * preferences, while forced changes mostly leave it alone so that it can be restored. created()
 * has to spawn the minimap before it calls anything that closes the map, and frame() compares
 * remembered states to redraw only what has changed.
 */
#include "game/ui/hud/top_bar.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(UI_RightTopBar, cur_state, MinimapTemplate, buttons, bars, MapFullscreen, gamepad_RTs,
          gamepad_RT_objects, resizeMinimapComponent, resetOnHide, oldScale, tabSound, zoomSound,
          beside, below, companions, ChangeTab, ShowMapScreen, MinimapZoom)

using engine::RectTransform;
using engine::Ref;
using engine::Vec2;
using Prefs = FileBasedPrefs;
using Screen = GameManager::ScreenStates;
using Sharing = SettingsManager::ShowMapAndPetsState;
using Tab = UI_RightTopBar::States;

namespace {

// Counts `disabled` too, so valid states run from 0 to 3.
constexpr int tabCount = 4;
// Set to 1 when the companions' tab had to close by itself, so that HasPets can open it again.
constexpr const char* petsTabWasOpen = "OldPetsTab";

template <class T>
Ref<T> of(const std::vector<Ref<T>>& byTab, Tab tab) {
  return std::size_t(tab) < byTab.size() ? byTab[std::size_t(tab)] : nullptr;
}

bool hasCompanions(const Ref<Character>& hero) {
  const auto player = hero ? hero->get<PlayerController>() : nullptr;
  return player && player->HasPets();
}

void changeScreen(Screen screen) {
  if (GameManager::Instance) GameManager::Instance->ChangeState(screen);
}

bool firstUsesGamepad() { return KeyBinding::Instance && KeyBinding::Instance->UsesGamepad(0); }

}  // namespace

bool UI_RightTopBar::somebodyWearsTheMap() {
  return GameManager::Instance &&
         std::ranges::any_of(GameManager::Instance->Player_Local(),
                             [](const Ref<Character>& hero) { return hero->art_Minimap; });
}

void UI_RightTopBar::created() {
  // The homes are read before anything moves. MakeRoom computes each position from them afresh, so
  // shifts do not add up from frame to frame.
  if (beside) besideHome_ = beside->anchored;
  if (below) belowHome_ = below->anchored;
  if (companions) companionsHome_ = companions->anchored;
  minimap = engine::spawn(MinimapTemplate)->get<MinimapController>();
  UpdMinimapLvl();
  if (somebodyWearsTheMap() && Prefs::GetInt(keys::bld_map) > 0) ClearMapFog();
  // Opens a newly bought map once, so that players see it without knowing its key.
  if (canShowMapIndex > 0 && Prefs::GetInt(keys::mapWasShown) == 0) {
    // Changes the stored tab rather than cur_state, since the stored one is read just below.
    Prefs::SetInt(keys::mapWasShown, 1);
    Prefs::SetInt(keys::RTB_state, int(Tab::minimap));
  }
  // A stored value outside the tabs is pulled in: 7 becomes 3, and -1 becomes 0.
  cur_state = Tab(std::clamp(Prefs::GetInt(keys::RTB_state), 0, tabCount - 1));
  if (canShowMapIndex == 0) {
    ClearMapFog();
    // Only the current state changes here. The stored choice remains `minimap`, which lets
    // UpdMinimapLvl reopen the tab once a map turns up.
    if (cur_state == Tab::minimap) cur_state = Tab::disabled;
  }
  // Up to a maxRaids of 5 the quests have no button, so a stored choice must not open their tab
  // either.
  if (Prefs::GetInt(keys::maxRaids) <= 5) {
    ShowButton(Tab::quests, false);
    if (cur_state == Tab::quests) cur_state = Tab::disabled;
  }
  UpdateTabs();
  ShowMapScreen(false);
  // rtPrevState starts as true, so this first call counts as a change and sets up the hints.
  UpdateRT(false);
  if (resizeMinimapComponent)
    resizeMinimapComponent->OnResizeDrag.add(this, &UI_RightTopBar::MovePetsBar);
}

void UI_RightTopBar::started() {
  const auto run = GameManager::Instance;
  HasPets(run && std::ranges::any_of(run->playerList, hasCompanions));
  // Players' maps are only set up after this.
  later(
      "corner", 0, [this] { moveToCorner(); }, engine::Clock::Real);
}

void UI_RightTopBar::moveToCorner() {
  if (KeyBinding::localPlayerCount() == 1) return MovePetsBar();
  RectTransform& rect = *get<RectTransform>();
  rect.anchorMin = rect.anchorMax = rect.pivot = {1, 0};
  rect.anchored = {};
  object().localScale(0.74f);  // fits between the second player's quick slots and skills
  // Has to follow the scaling, because MovePetsBar divides by the bar's scale.
  MovePetsBar();
  for (const auto& bar : {of(bars, Tab::minimap), of(bars, Tab::quests)}) {
    if (!bar) continue;
    RectTransform& panel = *bar->get<RectTransform>();  // grows upwards from the corner
    panel.anchorMin = panel.anchorMax = panel.pivot = {1, 0};
    // Makes the gap below the panel as wide as the one beside it: an x of -20 gives a y of 20.
    panel.anchored.y = std::abs(panel.anchored.x);
    const auto lines = bar->get<engine::LayoutGroup>();
    if (!lines) continue;
    lines->align = engine::LayoutGroup::Align::LowerRight;  // clear of the "use" button
    constexpr float besideSlots = 260;
    // Measured before the bar's scale: 260 * 0.74 is about 192 in the parent's units.
    for (const auto& line : bar->children()) line->get<RectTransform>()->size.x = besideSlots;
  }
  placeMenusOfTwo();
}

// Puts the menus between the two heroes' bars, where neither player's conversations cover them.
void UI_RightTopBar::placeMenusOfTwo() {
  if (!below) return;
  below->anchorMin = below->anchorMax = {0.5f, 1};
  // The home moves along, or MakeRoom would put the menus back to their old height in the next
  // frame.
  below->anchored = belowHome_ = {6, besideHome_.y};
  below->object().localScale(0.68f);
  engine::LayoutGroup& rows = *below->get<engine::LayoutGroup>();
  rows.direction = engine::LayoutGroup::Direction::Grid;
  rows.align = engine::LayoutGroup::Align::UpperRight;
  rows.cell = {60, 60};
  rows.spacing.y = 10;
  rows.columns = 4;
}

bool UI_RightTopBar::accepts(engine::Vec2 screen) const {
  const auto& map = bars.at(std::size_t(States::minimap));
  return !map->isActive() || !map->get<engine::RectTransform>()->onScreen().contains(screen) ||
         PlayerInputManager::isForButtons(0, screen);
}

void UI_RightTopBar::frame() {
  // Opening the bag closes the full map, as does a death online.
  const auto run = GameManager::Instance;
  // ShowMapScreen asks for the OTHER screen, so a different one means that something else has
  // taken over. CloseMap is called directly because ShowMapScreen(false) would replace that new
  // screen with GAME.
  if (minimap->fullscreen && run && run->screenState != Screen::OTHER) CloseMap();
  if (hintsForGamepad_ != KeyBinding::menusUseGamepad()) ShowTriggerHints();
  if (tabNamesButton_ != firstUsesGamepad()) UpdateTabs();
  MakeRoom();
}

// Runs each frame, as the map's size changes when it is dragged. Example: a map of 200 x 180 takes
// {210, 190} with the gap. `beside` moves 210 to the left. With homes at y = -20 for `beside` and
// -120 for `below`, `below` goes to min(-120, -210) = -210. With no map shown, or with two
// players, nothing is taken and it stays at -120.
void UI_RightTopBar::MakeRoom() {
  constexpr float gap = 10;
  const auto map = of(bars, Tab::minimap);
  Vec2 taken;
  if (display::isShown(map) && KeyBinding::localPlayerCount() == 1)
    taken = map->get<RectTransform>()->size + Vec2{gap, gap};
  if (beside) beside->anchored.x = besideHome_.x - taken.x;
  if (below) below->anchored.y = std::min(belowHome_.y, besideHome_.y - taken.y);

  // Companions below the map stay near its corner, but `below` may have moved and needs room, too.
  if (!companions) return;
  const bool areBelow = taken.y > 0 && SettingsManager::main_showMapAndPets() == Sharing::Down;
  const float moved = below ? belowHome_.y - below->anchored.y : 0;
  // In the example above, `below` has moved by 90, so the companions shift up by 190 - 10 - 90 =
  // 90.
  companions->anchored = companionsHome_ + (areBelow ? Vec2{-10, taken.y - gap - moved} : Vec2{});
}

// --- Tabs ---

bool UI_RightTopBar::IsCombined() const {
  // Without a minimap there is nothing to share, whatever the setting says.
  return SettingsManager::main_showMapAndPets() != Sharing::Disabled && canShowMapIndex != 0;
}

// A tab that has no button at all does not count as hidden, so NextTab does not skip it.
bool UI_RightTopBar::IsHidden(Tab tab) const {
  const auto button = of(buttons, tab);
  return button && !button->object().isActive();
}

void UI_RightTopBar::ShowButton(Tab tab, bool on) { display::show(of(buttons, tab), on); }

void UI_RightTopBar::UpdMinimapLvl() {
  const bool isArena = GameManager::Instance && GameManager::Instance->BossArena;
  const bool hadMap = canShowMapIndex > 0;
  // The order decides: a boss arena has no map even for a hero who wears one, and a worn map gives
  // level 4 whatever the building's level.
  canShowMapIndex = isArena ? 0 : somebodyWearsTheMap() ? 4 : Prefs::GetInt(keys::bld_map);
  ShowButton(Tab::minimap, canShowMapIndex > 0);
  if (canShowMapIndex == 0 && cur_state == Tab::minimap) {
    cur_state = Tab::disabled;
    UpdateTabs();
  }
  // A resumed hero gets the artifacts late, when the bar has already closed the map's tab.
  if (canShowMapIndex > 0 && !hadMap && !isHiddenByPurse && cur_state == Tab::disabled &&
      Tab(Prefs::GetInt(keys::RTB_state)) == Tab::minimap) {
    cur_state = Tab::minimap;
    UpdateTabs();
  }
}

// Brings panels and buttons in line with cur_state, so it must run after each change to it. When
// minimap and companions are combined, either state shows both panels, and quests still open
// alone.
void UI_RightTopBar::UpdateTabs() {
  // Remembered so that frame() calls this again only when the first player changes the input
  // device.
  tabNamesButton_ = firstUsesGamepad();
  const bool combined = IsCombined();
  const auto isShared = [&](Tab tab) {
    return combined && (tab == Tab::minimap || tab == Tab::pets);
  };
  for (int i = 0; i < tabCount; ++i)
    display::show(of(bars, Tab(i)),
                  Tab(i) == cur_state || (isShared(cur_state) && isShared(Tab(i))));
  MovePetsBar();
  // This only ever hides the button; HasPets is what shows it.
  if (combined) ShowButton(Tab::pets, false);
  for (int i = 0; i < tabCount; ++i) {
    const auto button = of(buttons, Tab(i));
    if (!button || (combined && Tab(i) == Tab::pets)) continue;
    const bool isOpen = Tab(i) == cur_state;
    const float light = isOpen ? 1 : 0.5f;
    const engine::SceneObject& face = button->object();
    // Inactive children are included, so that the image gets its brightness even while it is
    // hidden.
    if (const auto image =
            face.getInChildren<engine::Image>(engine::SceneObject::Inactive::Include))
      image->colour = {light, light, light, 1};
    if (face.childCount() > 1) face.child(1)->setActive(isOpen && tabNamesButton_);
  }
}

void UI_RightTopBar::MovePetsBar() {
  const auto pets = of(bars, Tab::pets), map = of(bars, Tab::minimap);
  if (!pets || !map) return;
  const Vec2 size = map->get<RectTransform>()->size;
  const Sharing sharing = IsCombined() ? SettingsManager::main_showMapAndPets() : Sharing::Disabled;
  if (KeyBinding::localPlayerCount() > 1) {
    // With two players, the map is at the bottom, where companions would cover the "use" button.
    constexpr float belowPurse = 208;
    const float height = object().parent()->get<RectTransform>()->realSize().y - belowPurse;
    // The height is in the parent's units and is divided by the scale to get the bar's own. A
    // parent 1080 high at a scale of 0.74 gives 872 / 0.74 + 208, about 1386.
    return pets->localPosition(Vec2{154, height / object().localScale().y + 208});
  }
  // For a map of 200 x 180: {160, 150} when the companions have a tab of their own, {170, -30}
  // below the map, and {-75, 150} beside it.
  pets->localPosition(sharing == Sharing::Disabled ? Vec2{160, 150}
                      : sharing == Sharing::Down   ? Vec2{170, 150 - size.y}
                                                   : Vec2{125 - size.x, 150});
}

// Returns the nearest tab that has a button.
int UI_RightTopBar::NextTab(int index) const {
  // Indices past either end wrap round: 4 becomes 0, and -1 becomes 3 and then searches downwards.
  // If the companions' button is hidden, -1 therefore ends at quests (2), provided that button is
  // visible.
  const int step = index < 0 ? -1 : 1;
  if (index >= tabCount) index = 0;
  if (index < 0) index = tabCount - 1;
  if (Tab(index) == Tab::minimap && canShowMapIndex == 0) {
    // Asking for a minimap that is not there closes the open tab. If none is open, it leads to
    // quests or else companions.
    if (cur_state != Tab::disabled) return 0;
    return int(!IsHidden(Tab::quests) ? Tab::quests
               : !IsHidden(Tab::pets) ? Tab::pets
                                      : Tab::disabled);
  }
  while (index > 0 && index < tabCount && IsHidden(Tab(index))) index += step;
  // Searching upwards past the last tab ends at 4, which becomes 0, `disabled`.
  return index % tabCount;
}

void UI_RightTopBar::ChangeTab(int index) {
  if (GameManager::Instance && GameManager::Instance->screenState == Screen::INPUT_SETTINGS) return;
  const Tab chosen = Tab(NextTab(index));
  // Choosing the open tab again closes it.
  cur_state = chosen == cur_state ? Tab::disabled : chosen;
  isHiddenByPurse = false;
  show::menuSound(tabSound);
  Prefs::SetInt(keys::RTB_state, int(cur_state));
  // A choice by the player overrules the remembered companions' tab.
  Prefs::SetInt(petsTabWasOpen, 0);
  UpdateTabs();
  ShowMapScreen(false);
}

// Does not touch the stored tab, so the player's own choice is still there next time.
void UI_RightTopBar::ShowObjectives() {
  ShowButton(Tab::quests, true);
  cur_state = Tab::quests;
  UpdateTabs();
}

void UI_RightTopBar::HasPets(bool has) {
  const bool ownTab = has && !IsCombined();
  ShowButton(Tab::pets, ownTab);
  // Reopens the tab only if no other one is open, so it never takes the place of something the
  // player is looking at.
  if (ownTab && Prefs::GetInt(petsTabWasOpen) == 1 && cur_state == Tab::disabled) {
    cur_state = Tab::pets;
    UpdateTabs();
  } else if (ownTab) {
    Prefs::SetInt(petsTabWasOpen, 0);
  } else if (cur_state == Tab::pets) {
    cur_state = Tab::disabled;
    UpdateTabs();
    Prefs::SetInt(petsTabWasOpen, 1);
  }
}

// --- The map ---

void UI_RightTopBar::ShowMapScreen(bool show) {
  if (!show) {
    // Has to be read first, because CloseMap clears it.
    const bool wasOpen = minimap->fullscreen;
    CloseMap();
    if (!wasOpen) return;  // leaves other open windows alone
    if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayersAll(true);
    return changeScreen(Screen::GAME);
  }
  minimap->fullscreen = true;
  minimap->UpdateMapBorder(true);
  MapFullscreen->get<QDUI_Controller>()->Show();
  // The second player's code has already set this. The first player may have clicked the map.
  if (KeyBinding::Instance && KeyBinding::GetPlayer(0)->playing)
    KeyBinding::Instance->lastActivePlayer(0);
  changeScreen(Screen::OTHER);
}

void UI_RightTopBar::CloseMap() {
  // The flag is cleared as it is read, so closing twice restores the zoom only once. That matters
  // because tab changes also end up here.
  if (std::exchange(resetOnHide, false)) start(ResetZoom());
  const bool wasOpen = std::exchange(minimap->fullscreen, false);
  minimap->UpdateMapBorder(true);
  if (wasOpen) MapFullscreen->get<QDUI_Controller>()->Hide();
}

// Following is off for 0.3 seconds and comes back just before the old zoom is set. Fractions are
// cut off: 10.7 becomes 10.
engine::Routine UI_RightTopBar::ResetZoom() {
  minimap->EnableFollow(false);
  co_await engine::realSeconds(0.3);
  minimap->EnableFollow(true);
  minimap->SetFov(engine::toIntTowardZero(oldScale));
}

void UI_RightTopBar::ShowFullMap() {
  // A second call while the full map is open keeps the first scale; otherwise the widened view
  // would be taken for the player's own.
  if (!std::exchange(resetOnHide, true)) oldScale = minimap->currentFov;
  for (int i = 0; i < 4; ++i) minimap->ButtonZoomOut();
  ShowMapScreen(true);
  // Zooms so that both the hero and the stairs are visible.
  const auto floor = Generation::Instance;
  const auto hero = heroWhoPressed();
  // Without a hero or stairs the map simply stays four steps zoomed out.
  if (!hero || !floor || !floor->stairsOnThisFloor) return;
  const Vec2 from = hero->object().position(), to = floor->stairsOnThisFloor->position();
  constexpr float narrowest = 4 / 3.f, edge = 2;
  const float apart = std::max(std::abs(to.x - from.x) / narrowest, std::abs(to.y - from.y));
  // Distances across are divided by 4/3 because the view is at least that much wider than high.
  // Stairs 40 to the right and 24 up need max(30, 24) = 30, hence a zoom of 30 / 2 + 2 = 17. A
  // view that is already wider is kept.
  minimap->SetFov(engine::toIntNearest(std::max(minimap->currentFov, apart / 2 + edge)));
  // On the largest floors, at least the hero stays visible.
  const float share = std::min(0.5f, (minimap->currentFov - edge) / std::max(apart, 1.f));
  // At a zoom of 17 the share is min(0.5, 15 / 30), so the map centres halfway. If the zoom ends
  // at 12, the share is 10 / 30 and the centre lies nearer to the hero. The lower limit of 1 for
  // the distance prevents a division by zero when he stands on the stairs.
  minimap->object().position(engine::lerp(from, to, share));
}

void UI_RightTopBar::ClearMapFog() {
  if (MinimapFowController::Instance) MinimapFowController::Instance->ShowFow(false);
}

void UI_RightTopBar::MinimapZoom(bool zoomIn) {
  show::menuSound(zoomSound);
  zoomIn ? minimap->ButtonZoomIn() : minimap->ButtonZoomOut();
}

// --- The gamepad's trigger ---

void UI_RightTopBar::UpdateRT(bool pressed) {
  // Stores the new state and compares it with the old one, so repeated calls with the same value
  // do nothing.
  if (pressed == std::exchange(rtPrevState, pressed)) return;
  ShowTriggerHints();
  if (const auto pets = GameManager::Instance ? GameManager::Instance->PetUI : nullptr)
    pressed ? pets->GamepadSelectPet(0) : pets->GamepadDeselectPet();
  if (cur_state == Tab::minimap && resizeMinimapComponent) resizeMinimapComponent->SaveScale();
}

// While the menus use a gamepad, exactly one of the two groups is shown, depending on the trigger;
// otherwise both are hidden.
void UI_RightTopBar::ShowTriggerHints() {
  hintsForGamepad_ = KeyBinding::menusUseGamepad();
  for (const auto& hint : gamepad_RTs) display::show(hint, hintsForGamepad_ && !rtPrevState);
  for (const auto& hint : gamepad_RT_objects) display::show(hint, hintsForGamepad_ && rtPrevState);
}
