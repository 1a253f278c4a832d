#pragma once

#include "platform/runtime/exceptions.h"

// A server could not be reached or trusted, or did not do what it was asked. The text never holds a password.
EXCEPTION_CLASS(EWebError, Exception);
