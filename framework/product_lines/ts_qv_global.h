#pragma once

#include "framework/foundation/bridge.h"

// The session interface of a general session that has no host: also an IGV, which keeps what it is given.
std::shared_ptr<IQvBasisClass> CreateTSQvGlobal();
