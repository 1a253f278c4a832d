#pragma once

#include <QMap>

#include "module/common/months.h"

class TForm;

// Reads the figures of a payroll from each output: from its window, its sheet or its file.

using Cents = qint64;
using Figures = QMap<QString, Cents>;    // by name: "net", "tax", …; days count in hundredths
using Payroll = QMap<QString, Figures>;  // by employee; the total is under Everybody

inline const QString Everybody = u"everybody"_s;

// The identity number and the bank account of an employee. Declarations and bank files name him by these instead of his
// employee number.
QString IdentityNumberOf(const QString& employee);
QString AccountOf(const QString& employee);

Figures& operator+=(Figures& sum, const Figures& more);
Payroll& operator+=(Payroll& sum, const Payroll& more);
Payroll WithTotal(Payroll payroll);

// Expects that each figure in the output is the one that was paid. Unless the output has nothing but a total, it must
// contain every employee.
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
