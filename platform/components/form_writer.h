#pragma once

#include "platform/components/component.h"

// Writes a component and everything in it in the notation of form resources. Values that a new component of its class
// has anyway are left out. FormReader::ReadText creates the same component again.
QString WriteComponent(TComponent& component);
