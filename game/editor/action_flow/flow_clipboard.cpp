/*
 * Keeps a copied node and a copied Switch branch as JSON in two independent places, so copying one
 * does not replace the other. Each paste parses the text again, so changes to a pasted node reach
 * neither the original nor the clipboard.
 */
#include "game/editor/action_flow/flow_clipboard.h"

#include <string>

#include "game/scenario/actions/flow_copy.h"

using Flow = QD_ActionFlowSerialization;
using Subtree = InEditor_ScenarioFlowClipboard;
using Branch = InEditor_ScenarioFlowSwitchCaseClipboard;
using Kind = Branch::ClipboardKind;

namespace {

std::string subtreeJson;  // a flow with a single root; empty if nothing was copied

// Set together with branchJson, since it tells which of the two formats the text has. Each paste
// checks it before parsing.
Kind branchKind = Kind::None;
std::string branchJson;

}  // namespace

bool Subtree::HasContent() { return !subtreeJson.empty(); }

void Subtree::CopyFrom(const Node& node) { subtreeJson = node ? Flow::SerializeRoots({node}) : ""; }

Subtree::Node Subtree::PasteFreshSubtree() {
  const auto roots = Flow::DeserializeRoots(subtreeJson);
  return roots.empty() ? nullptr : roots.front();
}

bool Branch::HasContent() { return branchKind != Kind::None; }
bool Branch::IsDefaultBranchCopy() { return branchKind == Kind::DefaultBranch; }

void Branch::CopyCaseBlock(const Case& block) {
  branchKind = block ? Kind::CaseBlock : Kind::None;
  branchJson = block ? Flow::SerializeSwitchCaseBlockForClipboard(block) : "";
}

void Branch::CopyDefaultBranch(const Nodes& children) {
  // Set even if there are no children, so an empty Default counts as content and can be pasted.
  branchKind = Kind::DefaultBranch;
  branchJson = Flow::SerializeRoots(children);
}

Branch::Case Branch::PasteFreshCaseBlock() {
  if (branchKind != Kind::CaseBlock) return nullptr;
  return Flow::DeserializeSwitchCaseBlockFromClipboard(branchJson);
}

std::optional<Branch::Nodes> Branch::PasteFreshDefaultChildren() {
  Nodes children;
  // An empty optional means that there is nothing to paste, unlike an empty list, which is a
  // copied Default without actions.
  if (!IsDefaultBranchCopy() || !Flow::TryDeserializeRoots(branchJson, children)) return {};
  return children;
}
