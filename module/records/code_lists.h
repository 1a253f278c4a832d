#pragma once

#include <QString>
#include <functional>
#include <vector>

// Codes that the social security institution lays down, as they come in files.

struct ListedCode {
    QString KOD;
    QString ACK;
};

// Both raise EXmlError for a file that is not such a list.
std::vector<ListedCode> LoadExitReasonList(const QString& path);
std::vector<ListedCode> LoadMissingDayReasonList(const QString& path);

// All or nothing. A code that the table has takes the list's name only when the answer is yes. Every question is asked
// before anything is written, so that no other clerk waits for the answers.
void StoreCodeList(const QString& table, const std::vector<ListedCode>& codes,
                   const std::function<bool(const QString& code)>& mayRename);

// Code and name from the first sheet, below its heading and up to the first row without a code. Rows that were stored
// before a failure stay.
void ImportOccupations(const QString& path);
