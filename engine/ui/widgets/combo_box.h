#pragma once

#include "engine/ui/dropdown.h"

namespace engine {

class RecyclingList;

// A dropdown for any number of options. Its open list has a field "filter": what is typed there
// narrows the list, and Enter takes the first that is left.
class ComboBox : public Dropdown {
 public:
  static constexpr int none = -1;

  std::string placeholder;           // shown while nothing is chosen
  Event<int, std::string> onChosen;  // by the player, also the same option again

  void setOptions(std::vector<std::string> texts, int index);  // in silence
  void clear();                                                // nothing is chosen, in silence
  const std::string& text() const;                             // of the chosen option

  void open() override;
  void frame() override;
  bool pointerClicked(const PointerEvent&) override;

 protected:
  void addRows(const Ref<SceneObject>& row) override;
  void choose(int index) override;

 private:
  void narrow(std::string typed);
  void fillMatch(SceneObject& row, int place);
  void takeFirst(std::string typed);

  Ref<RecyclingList> rows_;
  std::vector<int> matches_;  // options, in their order
  bool byMouse_ = false;
};

}  // namespace engine
