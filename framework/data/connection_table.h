#pragma once

#include "framework/data/connection_helpers.h"

// The open connections of the process. Queries of one thread with the same login share one; no connection is ever
// used by two threads.

// How queries of the thread's session log in.
TConnParam SessionLogin();
// The calling thread's, or none.
TADOConnection* FindLoggedConnection(const TConnParam& login);

struct LoggedConnection {
    TADOConnection* connection;
    int id;
};
// Each login must be released; the connection closes with the last. Raises EZelDataBaseError when all are taken.
LoggedConnection AcquireConnection(const TConnParam& login);
void ReleaseConnection(int id);
