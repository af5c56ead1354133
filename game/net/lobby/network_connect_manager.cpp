/*
 * Registers the lobby component with the engine's type system and defines its constructor and
 * destructor. The behaviour declared in the header is implemented elsewhere, for instance with the
 * windows and the messages. The registration joins what a scene supplies, such as templates,
 * labels and buttons, with the methods that its controls call.
 */
#include "game/net/lobby/network_connect_manager.h"

#include "engine/core/types/type.h"
#include "game/net/lobby/lobby_rows.h"

// Besides the widgets, the list names handlers for buttons and inputs. State that arises at run
// time, such as tempSession, AllPlayers, currentWarnType and the logs, is left out. A member
// renamed in the header has to be renamed here too.
COMPONENT(NetworkConnectManager, DungeonNetworkManagerPrefab, PlayerInfoPrefab, BackendLoginPrefab,
          LobbyContainer, LobbyUI, createRoom, rooms, roomTemplate, separatorTemplate,
          nicknameButton, emptyNotice, lobbyLocationTitle, GameVersion, CreateRoomGo, newRoomTitle,
          newRoomPassword, newRoomUsePassword, newRoomShowPassword, newRoomTitleWarning,
          newRoomPasswordWarning, newRoomPlayersMaxArray, createRoomButton, SetPasswordGo,
          joinRoomTitle, passwordWarning, joinPassword, joinShowPassword, joinButton, NicknameGo,
          newNickname, nicknameFindings, nicknameWarning, nicknameConfirm, RoomContainer,
          roomTitleText, roomLocationTitle, lockedMark, unlockedMark, changePasswordButton,
          playersRoot, playerTemplate, rootOfDummiesInRoom, freePlaces, charIcons, readySprite,
          notReadySprite, HostSetPasswordGo, hostRoomTitle, hostPasswordWarning, hostPassword,
          hostShowPassword, hostPasswordConfirm, startFloorList, startFloorMark, startButton,
          startReadyIcon, startHostCaption, startClientCaption, startClientHint, useDebug,
          progressText, warningText, warningCaption, askText, askCancelCaption, askConfirmCaption,
          logText, stateText, progressGo, progressDisconnect, warningGo, warningSecondClose, askGo,
          logGo, debugDeleteCB, debugDeleteBP, debugShutdown, Btn_CloseNetwork, Btn_ShowLobby,
          Btn_UpdateRoomsList, Btn_ShowCreateNewRoom, Btn_HideCreateNewRoom,
          Btn_NewRoomSelectMaxPlayers, CheckCanCreateRoom, OnChangePasswordProgress,
          OnChangeUsePasswordToggle, OnChangeShowPasswordToggle, Btn_ConfirmCreateNewRoom,
          HidePasswordWindow, PasswordWindow_toggleShow, PasswordWindow_OnUpdatePassword,
          PasswordWindow_TryJoinBtn, Btn_ChangeNicknameStart, Btn_HideNickname,
          ChangeNickname_CheckNick, Btn_ChangeNicknameConfirm, InRoomBtn_ChangePasswordState,
          InRoomBtn_HidePassword, InRoomPasswordWindow_toggleShow,
          InRoomPasswordWindow_OnUpdatePassword, InRoomBtn_ConfirmTokenChanges,
          Btn_SelectStartFloor, Btn_StartGame, Btn_RoomLeft, WarningConfirm, AskWindow_OnConfirm,
          AskWindow_OnCancel, UpdateNetworkStateText, DebugBtn_DeleteCB, DebugBtn_DeleteBP,
          DebugBtn_Shutdown, DebugBtn_ClearLogs, DebugBtn_DisableLogs)

NetworkConnectManager::NetworkConnectManager() = default;
// Both are defaulted here because the header only declares PlayerContainer. This file includes
// lobby_rows.h, so the type is complete where the references in AllPlayers and
// gamepad_selectedPlayer are created and destroyed.
NetworkConnectManager::~NetworkConnectManager() = default;
