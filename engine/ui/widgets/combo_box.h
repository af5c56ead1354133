#pragma once

#include "engine/ui/dropdown.h"

namespace engine {

class RecyclingList;

// A dropdown for long lists. The open list has a field "filter": typing there reduces the options,
// and Enter chooses the first remaining one.
class ComboBox : public Dropdown {
 public:
  static constexpr int none = -1;

  std::string placeholder;           // shown if nothing is chosen
  Event<int, std::string> onChosen;  // by the player, even if it is the same option again

  void setOptions(std::vector<std::string> texts, int index);  // raises no events
  void clear();                                                // chooses nothing; raises no events
  const std::string& text() const;                             // the chosen option

  void open() override;
  void frame() override;
  bool pointerClicked(const PointerEvent&) override;

 protected:
  void addRows(const Ref<SceneObject>& row) override;
  void choose(int index) override;

 private:
  void filterOptions(std::string typed);
  void fillMatch(SceneObject& row, int place);
  void takeFirst(std::string typed);

  Ref<RecyclingList> rows_;
  std::vector<int> matches_;  // indices of matching options
  bool byMouse_ = false;
};

}  // namespace engine
