#include "game/net/lobby/network_connect_manager.h"

#include "engine/core/type.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"

COMPONENT(PlayerContainer, Title, lvl_Base, lvl, charIcon, readyIcon)
COMPONENT(NetworkCallbacks)
COMPONENT(NetworkConnectManager, DungeonNetworkManagerPrefab, PlayerInfoPrefab, BackendLoginPrefab,
          LobbyContainer, CreateRoomGo, SetPasswordGo, regionsList, lobbyLocationTitle,
          passwordWarning, newRoomTitle, newRoomPassword, joinPassword, newRoomUsePassword,
          RoomContainer, roomTitleText, HostSetPasswordGo, hostPassword, charIcons, useDebug,
          progressText, warningText, warningCaption, askText, askCancelCaption, askConfirmCaption,
          logText, stateText, progressGo, progressDisconnect, warningGo, warningSecondClose, askGo,
          logGo, debugDeleteCB, debugDeleteBP, debugShutdown, Btn_CloseNetwork, Btn_ShowLobby,
          Btn_UpdateRoomsList, Btn_ConfirmCreateNewRoom, PasswordWindow_TryJoinBtn,
          InRoomBtn_ConfirmTokenChanges, Btn_SelectStartFloor, Btn_StartGame, Btn_RoomLeft,
          WarningConfirm, AskWindow_OnConfirm, AskWindow_OnCancel, UpdateNetworkStateText,
          DebugBtn_DeleteCB, DebugBtn_DeleteBP, DebugBtn_Shutdown, DebugBtn_ClearLogs,
          DebugBtn_DisableLogs)

NetworkConnectManager::NetworkConnectManager() = default;
NetworkConnectManager::~NetworkConnectManager() = default;
