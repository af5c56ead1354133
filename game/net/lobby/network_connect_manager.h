#pragma once

#include <optional>

#include "engine/core/types/enums.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"

class CustomDropdownItem;
class PlayerContainer;
class RoomProtocolToken;
struct InputDataTriggers;

// The multiplayer lobby. On the world map, it lists and creates rooms; in a run, it can only open
// the run to others. It also starts and stops the network.
class NetworkConnectManager : public GlobalEventListener {
 public:
  // What happens after the current session has ended.
  NESTED_ENUM(AfterDisconnectProcess, _none = 0, ConnectAsServer = 1, ConnectAsClient = 2,
              DisconnectAll = 3)
  NESTED_ENUM(WarningTypes, _none = 0, LeftRoom = 1, LeftRoomIfMaster = 2, HelloMultiplayer = 3,
              NotAvailableInPublicBeta = 4)
  using AskDelegate = std::function<void()>;
  static constexpr int startFloors[] = {1, 5, 10, 25, 50};

  static inline engine::Ref<NetworkConnectManager> Instance;

  NetworkConnectManager();
  ~NetworkConnectManager() override;

  static bool InWorldLobby();
  static int PlayersCount();  // players in the session, including this one
  static bool IsShowed();     // whether any window is open; the world map then ignores buttons

  // --- Session ---

  engine::Ref<engine::SceneObject> DungeonNetworkManagerPrefab, PlayerInfoPrefab;
  engine::Ref<engine::SceneObject> BackendLoginPrefab;  // created in scenes without an account
  AfterDisconnectProcess afterDisconnectProcess = AfterDisconnectProcess::_none;
  bool netShutdownBegin = false;            // the session is ending
  std::optional<net::Session> tempSession;  // the room that the player wants to join

  // Static, because a room continues in the run, where another lobby takes over.
  static inline engine::Ref<net::Entity> MyEntity;  // own LobbyPlayer; empty: not in a room
  static inline std::string roomPassword;           // only known to the host; empty: no password

  void StartNetwork(bool server);
  void leaveFor(AfterDisconnectProcess next);  // waits for the end of the current session
  void Btn_CloseNetwork(bool showDebug = false);
  engine::Routine WaitBackend();

  void created() override;
  void NetworkStartBegin() override;
  void NetworkStartDone() override;
  void NetworkStartFailed(const std::string& reason) override;
  void NetworkShutdownBegin(const WhenDone& whenDone, const std::string& reason) override;
  void SessionListUpdated(const std::vector<net::Session>& list) override;
  void SessionCreatedOrUpdated(const net::Session& session) override;
  void SessionCreationFailed() override;
  void SessionConnected(const net::Session& session) override;
  void SessionConnectFailed(const net::Session& session) override;
  void ConnectRequest(int request, const std::shared_ptr<net::Token>& token) override;
  void ConnectRefused(const std::shared_ptr<net::Token>& token) override;
  void ConnectFailed() override;
  void Connected(int connection) override;
  void Disconnected(int connection) override;

  // --- The list of rooms ---

  engine::Ref<engine::SceneObject> LobbyContainer;  // includes its windows
  engine::Ref<engine::SceneObject> LobbyUI;         // only the list
  engine::Ref<engine::SceneObject> rooms;           // parent of the rows
  engine::Ref<engine::SceneObject> roomTemplate, separatorTemplate;
  engine::Ref<engine::SceneObject> nicknameButton;
  engine::Ref<engine::Label> lobbyLocationTitle, GameVersion, emptyNotice;
  engine::Ref<engine::Button> createRoom;

  void Btn_ShowLobby();
  void ShowLobby();
  void ShowLogScreenAsk();
  void ShowLoginScreen();
  void Btn_UpdateRoomsList();
  void Btn_JoinSession(const net::Session& session);  // asks for the password if there is one
  void PingSessions(const std::vector<net::Session>& list);  // updates the list
  void ClearRoomsList();
  void UpdateGameVersionString();
  std::string titleOf(const RoomProtocolToken& token) const;
  std::string GetMyRoomTitle() const;
  std::string GetOtherPlayerRoomTitle(const std::string& hostName) const;

  // --- Opening a room ---

  engine::Ref<engine::SceneObject> CreateRoomGo;
  engine::Ref<engine::TextInput> newRoomTitle, newRoomPassword;
  engine::Ref<engine::Toggle> newRoomUsePassword, newRoomShowPassword;
  engine::Ref<engine::Label> newRoomTitleWarning, newRoomPasswordWarning;
  std::vector<engine::Ref<engine::Button>> newRoomPlayersMaxArray;  // for 2, 3 and 4
  engine::Ref<engine::Button> createRoomButton;
  int newRoomMaxOfPlayers = 2;

