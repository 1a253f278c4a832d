/*
 * Imports wages in two passes. The first checks each line against the employee's row, the card
 * lock, the wage scale and the clerk's answer, and collects the accepted lines as changes with a
 * text for the log. The second writes these changes within one Together call, to the employee's
 * month or to his card. Questions belong to the first pass, so the clerk isn't asked anything
 * halfway through storing. The log is indexed by line number, which lets the second pass replace
 * the text of a line whose gross can't be calculated.
 */
#include "module/inputs/files/wage_file.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employee_locks.h"
#include "module/common/payroll_settings.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/engine/lines/changed_month.h"
#include "module/entry/employee_wage.h"
#include "module/inputs/files/held_rows.h"
#include "module/inputs/files/import_companies.h"

namespace {

enum TextNo {
    ChangedText = 1770,
    BadAmountText = 1772,
    BadKindText = 1773,
    NoEmployeeText = 1778,
    NoWageCodeText = 1779,
    KindRefusedText = 1781,
    AboveScaleText = 1782,
    BelowScaleText = 1783,
    OffScaleText = 1784,
};

// The wage that an employee has now, read from his month, or from his card if he has no month.
struct StoredWage {
    char kind = 0;
    bool isNet = false;
    double gross = 0, net = 0;
    int currency = 0;
    double inCurrency = 0;

    // The prefix selects the columns: SIC reads the card's, an empty one the month's. A kind left
    // at 0 equals none of A, G and S, so RefusalOf then asks before the kind is changed.
    static StoredWage Of(const TDataSet& row, const QString& prefix) {
        return {Letter(row, prefix + u"UCRET_NEVI"_s, 0), IsYes(row, prefix + u"NETTENGIT"_s),
                Amount(row, prefix + u"UCRETI"_s),        Amount(row, prefix + u"NETI"_s),
                Count(row, prefix + u"DOVIZ_CINSI"_s),    Amount(row, prefix + u"DOVIZ_MAAS"_s)};
    }
    // Returns the exchange rate by which the wage was converted to liras, or 0 if it isn't agreed in `scaleCurrency`.
    double RateOf(int scaleCurrency) const {
        // A wage of 1000 in foreign currency that is stored as 30000 liras gives 30. The test for
        // an amount above 0 also prevents a division by zero.
        return currency == scaleCurrency && inCurrency > 0 ? (isNet ? net : gross) / inCurrency : 0;
    }
    bool MatchesScale(const TUcret& scale) const {
        return isNet == scale.NetAnlas && kind == scale.UcretNevi && currency == scale.DovTipi &&
               (isNet ? net : gross) == scale.Ucreti && (currency == 0 || inCurrency == scale.Ucreti);
    }
};

// Data read once for each company. The outer joins keep employees without a month or a wage code
// in the result. Without a month YIL is null, and Check takes a YIL other than 0 as the sign of a
// month. A month without a wage code shows as an empty HESAPKODU, which RefusalOf rejects.
struct Company {
    explicit Company(const CompanyMonth& month)
        : parameters(month),
          employees(Sql(u"SELECT S.SICILNO, S.SICUCRET_NEVI, S.SICNETTENGIT, S.SICUCRETI, S.SICNETI, S.SICDOVIZ_CINSI, "
                        "S.SICDOVIZ_MAAS, M.YIL, M.UCRET_NEVI, M.NETTENGIT, M.UCRETI, M.NETI, M.DOVIZ_CINSI, "
                        "M.DOVIZ_MAAS, H.HESAPKODU FROM SICIL S LEFT OUTER JOIN SICILAY M ON (%1 AND M.SICILNO = "
                        "S.SICILNO) LEFT OUTER JOIN HESAP H ON (%2 AND H.HESAPKODU = M.HESAPKODU) WHERE S.ISYERI = %3",
                        month.Condition(u"M"), month.Condition(u"H"), month.company),
                    {u"SICILNO"_s}),
          hasScales(HasRow(Sql(u"SELECT ISYERI FROM UCRETSKALA WHERE ISYERI = %1", month.company))) {}

