/*
 * Puts one bank with a branch, two paid employees and a temporary output folder in place before a
 * bank test starts. Derived fixtures vary the cards with UpdateCard and the amounts with Pay, then
 * compare the decoded text from Content with expected lines that Records expands from a short
 * form.
 */
#pragma once

#include <gmock/gmock.h>

#include <QDir>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "framework/data/user_rights.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/code_page.h"
#include "platform/services/whole_file.h"
#include "tests/support/payroll_desktop.h"

// 1001 (ALİ) has an account number at bank 046, and 1002 (AYŞE) has an account number and an IBAN there. The payment
// run pays both.
class BankDesktop : public testing::Test, protected PayrollDesktop {
protected:
    BankDesktop() : PayrollDesktop(CreateSampleCompany, Recorded) {
        Change(u"INSERT INTO BANKA_ISIM VALUES ('046', 'DENEME BANKASI')"_s);
        Change(u"INSERT INTO TBLBANKA_SUBE (BANKAKODU, SUBEKODU, SUBEISIM) VALUES ('046', '0144', 'MODA')"_s);
        UpdateCard(1001, u"ADI='ALİ', SOYADI='DEMİR', MERNISNO='12345678901', HESAP_1='123456', IBAN_1=NULL"_s);
        UpdateCard(1002,
                   u"ADI='AYŞE', SOYADI='YILMAZ', MERNISNO='10987654321', HESAP_1='7654321', "
                   "IBAN_1='TR110099900000000000001001'"_s);
        for (const int number : {1001, 1002})
            UpdateCard(number,
                       u"BANKA_1='046', SUBE_1='0144', MESLEGI='X', GIRISTAR='2015-09-01', ADRES='MODA CAD. 5', "
                       "TEL='2165550101', VERGINO='1112223334'"_s);
        Change(u"INSERT INTO TBLMESLEK VALUES ('X', 'FIRINCI')"_s);
        Pay(1001, u"17002.12, 0, 0, 0"_s);
        Pay(1002, u"20500.5, 0, 0, 0"_s);
    }

    void UpdateCard(int number, const QString& values) {
        Change(u"UPDATE TBLSICIL SET %1 WHERE ISYERI='01' AND SICILNO='%2'"_s.arg(values).arg(number));
    }
    // Deletes the old row first, so that a repeated call replaces the amounts instead of adding a
    // second payment. `amounts` is pasted into the statement as four SQL values, the n-th
    // belonging to the person's n-th account.
    void Pay(int number, const QString& amounts, const QString& company = u"01"_s) {
        Change(u"DELETE FROM TBLBANKA WHERE ISYERI='%1' AND SICILNO='%2'"_s.arg(company).arg(number));
        Change(u"INSERT INTO TBLBANKA VALUES ('%1', '%2', %3, NULL)"_s.arg(company).arg(number).arg(amounts));
    }

    // Hidden files count too, so a test that expects no file also notices a hidden remainder.
    QStringList Files() const { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden); }
    static QString Content(const QString& path) { return Decode(ReadWholeFile(path)); }

    // Expands the short form of expected lines: "<30>" becomes blanks, so that the next text begins at position 30, and
    // "{5}" becomes five zeros.
    static QString Records(const QStringList& lines) {
        static const QRegularExpression filler(uR"(<(\d+)>|\{(\d+)\})"_s);
        QString text;
        for (QString line : lines) {
            // Searches again after each replacement, because the width of a blank filler depends
            // on the text already expanded before it. In "AB<5>C" the match starts at index 2, so
            // 5 - 1 - 2 = 2 blanks follow and C lands at position 5.
            for (auto found = filler.match(line); found.hasMatch(); found = filler.match(line))
                line.replace(found.capturedStart(), found.capturedLength(),
                             found.hasCaptured(1) ? QString(found.captured(1).toInt() - 1 - found.capturedStart(), u' ')
                                                  : QString(found.captured(2).toInt(), u'0'));
            text += line + u"\r\n"_s;
        }
        return text;
    }

    const QTemporaryDir folder;
};
