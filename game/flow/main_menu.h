#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/persistence/snapshot_record.h"

class WarningPopup;

// The scene after the program's start and after every run. It updates stored values of older
// versions and continues with a saved floor, the fortress, or a new game.
class MainMenuManager : public engine::Component {
 public:
  bool BETA = false;                             // off: signs in to the platform at the start
  engine::Ref<engine::SceneObject> CAMERA;       // template, which includes the music
  engine::Ref<engine::SceneObject> LoadWarning;  // asks whether to load an earlier save
  engine::Ref<engine::SceneObject> LoadTutorialWarn;
  engine::Ref<engine::SceneObject> LoadDungWarn;  // asks whether to resume a saved floor
  engine::Ref<WarningPopup> warningPopup;
  engine::Ref<engine::SceneObject> CheckInput;
  std::vector<engine::Ref<engine::Button>> langButtons;  // in the order of the stored numbers
  engine::Ref<engine::SceneObject> def_Lang;
  engine::Ref<engine::SceneObject> text_checkDataInCloud;

  std::optional<SavingDataClass> data;  // the earlier save
  bool isDataInFile = false;            // false: in the platform's cloud
  bool silentSelectLanguage = false;    // the device's language was used
  bool loadDataFinished = false;        // the cloud has responded, or taken too long

  void created() override;
  void started() override;
  void frame() override;
  void LoadNormal();

  // New installation
  void LangButton(int index);
  engine::Routine ShowLangButtonsCoroutine(bool show);
  engine::Routine NewGame();
  void ActionOnLoadFromCloud(const std::string& cloudString);
  bool HasLocalSave();
  void ShowLoadWarning(bool show);
  void LoadComplete();
  void NewGameStart(bool resetSettings = true);
  void NewGameButton();
  void ChoseInputButton(int i);  // 1: gamepad

  // The saved floor
  void LoadDungConfirm();
  void LoadDungCancel();
  void LoadDungReturnGuild_Confirm();
  void LoadDungReturnGuild_Cancel();

  // The tutorial
  void ButtonStartTutorial();
  void ButtonSkipTutorial();

 private:
  std::string question_;  // text of the question about the saved floor
  bool isForTwo_ = false;
  engine::Routine enter();
  engine::Routine beginProgram();
  void askAboutFloor();
  void offerFoundSave();
  engine::Routine beginAfterTitle();
  void closeWindows();
  void startTutorial();
};

// Migrations of stored values. Each runs only once.
namespace migrations {
void beforeScreenSetup();
void afterScreenSetup();
}  // namespace migrations
