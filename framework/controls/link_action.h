#pragma once

// The kinds of target that a form link can have.
enum TZelLinkAction {
#define LINK_ACTION(action, ...) action,
#include "framework/controls/link_actions.inc"
#undef LINK_ACTION
};
