#pragma once

#include <functional>

#include "platform/libraries/outside_libraries.h"

struct Account;

// Replaces the suite's single-sign-on client for the modules, because users log in at this desktop. While this object
// exists, each window asks it whether the user's session is still valid. It no longer is when his account has been
// deleted.
class SignOn {
public:
    explicit SignOn(std::function<const Account*()> current);  // `current` returns null while nobody is logged in
    ~SignOn();

private:
    OfferedLibrary client_;
};

// Notifications identify users by sign-on numbers, which are the same in all databases that belong together. With a
// database file there is no service that assigns them, so users without a number get one here.
void GiveSignOnNumbers();
