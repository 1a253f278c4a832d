#pragma once

#include "framework/foundation/library_slots.h"

// The one road of all mail: through the consent filter to the suite's e-mail library, and a notification of the result
// to the user.

constexpr int SessionUser = -1;

// Lists of addresses and of files are parted by ";". Without From the mail is that of the user. False when it wasn't
// sent, also because the company uses no e-mail or nobody is left to write to.
bool SendEPostaMail(const QString& To, const QString& CC, const QString& Subject, const QString& Attachments,
                    const QString& Body, bool WriteToLog, bool HtmlSupport, int user = SessionUser,
                    const QString& From = {});

// Why this thread's last mail has not left, in a sentence for its sender.
QString MailFailure();

// Around a batch of mails, whose results are shown at its end. There is one batch at a time, for all threads.
void LoadMervostDLL();
void ShowMervostResultsAndUnload();

// The library's export "EPostaGonder".
using EPostaGonderExport = bool(DataGlobal session, bool isHtml, bool writesLog, QString from, QString fromName,
                                QString to, QString cc, QString subject, QString attachments, QString body,
                                int businessUnit);
// And "EPostaHatasi": why the mail before, of the same thread, was refused.
using EPostaHatasiExport = QString();
