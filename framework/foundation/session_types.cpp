#include "framework/foundation/session_types.h"

#include "moc_session_types.cpp"
