#pragma once

#include "platform/runtime/exceptions.h"

// A server could not be reached or trusted, or did not do what it was asked. The text never holds a password.
EXCEPTION_CLASS(EWebError, Exception);
// No line to the server came about, so it has certainly heard nothing. After any other failure it may have.
EXCEPTION_CLASS(EServerNotReached, EWebError);
