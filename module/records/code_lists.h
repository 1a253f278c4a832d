#pragma once

#include <QString>
#include <functional>
#include <vector>

// Codes that the SGK defines, which come in files.

struct ListedCode {
    QString KOD;
    QString ACK;
};

// Both raise EXmlError for a file that is not such a list.
std::vector<ListedCode> LoadExitReasonList(const QString& path);
std::vector<ListedCode> LoadMissingDayReasonList(const QString& path);

// Stores all codes or none. A code that the table already has gets the name from the list only if `mayRename` agrees.
// It is asked before anything is written, so that no other clerk has to wait for the answers.
void StoreCodeList(const QString& table, const std::vector<ListedCode>& codes,
                   const std::function<bool(const QString& code)>& mayRename);

// Reads code and name from the first sheet, below its heading and up to the first row without a code. After an error,
// the rows that were already stored stay.
void ImportOccupations(const QString& path);