  void Btn_ShowCreateNewRoom();
  void Btn_HideCreateNewRoom();
  void Btn_NewRoomSelectMaxPlayers(int index);
  void CheckCanCreateRoom();
  void OnChangePasswordProgress();
  void OnChangeUsePasswordToggle();
  void OnChangeShowPasswordToggle();
  void Btn_ConfirmCreateNewRoom();

  // --- Joining a locked room ---

  engine::Ref<engine::SceneObject> SetPasswordGo;
  engine::Ref<engine::Label> joinRoomTitle, passwordWarning;
  engine::Ref<engine::TextInput> joinPassword;
  engine::Ref<engine::Toggle> joinShowPassword;
  engine::Ref<engine::Button> joinButton;

  void ShowPasswordWindow();
  void HidePasswordWindow();
  void PasswordWindow_toggleShow();
  void PasswordWindow_OnUpdatePassword();
  void PasswordWindow_TryJoinBtn();

  // --- The player's name ---

  engine::Ref<engine::SceneObject> NicknameGo;
  engine::Ref<engine::TextInput> newNickname;
  engine::Ref<engine::Label> nicknameFindings, nicknameWarning;
  engine::Ref<engine::Button> nicknameConfirm;

  void Btn_ChangeNicknameStart();
  void Btn_HideNickname();
  void ChangeNickname_CheckNick();
  void Btn_ChangeNicknameConfirm();
  void ChangeNicknameSuccess();

  // --- A room ---

  engine::Ref<engine::SceneObject> RoomContainer;  // visible while the player is in a room
  engine::Ref<engine::Label> roomTitleText, roomLocationTitle;
  engine::Ref<engine::SceneObject> lockedMark, unlockedMark;
  engine::Ref<engine::Button> changePasswordButton;
  engine::Ref<engine::SceneObject> playersRoot, playerTemplate;
  engine::Ref<engine::SceneObject> rootOfDummiesInRoom;  // children: positions of rows
  engine::Ref<engine::SceneObject> freePlaces;           // one behind each row
  std::vector<engine::Ref<engine::Picture>> charIcons;   // by class
  engine::Ref<engine::Picture> readySprite, notReadySprite;
  std::vector<engine::Ref<PlayerContainer>> AllPlayers;  // at most 4
  engine::Ref<LobbyPlayer> tempKickEntity;               // the player whom the host may remove
  engine::Ref<PlayerContainer> gamepad_selectedPlayer;
  engine::Ref<CustomDropdownItem> gamepad_currentColorSelected;

  engine::Ref<engine::SceneObject> AddPlayerInRoom(const engine::Ref<net::Entity>& entity);
  void RemovePlayerInRoom(const engine::Ref<net::Entity>& entity);
  void InRoomUpdatePlayerList();
  void NormalizePlayerList();
  void ClearPlayersList();
  void ReloadPlayersInRoom();
  void SelectPlayer(int index);
  void AskKickPlayer(const engine::Ref<LobbyPlayer>& player);
  void AskKickPlayer_Confirm();
  void AskKickPlayer_Cancel();
  void Btn_RoomLeft();
  void RoomLeft();

  // --- Choices of the host ---

  engine::Ref<engine::SceneObject> HostSetPasswordGo;
  engine::Ref<engine::Label> hostRoomTitle, hostPasswordWarning;
  engine::Ref<engine::TextInput> hostPassword;
  engine::Ref<engine::Toggle> hostShowPassword;
  engine::Ref<engine::Button> hostPasswordConfirm;
  std::vector<engine::Ref<engine::Button>> startFloorList;  // in the order of startFloors
  engine::Ref<engine::SceneObject> startFloorMark;  // for gamepads, with arrows to both sides
  int startFloorIndex = 0;

  void InRoomBtn_ChangePasswordState();
  void InRoomBtn_HidePassword();
  void InRoomPasswordWindow_toggleShow();
  void InRoomPasswordWindow_OnUpdatePassword();
  void InRoomBtn_ConfirmTokenChanges();  // changes the host's password; nobody has to leave
  void Btn_SelectStartFloor(int index);
  void UpdateStartFloorButtons(int index);
  void UpdateStartFloorButtons_Deep(int depth);
  void UpdateStartFloorGamepadTriggers();
  void CancelPendingStartFloorTriggers();

  // --- Starting the run ---

  engine::Ref<engine::Button> startButton;
  engine::Ref<engine::Image> startReadyIcon;
  engine::Ref<engine::Label> startHostCaption, startClientCaption, startClientHint;

  void Btn_StartGame();  // starts the run, or changes whether a guest is ready
  void StartGame();
  // Counts the floors above the start for the host's record, as when he starts alone.
  static void skipFloorsAbove(int place, int depth);

  void frame() override;  // handles gamepad buttons

  // --- Messages ---