    const TBordroGlobalQueries parameters;
    const HeldRows employees;
    const bool hasScales;
};

struct Change {
    int line = 0;
    // Points into companyData_. A std::map doesn't move its elements when others are added, so the
    // pointer stays valid while the import object lives.
    const Company* company = nullptr;
    EmployeeMonth month;
    bool hasMonth = false;
    char kind = 'A';
    double amount = 0;
    QString lineStart;  // beginning of the log's line if the change fails
};

void CheckScale(const Company& company, const Change& change, const StoredWage& storedWage) {
    // Spares the scale query for each employee of a company that has no scale rows.
    if (!company.hasScales) return;
    const TDataSet& Sirket = company.parameters.xqPerGenel();
    const EmployeeMonth& m = change.month;
    const TUcret scale = GetWageScaleWage(m.year, m.month, m.company, m.employee, Letter(Sirket, u"HANGIYILSAY", 'B'),
                                          Letter(Sirket, u"UCRETSCALEKOD"), false);
    // The file's wages are in liras. They aren't compared with a scale in a currency whose exchange rate isn't known.
    const double wage = RoundAmount(scale.Ucreti * (scale.DovTipi == 0 ? 1 : storedWage.RateOf(scale.DovTipi)));
    // An unknown exchange rate makes the scale's wage 0, so such an employee leaves here without a
    // comparison.
    if (wage <= 0 || storedWage.MatchesScale(scale)) return;
    const auto refuse = [&](int text) { RaiseWarning(u"Personel %1: %2"_s.arg(m.employee, GetIdText(text))); };
    // Koru decides which side is refused. With a scale wage of 30000, B refuses 29999, K refuses
    // 30001, and E refuses both.
    if (scale.Koru == 'B' && change.amount < wage) refuse(BelowScaleText);
    if (scale.Koru == 'E' && change.amount != wage) refuse(OffScaleText);
    if (scale.Koru == 'K' && change.amount > wage) refuse(AboveScaleText);
}

// Use it in the order Check, Store, Log. Store works through what Check has collected, and may
// still change the log.
class WageImport {
public:
    // The log starts with one empty text for each line of the file, so a line's number minus 1 is
    // a valid index in both passes.
    WageImport(BatchRun& run, TextImport& file, const WageFileOptions& options)
        : run_(run), file_(file), options_(options), companies_(run), log_(file.LineCount()) {}

    void Check() {
        // Without the company the lines have three columns: number, kind and amount. The company
        // comes before them as a fourth.
        file_.ForEachLine(run_, DelimitedLayout(u' ', options_.namesCompany ? 4 : 3),
                          [this](const TextImport::Line& line) {
                              // The private Check returns only a text for the log, so a line
                              // counts as imported if it has added a change.
                              const size_t before = changes_.size();
                              log_[line.number - 1] = Check(line);
                              return LineOutcome{.isImported = changes_.size() > before};
                          });
    }

    void Store() {
        for (const Change& change : changes_) {
            const InCompany in(change.month.company);
            try {
                change.hasMonth ? StoreInMonth(change) : StoreOnCard(change);
            } catch (Exception& error) {
                // Adds the employee and company to the message, then passes the same exception on.
                // The loop ends there, and the remaining changes aren't tried.
                error.SetMessage(u"Personel: %1 (işyeri %2)\r\n%3"_s.arg(change.month.employee, change.month.company,
                                                                         error.Message()));
                throw;
            }
        }
    }

