#pragma once

class TDataSet;

// Sends an e-mail about a new employee to the users who are to be informed of each hiring.
void SendNewEmployeeNotice(const TDataSet& Sicil);
