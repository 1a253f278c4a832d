#pragma once

#include "framework/foundation/session_types.h"
#include "framework/product_lines/enteg_rec.h"
#include "framework/product_lines/muh_xquery.h"

// Small rules that all who write vouchers share.

// Months are stored by their number in the common calendar; this one is of the session's.
int ToDBMonth(int month);
qint64 FisNoToInt64(const QString& number);  // raises EConvertError
QString Int64ToFisNo(qint64 number);         // 15 digits

bool IsStockAccount(const QString& code, TMuhXQuery& books);
// The code itself when the chart names no other.
QString GetInflationDiffAccount(const QString& code, TMuhXQuery& books);
// The account that stands in for that one in an operation of that type, or else the same.
QString MapAccountByOperationType(const QString& code, const QString& operationType);
// Where the branch books what a voucher lacks; empty when it has no such account.
QString FindRoundingAccount(const PConnect_Rec& books, int branch);

void InitEntegRec(Enteg_rec& line);
// Makes the line fit its columns, and takes away a project that the company doesn't track.
void NormalizeAccItem(Enteg_rec& line);
// Of the user in that program of the accounting module; the usual ones when he has none.
TZDSVal GetUserDecimals(int module, int program);

// What RoundVoucher did.
struct TMuhFisYuvRec {
    int year = 0;
    int month = 0;
    QString number;
    int line = 0;           // that took the difference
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
    bool copiesReference = true;          // a new line gets the key of the voucher's first
    bool replacesBalancingLines = false;  // earlier balancing lines go first
    bool changesVoucher = true;           // otherwise it only tells
    // Open on the accounting parameters, with BYUVHESISIM and AYUVHESISIM; none for those of the branch's unit.
    const TMuhXQuery* parameters = nullptr;
};

// Balances a voucher whose sides differ by no more than the parameters allow: by a line of its own, or on one that it
// has. Raises a warning when there is no account or line for it.
VoucherRounding RoundVoucher(const PConnect_Rec& books, const VoucherToRound& voucher, TMuhFisYuvRec& result);
