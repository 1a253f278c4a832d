/*
 * Builds the texts, numbers and SQL fragments that several declarations need, and runs the loop
 * over the selected employees. The helpers keep no state of their own; the amount format and the
 * company query also depend on the payroll session and the database. The loop reads the caller's
 * statement row by row, reports progress now and then, and adds the employee to an error before
 * passing it on.
 */
#include "module/sgk_online/declarations.h"

#include <QDir>
#include <QElapsedTimer>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/unchanged_payroll.h"
#include "platform/runtime/number_text.h"

QString DeclarationDoneText(const QStringList& files) {
    constexpr int doneText = 1644;
    constexpr qsizetype most = 10;
    QStringList lines{GetTextById(doneText, CommonTextsModule)};
    // first() must not be asked for more files than there are, hence the minimum. Twelve files
    // give ten lines and then "... ve 2 dosya daha."
    for (const QString& file : files.first(std::min(files.size(), most)))
        lines.append(u"Dosya : "_s + QDir::toNativeSeparators(file));
    if (files.size() > most) lines.append(u"... ve %1 dosya daha."_s.arg(files.size() - most));
    return lines.join(u"\r\n");
}

QString NobodyToDeclareText() {
    return u"Dosya oluşturulmadı: seçiminizde bildirilecek sigortalı yok. Seçiminizi kontrol ediniz."_s;
}

QString IncompleteCredentialsText() { return u"SGK Kullanıcı bilgileri tam olarak girilmelidir."_s; }

QString FormatDeclarationAmount(double amount, QChar decimalMark) {
    if (!PayrollSession().Ver302() || !PayrollSession().YTLSirket()) return PlainNumber(amount);
    // No thousands separators are written, so the only point to replace is the decimal one: 1234.5
    // with a comma as mark becomes "1234,50".
    return FloatToFixedText(amount, 2, false, FormatSettings::Invariant()).replace(u'.', decimalMark);
}

QString PlainNumber(double number) { return FloatToText(number, FormatSettings::Invariant()); }

QString PaddedRegistrationNumber(const WorkplaceNumber& number) { return number.TextForBoxes().left(21); }

QString SubcontractorNumber(const WorkplaceNumber& number) {
    return QString::number(ParseInt(number.subcontractor.trimmed()).value_or(0)).rightJustified(3, u'0');
}

QString WorkplaceAddress(const TDataSet& company) {
    return QStringList{Text(company, u"CADDE"), Text(company, u"SOKAK"), Text(company, u"KAPINO"),
                       Text(company, u"ILCE")}
        .join(u' ');
}

QString CompanyOfMonthSql(const QString& company, int year, int month) {
    const QString ofMonth =
        Sql(u"FROM TUMSIRKETAYOTR WHERE ISYERI = %1 AND SYIL = %2 AND SAY = %3 AND SAYICI = 0", company, year, month);
    return HasRow(u"SELECT ISYERI "_s + ofMonth) ? u"SELECT * "_s + ofMonth
                                                 : Sql(u"SELECT * FROM SIRKET WHERE ISYERI = %1", company);
}

QString SortingColumns(int sorting) {
    // Index 0 and 1 add no column. The clamp keeps an index outside the list usable: -1 acts as 0
    // and 9 as 5. SICILNO always comes last, so employees with the same surname still get a fixed
    // order.
    constexpr QStringView chosen[] = {u"", u"", u"E.SOYADI, ", u"E.SSKNO, ", u"E.TASARRUFNO, ", u"E.EMEKLINO, "};
    return chosen[std::clamp(sorting, 0, int(std::size(chosen)) - 1)].toString() + u"E.SICILNO"_s;
}

void ForEachSelectedEmployee(const QString& select, const std::function<void(const QString&)>& show,
                             const std::function<void(const TDataSet&)>& work) {
    // Showing an employee's number takes longer than processing most employees, so it is shown only every 100 ms.
    constexpr int millisecondsBetweenNumbers = 100;
    QElapsedTimer sinceShown;
    TXQuery employees(nullptr);
    employees.RecSQL(select);
    const UnchangedPayroll unchanged(employees);
    for (const TXQuery& row : Rows(employees)) {
        // The timer is invalid until its first start, so the first employee is shown at once.
        if (show && (!sinceShown.isValid() || sinceShown.hasExpired(millisecondsBetweenNumbers))) {
            show(Text(row, u"ISYERI") + u' ' + Text(row, u"SICILNO"));
            sinceShown.start();
        }
        try {
            work(row);
        } catch (Exception& error) {
            // The message is changed in the caught object itself, and the bare throw passes on
            // that same object with its original type.
            error.SetMessage(u"Personel: %1 (işyeri %2)\r\n"_s.arg(Text(row, u"SICILNO"), Text(row, u"ISYERI")) +
                             error.Message());
            throw;
        }
    }
}
