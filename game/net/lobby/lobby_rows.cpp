/*
 * Draws the rows of the lobby: the places in a room with their players, and the rooms in the list.
 * PlayerContainer::Initialize links a row and a LobbyPlayer in both directions, after which the
 * player writes his name, class and levels into the row himself. RoomContainer::Initialize keeps
 * the session and draws it from the host's token, and JoinRoom later hands that same session on.
 * Sprites, titles and the actions behind the buttons come from NetworkConnectManager::Instance,
 * which has to exist while rows are in use.
 */
#include "game/net/lobby/lobby_rows.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/custom_dropdown.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/location_row.h"

COMPONENT(PlayerContainer, Title, lvl_Base, lvl, charIcon, readyIcon, btn_kick, btn_lock,
          btn_unlock, choseColorDD, KickPlayer)
COMPONENT(RoomContainer, number, title, lvl, places, defFloor, locationTxt, charIcon, lockIcon,
          join, tip_playersInRoom, JoinRoom)

using engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char* oldVersion = "1.28";  // the last version that did not send its number

Ref<NetworkConnectManager> lobby() { return NetworkConnectManager::Instance; }

// Gives no picture for a class index outside the icons, since the index may come from another
// player's game.
Ref<engine::Picture> classIcon(int hero) {
  const auto& icons = lobby()->charIcons;
  return hero >= 0 && hero < int(icons.size()) ? icons[std::size_t(hero)] : nullptr;
}

void showGlyph(const engine::Component* below, bool on) {
  using Inactive = engine::SceneObject::Inactive;
  // The search includes inactive objects, because a glyph hidden by an earlier call must be found
  // again to be shown.
  if (below) display::show(below->object().getInChildren<KeyIconObject>(Inactive::Include), on);
}

}  // namespace

// --- A player ---

void PlayerContainer::Initialize(const Ref<net::Entity>& playerInfo, int index, bool isMine,
                                 bool /*isServer*/) {
  // Without a player, index -1 means a closed place and any other index an open one.
  const bool hasPlayer = playerInfo && index >= 0;
  if (hasPlayer) lobbyPlayer = playerInfo->get<LobbyPlayer>();
  hasPlayer ? showPlayer(isMine) : showNobody(index == -1);
  // Comes after lobbyPlayer is set, because it decides from the player whether the colours can be
  // opened.
  placeColours(index, isMine);
  initialized = bool(playerInfo);
}

void PlayerContainer::showPlayer(bool isMine) {
  // Has to be set before drawRow, which writes into the row through this link.
  lobbyPlayer->PC = this;
  display::show(btn_lock, false);
  display::show(btn_unlock, false);
  display::show(charIcon, true);
  Title->colour = isMine ? engine::Colour{0.85f, 0.47f, 0.05f, 1} : engine::Colour{1, 1, 1, 1};
  // The host can kick everybody but himself; for clients the button stays hidden.
  display::show(btn_kick, lobbyPlayer->isAttached() && !lobbyPlayer->isOwner() && net::isHost());
  lobbyPlayer->drawRow();
  SelectGamepad(isMine);
}

void PlayerContainer::showNobody(bool isClosed) {
  engine::log::info("PlayerContainer initialized: player is null");
  display::write(lvl_Base, "");
  display::write(lvl, "");
  display::show(btn_kick, false);
  display::show(charIcon, false);
  // Also paints the background grey, so it has to run before the line below that gives an empty
  // place its own colour.
  SelectGamepad(false);
  display::write(Title, upper("- " + (isClosed ? strClosed : strOpened).text() + " - "));
  get<engine::Image>()->colour = {0, 0, 0, isClosed ? 0.75f : 0.52f};
  display::show(btn_lock, !isClosed);
  display::show(btn_unlock, isClosed);
}

// Moved out of the row, because the rows below would cover the open list of colours.
void PlayerContainer::placeColours(int index, bool isMine) {
  if (!choseColorDD) return;
  const auto& places = lobby()->rootOfDummiesInRoom;
  // Only the own row's list moves out, and only if there is a holder for its index. In other cases
  // the list returns to its row, which matters when a row is used again for another player.
  const bool isAbove = isMine && places && index >= 0 && index < places->childCount();
  const Ref<engine::SceneObject> colours(&choseColorDD->object());
  const Ref<engine::SceneObject> parent = isAbove ? places->child(index) : &object();
  choseColorDD->PC = this;
  if (colours->parent() != parent)
    colours->setParent(parent, engine::SceneObject::Keep::LocalPlace);
  // Players can open only their own list of colours.
  if (lobbyPlayer)
    colours->get<engine::Button>()->interactable(lobbyPlayer->isAttached() &&
                                                 lobbyPlayer->isOwner());
}

void PlayerContainer::SelectGamepad(bool selected) {
  constexpr float grey = 0.5f;
  get<engine::Image>()->colour = selected ? engine::Colour{} : engine::Colour{grey, grey, grey, 1};
  // The background shows the selection for every input device, the key glyphs only for a gamepad.
  if (!KeyBinding::menusUseGamepad() || !lobbyPlayer) return;
  // A glyph appears only where its button has an effect: kicking for the host, colours on the own
  // row.
  showGlyph(btn_kick.get(), selected && net::isHost());
  showGlyph(choseColorDD.get(), selected && lobbyPlayer->isOwner());
}

