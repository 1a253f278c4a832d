#include "module/engine/lines/pension_contributions.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/company_parameters.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/item_lines.h"

namespace {

// Condition for the rows of BEMKATILIM whose employees contribute in a month.
QString PensionPayersCondition(const QString& company, YearMonth month) {
    const auto number = [](QStringView column) { return u"%1(%2,0)"_s.arg(GetIsNullFunc(), column); };
    // The month in which collection begins or ends decides; where none is entered, the date of participation.
    const auto bound = [&](QStringView yearColumn, QStringView monthColumn, QStringView date, QStringView comparison,
                           TDateTime day) {
        return Raw{Sql(u"((%1 > 0 AND %2 > 0 AND %1 * 360 + %2 %3 %4) OR ((%1 <= 0 OR %2 <= 0) AND %5 %3 %6))",
                       Raw(number(yearColumn)), Raw(number(monthColumn)), Raw(comparison.toString()),
                       month.year * 360 + month.month, Raw(date.toString()), SqlDate(day))};
    };
    return Sql(u"ISYERI=%1 AND %2 AND (BITTARIH IS NULL OR %3)", company,
               bound(u"TAHBASYIL", u"TAHBASAY", u"BASTARIH", u"<=", month.LastDay()),
               bound(u"TAHBITYIL", u"TAHBITAY", u"BITTARIH", u">=", month.FirstDay()));
}

// An SQL condition: the employee in `table` pays pension contributions. The database looks up only his participation,
// not those of the whole company, so a large run stays fast.
Raw ContributesCondition(const PensionContributionRequest& r, QStringView table) {
    return {Sql(u"EXISTS (SELECT B.SICILNO FROM BEMKATILIM B WHERE B.SICILNO = %1.SICILNO AND %2)",
                Raw(table.toString()), Raw(PensionPayersCondition(r.Isyeri, {r.Yil, r.Ay})))};
}

QString ParticipantsSql(const PensionContributionRequest& r) {
    QString sql = u"SELECT * FROM BEMKATILIM WHERE "_s + PensionPayersCondition(r.Isyeri, {r.Yil, r.Ay});
    if (!r.SicilNo.isEmpty()) sql += Sql(u" AND SICILNO = %1", r.SicilNo);
    // When two participations of an employee share a month, the later one is calculated last, so it decides.
    return TXQuery::SQLWithNoLock(sql + u" ORDER BY SICILNO, BASTARIH"_s);
}

QString ItemNumbers(const PensionContributionRequest& r) {
    QStringList numbers = {QString::number(r.KesintiNo)};
    for (const QString& entry : r.OncekiKesintiler) {
        bool isNumber = false;
        const int number = entry.section(u'-', 0, 0).trimmed().toInt(&isNumber);
        if (!isNumber)
            throw EConvertError(
                u"\"%1\" bir kesinti numarası değil. Kesinti listesinden çıkarıp doğru numarayı ekleyiniz."_s.arg(
                    entry));
        numbers.append(QString::number(number));
    }
    return numbers.join(u',');
}

// A pension contribution's payroll line stores in NETI which share of the premium base the contribution is. A share
// between 0 and 1 tells a later run that a program wrote the line, and not a clerk. If the contribution is as large as
// the base or larger, this maximum is stored.
constexpr double MaximumShare = 0.9999;

struct Participant {
    QString SicilNo;
    bool IsAmount = false;
    double Chosen = 0;  // a rate in percent, or an amount
};

std::vector<Participant> ReadParticipants(const PensionContributionRequest& r) {
    std::vector<Participant> participants;
    TXQuery rows(nullptr);
    if (!rows.RecSQL(ParticipantsSql(r))) return participants;
    for (; !rows.Eof(); rows.Next())
        participants.push_back({Text(rows, u"SICILNO"), Count(rows, u"KATKITIPI") == 1, Amount(rows, u"DEGERI")});
    return participants;
}

double CalculateContribution(const Participant& participant, double base, double legalRate) {
    if (base <= 0) return 0;  // without a base, as on unpaid leave all month, nothing can be deducted
    const double least = legalRate * base / 100;
    if (participant.IsAmount) return participant.Chosen <= RoundAmount(least) ? least : participant.Chosen;
    return std::max(legalRate, participant.Chosen) * base / 100;
}

// Clears what an earlier run has written for employees who no longer take part. Such a line has a share between 0 and 1
// in NETI, and an amount typed by a clerk has none.
void ClearContributionsOfFormerParticipants(const PensionContributionRequest& r) {
    QString sql = Sql(
        u"UPDATE PUANTAJ SET TUTAR = 0, NETI = 0 WHERE ISYERI = %1 AND YIL = %2 AND AY = %3 AND AYICI = 0 AND TIP = 3 "
        "AND SIRA_NO = %4 AND NETI > 0 AND NETI < 1 AND NOT %5",
        r.Isyeri, r.Yil, r.Ay, r.KesintiNo, ContributesCondition(r, u"PUANTAJ"));
    if (!r.SicilNo.isEmpty()) sql += Sql(u" AND SICILNO = %1", r.SicilNo);
    TXQuery(nullptr).Execute(sql);
}

QStringList ParticipantsWithoutLine(const PensionContributionRequest& r) {
    const CompanyMonth month{{r.Yil, r.Ay}, r.Isyeri};
    QStringList employees;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT M.SICILNO FROM SICILAY M WHERE %1%2 AND %3 AND NOT EXISTS (SELECT P.SICILNO FROM PUANTAJ P "
                  "WHERE %4 AND P.SICILNO = M.SICILNO AND P.TIP = 3 AND P.SIRA_NO = %5) ORDER BY M.SICILNO",
                  month.Condition(u"M"), Raw(r.SicilNo.isEmpty() ? QString() : Sql(u" AND M.SICILNO = %1", r.SicilNo)),
                  ContributesCondition(r, u"M"), month.Condition(u"P"), r.KesintiNo)))
        employees.append(Text(row, u"SICILNO"));
    return employees;
}

}  // namespace

