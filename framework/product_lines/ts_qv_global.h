#pragma once

#include "framework/foundation/bridge.h"

// Creates the session interface of a general session that has no host. The object also implements IGV and stores the
// values itself.
std::shared_ptr<IQvBasisClass> CreateTSQvGlobal();
