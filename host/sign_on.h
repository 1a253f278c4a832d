#pragma once

#include <functional>

#include "platform/libraries/outside_libraries.h"

struct Account;

// Users log in at the desktop, so it does for its modules what the suite's single-sign-on client would: while this
// lives, every window asks whether its user's session still holds. It doesn't once his account has been taken away.
class SignOn {
public:
    explicit SignOn(std::function<const Account*()> current);  // null while nobody is logged in
    ~SignOn();

private:
    OfferedLibrary client_;
};

// Notifications know users by numbers that hold for all databases of the family. In a database file, where no service
// gives them out, whoever has none gets his here.
void GiveSignOnNumbers();
