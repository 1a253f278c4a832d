#pragma once

#include <QMap>

#include "module/common/months.h"

class TForm;

// What each output says of a payroll, read from its window, its sheet or its file.

using Cents = qint64;
using Figures = QMap<QString, Cents>;    // by name: "net", "tax", …; days count in hundredths
using Payroll = QMap<QString, Figures>;  // by employee, and Everybody

inline const QString Everybody = u"everybody"_s;

// An employee is known by these outside the payroll.
QString IdentityNumberOf(const QString& employee);
QString AccountOf(const QString& employee);

Figures& operator+=(Figures& sum, const Figures& more);
Payroll& operator+=(Payroll& sum, const Payroll& more);
Payroll WithTotal(Payroll payroll);

// Each figure that the output has must be the one that was paid; an output without a total has every employee.
void ExpectAgreement(const char* name, const Payroll& output, const Payroll& paid);

Figures ReadEntryWindow(TForm& form);  // of the employee that program 24 or 111 shows
Payroll ReadPayslips(TForm& form);
Payroll ReadRegister(TForm& form);
Payroll ReadBankFile(const QString& path, const QString& figure);
Payroll ReadDeclarationXml(const QString& path);
Payroll ReadDeclarationText(const QString& path);
Payroll ReadWithholdingAnnex(TForm& form);
Figures ReadLedgerCard(TForm& form);
Figures ReadSeverance(TForm& form);
Payroll ReadBooks(SqlDriver& books);  // all vouchers so far
