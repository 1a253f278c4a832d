#pragma once

#include "framework/foundation/session_types.h"
#include "framework/product_lines/enteg_rec.h"
#include "framework/product_lines/muh_xquery.h"

// Small functions for all code that writes vouchers.

// Converts a month of the session's calendar to the number under which vouchers are stored.
int ToDBMonth(int month);
qint64 FisNoToInt64(const QString& number);  // raises EConvertError
QString Int64ToFisNo(qint64 number);         // 15 digits

bool IsStockAccount(const QString& code, TMuhXQuery& books);
// Returns the account for inflation differences, or `code` itself if the chart of accounts names none.
QString GetInflationDiffAccount(const QString& code, TMuhXQuery& books);
// Returns the account that replaces `code` in operations of that type, or `code` itself.
QString MapAccountByOperationType(const QString& code, const QString& operationType);
// Returns the account to which the branch posts rounding differences; empty if it has none.
QString FindRoundingAccount(const PConnect_Rec& books, int branch);

void InitEntegRec(Enteg_rec& line);
// Shortens the line's texts to the length of their columns, and removes a project that the company doesn't track.
void NormalizeAccItem(Enteg_rec& line);
// Returns the user's decimals for a program of the accounting module, or the default decimals.
TZDSVal GetUserDecimals(int module, int program);

// The result of RoundVoucher.
struct TMuhFisYuvRec {
    int year = 0;
    int month = 0;
    QString number;
    int line = 0;           // the line that got the difference
    double difference = 0;  // debit less credit
    QString account;
    QString description;
    int result = 0;
};

enum VoucherRounding { VoucherBalanced = 0, NothingToBalance = 1, DifferenceTooLarge = 3 };

struct VoucherToRound {
    QString number;
    int year = 0;
    int month = 0;
    int branch = 0;
    bool copiesReference = true;          // a new line gets the reference key of the voucher's first line
    bool replacesBalancingLines = false;  // first deletes earlier balancing lines
    bool changesVoucher = true;           // if false, only calculates the difference
    // An open query of the accounting parameters with the columns BYUVHESISIM and AYUVHESISIM. If null, the parameters
    // of the branch's unit are read.
    const TMuhXQuery* parameters = nullptr;
};

// Balances a voucher if the difference between debit and credit is within the limit of the parameters. Adds a line for
// the difference or changes an existing line. Raises a warning when there is no account or line for it.
VoucherRounding RoundVoucher(const PConnect_Rec& books, const VoucherToRound& voucher, TMuhFisYuvRec& result);
