#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"

class DialogueAnswerNode;
class DialogueContainer;
class DialogueEvent;
class DialogueGraph;
class DialogueNode;
class SO_DialogueSpeaker;
class WindowLayer;

// The full-screen dialogue in the fortress and its screens: a portrait, text that appears letter by
// letter, and answers. Uses real time.
class VisualNovel_DialogueSystem : public engine::Component {
 public:
  NESTED_ENUM(pressTypes, _none = 0, PC = 1, Gamepad = 2, RU = 3, OTHER = 4)
  using Answers = std::vector<engine::Ref<DialogueAnswerNode>>;
  using Chosen = std::function<void(engine::Ref<DialogueNode>)>;

  engine::Ref<engine::Image> img_BG, img_textBG, img_npcPreview, img_npcOverlay;
  engine::Ref<engine::RectTransform> rect_header;
  engine::Ref<engine::RectTransform> rect_answersRoot;  // its parent is shown with the view
  engine::Ref<engine::ScrollView> scrollRect_answers;
  engine::Ref<engine::SceneObject> template_answerButton;
  engine::Ref<engine::Label> tmp_npcName, tmp_dialogue, tmp_pressToContinue;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide;
  std::vector<engine::Ref<engine::Sound>> sfx_onClick, sfx_onShowAnswer;
  engine::Ref<engine::Sound> sfx_onSelectAnswer;
  std::vector<engine::Ref<engine::Sound>> sfx_onTextShows;  // not read
  engine::Ref<engine::SceneObject> locationManager;  // receives the events; empty: its own object
  engine::Ref<engine::SceneObject> btn_closeDialogue;

  engine::Event<> _onDialogueEnd;  // raised once, when the view closes
  engine::Ref<SO_DialogueSpeaker> _mainSpeaker;
  engine::Ref<DialogueContainer> _activeDialogueContainer;
  engine::Vec2 _defPos_imgPreview, _defPos_imgHeader, _defPos_textBG;
  bool _startAnimationFinished = false;
  bool _clickInThisFrame = false;  // until handled
  bool _activeAnswers = false;
  pressTypes _cachedPressType = pressTypes::_none;

  bool IsActive() const { return isActive_; }  // also while closing
  void IsActive(bool active) { isActive_ = active; }
  void ShowDialogue(engine::Ref<DialogueGraph> dialogue);  // replaces the current one
  void HideDialogue();
  void OnPressKey();
  void ShakeCamera(float duration, float strength);
  void InverseDialogueUI();
  void ResetInverse();
  void ClearAnswersButtons();
  void UpdateContainerSize(int answersCount);
  void CachePressType();
  std::string GetPressToContinueString();
  void KillTweens();
  void ForceKillAllTweens() { KillTweens(); }

  // For example, "<shake=0.5/2>" in a text shakes the view for 0.5 seconds with strength 2.
  static std::vector<std::string> FindNewCustomTags(const std::string& current,
                                                    const std::string& previous);
  static std::string RemoveCustomTags(const std::string& text);

  void created() override;
  void frame() override;
  void disabled() override { ForceKillAllTweens(); }

 private:
  engine::Routine open(engine::Ref<DialogueGraph> dialogue);
  engine::Routine DialogueProgress(engine::Ref<DialogueNode> activeNode);
  engine::Routine DrawText(std::string newText, std::string targetColor);
  engine::Routine awaitClick();
  engine::Routine ShowAnswers(Answers answers, Chosen onAnswerChosen);
  void showWidgets(bool shown);
  void presentSpeaker(const DialogueNode& line);
  void fire(const DialogueEvent& event);
  void addAnswerButtons(const Answers& answers);
  void follow(const DialogueAnswerNode& answer, const Chosen& onAnswerChosen);
  void dismissAnswers(int chosen);
  void finishTweens();

  engine::Ref<WindowLayer> layer_;  // blocks presses for the screen below
  bool isActive_ = false;
  int clicked_ = -1;  // index of the chosen answer
};
