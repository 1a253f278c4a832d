#pragma once

#include "framework/foundation/library_slots.h"

// All mail is sent here: through the consent filter to the suite's e-mail library. The user is notified of the result.

constexpr int SessionUser = -1;

// Addresses and files are separated by ";". Without `From` the sender is `user`. Returns false when the mail wasn't
// sent, also because the company uses no e-mail or no permitted recipient is left.
bool SendEPostaMail(const QString& To, const QString& CC, const QString& Subject, const QString& Attachments,
                    const QString& Body, bool WriteToLog, bool HtmlSupport, int user = SessionUser,
                    const QString& From = {});

// Why this thread's last mail wasn't sent, as a sentence for its sender.
QString MailFailure();

// Call these before and after a batch of mails, to show all results at its end. All threads share one batch.
void LoadMervostDLL();
void ShowMervostResultsAndUnload();

// The mail library's export "EPostaGonder".
using EPostaGonderExport = bool(DataGlobal session, bool isHtml, bool writesLog, QString from, QString fromName,
                                QString to, QString cc, QString subject, QString attachments, QString body,
                                int businessUnit);
// The mail library's export "EPostaHatasi": why the last mail of the same thread was refused.
using EPostaHatasiExport = QString();