PensionContributions CalculateBEMContributions(const PayrollParameters& P, const PensionContributionRequest& Request) {
    const QString items = ItemNumbers(Request);
    const double legalRate = Amount(*P.Glob, u"BEMORAN");
    ClearContributionsOfFormerParticipants(Request);
    const std::vector<Participant> participants = ReadParticipants(Request);
    for (const Participant& participant : participants) {
        const EmployeeMonth month =
            CompanyMonth{{Request.Yil, Request.Ay}, Request.Isyeri}.Employee(participant.SicilNo);
        const auto write = [&](double amount, double share) {
            ExecuteSql(LineUpdate(month, {Deduction, Request.KesintiNo}, Sql(u"TUTAR = %1, NETI = %2", amount, share)));
        };

        // Clear the line's old amount, so that it doesn't count. The transaction restores it if the month can't be
        // calculated.
        ConnTransaction transaction;
        write(0, 0);
        puantaj_record Pj;
        CalculateBrut2Net(Pj, P, {.SicilNo = participant.SicilNo});
        const double base =
            Pj.ssk_isvr_mat_hes + ReadNumber(Sql(u"SELECT SUM(TSSK_ISVR_MAT_HES) FROM PUAN WHERE %1 AND PUAN.AYICI<>0",
                                                 month.ConditionOfAllParts()));
        const double due = CalculateContribution(participant, base, legalRate);
        const double collected =
            ReadNumber(Sql(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE %1 AND TIP = 3 AND SIRA_NO IN (%2)",
                           month.ConditionOfAllParts(), Raw(items)));
        write(TruncateToDigits(0, ZeroIfNegative(std::min(due - collected, Pj.net_ucret))),
              base == 0 ? 0 : std::min(due / base, MaximumShare));
        transaction.Commit();
    }
    return {int(participants.size()), ParticipantsWithoutLine(Request)};
}

TDateTime GetPensionEnrolmentStartDate(const TDataSet& KodPrm) {
    const TDateTime entered = StoredPensionStart(KodPrm);
    DateParts date = entered > 0 ? DecodeDate(entered) : DateParts{Count(KodPrm, u"SIMDIKIYIL"), 1, 1};
    date.year = std::max(date.year, 2017);
    return EncodeDate(date.year, date.month, std::min(date.day, DaysInMonth(date.year, date.month)));
}
