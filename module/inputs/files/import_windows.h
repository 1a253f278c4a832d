#pragma once

#include <QStringList>
#include <functional>

class TCheckBox;
class TOpenDialog;
class TSaveDialog;
class TZelEdit;

// Functions that the windows of the four file imports share.

void BrowseInto(TZelEdit& name, TOpenDialog& dialog);
QChar SeparatorIn(const TZelEdit& edit);  // a blank unless one letter was typed
// Only the head office may write into other companies.
void EnableOtherCompanies(TCheckBox& option);

// The entries that an import writes to the operation log before and after its work.
struct ImportLog {
    QString started, done, failed;
    bool includesErrorText = false;

    static ImportLog Of(const QString& caption, const QString& file);
    void RunLogged(const std::function<void()>& work) const;
};

// These functions are called after the lines were stored, so none of them raises an error. They tell the clerk what
// went wrong.

// Writes the log to the clerk's own documents, since it names people and their wages. Returns its path, or an empty
// text if it couldn't be written.
QString WriteImportLog(const QString& name, const QStringList& lines);
void OpenList(const QString& path);
// Both tell the clerk that there is such a list, and save and open it if he wants. An empty list is not mentioned.
void OfferOverLimitList(TSaveDialog& dialog, const QStringList& lines);
void OfferRejectedList(TSaveDialog& dialog, const QStringList& lines);