    const QStringList& Log() const { return log_; }

private:
    // Checks a line of the file and returns its line for the log.
    QString Check(const TextImport::Line& line) {
        // A copy, because the company is taken off its front. Number, kind and amount are then at
        // 0, 1 and 2 in both layouts. The references below are taken after that, since removing an
        // element would shift what they refer to.
        QStringList fields = line.fields;
        const QString code = options_.namesCompany ? fields.takeFirst() : companies_.OwnMonth().company;
        const QString prefix = options_.namesCompany ? code + u' ' : QString();
        const QString &number = fields[0], &kind = fields[1];
        // An empty amount is treated like an unreadable one. Both are rejected below with the text
        // for a bad amount.
        const std::optional<double> amount = fields[2].isEmpty() ? std::nullopt : ParseFileNumber(fields[2]);
        const QString lineStart = prefix + number + u' ' + kind + u' ' + FloatToDisplayStr(amount.value_or(0)) + u' ';
        if (kind != u"A" && kind != u"G" && kind != u"S") return lineStart + GetIdText(BadKindText);
        if (!amount) return prefix + number + u' ' + GetIdText(BadAmountText);
        if (*amount < 0) return lineStart + u"ücret eksi olamaz. Bu satır aktarılmadı."_s;
        // A wage of 0 isn't an error: the line is noted for the clerk, its log text stays empty,
        // and no change is added.
        if (*amount == 0) {
            run_.Note(u"%1. satır: ücret 0 olduğu için aktarılmadı."_s.arg(line.number));
            return {};
        }
        const std::optional<CompanyMonth> month = companies_.Find(code);
        if (!month) return code + u' ' + number + u' ' + UnknownCompanyText;

        const InCompany in(month->company);
        // The queries for a company run at its first line. Later lines find the data already
        // there.
        const Company& company = companyData_.try_emplace(month->company, *month).first->second;
        const TDataSet* row = company.employees.Find({number});
        if (!row) return lineStart + GetIdText(NoEmployeeText);
        // The kind was checked above to be exactly one letter, so taking its first character is
        // enough. The employee's number comes from the row, not from the file's text.
        const Change change{line.number,
                            &company,
                            month->Employee(Text(*row, u"SICILNO")),
                            Count(*row, u"YIL") != 0,
                            kind.front().toLatin1(),
                            *amount,
                            lineStart};
        // The change and the mark against duplicates are added only after all checks, so a refused
        // line leaves the employee free for a later one.
        if (const QString refusal = RefusalOf(company, *row, change); !refusal.isEmpty()) return lineStart + refusal;
        changes_.push_back(change);
        imported_.Add(change.month);
        // The log shows the kind and amount from the card, also when the new wage goes to the
        // month.
        const QString card = prefix + change.month.employee + u' ' + Text(*row, u"SICUCRET_NEVI") + u' ';
        return card +
               (options_.isNet ? FloatToDisplayStr(Amount(*row, u"SICNETI")) + u' '
                               : FloatToDisplayStr(Amount(*row, u"SICUCRETI")) + u',') +
               GetIdText(ChangedText);
    }

    QString RefusalOf(const Company& company, const TDataSet& row, const Change& change) const {
        const QString& number = change.month.employee;
        // The question to the clerk comes last, so he isn't asked about a line that an earlier
        // check refuses.
        if (imported_.Contains(change.month)) return SecondLineText + LeaveOneLineText;
        if (change.hasMonth && Text(row, u"HESAPKODU").isEmpty()) return GetIdText(NoWageCodeText);
        try {
            DemandUnlockedCard(change.month.company, number);
        } catch (const EZelvarWarning& locked) {
            // The message becomes part of a log line. simplified() turns its line breaks into
            // single spaces, which keeps it on one line.
            return locked.Message().simplified();
        }
        const StoredWage storedWage = StoredWage::Of(row, change.hasMonth ? QString() : u"SIC"_s);
        CheckScale(company, change, storedWage);
        // Asked only if the kind differs. A change between net and gross alone raises no question.
        if (storedWage.kind != change.kind && !options_.mayChangeKind(number)) return GetIdText(KindRefusedText);
        return {};
    }