void PlayerContainer::ChangeReadyState(bool ready) {
  const auto& sprite = ready ? lobby()->readySprite : lobby()->notReadySprite;
  const engine::Colour colour = ready ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1};
  const auto show = [&](const Ref<engine::Image>& icon) {
    if (!icon) return;
    icon->picture = sprite;
    icon->colour = colour;
  };
  show(readyIcon);
  // On a client, the start button shows the player's own readiness, so his row updates its icon,
  // caption and hint as well. Rows of others, and the host, stop here.
  if (!net::isClient() || !lobbyPlayer || !lobbyPlayer->isOwner()) return;
  show(lobby()->startReadyIcon);
  display::write(lobby()->startClientCaption, upper((ready ? strReady : strNotReady).text()));
  display::write(lobby()->startClientHint,
                 translate(ready ? "Network/UI/HintReady" : "Network/UI/HintNotReady"));
}

void PlayerContainer::SelectColor(int colorIndex, bool useNormalize) {
  // A negative index is ignored; playerColor() gives -1 for a player who has left.
  if (colorIndex >= 0 && choseColorDD) choseColorDD->SelectItem(colorIndex, useNormalize);
}

void PlayerContainer::KickPlayer() {
  // Tested here, so that callers such as the gamepad's A button need not know who the host is.
  if (net::isHost()) lobby()->AskKickPlayer(lobbyPlayer);
}

void PlayerContainer::destroyed() {
  // The list of colours may hang under another parent, in which case it would outlive the row.
  if (choseColorDD) engine::destroy(Ref<engine::SceneObject>(&choseColorDD->object()));
}

// --- A room ---

void RoomContainer::Initialize(int index, const net::Session& newSession, const std::string& id,
                               const RoomProtocolToken& token) {
  display::write(number, std::to_string(index));
  // Stored before UpdateValues, which reads the number of connections from it.
  session = newSession;
  session_id = id;
  UpdateValues(token);
}

void RoomContainer::UpdateValues(const RoomProtocolToken& token) {
  // The title can contain a name chosen by another player, so tags in it must not reach the label.
  display::write(title, engine::plainText(lobby()->titleOf(token)));
  charIcon->picture = classIcon(token.hostClassIndex);
  display::write(lvl,
                 std::to_string(token.hostLvlBase) + "/" + std::to_string(token.hostLvlCharacter));
  display::write(defFloor, std::to_string(token.startFloor));
  const auto& known = WorldManager::Instance->locationsList;
  if (token.locationIndex >= 0 && token.locationIndex < int(known.size()))
    display::write(locationTxt, known[std::size_t(token.locationIndex)]->Name());
  // Switches the icon's parent, so that whatever surrounds the icon goes with it.
  display::show(lockIcon->object().parent(), token.hasPassword);
  display::write(places,
                 std::to_string(session.connections) + "/" + std::to_string(token.maxPlayers));
  // Assigned afresh on each update, and before showJoin appends its reasons. In the other order
  // the reasons would be lost, and without the assignment they would pile up.
  if (tip_playersInRoom)
    tip_playersInRoom->customText = GameManager::charClass(token.hostClassIndex) + " [" +
                                    engine::plainText(token.hostNickname) + "]";
  showJoin(token);
}

void RoomContainer::showJoin(const RoomProtocolToken& token) {
  constexpr float small = 20, large = 24;
  const auto face = join->get<engine::Image>();
  const auto caption =
      join->object().getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
  const auto show = [&](bool isShown, bool isUsable, const std::string& text, float size) {
    display::show(join, isShown);
    join->interactable(isUsable);
    caption->fontSize = size;
    display::write(caption, text);
  };
  const auto explain = [&](const char* term) {
    if (tip_playersInRoom) tip_playersInRoom->customText += "\n" + translate(term);
  };
  // With 4 places, 3 connections leave room and 4 do not.
  const bool hasRoom = session.connections < token.maxPlayers;
  // For a run already begun, the face turns transparent and only the orange text remains.
  face->colour = token.gameWasStarted ? engine::Colour{0, 0, 0, 0} : engine::Colour{};
  // The tests go from the strongest reason to the weakest, and the first that fits returns. A room
  // whose run has begun is thus not also reported for its version, and its button stays visible
  // even if the room is full.
  if (token.gameWasStarted) {
    explain("Network/UI/JoinInGameTip");
    return show(true, false, "<color=orange>" + translate("Network/UI/JoinInGame") + "</color>",
                small);
  }
  // A token without a version never matches, even if this game has no stored version either. It is
  // shown as 1.28.
  if (token.gameVersion.empty() ||
      token.gameVersion != Prefs::GetString(keys::version, oldVersion)) {
    explain("Network/UI/JoinBadVersionTip");
    const std::string theirs = token.gameVersion.empty() ? oldVersion : token.gameVersion;
    return show(hasRoom, false,
                "<color=red>" + translate("Network/UI/JoinBadVersion") + " (" +
                    engine::plainText(theirs) + ")</color>",
                small);
  }
  // A full room hides the button, so the tooltip is what tells the reason.
  if (!hasRoom) {
    explain("Network/Debug/ErrorRoomFull");
    explain("Network/Debug/OtherRooms");
  }
  show(hasRoom, true, translate("Network/UI/JoinBtn"),
       Prefs::GetInt(keys::lang, 0) == 0 ? large : small);
}

void RoomContainer::JoinRoom() { lobby()->Btn_JoinSession(session); }
