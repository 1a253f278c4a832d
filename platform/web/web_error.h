#pragma once

#include "platform/runtime/exceptions.h"

// A server could not be reached or trusted, or did not do what was requested. The message never contains a password.
EXCEPTION_CLASS(EWebError, Exception);
// There was no connection to the server, so it has certainly received nothing. After any other EWebError it may have.
EXCEPTION_CLASS(EServerNotReached, EWebError);
