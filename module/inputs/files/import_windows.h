#pragma once

#include <QStringList>
#include <functional>

class TCheckBox;
class TOpenDialog;
class TSaveDialog;
class TZelEdit;

// What the windows of the four file imports share.

void BrowseInto(TZelEdit& name, TOpenDialog& dialog);
QChar SeparatorIn(const TZelEdit& edit);  // a blank unless it holds one letter
// Only the head office may write into other companies.
void EnableOtherCompanies(TCheckBox& option);

// The work between two entries of the operation log.
struct ImportLog {
    QString started, done, failed;
    bool includesErrorText = false;

    static ImportLog Of(const QString& caption, const QString& file);
    void RunLogged(const std::function<void()>& work) const;
};

// The lines are stored by the time these are called, so none of them raises: the clerk is told what went wrong.

// To the clerk's documents: it names people and their wages. Answers with its path; empty when it couldn't be written.
QString WriteImportLog(const QString& name, const QStringList& lines);
void OpenList(const QString& path);
// Each says that there is such a list, and saves and opens it for whoever wants it. An empty list is not mentioned.
void OfferOverLimitList(TSaveDialog& dialog, const QStringList& lines);
void OfferRejectedList(TSaveDialog& dialog, const QStringList& lines);
