/*
 * Checks the form and the check digits of a Turkish identity number, and reads the mail addresses
 * from an employee's row.
 */
#include "module/common/employee_identity.h"

#include "module/common/parameter_row.h"

bool IsValidTCKimlikNo(QStringView number) {
    if (number.size() != 11) return false;
    std::array<int, 11> digit{};
    for (qsizetype i = 0; i < 11; ++i) {
        if (number[i] < u'0' || number[i] > u'9') return false;
        digit[size_t(i)] = number[i].unicode() - u'0';
    }
    const int odd = digit[0] + digit[2] + digit[4] + digit[6] + digit[8];
    const int even = digit[1] + digit[3] + digit[5] + digit[7];
    // The difference can be negative: odd 1 and even 36 give -29, whose remainder -9 becomes 1
    // through the added 10.
    const int tenth = ((7 * odd - even) % 10 + 10) % 10;
    return digit[0] > 0 && digit[9] == tenth && digit[10] == (odd + even + tenth) % 10;
}

QString GetEmployeeEMail(const TDataSet& Sicil) { return Text(Sicil, u"EMAIL"); }

QString GetEmployeePersonalEMail(const TDataSet& Sicil) { return Text(Sicil, u"KISISELMAIL"); }
