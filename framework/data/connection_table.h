#pragma once

#include "framework/data/connection_helpers.h"

// The open connections of the process. Queries of one thread with the same login share one; no connection is ever
// used by two threads.

// Returns the login that queries of the thread's session use.
TConnParam SessionLogin();
// Returns the connection that the calling thread has open for this login, or null.
TADOConnection* FindLoggedConnection(const TConnParam& login);

struct LoggedConnection {
    TADOConnection* connection;
    int id;
};
// Each AcquireConnection needs a ReleaseConnection. The last one closes the connection. AcquireConnection raises
// EZelDataBaseError when all 256 connections are in use.
LoggedConnection AcquireConnection(const TConnParam& login);
void ReleaseConnection(int id);
