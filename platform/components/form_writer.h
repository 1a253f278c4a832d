#pragma once

#include "platform/components/component.h"

// A component with all that it holds, in the notation of form resources. Only what differs from a new component
// of its class is written; FormReader::ReadText makes the same again.
QString WriteComponent(TComponent& component);