    // The gross of a net wage is calculated from a month's payroll lines. This employee has no month yet, so his gross
    // stays 0 until his first one.
    void StoreOnCard(const Change& change) const {
        // A net wage sets the gross to 0. A gross wage leaves the stored SICNETI as it is, just as
        // StoreInMonth keeps the earlier NETI.
        const QString wage =
            options_.isNet ? Sql(u"SICUCRETI = 0, SICNETI = %1", change.amount) : Sql(u"SICUCRETI = %1", change.amount);
        ExecuteSql(
            Sql(u"UPDATE SICIL SET %1, SICNETTENGIT = %2, SICUCRET_NEVI = %3, SICDOVIZ_CINSI = 0, "
                "SICDOVIZ_MAAS = 0 WHERE %4",
                Raw(wage), options_.isNet ? 'E' : 'H', change.kind, change.month.ConditionOfEmployee()));
    }

    void StoreInMonth(const Change& change) {
        const TBordroGlobalQueries& parameters = change.company->parameters;
        const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters, change.month.employee, change.month.company);
        // Read before GrossOfNet, which sets fields in this same row.
        const StoredWage before = StoredWage::Of(*SicilAy, {});
        const double gross = options_.isNet ? GrossOfNet(*SicilAy, parameters, change) : change.amount;
        // Concerns net wages only, since Check lets no amount of 0 or less through. The line's
        // success text in the log is replaced, the line is counted as rejected, and the row isn't
        // updated. The other changes still go ahead.
        if (gross <= 0) {
            log_[change.line - 1] =
                change.lineStart +
                u"brüt ücret hesaplanamadığı için bu satır aktarılmadı. Personelin bu ayki puantajını kontrol "
                "ediniz."_s;
            return file_.Reject(change.line, {});
        }
        ChangedMonth changed(change.month, parameters);
        // Also deletes a wage in foreign currency. With the next exchange rates it would be converted again and replace
        // the file's wage.
        ExecuteSql(
            Sql(u"UPDATE SICILAY SET UCRETI = %1, NETTENGIT = %2, UCRET_NEVI = %3, NETI = %4, DOVIZ_CINSI = 0, "
                "DOVIZ_MAAS = 0 WHERE %5",
                gross, options_.isNet ? 'E' : 'H', change.kind, options_.isNet ? change.amount : before.net,
                change.month.Condition()));
        // Comes after the UPDATE, so that the payroll lines are brought up to date with the new
        // wage.
        changed.UpdateLines();
    }

    // The net amount belongs to the kind of wage in the file, whatever kind the employee had before.
    static double GrossOfNet(TXQuery& SicilAy, const TBordroGlobalQueries& parameters, const Change& change) {
        // Both fields are set before the calculation because CalculateNet2Brut gets this row as
        // its input.
        SicilAy.FieldByName(u"UCRET_NEVI")->SetAsString(QString(QLatin1Char(change.kind)));
        SicilAy.FieldByName(u"NETTENGIT")->SetAsString(u"E"_s);
        return CalculateNet2Brut(SicilAy, parameters.Parameters(), {.Net = change.amount, .PerWageUnit = true}).Brut;
    }

    BatchRun& run_;
    TextImport& file_;
    // Held by reference, so the options must outlive the import. A temporary passed to ImportWages
    // does, as it lives until that call has returned.
    const WageFileOptions& options_;
    const ImportCompanies companies_;
    std::map<QString, Company> companyData_;
    std::vector<Change> changes_;
    ImportedEmployees imported_;
    QStringList log_;
};

}  // namespace

QStringList ImportWages(BatchRun& run, TextImport& file, const WageFileOptions& options) {
    WageImport import(run, file, options);
    import.Check();
    // Check ran before this, outside Together, so its questions don't keep the storing step
    // waiting.
    run.Together([&] { import.Store(); });
    return import.Log();
}
