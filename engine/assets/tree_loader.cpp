#include "engine/assets/tree_loader.h"

// Stands in until trees can be read from files: copies have no fields yet.
namespace engine {

std::vector<SceneObject*> TreeBuilder::loadScene(std::string_view) { return {}; }
bool TreeBuilder::sceneExists(std::string_view) { return false; }
std::string TreeBuilder::sceneName(std::string_view) { return {}; }

SceneObject* TreeBuilder::copy(const SceneObject& model) {
  auto* made = new SceneObject;
  made->name = model.name;
  made->tag = model.tag;
  made->layer = model.layer;
  made->localPosition_ = model.localPosition_;
  made->localAngle_ = model.localAngle_;
  made->localScale_ = model.localScale_;
  made->active_ = model.active_;
  for (Component* c : model.components_) made->add(c->type()).enabled_ = c->enabled_;
  for (SceneObject* child : model.children_) {
    made->children_.push_back(copy(*child));
    made->children_.back()->parent_ = made;
  }
  return made;
}

void TreeBuilder::discard(SceneObject*) {}

}  // namespace engine
