#pragma once

#include <functional>

#include "platform/runtime/text.h"

// Whether the user is still signed on at the suite's single-sign-on service. He is told when he is not.
bool CheckUserSession();

// The service's client enters itself here; a site without one has no sessions that could end.
extern std::function<bool(const QString& server, const QString& connection, int user, int application)>
    SsoCheckUserSession;
