#pragma once

class TDataSet;

// Mails those who want to hear of every hiring.
void SendNewEmployeeNotice(const TDataSet& Sicil);
