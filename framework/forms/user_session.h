#pragma once

#include <functional>

#include "platform/runtime/text.h"

// Whether the user is still signed on at the suite's single-sign-on service. If not, a message tells him.
bool CheckUserSession();

// The client of that service registers itself here. Without it there are no sessions that could end.
extern std::function<bool(const QString& server, const QString& connection, int user, int application)>
    SsoCheckUserSession;