  bool useDebug = true;  // false: no progress or warnings
  engine::Ref<engine::Label> progressText, warningText, warningCaption, askText, askCancelCaption,
      askConfirmCaption, logText, stateText;
  engine::Ref<engine::SceneObject> progressGo, progressDisconnect;  // the second only after a while
  engine::Ref<engine::SceneObject> warningGo, warningSecondClose, askGo, logGo;
  engine::Ref<engine::SceneObject> debugDeleteCB, debugDeleteBP, debugShutdown;
  WarningTypes currentWarnType = WarningTypes::_none;
  AskDelegate askOnConfirm, askOnCancel;
  std::vector<std::string> logs;  // newest first

  engine::LocalText strRoomOfPlayer{"Network/UI/strRoomOfPlayer"};
  engine::LocalText strPassDisable{"Network/UI/strPassDisable"};
  engine::LocalText strPassUpd{"Network/UI/strPassUpd"};
  engine::LocalText warnRoomTitleTooShort{"Network/Debug/warnRoomTitleTooShort"};
  engine::LocalText warnPassError{"Network/Debug/warnPassError"};
  engine::LocalText prgrsRoomsListUpdate{"Network/Debug/prgrsRoomsListUpdate"};
  engine::LocalText prgrsRoomCreate{"Network/Debug/prgrsRoomCreate"};
  engine::LocalText prgrsReConnect{"Network/Debug/prgrsReConnect"};
  engine::LocalText prgrsReturnToLobby{"Network/Debug/prgrsReturnToLobby"};
  engine::LocalText prgrsRoomConnect{"Network/Debug/prgrsRoomConnect"};
  engine::LocalText prgrsCnctErrorReturn{"Network/Debug/prgrsCnctErrorReturn"};
  engine::LocalText prgrsCnctErrorPassNotNeed{"Network/Debug/prgrsCnctErrorPassNotNeed"};
  engine::LocalText prgrsServerConnect{"Network/Debug/prgrsServerConnect"};
  engine::LocalText askWindow_kickPlayer{"Network/Debug/askKickPlayer"};
  engine::LocalText askWindow_returnToLobby{"Network/Debug/askWindow_returnToLobby"};
  engine::LocalText askWindow_startGame{"Network/Debug/askWindow_startGame"};
  engine::LocalText warnWindow_error{"Network/Debug/warnWindow_error"};
  engine::LocalText warnWindow_errorNet{"Network/Debug/warnWindow_errorNet"};
  engine::LocalText warnWindow_errorPlayerLeaved{"Network/Debug/warnWindow_errorPlayerLeaved"};
  engine::LocalText warnWindow_helloMultiplayer{"Network/Debug/warnWindow_helloMultiplayer"};

  // Shows what is happening, followed by moving dots. An empty text hides the window.
  void ShowProgressText(const std::string& value, bool showDisconnectButton = false);
  void ShowWarning(const std::string& value, WarningTypes warnType);  // unless one is open
  void WarningConfirm();
  // Empty captions are replaced by the usual ones.
  void ShowAskWindow(const std::string& warningText, const std::string& cancelText,
                     const std::string& confirmText, AskDelegate onConfirm,
                     AskDelegate onCancel = {});
  void AskWindow_OnConfirm();
  void AskWindow_OnCancel();
  void CloseAskWindow();
  void AddLog(const std::string& text);
  void UpdateNetworkStateText();
  void DebugBtn_DeleteCB();
  void DebugBtn_DeleteBP();
  void DebugBtn_Shutdown();
  void DebugBtn_ClearLogs();
  void DebugBtn_DisableLogs();

 private:
  engine::Routine StartNetworkCoroutine(bool server);
  engine::Routine watchStart();
  engine::Routine answerJoinRequests();
  void answerGuest(int request);
  void NetworkShutdownDone();
  void openRoom();
  void tellEverybodyToLeave();
  void enterRoom();
  void warnOfNetwork(const char* term);
  engine::Routine animateDots(std::string value);

  void showList();
  void selectFirst(const engine::Ref<engine::SceneObject>& room, bool wasAwaited);
  void showEmptyNotice(bool isEmpty);
  std::string quotedTitle(const RoomProtocolToken& token) const;
  void drawNickname();
  engine::Ref<PlayerContainer> rowOf(const engine::Ref<LobbyPlayer>& player);
  void drawRoom(const RoomProtocolToken& token);
  void drawStart();
  static bool isEverybodyReady();
  void markStartFloor(int index);
  void reportRun(int depth);

  // Gamepad buttons, depending on what is shown
  void readWindows(const InputDataTriggers& pressed);
  void readList(const InputDataTriggers& pressed);
  void readRoom(const InputDataTriggers& pressed);
  void readColours(const InputDataTriggers& pressed);

  // A player who wants to join and waits for an answer.
  struct JoinRequest {
    int request;
    std::string password;
  };
  std::deque<JoinRequest> joinRequests_;
  engine::RoutineHandle starting_, watchdog_, dots_, answering_;
  double tapBegan_[2] = {-1, -1};  // start of a tap on L2 and R2, in real time; -1: none
};
